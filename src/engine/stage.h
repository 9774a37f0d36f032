// What is on stage, back to front: for drawing, and for touches without a screen too.
#pragma once

#include "drawing.h"

#include <algorithm>
#include <cstdint>
#include <span>
#include <vector>

class ClipArea;
class Collider;

struct Box { // upright, in the world
    Vec2 from, to;
    bool operator==(const Box&) const = default;
    bool has(Vec2 p) const { return p.x >= from.x && p.y >= from.y && p.x < to.x && p.y < to.y; }
    bool meets(const Box& other) const {
        return from.x < other.to.x && other.from.x < to.x && from.y < other.to.y && other.from.y < to.y;
    }
    void add(Vec2 p) {
        from = {std::min(from.x, p.x), std::min(from.y, p.y)};
        to = {std::max(to.x, p.x), std::max(to.y, p.y)};
    }
};

struct Clip { // what a clip area leaves of things in and below it
    const ClipArea* area;
    Box box;
    const Picture* shape = nullptr; // whose outline cuts them, too; it fills `shapeBox`
    Box shapeBox = {};
    bool operator==(const Clip&) const = default;
};
Box boxAround(const Affine& toWorld, Area area);
Box overlap(const Box& a, const Box& b);

struct Staged {
    const Graphic* graphic; // none: the group `group` draws here
    Affine toWorld;
    float alpha;
    std::int16_t clip;   // among clips(); -1: none
    std::uint16_t group; // that it belongs to, or that draws here
    bool isTouchable;
};

class Stage {
public:
    void look(); // walks the tree of active objects anew
    std::span<const Staged> all() const { return staged; }
    std::span<const std::uint32_t> backToFront() const { return sequence; } // places in all()
    std::span<const Clip> clips() const { return clipped; }
    bool isInside(int clip, Vec2 world) const { return clip < 0 || clipped[clip].box.has(world); }
    const Collider* colliderAt(Vec2 world) const;
private:
    struct Surroundings {
        Affine toWorld;
        float alpha = 1;
        std::int16_t clip = -1;
        std::uint16_t group = 0;
        bool isTouchable = true;
    };
    void walk(const Object& object, Surroundings around);
    void change(Surroundings& around, const Object& object);
    void list(const Object& object, const Surroundings& around);
    bool isNear(const Object& row, const Surroundings& around) const;
    void put(Staged one, std::uint16_t within, Layer layer, int order);
    std::uint16_t openGroup(const Surroundings& around, std::uint16_t within, Layer layer, int order);
    void sort();
    void unfold(std::uint16_t group);
    std::vector<Staged> staged;
    std::vector<std::uint64_t> keys, keysBefore, sorted; // group, layer, order, place in the tree
    std::vector<std::uint32_t> groupBegins, sequence;
    std::vector<Clip> clipped;
    std::vector<std::pair<const Collider*, int>> colliders; // with their clip
    std::uint16_t groups = 0;
};
