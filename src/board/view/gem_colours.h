// The hues of a gem, a row for each.
#pragma once

#include "board/model/types.h"
#include "engine/maths.h"

struct Tones {
    Colour base, light;
};

struct GemHues {           // white for whatever has no colour
    Colour trail;          // of everything that it leaves behind
    Tones crumbs;          // as the gem is painted
    Colour paint{1, 0, 0}; // on what asks for its colour
};

constexpr GemHues huesOf(GemColors color) {
    switch (color) {
    case GemColors::RED:
        return {{0.925f, 0.083f, 0.078f}, {{0.941f, 0.157f, 0.184f}, {1, 0.400f, 0.314f}}, {0.941f, 0.22f, 0.235f}};
    case GemColors::YELLOW: return {{1, 0.917f, 0.039f}, {{1, 0.761f, 0.110f}, {1, 0.890f, 0.329f}}, {1, 0.784f, 0.133f}};
    case GemColors::BLUE: return {{0.188f, 0.584f, 1}, {{0.110f, 0.510f, 0.941f}, {0.310f, 0.733f, 1}}, {0.184f, 0.588f, 1}};
    case GemColors::MAGENTA: return {{0.631f, 0.458f, 1}, {{0.549f, 0.290f, 0.957f}, {0.733f, 0.533f, 1}}, {0.604f, 0.361f, 1}};
    case GemColors::GREEN:
        return {{0.15f, 0.83f, 0.19f}, {{0.231f, 0.682f, 0.173f}, {0.514f, 0.855f, 0.243f}}, {0.275f, 0.745f, 0.196f}};
    case GemColors::PINK: return {{0.992f, 0.337f, 0.8f}, {{1, 0.388f, 0.690f}, {1, 0.624f, 0.808f}}, {1, 0.455f, 0.737f}};
    case GemColors::NONE:
    case GemColors::MULTICOLOR:
    case GemColors::MAX: break;
    }
    return {};
}
