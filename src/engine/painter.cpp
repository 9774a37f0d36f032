#include "painter.h"

#include "frame.h"
#include "layout.h"
#include "services.h"

#include <SDL.h>
#include <algorithm>
#include <cmath>
#include <cstring>
#include <iterator>
#include <span>
#include <utility>

namespace {
constexpr float HALF_SUFFICES = .52f; // of the full size: then the half-size picture is taken
constexpr float FULL_HEIGHT = 1536;   // of a screen that shows full sizes pixel by pixel
constexpr int LOOK_BACK = 24;         // batches that a graphic may slip under when it touches nothing in them
constexpr float SLOW = 1 / 800.f; // of the screen's height that things move from frame to frame: the eye can't tell where between
constexpr int PALE = 50;          // of 255 by which they grow lighter or darker meanwhile
constexpr float AHEAD = 1;        // screens beyond the edge where things are known, so that they slide in like the rest
constexpr double LONGEST_FRAME = .1; // seconds; after a longer one the old scene is no longer on the screen

bool showsHalves(float height) { return height <= HALF_SUFFICES * FULL_HEIGHT; } // of pictures whose sizes lie apart
std::uint8_t byte(float share) { return static_cast<std::uint8_t>(std::clamp(share, 0.f, 1.f) * 255 + .5f); }
Box mix(const Box& from, const Box& to, float share) { return {mix(from.from, to.from, share), mix(from.to, to.to, share)}; }
}

Painter::Painter(SDL_Renderer* renderer) : renderer(renderer), shelf(renderer), oldScene(renderer) {
    ++frames; // nothing slides from what another one has drawn
}
Painter::~Painter() {
    for (const Page& page : letters) SDL_DestroyTexture(page.texture);
}

void Painter::frame(Vec2 screen, float share) {
    const Standstill still;
    shelf.beginFrame();
    const double time = engine().clock.realTime;
    const bool isNew = std::exchange(drawnBeginning, scene::beginnings()) != scene::beginnings();
    if (!drawnScene.empty() && isNew && time - drawnAt < LONGEST_FRAME) oldScene.begin(screen, [&] { drawAll(shown); });
    drawnAt = time;

    aim(screen);
    std::swap(now, last);
    now.clear();
    items.clear();
    batches.clear();
    ++frames;
    stage.look();
    const auto inPixels = [this](const Box& world) {
        return Box{view({world.from.x, world.to.y}), view({world.to.x, world.from.y})};
    };
    for (const Clip& clip : stage.clips())
        now.clips.push_back({clip.area, inPixels(clip.box), clip.shape, inPixels(clip.shapeBox)});
    for (const std::uint32_t place : stage.backToFront()) paint(stage.all()[place]);

    isSlow = isAllSlow(screen.y);
    show(screen, share);
    drawnScene = scene::name();
}

void Painter::aim(Vec2 screen) {
    const Camera* camera = Camera::main();
    const Vec3 eye = camera ? camera->object().position() : Vec3{};
    const float scale = screen.y / 2 / (camera ? camera->size : 5);
    view = {scale, 0, 0, -scale, {screen.x / 2 - eye.x * scale, screen.y / 2 + eye.y * scale}};
    screenBox = {{0, 0}, screen};
    paintedBox = {screen * -AHEAD, screen * (1 + AHEAD)};
    background = camera ? camera->background : Colour{0, 0, 0, 1};
}

void Painter::paint(const Staged& one) {
    alpha = one.alpha;
    if (alpha * one.graphic->colour.a <= 0) return;
    isAdditive = one.graphic->additive;
    isSoft = one.graphic->soft;
    clip = one.clip;
    toScreen = view * one.toWorld;
    Graphic::Drawn& drawn = one.graphic->drawn;
    const bool slides = !std::exchange(one.graphic->isFresh, false) && drawn.frame + 1 == frames;
    before = slides ? drawn.first : 0;
    beforeEnd = slides ? drawn.end : 0;
    nextNumber = 0;
    drawn = {frames, static_cast<std::uint32_t>(now.quads.size()), 0};
    one.graphic->paint(*this);
    drawn.end = static_cast<std::uint32_t>(now.quads.size());
    closeItem();
}

bool Painter::fetchPages(Vec2 screen) {
    std::vector<int> needed;
    for (const std::string& name : objects::neededPages())
        std::ranges::copy(pages::named(name, showsHalves(screen.y)), std::back_inserter(needed));
    // What the last scene alone needed goes when that is no longer seen.
    if (drawnScene == scene::name() && tidiedFor != drawnScene && !oldScene.isSeen()) {
        tidiedFor = drawnScene;
        shelf.keep(needed);
    }
    const bool isReady = (oldScene.isPrepared() && !scene::isEnding()) || oldScene.prepare(screen);
    return shelf.fetch(needed, scene::isEnding()) && isReady;
}

void Painter::between(Vec2 screen, float share) {
    if (shown.screen == Vec2{}) return; // before the first frame there would be a white flash
    const bool isTheSame = isSlow && !isLost && !oldScene.isSeen();
    if (!isTheSame) show(screen, share);
}

void Painter::show(Vec2 screen, float share) {
    if (isSlow) share = 1;
    next.screen = screen;
    next.edge = engine().device.edge;
    next.background = background;
    next.vertices = now.vertices;
    if (share < 1) mixWithLast(share);
    next.clips = now.clips;
    for (Clip& clip : next.clips) {
        const Clip& from = lastOf(clip);
        clip.box = mix(from.box, clip.box, share);
        clip.shapeBox = mix(from.shapeBox, clip.shapeBox, share);
    }
    next.items = items;
    next.batches = batches;
    if (!std::exchange(isLost, false) && next == shown && !oldScene.isSeen()) return;
    std::swap(next, shown);
    drawAll(shown);
    oldScene.draw(share);
    isDrawn = true;
}

void Painter::drawAll(const Shown& all) {
    SDL_RenderSetClipRect(renderer, nullptr);
    const bool hasEdges = all.edge != Vec2{};
    if (hasEdges) {
        SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
        SDL_RenderClear(renderer);
    }
    SDL_SetRenderDrawColor(renderer, byte(all.background.r), byte(all.background.g), byte(all.background.b), 255);
    hasEdges ? SDL_RenderFillRect(renderer, nullptr) : SDL_RenderClear(renderer); // which knows no edges
    refreshLetters();
    for (const Batch& batch : all.batches) flush(batch, all);
    SDL_RenderSetClipRect(renderer, nullptr);
}

void Painter::mixWithLast(float share) {
    const int part = static_cast<int>(share * 256);
    for (std::size_t q = 0; q < now.quads.size(); ++q) {
        const Quad& quad = now.quads[q];
        if (quad.before == NEW) continue;
        const Vertex* from = &last.vertices[std::size_t{quad.before} * 4];
        Vertex* to = &next.vertices[q * 4];
        const bool isCut = quad.isCut || last.quads[quad.before].isCut;
        for (int i = 0; i < 4; ++i) {
            to[i].at = mix(from[i].at, to[i].at, share);
            if (isCut) to[i].on = mix(from[i].on, to[i].on, share);
            for (int c = 0; c < 4; ++c)
                to[i].colour[c] =
                    static_cast<std::uint8_t>(from[i].colour[c] + (to[i].colour[c] - from[i].colour[c]) * part / 256);
        }
    }
}

bool Painter::isAllSlow(float height) const {
    const auto isNear = [way = height * SLOW](const Vertex& a, const Vertex& b) {
        const auto isAlike = [](std::uint8_t one, std::uint8_t other) { return std::abs(one - other) <= PALE; };
        return std::abs(a.at.x - b.at.x) <= way && std::abs(a.at.y - b.at.y) <= way &&
               std::ranges::equal(a.colour, b.colour, isAlike);
    };
    const auto isOnScreen = [this](const Vertex* quad) {
        Box box{quad->at, quad->at};
        for (int i = 1; i < 4; ++i) box.add(quad[i].at);
        return box.meets(screenBox);
    };
    for (std::size_t q = 0; q < now.quads.size(); ++q) {
        if (now.quads[q].before == NEW || now.quads[q].isSoft) continue;
        const Vertex *from = &last.vertices[std::size_t{now.quads[q].before} * 4], *to = &now.vertices[q * 4];
        if (std::memcmp(from, to, 4 * sizeof(Vertex)) == 0) continue; // as most stand still
        if (!std::equal(from, from + 4, to, isNear) && (isOnScreen(from) || isOnScreen(to))) return false;
    }
    return true;
}

void Painter::useWorldUnits() { toScreen = view; }
float Painter::pixels() const { return std::sqrt(std::abs(toScreen.xx * toScreen.yy - toScreen.xy * toScreen.yx)); }
bool Painter::isSeen(Area area) const { return boxAround(toScreen, area).meets(paintedBox); }

void Painter::setColour(Vertex& vertex, Colour colour) const {
    const float a = colour.a * alpha;
    vertex.colour[0] = byte(colour.r * a);
    vertex.colour[1] = byte(colour.g * a);
    vertex.colour[2] = byte(colour.b * a);
    vertex.colour[3] = isAdditive ? 0 : byte(a);
}

Painter::Vertex* Painter::quad(int page, const Vec2 (&at)[4]) {
    Room room{{at[0], at[0]}, {}};
    for (const Vec2& corner : at) room.now.add(corner);
    const std::uint32_t number = nextNumber++;
    if (!room.now.meets(paintedBox)) return nullptr;
    while (before < beforeEnd && last.quads[before].number < number) ++before;
    now.quads.push_back({number, before < beforeEnd && last.quads[before].number == number ? before : NEW, false, isSoft});
    room.before = room.now;
    if (now.quads.back().before != NEW) {
        const Vertex* const from = &last.vertices[std::size_t{before} * 4];
        room.before = {from->at, from->at};
        for (int i = 1; i < 4; ++i) room.before.add(from[i].at);
    }
    if (page != openPage) {
        closeItem();
        openPage = page;
        open = {room, static_cast<std::uint32_t>(now.vertices.size() / 4), 0, -1, -1};
    }
    open.room.add(room);
    ++open.quads;
    now.vertices.resize(now.vertices.size() + 4);
    Vertex* first = &now.vertices[now.vertices.size() - 4];
    for (int i = 0; i < 4; ++i) first[i].at = at[i];
    return first;
}

Painter::Vertex* Painter::quad(int page, Area target, Area on, Colour colour) {
    const Vec2 corner = toScreen(target.from), across = toScreen.turn({target.size.x, 0}), up = toScreen.turn({0, target.size.y});
    Vertex* vertex = quad(page, {corner, corner + across, corner + across + up, corner + up});
    if (!vertex) return nullptr;
    setColour(vertex[0], colour);
    for (int i = 1; i < 4; ++i) std::copy_n(vertex[0].colour, 4, vertex[i].colour);
    vertex[0].on = {on.from.x, on.from.y + on.size.y}; // pages count from the top
    vertex[1].on = on.from + on.size;
    vertex[2].on = {on.from.x + on.size.x, on.from.y};
    vertex[3].on = on.from;
    return vertex;
}

void Painter::piece(const Picture& picture, Area source, Area target, Colour colour) {
    if (!picture.baked || source.size.x <= 0 || source.size.y <= 0) return;
    const BakedPicture& baked = *picture.baked;
    const Vec2 kept{baked.full.width, baked.full.height};
    const Vec2 from{baked.trim.x, picture.size.y - baked.trim.y - kept.y}; // of what was baked, y up

    // Only what was baked of the source is drawn, on its part of the target.
    const Vec2 low{std::max(source.from.x, from.x), std::max(source.from.y, from.y)};
    const Vec2 high{std::min(source.from.x + source.size.x, from.x + kept.x),
                    std::min(source.from.y + source.size.y, from.y + kept.y)};
    if (low.x >= high.x || low.y >= high.y) return;
    const Vec2 scale{target.size.x / source.size.x, target.size.y / source.size.y};
    const Area drawn{target.from + (low - source.from) * scale, (high - low) * scale};

    const float size = pixels() * std::max(std::abs(scale.x), std::abs(scale.y));
    const bool isSmall = baked.areSizesApart ? showsHalves(screenBox.to.y) : size <= HALF_SUFFICES;
    const PagePart& part = isSmall && baked.half.width > 0 ? baked.half : baked.full;
    const Page& on = page(part.page);
    if (!on.texture) return;
    const Vec2 perPixel{part.width / kept.x / on.size.x, part.height / kept.y / on.size.y};
    const Vec2 corner{part.x / on.size.x, part.y / on.size.y};
    quad(part.page, drawn, {corner + Vec2{low.x - from.x, from.y + kept.y - high.y} * perPixel, (high - low) * perPixel}, colour);
}

void Painter::cutPiece(const Picture& picture, Area source, Area target, Colour colour) {
    const std::size_t drawnBefore = now.quads.size();
    piece(picture, source, target, colour);
    if (now.quads.size() > drawnBefore) now.quads.back().isCut = true;
}

void Painter::turned(const Picture& picture, Vec2 middle, Vec2 size, float radians, Colour colour) {
    const Affine before = toScreen;
    const float c = std::cos(radians), s = std::sin(radians);
    toScreen = before * Affine{c, s, -s, c, middle};
    whole(picture, {size * -.5f, size}, colour);
    toScreen = before;
}

void Painter::plain(Area target, Colour colour) {
    constexpr float WHITE = static_cast<float>(Letters::WHITE) / Letters::PAGE;
    quad(LETTERS, target, {{WHITE, WHITE}, {}}, colour);
}

void Painter::stretched(const Picture* picture, const Corner (&corners)[4]) {
    int number = LETTERS;
    Area on{{static_cast<float>(Letters::BAND) / Letters::PAGE, .5f / Letters::PAGE},
            {0, (Letters::BAND_HEIGHT - 1.f) / Letters::PAGE}};
    if (picture && picture->baked) {
        const PagePart& part = picture->baked->full;
        const Page& used = page(part.page);
        if (!used.texture) return;
        number = part.page;
        on = {{part.x / used.size.x, part.y / used.size.y}, {part.width / used.size.x, part.height / used.size.y}};
    }
    Vertex* vertex =
        quad(number, {toScreen(corners[0].at), toScreen(corners[1].at), toScreen(corners[2].at), toScreen(corners[3].at)});
    for (int i = 0; vertex && i < 4; ++i) {
        setColour(vertex[i], corners[i].colour);
        vertex[i].on = on.from + Vec2{corners[i].on.x, 1 - corners[i].on.y} * on.size;
    }
}

void Painter::letter(const Letters::Glyph& glyph, Vec2 pen, float size, Colour colour) {
    constexpr float PAGE = Letters::PAGE;
    quad(LETTERS + glyph.page, {pen + glyph.box.from * size, glyph.box.size * size},
         {{glyph.x / PAGE, glyph.y / PAGE}, {glyph.width / PAGE, glyph.height / PAGE}}, colour);
}

void Painter::Room::add(const Room& other) {
    for (const auto& [box, more] : {std::pair(&now, &other.now), std::pair(&before, &other.before)}) {
        box->add(more->from);
        box->add(more->to);
    }
}

bool Painter::Room::isApartFrom(const Room& other) const {
    const auto isBeside = [](const Room& a, const Room& b, float Vec2::* way) {
        return a.now.to.*way <= b.now.from.*way && a.before.to.*way <= b.before.from.*way;
    };
    return isBeside(*this, other, &Vec2::x) || isBeside(other, *this, &Vec2::x) || isBeside(*this, other, &Vec2::y) ||
           isBeside(other, *this, &Vec2::y);
}

Painter::Seen Painter::seenWithin(int clip, const Room& room) const {
    const auto look = [](Box drawn, const Clip& by) {
        if (by.shape) drawn = overlap(drawn, by.shapeBox);
        return !drawn.meets(by.box) ? Seen::NOT_AT_ALL : overlap(drawn, by.box) == drawn ? Seen::WHOLLY : Seen::PARTLY;
    };
    const Seen seen = look(room.now, now.clips[clip]);
    return seen == look(room.before, lastOf(now.clips[clip])) ? seen : Seen::PARTLY;
}

bool Painter::covers(const Batch& batch, const Room& room) const {
    if (batch.room.isApartFrom(room)) return false;
    for (int i = batch.first; i >= 0; i = items[i].next)
        if (!items[i].room.isApartFrom(room)) return true;
    return false;
}

// What a list shows goes into as few batches as one of its rows: each slips under all that it doesn't touch.
void Painter::closeItem() {
    if (openPage < 0) return;
    const int page = std::exchange(openPage, -1);
    const Seen seen = clip < 0 ? Seen::WHOLLY : seenWithin(clip, open.room);
    if (seen == Seen::NOT_AT_ALL) return;
    const int within = seen == Seen::PARTLY ? clip : -1;
    const int number = static_cast<int>(items.size()), count = static_cast<int>(batches.size());
    open.shape = clip >= 0 && now.clips[clip].shape ? clip : -1;
    int into = -1;
    for (int i = count - 1; i >= std::max(0, count - LOOK_BACK); --i) {
        if (batches[i].page == page && batches[i].clip == within) into = i;
        if (into < 0 ? covers(batches[i], open.room) : !batches[i].room.isApartFrom(open.room)) break;
    }
    items.push_back(open);
    if (into < 0) {
        batches.push_back({page, within, open.room, number, number});
    } else {
        Batch& batch = batches[into];
        items[batch.last].next = number;
        batch.last = number;
        batch.room.add(open.room);
    }
}

void Painter::flush(const Batch& batch, const Shown& all) {
    SDL_RenderSetClipRect(renderer, nullptr);
    if (batch.clip >= 0) {
        const Box& box = all.clips[batch.clip].box;
        const int left = static_cast<int>(std::round(std::max(0.f, box.from.x)));
        const int top = static_cast<int>(std::round(std::max(0.f, box.from.y)));
        const int right = static_cast<int>(std::round(std::min(all.screen.x, box.to.x)));
        const int bottom = static_cast<int>(std::round(std::min(all.screen.y, box.to.y)));
        if (right <= left || bottom <= top) return;
        const SDL_Rect rect{left, top, right - left, bottom - top};
        SDL_RenderSetClipRect(renderer, &rect);
    }
    bool hasShapes = false;
    for (int i = batch.first; i >= 0; i = all.items[i].next) hasShapes |= all.items[i].shape >= 0;
    const std::uint32_t first = all.items[batch.first].firstQuad * 4;
    const std::uint32_t end = (all.items[batch.last].firstQuad + all.items[batch.last].quads) * 4;
    const std::span quads(&all.vertices[first], end - first);
    indices.clear();
    cutVertices.clear();
    for (int i = batch.first; i >= 0; i = all.items[i].next) {
        const Item& item = all.items[i];
        const std::uint32_t begin = item.firstQuad * 4 - first;
        if (item.shape >= 0) {
            const Clip& by = all.clips[item.shape];
            const Outline outline(*by.shape, by.shapeBox);
            for (std::uint32_t q = 0; q < item.quads; ++q) outline.cut(&quads[begin + q * 4], cutVertices, indices);
            continue;
        }
        const std::uint32_t to = hasShapes ? static_cast<std::uint32_t>(cutVertices.size()) : begin;
        for (std::uint32_t v = to; v < to + item.quads * 4; v += 4)
            indices.insert(indices.end(), {v, v + 1, v + 2, v, v + 2, v + 3});
        if (hasShapes) cutVertices.insert(cutVertices.end(), &quads[begin], &quads[begin] + std::size_t{item.quads} * 4);
    }
    if (indices.empty()) return;
    const std::span drawn = hasShapes ? std::span<const Vertex>(cutVertices) : quads;
    SDL_RenderGeometryRaw(renderer, page(batch.page).texture, &drawn[0].at.x, sizeof(Vertex),
                          reinterpret_cast<const SDL_Color*>(drawn[0].colour), sizeof(Vertex), &drawn[0].on.x, sizeof(Vertex),
                          static_cast<int>(drawn.size()), indices.data(), static_cast<int>(indices.size()), sizeof indices[0]);
}

const Clip& Painter::lastOf(const Clip& clip) const {
    const auto found = std::ranges::find(last.clips, clip.area, &Clip::area);
    return found != last.clips.end() && found->shape == clip.shape ? *found : clip;
}

const Painter::Page& Painter::page(int number) {
    if (number < LETTERS) return shelf.page(number);
    if (static_cast<std::size_t>(number - LETTERS) >= letters.size()) refreshLetters();
    return letters[number - LETTERS];
}

void Painter::refreshLetters() {
    auto& filled = Letters::all().pages();
    for (std::size_t i = 0; i < filled.size(); ++i) {
        Letters::Page& page = filled[i];
        if (i == letters.size()) {
            letters.push_back({newTexture(renderer, Letters::PAGE, Letters::PAGE), {Letters::PAGE, Letters::PAGE}});
            page.changedFrom = 0, page.changedTo = Letters::PAGE;
        }
        if (page.changedTo > page.changedFrom) {
            const SDL_Rect rows{0, page.changedFrom, Letters::PAGE, page.changedTo - page.changedFrom};
            SDL_UpdateTexture(letters[i].texture, &rows, &page.pixels.bytes[std::size_t{4} * Letters::PAGE * page.changedFrom],
                              Letters::PAGE * 4);
        }
        page.changedFrom = page.changedTo = 0;
    }
}

bool Painter::present() {
    if (!std::exchange(isDrawn, false)) return false;
    SDL_RenderPresent(renderer);
    return true;
}

PagePixels Painter::read(Vec2 screen) {
    if (!isDrawn) drawAll(shown); // what has been presented can't be read any more
    PagePixels pixels{static_cast<int>(screen.x), static_cast<int>(screen.y), {}};
    pixels.bytes.resize(std::size_t{4} * pixels.width * pixels.height);
    SDL_Rect used;
    SDL_RenderGetViewport(renderer, &used);
    SDL_RenderSetViewport(renderer, nullptr); // with the edges
    SDL_RenderReadPixels(renderer, nullptr, SDL_PIXELFORMAT_RGBA32, pixels.bytes.data(), pixels.width * 4);
    SDL_RenderSetViewport(renderer, &used);
    for (std::size_t i = 3; i < pixels.bytes.size(); i += 4) pixels.bytes[i] = 255;
    return pixels;
}
