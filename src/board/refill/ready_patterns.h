// Groups of one colour that match as they lie: lines of four, crosses and corners of five, squares.
#pragma once

#include "board/matching/offsets.h"

#include <span>

struct ReadyCombination {
    BonusTypes type; // what it makes; lines of both ways stand under ROCKET_H
    int pattern;
    Directions direction; // how the pattern is turned
    Offsets neighbors;    // all cells but the first, seen from that
};

struct ReadyPatternsHolder {
    static std::span<const ReadyCombination> getCopyOfAllPatterns(); // rockets, bombs, gliders, in the order they are tried
    static const ReadyCombination* getCombinationPattern(BonusTypes type, int pattern, Directions direction); // or none
    static int getNeededPatternCombinationsCount(BonusTypes type);
};
