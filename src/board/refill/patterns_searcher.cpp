#include "board/refill/patterns_searcher.h"

#include <numeric>

void PatternsSearcher::start(int patternsCount) {
    rndPossiblePatterns.resize(patternsCount);
    std::iota(rndPossiblePatterns.begin(), rndPossiblePatterns.end(), 0);
    startWithAnyPattern();
}

void PatternsSearcher::startWithAnyPattern() {
    currRandomPatternIndex = anyOf(rndPossiblePatterns);
    rndPossibleDirections = {Directions::LEFT, Directions::RIGHT, Directions::UP, Directions::DOWN};
    currRandomDirection = anyOf(rndPossibleDirections);
}

bool PatternsSearcher::setupNextRandomCombination() {
    std::erase(rndPossibleDirections, currRandomDirection);
    if (!rndPossibleDirections.empty()) {
        currRandomDirection = anyOf(rndPossibleDirections);
        return true;
    }
    std::erase(rndPossiblePatterns, currRandomPatternIndex);
    if (rndPossiblePatterns.empty()) return false;
    startWithAnyPattern();
    return true;
}
