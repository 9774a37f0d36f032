/*
 * Fits the table of shapes to each region and builds one combination from the places where shapes
 * lie. fitPatterns refills the shared list fits and selectCombinationByHighPriority reads it, so
 * they must run in that order on the same region, and the list must not be empty. A lower priority
 * number means a stronger combination throughout. Settling moves that overlap is static and
 * doesn't touch fits.
 */
#include "board/matching/combination_comparer.h"

#include "board/matching/combination_patterns.h"
#include "board/model/common_use_methods.h"

#include <algorithm>

namespace {

// A cell without a piece can't fall, but a lock for matching still counts against it.
bool isReadyToMatch(const Combination& combination) {
    return std::ranges::none_of(combination.cellsForConvertation, [](const Cell* cell) {
        return (cell->entity && cell->entity->behaveComponent.isFalling()) || getBlockStatus(*cell, BlockPurpose::MATCHING);
    });
}

int priority(const Combination& combination) { return CommonUseMethods::convertTypeToPriority(combination.type); }

// Possible moves rank a little finer than matches: the fullest shapes come first, and a rainbow that lies.
int handicap(const Combination& move) {
    switch (move.type) {
    // A square of four gets 1 and a glider of five cells 0, so the square loses at equal priority.
    case BonusTypes::GLIDER: return move.cellsForConvertation.size() != 5;
    case BonusTypes::BOMB: return move.cellsForConvertation.size() != 6;
    case BonusTypes::RAINBOW: return move.isVertical();
    default: return 0;
    }
}

} // namespace

std::vector<Combination>
CombinationComparer::compareAndNormalizeRawCombination(std::span<const RawCombination> rawCombinationsPool) {
    std::vector<Combination> result;
    for (const RawCombination& region : rawCombinationsPool) {
        fitPatterns(region);
        if (fits.empty()) continue;
        Combination combination = selectCombinationByHighPriority(region);
        // Only the chosen cells are asked: a falling piece that no shape covers spoils nothing.
        if (!isReadyToMatch(combination)) continue;
        // Inserting at the upper bound keeps the list sorted and leaves equals in the order of the
        // pool.
        result.insert(std::ranges::upper_bound(result, priority(combination), {}, priority), std::move(combination));
    }
    return result;
}

bool CombinationComparer::isMatch(const RawCombination& region) {
    fitPatterns(region);
    return !fits.empty();
}

std::vector<Cell*> CombinationComparer::findMatchedCells(const RawCombination& region) {
    // The condition fills fits before the selection reads it.
    return isMatch(region) ? selectCombinationByHighPriority(region).cellsForConvertation : std::vector<Cell*>();
}

void CombinationComparer::fitPatterns(const RawCombination& region) {
    fits.clear();
    for (const CombinationPattern& pattern : PATTERNS_OF_COMBINATIONS) {
        // The last place where the box still fits: a 4 by 3 region leaves {1, 2} for a 3 by 1
        // shape, thus six places. A box larger than the region gives a negative number, and the
        // loops don't run.
        const GridPosition room = region.matrixSize - pattern.size;
        for (GridPosition at; at.x <= room.x; at.x++)
            for (at.y = 0; at.y <= room.y; at.y++)
                if (std::ranges::all_of(pattern.cells,
                                        [&](GridPosition cell) { return region.at(at.x + cell.x, at.y + cell.y); }))
                    fits.push_back({&pattern, at});
    }
}

// The strongest shape gives the combination its kind and its first cells; those of all other shapes follow.
Combination CombinationComparer::selectCombinationByHighPriority(const RawCombination& region) const {
    // Among equal priorities the first fit wins, so the order of the table decides, then the
    // leftmost place.
    const Fit best = *std::ranges::min_element(
        fits, {}, [](const Fit& fit) { return CommonUseMethods::convertTypeToPriority(fit.pattern->type); });

    Combination combination;
    combination.type = best.pattern->type;
    combination.combinationColor = region.combinationColor;
    combination.cellsForConvertation.reserve(region.tempCells.size());
    const auto addCells = [&](const Fit& fit) {
        for (const GridPosition offset : fit.pattern->cells) {
            Cell* cell = region.at(fit.at.x + offset.x, fit.at.y + offset.y);
            if (std::ranges::find(combination.cellsForConvertation, cell) == combination.cellsForConvertation.end())
                combination.cellsForConvertation.push_back(cell);
        }
    };
    addCells(best);
    // The best shape went into an empty list, so positions in the pattern hold here too: for a row
    // of five, 2 is the middle cell.
    if (best.pattern->specialPosition >= 0)
        combination.cellForConvertationInType = combination.cellsForConvertation[best.pattern->specialPosition];
    std::ranges::for_each(fits, addCells);
    return combination;
}

void CombinationComparer::removeCombinationsWithSameCells(std::vector<Combination>& combinations) {
    std::vector<Combination> kept;
    kept.reserve(combinations.size());
    const auto findNearestWith = [&](const Cell* cell) {
        return std::find_if(kept.rbegin(), kept.rend(), [&](const Combination& earlier) {
            return std::ranges::find(earlier.cellsForConvertation, cell) != earlier.cellsForConvertation.end();
        });
    };
    for (Combination& combination : combinations) {
        auto rival = kept.rend();
        for (const Cell* cell : combination.cellsForConvertation)
            if (rival = findNearestWith(cell); rival != kept.rend()) break;
        if (rival != kept.rend()) {
            // At equal sums the earlier move stays.
            if (priority(combination) + handicap(combination) >= priority(*rival) + handicap(*rival)) continue;
            // The base of a reverse iterator lies one past its element, hence the step before the
            // erasure.
            kept.erase(std::next(rival).base());
        }
        kept.push_back(std::move(combination));
    }
    combinations.assign(std::make_move_iterator(kept.rbegin()), std::make_move_iterator(kept.rend()));
}
