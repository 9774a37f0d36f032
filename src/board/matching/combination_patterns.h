// The shapes that regions of one colour are fitted to, in the order in which they are tried.
#pragma once

#include "board/matching/offsets.h"

struct CombinationPattern {
    BonusTypes type;     // what the shape turns into
    GridPosition size;   // of its box
    int specialPosition; // which of its cells becomes the special piece; -1: none
    Offsets cells;       // from the top left of the box, in the order in which they enter a combination
};

inline constexpr auto PATTERNS_OF_COMBINATIONS = [] {
    using enum BonusTypes;
    // clang-format off
    return std::to_array<CombinationPattern>({
        {SIMPLE, {3, 1}, -1, {{0, 0}, {1, 0}, {2, 0}}},
        {SIMPLE, {1, 3}, -1, {{0, 0}, {0, 1}, {0, 2}}},
        {SIMPLE, {3, 3}, -1, {{1, 0}, {0, 1}, {1, 1}, {2, 1}, {1, 2}}},
        {ROCKET_V, {4, 1}, 1, {{0, 0}, {1, 0}, {2, 0}, {3, 0}}},
        {ROCKET_H, {1, 4}, 1, {{0, 0}, {0, 1}, {0, 2}, {0, 3}}},
        {RAINBOW, {5, 1}, 2, {{0, 0}, {1, 0}, {2, 0}, {3, 0}, {4, 0}}},
        {RAINBOW, {1, 5}, 2, {{0, 0}, {0, 1}, {0, 2}, {0, 3}, {0, 4}}},
        {BOMB, {3, 3}, 1, {{0, 0}, {1, 0}, {2, 0}, {1, 1}, {1, 2}}},
        {BOMB, {3, 3}, 2, {{1, 0}, {1, 1}, {1, 2}, {0, 2}, {2, 2}}},
        {BOMB, {3, 3}, 1, {{0, 0}, {0, 1}, {0, 2}, {1, 1}, {2, 1}}},
        {BOMB, {3, 3}, 2, {{0, 1}, {1, 1}, {2, 1}, {2, 0}, {2, 2}}},
        {BOMB, {3, 3}, 0, {{0, 0}, {0, 1}, {0, 2}, {1, 0}, {2, 0}}},
        {BOMB, {3, 3}, 2, {{2, 0}, {2, 1}, {2, 2}, {1, 2}, {0, 2}}},
        {BOMB, {3, 3}, 2, {{0, 0}, {0, 1}, {0, 2}, {1, 2}, {2, 2}}},
        {BOMB, {3, 3}, 2, {{0, 0}, {1, 0}, {2, 0}, {2, 1}, {2, 2}}},
        {BOMB, {3, 3}, 1, {{0, 1}, {1, 0}, {1, 1}, {1, 2}, {2, 1}}},
        {GLIDER, {3, 2}, 1, {{0, 0}, {1, 0}, {2, 0}, {0, 1}, {1, 1}}},
        {GLIDER, {3, 2}, 1, {{0, 0}, {1, 0}, {2, 0}, {1, 1}, {2, 1}}},
        {GLIDER, {3, 2}, 1, {{0, 0}, {1, 0}, {0, 1}, {1, 1}, {2, 1}}},
        {GLIDER, {3, 2}, 0, {{1, 0}, {2, 0}, {0, 1}, {1, 1}, {2, 1}}},
        {GLIDER, {2, 3}, 2, {{1, 0}, {0, 1}, {1, 1}, {0, 2}, {1, 2}}},
        {GLIDER, {2, 3}, 1, {{0, 0}, {0, 1}, {1, 1}, {0, 2}, {1, 2}}},
        {GLIDER, {2, 3}, 3, {{0, 0}, {1, 0}, {0, 1}, {1, 1}, {1, 2}}},
        {GLIDER, {2, 3}, 2, {{0, 0}, {1, 0}, {0, 1}, {1, 1}, {0, 2}}},
        {GLIDER, {2, 2}, 0, {{0, 0}, {1, 0}, {0, 1}, {1, 1}}},
    });
    // clang-format on
}();
