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
    // Adds what is left of a quad of one colour, in triangles.
    void cut(const PageVertex* quad, std::vector<PageVertex>& vertices, std::vector<std::uint32_t>& indices) const;
private:
    struct Rim { // the edge fades between the two
        Vec2 inner, outer;
    };
    Vec2 middle; // each point of the rim lies in plain sight of it
    std::vector<Rim> rim;
};
