// The tint of everything that a gem leaves behind.
#pragma once

#include "board/model/types.h"
#include "engine/maths.h"

constexpr Colour gemColour(GemColors color) { // white for whatever has none
    switch (color) {
    case GemColors::RED: return {0.925f, 0.083f, 0.078f};
    case GemColors::YELLOW: return {1, 0.917f, 0.039f};
    case GemColors::BLUE: return {0.188f, 0.584f, 1};
    case GemColors::MAGENTA: return {0.631f, 0.458f, 1};
    case GemColors::GREEN: return {0.15f, 0.83f, 0.19f};
    case GemColors::PINK: return {0.992f, 0.337f, 0.8f};
    default: return {};
    }
}

struct Tones {
    Colour base, light;
};

constexpr Tones crumbTones(GemColors color) { // as the gems are painted
    switch (color) {
    case GemColors::RED: return {{0.941f, 0.157f, 0.184f}, {1, 0.400f, 0.314f}};
    case GemColors::YELLOW: return {{1, 0.761f, 0.110f}, {1, 0.890f, 0.329f}};
    case GemColors::BLUE: return {{0.110f, 0.510f, 0.941f}, {0.310f, 0.733f, 1}};
    case GemColors::MAGENTA: return {{0.549f, 0.290f, 0.957f}, {0.733f, 0.533f, 1}};
    case GemColors::GREEN: return {{0.231f, 0.682f, 0.173f}, {0.514f, 0.855f, 0.243f}};
    case GemColors::PINK: return {{1, 0.388f, 0.690f}, {1, 0.624f, 0.808f}};
    default: return {};
    }
}
