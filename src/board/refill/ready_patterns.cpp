#include "board/refill/ready_patterns.h"

namespace {
constexpr auto READY_PATTERNS = [] {
    using enum BonusTypes;
    using enum Directions;
    // clang-format off
    return std::to_array<ReadyCombination>({
        {ROCKET_H, 0, DOWN, {{0, 1}, {0, 2}, {0, 3}}},
        {ROCKET_H, 0, LEFT, {{-1, 0}, {-2, 0}, {-3, 0}}},
        {ROCKET_H, 0, UP, {{0, -1}, {0, -2}, {0, -3}}},
        {ROCKET_H, 0, RIGHT, {{1, 0}, {2, 0}, {3, 0}}},
        {ROCKET_H, 1, DOWN, {{0, 1}, {0, 2}, {0, -1}}},
        {ROCKET_H, 1, LEFT, {{-1, 0}, {-2, 0}, {1, 0}}},
        {ROCKET_H, 1, UP, {{0, -1}, {0, -2}, {0, 1}}},
        {ROCKET_H, 1, RIGHT, {{1, 0}, {2, 0}, {-1, 0}}},
        {BOMB, 0, DOWN, {{0, 1}, {0, -1}, {1, 0}, {-1, 0}}},
        {BOMB, 1, DOWN, {{0, 1}, {1, 1}, {-1, 1}, {0, 2}}},
        {BOMB, 1, LEFT, {{-1, 0}, {-1, 1}, {-1, -1}, {-2, 0}}},
        {BOMB, 1, UP, {{0, -1}, {-1, -1}, {1, -1}, {0, -2}}},
        {BOMB, 1, RIGHT, {{1, 0}, {1, -1}, {1, 1}, {2, 0}}},
        {BOMB, 2, DOWN, {{1, 0}, {2, 0}, {1, -1}, {1, -2}}},
        {BOMB, 2, LEFT, {{0, -1}, {0, -2}, {-1, -1}, {-2, -1}}},
        {BOMB, 2, UP, {{-1, 0}, {-2, 0}, {-1, 1}, {-1, 2}}},
        {BOMB, 2, RIGHT, {{0, 1}, {0, 2}, {1, 1}, {2, 1}}},
        {BOMB, 3, DOWN, {{-1, 0}, {-2, 0}, {-1, -1}, {-1, -2}}},
        {BOMB, 3, LEFT, {{0, 1}, {0, 2}, {-1, 1}, {-2, 1}}},
        {BOMB, 3, UP, {{1, 0}, {2, 0}, {1, 1}, {1, 2}}},
        {BOMB, 3, RIGHT, {{0, -1}, {0, -2}, {1, -1}, {2, -1}}},
        {BOMB, 4, DOWN, {{-1, 0}, {1, 0}, {0, -1}, {0, -2}}},
        {BOMB, 4, LEFT, {{0, 1}, {0, -1}, {-1, 0}, {-2, 0}}},
        {BOMB, 4, UP, {{1, 0}, {-1, 0}, {0, 1}, {0, 2}}},
        {BOMB, 4, RIGHT, {{0, -1}, {0, 1}, {1, 0}, {2, 0}}},
        {BOMB, 5, DOWN, {{0, -1}, {0, 1}, {1, -1}, {-1, -1}}},
        {BOMB, 5, LEFT, {{-1, 0}, {1, 0}, {1, -1}, {1, 1}}},
        {BOMB, 5, UP, {{0, 1}, {0, -1}, {-1, 1}, {1, 1}}},
        {BOMB, 5, RIGHT, {{1, 0}, {-1, 0}, {-1, -1}, {-1, 1}}},
        {BOMB, 6, DOWN, {{0, 1}, {0, 2}, {1, 2}, {-1, 2}}},
        {BOMB, 6, LEFT, {{1, 0}, {2, 0}, {2, -1}, {2, 1}}},
        {BOMB, 6, UP, {{0, -1}, {0, -2}, {-1, -2}, {1, -2}}},
        {BOMB, 6, RIGHT, {{-1, 0}, {-2, 0}, {-2, -1}, {-2, 1}}},
        {BOMB, 7, DOWN, {{0, -1}, {0, -2}, {1, -2}, {2, -2}}},
        {BOMB, 7, LEFT, {{1, 0}, {2, 0}, {2, 1}, {2, 2}}},
        {BOMB, 7, UP, {{0, 1}, {0, 2}, {-1, 2}, {-2, 2}}},
        {BOMB, 7, RIGHT, {{-1, 0}, {-2, 0}, {-2, -1}, {-2, -2}}},
        {BOMB, 8, DOWN, {{-1, 0}, {-2, 0}, {-2, 1}, {-2, 2}}},
        {BOMB, 8, LEFT, {{0, -1}, {0, -2}, {-1, -2}, {-2, -2}}},
        {BOMB, 8, UP, {{1, 0}, {2, 0}, {2, -1}, {2, -2}}},
        {BOMB, 8, RIGHT, {{0, 1}, {0, 2}, {1, 2}, {2, 2}}},
        {BOMB, 9, DOWN, {{0, 1}, {0, -1}, {1, -1}, {2, -1}}},
        {BOMB, 9, LEFT, {{-1, 0}, {1, 0}, {1, 1}, {1, 2}}},
        {BOMB, 9, UP, {{0, -1}, {0, 1}, {-1, 1}, {-2, 1}}},
        {BOMB, 9, RIGHT, {{1, 0}, {-1, 0}, {-1, -1}, {-1, -2}}},
        {BOMB, 10, DOWN, {{1, 0}, {-1, 0}, {-1, 1}, {-1, 2}}},
        {BOMB, 10, LEFT, {{0, 1}, {0, -1}, {-1, -1}, {-2, -1}}},
        {BOMB, 10, UP, {{-1, 0}, {1, 0}, {1, -1}, {1, -2}}},
        {BOMB, 10, RIGHT, {{0, -1}, {0, 1}, {1, 1}, {2, 1}}},
        {BOMB, 11, DOWN, {{1, 0}, {2, 0}, {0, 1}, {0, 2}}},
        {BOMB, 11, LEFT, {{-1, 0}, {-2, 0}, {0, 1}, {0, 2}}},
        {BOMB, 11, UP, {{-1, 0}, {-2, 0}, {0, -1}, {0, -2}}},
        {BOMB, 11, RIGHT, {{1, 0}, {2, 0}, {0, -1}, {0, -2}}},
        {GLIDER, 0, DOWN, {{1, 0}, {0, 1}, {1, 1}}},
        {GLIDER, 0, LEFT, {{-1, 0}, {0, 1}, {-1, 1}}},
        {GLIDER, 0, UP, {{-1, 0}, {0, -1}, {-1, -1}}},
        {GLIDER, 0, RIGHT, {{0, -1}, {1, 0}, {1, -1}}},
    });
    // clang-format on
}();
}

std::span<const ReadyCombination> ReadyPatternsHolder::getCopyOfAllPatterns() { return READY_PATTERNS; }

const ReadyCombination* ReadyPatternsHolder::getCombinationPattern(BonusTypes type, int pattern, Directions direction) {
    const auto found = std::ranges::find_if(READY_PATTERNS, [&](const ReadyCombination& candidate) {
        return candidate.type == type && candidate.pattern == pattern && candidate.direction == direction;
    });
    return found == READY_PATTERNS.end() ? nullptr : &*found;
}

int ReadyPatternsHolder::getNeededPatternCombinationsCount(BonusTypes type) {
    int count = 0;
    for (const ReadyCombination& candidate : READY_PATTERNS)
        if (candidate.type == type) count = candidate.pattern + 1;
    return count;
}
