// Walks over the patterns of one kind by chance: each direction of one of them, then another.
#pragma once

#include "board/model/types.h"
#include "board/refill/chance.h"

class PatternsSearcher {
public:
    void start(int patternsCount); // there must be some
    int pattern() const { return currRandomPatternIndex; }
    Directions direction() const { return currRandomDirection; }
    bool setupNextRandomCombination(); // false: all have been tried

private:
    void startWithAnyPattern();
    std::vector<int> rndPossiblePatterns; // still to be tried
    std::vector<Directions> rndPossibleDirections;
    int currRandomPatternIndex = 0;
    Directions currRandomDirection = Directions::LEFT;
};
