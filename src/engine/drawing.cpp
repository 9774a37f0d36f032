#include "drawing.h"

#include "layout.h"
#include "painter.h"
#include "services.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {
Vec2 pictureSize(const Picture& picture) { return picture.size * (1 / picture.pixelsPerUnit); }
Vec2 unitAcross(Vec2 from, Vec2 to) { // at right angles to the way
    const Vec2 way = to - from;
    const float length = std::hypot(way.x, way.y);
    return length > 0 ? Vec2{-way.y / length, way.x / length} : Vec2{0, 1};
}
Vec2 larger(Vec2 a, Vec2 b) { return {std::max(a.x, b.x), std::max(a.y, b.y)}; }
Vec2 smaller(Vec2 a, Vec2 b) { return {std::min(a.x, b.x), std::min(a.y, b.y)}; }
}

Area Graphic::area() const {
    const Rect* rect = Rect::of(&object());
    return rect ? rect->area() : ownArea();
}
Bounds Graphic::bounds() const {
    const Box box = boxAround(object().toWorld(), area());
    return {(box.from + box.to) * .5f, box.to - box.from};
}

Area Sprite::ownArea() const {
    const Vec2 own = picture ? pictureSize(*picture) : Vec2{}, all{size.x != 0 ? size.x : own.x, size.y != 0 ? size.y : own.y};
    return {all * (picture ? picture->pivot : Vec2{.5f, .5f}) * -1, all};
}

Area Sprite::filledPart(Area all) const {
    const float share = std::min(filled, 1.f);
    const bool isUpright = filledFrom == From::BELOW || filledFrom == From::ABOVE;
    const Vec2 size = all.size * (isUpright ? Vec2{1, share} : Vec2{share, 1});
    const bool fromFarEnd = filledFrom == From::RIGHT || filledFrom == From::ABOVE;
    return {fromFarEnd ? all.from + all.size - size : all.from, size};
}

void Sprite::paint(Painter& painter) const {
    Area all = area();
    if (all.size.x <= 0 || all.size.y <= 0 || filled <= 0 || !painter.isSeen(all)) return;
    if (!picture) return painter.plain(filledPart(all), colour);
    const Vec2 whole = picture->size;
    if (mode == Mode::KEEP_ASPECT) {
        const Vec2 fitted = whole * std::min(all.size.x / whole.x, all.size.y / whole.y);
        all = {all.from + (all.size - fitted) * .5f, fitted};
    }
    const Area drawn = filledPart(all);
    const float unit = Rect::of(&object()) ? 1 : 1 / picture->pixelsPerUnit; // of a picture's pixel

    const auto piece = [&](Area source, Area target) {
        if (filled >= 1) return painter.piece(*picture, source, target, colour);
        const Vec2 low = larger(target.from, drawn.from), high = smaller(target.from + target.size, drawn.from + drawn.size);
        if (low.x >= high.x || low.y >= high.y) return;
        const Vec2 scale{source.size.x / target.size.x, source.size.y / target.size.y};
        painter.cutPiece(*picture, {source.from + (low - target.from) * scale, (high - low) * scale}, {low, high - low}, colour);
    };

    switch (mode) {
    case Mode::PLAIN:
    case Mode::KEEP_ASPECT: return piece({{}, whole}, all);
    case Mode::COVER: {
        const Vec2 seen = all.size * (1 / std::max(all.size.x / whole.x, all.size.y / whole.y));
        return piece({(whole - seen) * picture->pivot, seen}, all);
    }
    case Mode::TILED: {
        const Vec2 tile = whole * unit;
        for (float y = 0; y < all.size.y; y += tile.y)
            for (float x = 0; x < all.size.x; x += tile.x) {
                const Vec2 part{std::min(1.f, (all.size.x - x) / tile.x), std::min(1.f, (all.size.y - y) / tile.y)};
                piece({{}, whole * part}, {all.from + Vec2{x, y}, tile * part});
            }
        return;
    }
    case Mode::SLICED: return paintSliced(painter, drawn, unit);
    }
}

void Sprite::paintSliced(Painter& painter, Area all, float unit) const {
    if (!picture->baked) return;
    const Vec2 whole = picture->size;
    const BakedPicture& slices = *picture->baked;
    const float across = slices.left + slices.right, upright = slices.top + slices.bottom;
    // Pictures that are sliced in one direction only are scaled in the other; corners give way where there is no room for them.
    float scale = upright == 0 ? all.size.y / whole.y : across == 0 ? all.size.x / whole.x : unit;
    if (across > 0) scale = std::min(scale, all.size.x / across);
    if (upright > 0) scale = std::min(scale, all.size.y / upright);
    const float fromX[] = {0, slices.left, whole.x - slices.right, whole.x};
    const float fromY[] = {0, slices.bottom, whole.y - slices.top, whole.y};
    const float toX[] = {0, slices.left * scale, all.size.x - slices.right * scale, all.size.x};
    const float toY[] = {0, slices.bottom * scale, all.size.y - slices.top * scale, all.size.y};
    for (int y = 0; y < 3; ++y)
        for (int x = 0; x < 3; ++x)
            painter.piece(*picture, {{fromX[x], fromY[y]}, {fromX[x + 1] - fromX[x], fromY[y + 1] - fromY[y]}},
                          {all.from + Vec2{toX[x], toY[y]}, {toX[x + 1] - toX[x], toY[y + 1] - toY[y]}}, colour);
}

Area Line::area() const {
    const float half = std::max(startWidth, endWidth) / 2;
    Box box{{from.x, from.y}, {from.x, from.y}};
    box.add({to.x, to.y});
    const Affine own = object().toWorld().inverse();
    return {own({box.from.x - half, box.from.y - half}),
            own.turn({box.to.x - box.from.x + 2 * half, box.to.y - box.from.y + 2 * half})};
}

void Line::paint(Painter& painter) const {
    const Vec2 start{from.x, from.y}, end{to.x, to.y};
    if (start == end) return;
    const Vec2 across = unitAcross(start, end) * .5f;
    const Colour last = colour * endColour;
    painter.useWorldUnits();
    painter.stretched(picture, {{start - across * startWidth, colour, {0, 0}},
                                {end - across * endWidth, last, {1, 0}},
                                {end + across * endWidth, last, {1, 1}},
                                {start + across * startWidth, colour, {0, 1}}});
}

void Trail::follow(float seconds) {
    constexpr float NEAR = 1e-4f;
    for (Point& point : points) point.age += seconds;
    std::erase_if(points, [&](const Point& point) { return point.age > life; });
    const Vec3 here = object().position();
    if (points.empty() || std::hypot(points.back().at.x - here.x, points.back().at.y - here.y) > NEAR)
        points.push_back({{here.x, here.y}, 0});
    else
        points.back().age = 0;
}

void Trail::paint(Painter& painter) const {
    if (points.size() < 2) return;
    painter.useWorldUnits();
    const float oldest = std::max(points.front().age, std::numeric_limits<float>::min()); // a young one has its soft end too
    const auto share = [&](std::size_t i) { return points[i].age / oldest; };
    const auto side = [&](std::size_t i) { // across the way, halfway between its two neighbours
        const Point& before = points[i > 0 ? i - 1 : 0];
        const Point& after = points[std::min(i + 1, points.size() - 1)];
        return unitAcross(before.at, after.at) * (.5f * (startWidth + (endWidth - startWidth) * share(i)));
    };
    const auto shade = [&](std::size_t i) {
        return mix(colour, {endColour.r, endColour.g, endColour.b, endColour.a * colour.a}, share(i));
    };
    for (std::size_t i = 1; i < points.size(); ++i) {
        painter.number(~std::uint32_t{1} - static_cast<std::uint32_t>(points.size() - i)); // counted from its tip
        const Vec2 back = side(i - 1), front = side(i);
        const float from = 1 - share(i - 1), to = 1 - share(i);
        painter.stretched(picture, {{points[i - 1].at - back, shade(i - 1), {from, 0}},
                                    {points[i].at - front, shade(i), {to, 0}},
                                    {points[i].at + front, shade(i), {to, 1}},
                                    {points[i - 1].at + back, shade(i - 1), {from, 1}}});
    }
}

Camera* Camera::main() {
    const Object* named = scene::find("Main Camera");
    Camera* camera = named ? named->get<Camera>() : nullptr;
    return camera ? camera : scene::first<Camera>();
}
Vec3 Camera::toWorld(Vec2 screen) const {
    const Vec2 all = engine().device.screen;
    return fromViewport({screen.x / all.x, screen.y / all.y});
}
Vec2 Camera::toScreen(Vec3 world) const { return toViewport(world) * engine().device.screen; }
Vec3 Camera::fromViewport(Vec2 share) const {
    const Vec2 all = engine().device.screen;
    const Vec3 eye = object().position();
    return {eye.x + (share.x - .5f) * 2 * size * all.x / all.y, eye.y + (share.y - .5f) * 2 * size, eye.z};
}
Vec2 Camera::toViewport(Vec3 world) const {
    const Vec2 all = engine().device.screen;
    const Vec3 eye = object().position();
    return {(world.x - eye.x) / (2 * size * all.x / all.y) + .5f, (world.y - eye.y) / (2 * size) + .5f};
}
