#include "outline.h"

#include "pages.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {
constexpr float SOFT = .5f;     // pixels to both sides of the rim
constexpr float LAP = 1 / 64.f; // pixels by which parts lie over each other: nothing shines through between them

struct Polygon {
    std::array<PageVertex, 12> corners; // four, and one more for each line that cuts it
    std::size_t count = 0;
    void add(const PageVertex& corner) { corners[count++] = corner; }
};

PageVertex between(const PageVertex& a, const PageVertex& b, float share) {
    PageVertex made{mix(a.at, b.at, share), {}, mix(a.on, b.on, share)};
    for (int i = 0; i < 4; ++i)
        made.colour[i] = static_cast<std::uint8_t>(a.colour[i] + static_cast<float>(b.colour[i] - a.colour[i]) * share + .5f);
    return made;
}

template <class Distance> Polygon keep(const Polygon& all, Distance distance) { // where it is not negative
    Polygon kept;
    for (std::size_t i = 0; i < all.count; ++i) {
        const PageVertex &a = all.corners[i], &b = all.corners[(i + 1) % all.count];
        const float from = distance(a.at), to = distance(b.at);
        if (from >= 0) kept.add(a);
        if ((from >= 0) != (to >= 0)) kept.add(between(a, b, from / (from - to)));
    }
    return kept;
}
}

Outline::Outline(const Picture& picture, Box box) {
    const std::vector<Vec2>& round = picture.baked->outline;
    const Vec2 size = box.to - box.from, middle = box.from + size * .5f;
    const auto point = [&](std::size_t i) {
        const Vec2 share = round[i % round.size()];
        return box.from + Vec2{share.x, 1 - share.y} * size; // the screen counts from above
    };
    const auto line = [](Vec2 from, Vec2 to, Vec2 inside) {
        const Vec2 way = to - from;
        const float length = std::hypot(way.x, way.y);
        Line made{from, {-way.y / length, way.x / length}};
        if (made.distance(inside) < 0) made.inwards = made.inwards * -1;
        return made;
    };
    for (std::size_t i = 0; i < round.size(); ++i) {
        const Vec2 a = point(i), b = point(i + 1);
        if (a != middle && b != middle && a != b) wedges.push_back({line(middle, a, b), line(middle, b, a), line(a, b, middle)});
    }
}

void Outline::cut(const PageVertex* quad, std::vector<PageVertex>& vertices, std::vector<std::uint32_t>& indices) const {
    const auto draw = [&](const Polygon& part) {
        const auto first = static_cast<std::uint32_t>(vertices.size());
        vertices.insert(vertices.end(), part.corners.begin(), part.corners.begin() + part.count);
        for (std::uint32_t i = 2; i < part.count; ++i) indices.insert(indices.end(), {first, first + i - 1, first + i});
    };
    Polygon whole;
    for (int i = 0; i < 4; ++i) whole.add(quad[i]);
    for (const Wedge& wedge : wedges) {
        const Polygon half = keep(whole, [&](Vec2 p) { return wedge.left.distance(p) + LAP; });
        const Polygon all = keep(half, [&](Vec2 p) { return wedge.right.distance(p) + LAP; });
        if (all.count < 3) continue;
        draw(keep(all, [&](Vec2 p) { return wedge.rim.distance(p) - SOFT + LAP; }));

        const Polygon outer = keep(all, [&](Vec2 p) { return SOFT - wedge.rim.distance(p); });
        Polygon rim = keep(outer, [&](Vec2 p) { return wedge.rim.distance(p) + SOFT; });
        for (std::size_t i = 0; i < rim.count; ++i) {
            const float share = std::clamp((wedge.rim.distance(rim.corners[i].at) + SOFT) / (2 * SOFT), 0.f, 1.f);
            for (std::uint8_t& part : rim.corners[i].colour)
                part = static_cast<std::uint8_t>(static_cast<float>(part) * share + .5f);
        }
        draw(rim);
    }
}
