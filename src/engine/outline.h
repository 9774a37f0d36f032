// Cuts what is drawn to the outline of a picture, with a soft edge. Everything in pixels of the screen.
#pragma once

#include "stage.h"

#include <cstdint>
#include <vector>

struct PageVertex { // as SDL takes them
    Vec2 at;
    std::uint8_t colour[4]; // multiplied by alpha
    Vec2 on;                // the page, in shares of its size
    bool operator==(const PageVertex&) const = default;
};

class Outline {
public:
    Outline(const Picture& picture, Box box); // that the picture would fill
    // Adds what is left of a quad, in triangles.
    void cut(const PageVertex* quad, std::vector<PageVertex>& vertices, std::vector<std::uint32_t>& indices) const;
private:
    struct Line { // what lies on its side counts
        Vec2 from, inwards;
        float distance(Vec2 p) const { return (p.x - from.x) * inwards.x + (p.y - from.y) * inwards.y; }
    };
    struct Wedge { // from the middle to two neighbouring points
        Line left, right, rim;
    };
    std::vector<Wedge> wedges;
};
