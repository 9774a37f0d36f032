// The tint of everything that a gem leaves behind: crumbs, flights, sparks.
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
