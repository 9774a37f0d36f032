// Tells what each region of one colour is worth: a plain match, a special piece, or nothing.
#pragma once

#include "board/component.h"
#include "board/model/combination.h"

#include <span>
#include <vector>

struct CombinationPattern;

class CombinationComparer : public BaseComponent {
public:
    using BaseComponent::BaseComponent;
    // At most one combination a region, the strongest first. Falling pieces and cells locked for matching spoil theirs.
    std::vector<Combination> compareAndNormalizeRawCombination(std::span<const RawCombination> rawCombinationsPool);

    // Whether a shape lies in the region at all, and where, whatever falls or is locked there.
    bool isMatch(const RawCombination& region);
    std::vector<Cell*> findMatchedCells(const RawCombination& region);

    // Of possible moves that share a cell the earlier stays, unless the later is stronger. The order is reversed.
    static void removeCombinationsWithSameCells(std::vector<Combination>& combinations);

private:
    struct Fit { // a shape that lies in the region at that place
        const CombinationPattern* pattern;
        GridPosition at;
    };
    void fitPatterns(const RawCombination& region);
    Combination selectCombinationByHighPriority(const RawCombination& region) const;

    std::vector<Fit> fits; // of the region at hand
};
