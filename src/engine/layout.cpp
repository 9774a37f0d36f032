#include "layout.h"

#include "pages.h"
#include "services.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr Vec2 REFERENCE{2048, 1536}; // the screen on which a canvas unit is a pixel

template <class T> const T* partOf(const Object* object, Component::Part part) {
    if (object && object->hasParts(part))
        for (const auto& component : object->components())
            if (component->parts & part) return static_cast<const T*>(component.get());
    return nullptr;
}
const Canvas* canvasOf(const Object* object) { return partOf<Canvas>(object, Component::CANVAS); }
}

float Canvas::scale() {
    const Vec2 screen = engine().device.screen;
    return std::sqrt(screen.x / REFERENCE.x) * std::sqrt(screen.y / REFERENCE.y);
}
float Canvas::unit() {
    const Camera* camera = Camera::main();
    return scale() * 2 * (camera ? camera->size : 5) / engine().device.screen.y;
}
Vec2 Canvas::size() { return engine().device.screen * (1 / scale()); }
Area Canvas::safe() {
    const Device& device = engine().device;
    if (device.safeSize == Vec2{}) return {size() * -.5f, size()};
    return {(device.safeFrom - device.screen * .5f) * (1 / scale()), device.safeSize * (1 / scale())};
}
bool Canvas::isRoot() const {
    for (const Object* above = object().parent(); above; above = above->parent())
        if (canvasOf(above)) return false;
    return true;
}

const Rect* Rect::of(const Object* object) { return partOf<Rect>(object, Component::RECT); }
Canvas* Rect::canvas() const {
    for (const Object* at = &object(); at; at = at->parent())
        if (const Canvas* canvas = canvasOf(at)) return const_cast<Canvas*>(canvas);
    return nullptr;
}

Rect::Frame Rect::frame() const {
    const Object* parent = object().parent();
    const Rect* outer = Rect::of(parent);
    if (!outer) return {};
    Area area = outer->area();
    if (const Grid* grid = partOf<Grid>(parent, Component::GRID)) {
        const Area cell = grid->cell(object());
        return {{{area.from.x + cell.from.x, area.from.y + area.size.y + cell.from.y}, cell.size}, true};
    }
    if (insideSafeArea) {
        const Object* root = parent;
        while (root->parent() && !(canvasOf(root) && canvasOf(root)->isRoot())) root = root->parent();
        const Affine back = parent->toWorld().inverse() * root->toWorld();
        const Area safe = Canvas::safe();
        const Vec2 half = Canvas::size() * .5f, end = area.from + area.size;
        const Vec2 low = back(safe.from), high = back(safe.from + safe.size), lowEdge = back(half * -1), highEdge = back(half);
        // No more than the cut-outs take: what slides in from beyond the edge brings its content along.
        const auto lost = [](float covered, float cutOut) { return std::clamp(covered, 0.f, std::max(cutOut, 0.f)); };
        area.from = area.from + Vec2{lost(low.x - area.from.x, low.x - lowEdge.x), lost(low.y - area.from.y, low.y - lowEdge.y)};
        area.size = end - Vec2{lost(end.x - high.x, highEdge.x - high.x), lost(end.y - high.y, highEdge.y - high.y)} - area.from;
    }
    return {area, false};
}

Vec2 Rect::size() const { // asks its parent, which asks its own
    const std::uint64_t now = Standstill::moment();
    if (now && now == moment) return sizeThen;
    moment = now;
    return sizeThen = measured();
}

Vec2 Rect::measured() const {
    if (const Canvas* own = canvasOf(&object()); own && own->isRoot()) return Canvas::size();
    const Frame frame = this->frame();
    if (frame.isPlaced) return frame.area.size;
    Vec2 size = frame.area.size * (anchorMax - anchorMin) + sizeDelta;
    if (const Grid* grid = partOf<Grid>(&object(), Component::GRID); grid && grid->fits) {
        const Vec2 needed = grid->needed();
        (grid->columns > 0 ? size.y : size.x) = grid->columns > 0 ? needed.y : needed.x;
    }
    return size;
}

Area Rect::area() const {
    const Vec2 all = size();
    return {pivot * all * -1, all};
}

void Rect::fill(float scale) {
    object().setLocalScale({scale, scale, 1});
    sizeDelta = frame().area.size * (anchorMax - anchorMin) * (1 / scale - 1);
}

Vec3 Rect::place() const {
    const Object* parent = object().parent();
    if (const Canvas* own = canvasOf(&object()); own && own->isRoot()) {
        const Camera* camera = Camera::main();
        const Vec3 eye = camera ? camera->object().position() : Vec3{};
        const Vec2 at = parent ? parent->toWorld().inverse()({eye.x, eye.y}) : Vec2{eye.x, eye.y};
        return {at.x, at.y, z};
    }
    const Frame frame = this->frame();
    if (frame.isPlaced) {
        const Vec2 at = frame.area.from + frame.area.size * pivot;
        return {at.x, at.y, z};
    }
    const Vec2 at = frame.area.from + frame.area.size * (anchorMin + (anchorMax - anchorMin) * pivot) + position;
    return {at.x, at.y, z};
}

void Rect::setPlace(Vec3 local) {
    const Vec3 now = place();
    position = position + Vec2{local.x - now.x, local.y - now.y};
    z = local.z;
}

float Rect::unit() const {
    const Canvas* own = canvasOf(&object());
    if (!own || !own->isRoot()) return 1;
    const Object* parent = object().parent();
    if (!parent) return Canvas::unit();
    const Affine outer = parent->toWorld();
    return Canvas::unit() / std::hypot(outer.xx, outer.xy);
}

namespace {
int standstills = 0;
std::uint64_t standstillsSoFar = 0;
}
Standstill::Standstill() {
    if (standstills++ == 0) ++standstillsSoFar;
}
Standstill::~Standstill() { --standstills; }
std::uint64_t Standstill::moment() { return standstills ? standstillsSoFar : 0; }

const Grid::Plan& Grid::plan() const {
    const std::uint64_t moment = Standstill::moment();
    if (moment && made.moment == moment) return made;
    made.moment = moment;
    made.last = 0;
    made.cells.clear();

    int count = 0;
    for (const Object* child : object().children()) count += child->isActiveItself();
    const int across = columns > 0 ? columns : std::max(count, 1);
    const auto height = [&](const Object& child) { // of its own
        const Rect* rect = cellSize.y > 0 ? nullptr : Rect::of(&child);
        const Grid* inner = rect ? partOf<Grid>(&child, Component::GRID) : nullptr;
        return inner && inner->fits ? inner->needed().y : rect ? rect->sizeDelta.y : cellSize.y;
    };
    int place = 0;
    float top = margin.y, high = 0, bottom = margin.y;
    std::size_t rowBegin = 0;
    const auto endRow = [&] {
        for (; rowBegin < made.cells.size(); ++rowBegin) {
            Area& area = made.cells[rowBegin].area;
            area.size.y = std::max(high, area.size.y);
            area.from.y = -top - area.size.y;
        }
    };
    for (const Object* child : object().children()) {
        if (place > 0 && place % across == 0 && made.cells.back().child->isActiveItself()) {
            endRow();
            top += high + gap.y;
            high = 0;
        }
        const int column = place % across, inRow = std::min(across, count - (place - column));
        const float own = height(*child), step = cellSize.x + gap.x;
        made.cells.push_back({child,
                              {{margin.x + static_cast<float>(column) * step, 0}, {cellSize.x, own}},
                              static_cast<float>(inRow) * step - gap.x});
        if (!child->isActiveItself()) continue;
        high = std::max(high, own);
        bottom = top + high;
        ++place;
    }
    endRow();
    const float columnsTaken = static_cast<float>(columns > 0 ? columns : count);
    made.needed = {columnsTaken * cellSize.x + std::max(0.f, columnsTaken - 1) * gap.x + 2 * margin.x, bottom + margin.y};
    return made;
}

Vec2 Grid::needed() const { return plan().needed; }

Area Grid::cell(const Object& child) const {
    const Plan& all = plan();
    const std::size_t count = all.cells.size();
    std::size_t at = made.last;
    for (std::size_t tries = 0; tries < count && all.cells[at].child != &child; ++tries) at = (at + 1) % count;
    made.last = at;
    Area area = all.cells[at].area;
    if (centred) area.from.x += (Rect::of(&object())->size().x - all.cells[at].rowWidth) / 2 - margin.x;
    return area;
}

void ClipArea::created() {
    if (shape && shape->baked && shape->baked->outline.empty())
        engine().log.error("Nothing can be cut to " + shape->name + ": art/pictures.txt gives it no outline");
}
