/*
 * Flattens the tree of active objects into a back-to-front drawing list on each look(). walk()
 * goes down the tree and hands the surroundings to the children by value, so siblings don't affect
 * each other; graphics and opened groups become entries in `staged`, with a 64-bit key at the same
 * index in `keys`. sort() orders the keys and unfold() turns them into `sequence`, putting a
 * group's contents where the group itself stands. Places, clip numbers and group numbers count
 * within one look() and mean nothing after the next.
 */
#include "stage.h"

#include "frame.h"
#include "layout.h"
#include "pages.h"
#include "pointer.h"

#include <algorithm>

namespace {
constexpr int GROUP_SHIFT = 52, LAYER_SHIFT = 49,
              ORDER_SHIFT = 29; // 12 bits of group, 3 of layer, 20 of order, 28 of place, 1: a group
constexpr int ORDER_MIDDLE = 1 << 19;
constexpr std::uint64_t PLACE_MASK = (1ull << ORDER_SHIFT) - 1;
constexpr std::uint16_t MOST_GROUPS = (1 << 12) - 1;
constexpr int FOR_ALL_BELOW = Component::CANVAS | Component::GROUP | Component::FADE | Component::CLIP;

// Packs what decides the drawing order into one number, the weightiest part on top, so comparing
// two keys compares group, layer, order and then place in the tree. An order of 0 is stored as
// 524288 and -1 as 524287, which keeps negative orders below positive ones; 600000 is clamped to
// 1048575, the same as 524287.
std::uint64_t keyOf(std::uint16_t group, Layer layer, int order, std::size_t place, bool isGroup) {
    const auto shifted = static_cast<std::uint64_t>(std::clamp(order + ORDER_MIDDLE, 0, 2 * ORDER_MIDDLE - 1));
    return std::uint64_t{group} << GROUP_SHIFT | static_cast<std::uint64_t>(layer) << LAYER_SHIFT | shifted << ORDER_SHIFT |
           place << 1 | (isGroup ? 1 : 0);
}
}

// Boxes that lie apart give one whose `from` exceeds its `to`, and has() is false there for every
// point.
Box overlap(const Box& a, const Box& b) {
    return {{std::max(a.from.x, b.from.x), std::max(a.from.y, b.from.y)}, {std::min(a.to.x, b.to.x), std::min(a.to.y, b.to.y)}};
}

Box boxAround(const Affine& toWorld, Area area) {
    const Vec2 first = toWorld(area.from), across = toWorld.turn({area.size.x, 0}), up = toWorld.turn({0, area.size.y});
    Box box{first, first};
    box.add(first + across);
    box.add(first + up);
    box.add(first + across + up);
    return box;
}

void Stage::look() {
    const Standstill still;
    staged.clear();
    keys.clear();
    clipped.clear();
    colliders.clear();
    groups = 0;
    for (const Object* object : scene::tops()) walk(*object, {});
    sort();
}

void Stage::put(Staged one, std::uint16_t within, Layer layer, int order) {
    keys.push_back(keyOf(within, layer, order, staged.size(), !one.graphic));
    staged.push_back(one);
}

// The new entry is sorted inside `within`, while its `group` holds the number its contents will
// use. Once the numbers run out, the contents go straight into `within`.
std::uint16_t Stage::openGroup(const Surroundings& around, std::uint16_t within, Layer layer, int order) {
    if (groups == MOST_GROUPS) return within;
    ++groups;
    put({nullptr, {}, 1, around.clip, groups, false}, within, layer, order);
    return groups;
}

void Stage::walk(const Object& object, Surroundings around) {
    if (!object.isActiveItself()) return;
    around.toWorld = around.toWorld * object.toParent();
    // Comes before list(), so a fade or clip area acts on the graphics of its own object too.
    if (object.hasParts(FOR_ALL_BELOW)) change(around, object);
    if (object.hasParts(Component::GRAPHIC | Component::COLLIDER)) list(object, around);
    const bool isLongList = around.clip >= 0 && object.hasParts(Component::GRID);
    for (const Object* child : object.children())
        if (!isLongList || isNear(*child, around)) walk(*child, around);
}

void Stage::change(Surroundings& around, const Object& object) { // for everything in and below it
    for (const auto& component : object.components()) {
        if (!(component->parts & FOR_ALL_BELOW) || !component->isActive()) continue;
        if (component->parts & Component::CANVAS) {
            const auto& canvas = static_cast<const Canvas&>(*component);
            // A canvas is sorted in group 0 however deep it lies; a sorting group stays within the
            // group around it.
            around.group = openGroup(around, 0, canvas.layer, canvas.order);
        } else if (component->parts & Component::GROUP) {
            const auto& group = static_cast<const SortingGroup&>(*component);
            around.group = openGroup(around, around.group, group.layer, group.order);
        } else if (component->parts & Component::FADE) {
            const auto& fade = static_cast<const Fade&>(*component);
            around.alpha *= fade.alpha;
            around.isTouchable &= fade.catchesTouches;
            if (fade.size != 1 || fade.shift != Vec2{})
                around.toWorld = around.toWorld * Affine{fade.size, 0, 0, fade.size, fade.shift};
        } else if (const Rect* rect = Rect::of(&object)) {
            const auto& area = static_cast<const ClipArea&>(*component);
            Clip clip{&area, boxAround(around.toWorld, rect->area())};
            if (area.shape && area.shape->baked && !area.shape->baked->outline.empty())
                clip.shape = area.shape, clip.shapeBox = clip.box;
            if (around.clip >= 0) {
                const Clip& outer = clipped[around.clip];
                clip.box = overlap(clip.box, outer.box);
                if (!clip.shape) clip.shape = outer.shape, clip.shapeBox = outer.shapeBox; // the innermost one counts
            }
            clipped.push_back(clip);
            around.clip = static_cast<std::int16_t>(clipped.size() - 1);
        }
    }
}

void Stage::list(const Object& object, const Surroundings& around) {
    const bool canBeHit = !around.toWorld.isFlat(); // or it would take every touch on the screen
    for (const auto& component : object.components()) {
        if (component->parts & Component::GRAPHIC && component->isActive()) {
            const auto& graphic = static_cast<const Graphic&>(*component);
            const bool isTouchable = canBeHit && around.isTouchable && graphic.catchesTouches;
            put({&graphic, around.toWorld, around.alpha, around.clip, around.group, isTouchable}, around.group, graphic.layer,
                graphic.order);
        } else if (component->parts & Component::COLLIDER && component->isActive() && canBeHit) {
            colliders.emplace_back(static_cast<const Collider*>(component.get()), around.clip);
        }
    }
}

bool Stage::isNear(const Object& row, const Surroundings& around) const { // to what its list shows
    const Rect* rect = Rect::of(&row);
    if (!rect) return true;
    const Area area = rect->area();
    // The row counts as three times its size: one at 0 to 40 is tested as -40 to 80, so rows just
    // out of view are listed already.
    return boxAround(around.toWorld * row.toParent(), {area.from - area.size, area.size * 3}).meets(clipped[around.clip].box);
}

void Stage::sort() {
    // Keys hold no positions or alphas, so things can move or fade and `sequence` still holds.
    if (keys == keysBefore) return; // the same things in the same order as in the last frame
    keysBefore = keys;
    sorted = keys;
    std::sort(sorted.begin(), sorted.end());
    groupBegins.assign(groups + 2u, static_cast<std::uint32_t>(sorted.size()));
    // Going backwards, the last write for a group is its first index. Sorted groups 0, 0, 1 give
    // begins 0, 2, 3; a group with nothing in it keeps the end.
    for (std::size_t i = sorted.size(); i-- > 0;) groupBegins[sorted[i] >> GROUP_SHIFT] = static_cast<std::uint32_t>(i);
    sequence.clear();
    unfold(0);
}

// The recursion ends because a group is listed within one of a lower number.
void Stage::unfold(std::uint16_t group) {
    for (std::size_t i = groupBegins[group]; i < sorted.size() && sorted[i] >> GROUP_SHIFT == group; ++i) {
        const auto place = static_cast<std::uint32_t>((sorted[i] & PLACE_MASK) >> 1);
        if (staged[place].graphic)
            sequence.push_back(place);
        else
            unfold(staged[place].group);
    }
}

// Goes from the last collider in the tree back to the first, so later ones win; layers and orders
// play no part.
const Collider* Stage::colliderAt(Vec2 world) const {
    for (auto it = colliders.rbegin(); it != colliders.rend(); ++it)
        if (isInside(it->second, world) && it->first->has(world)) return it->first;
    return nullptr;
}
