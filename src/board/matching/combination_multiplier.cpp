/*
 * Keeps a list of covered combinations, told apart by their cells, with a multiplier for each. The
 * multiplier must be applied before the entry is removed, as afterwards there is nothing left to
 * find.
 */
#include "board/matching/combination_multiplier.h"

#include "engine/services.h"

#include <algorithm>
#include <string>

namespace {

bool isWhollyCovered(const Combination& combination) {
    // A cell without a piece counts as uncovered.
    return std::ranges::all_of(combination.cellsForConvertation,
                               [](const Cell* cell) { return cell->entity && isHaveAnyModifier(*cell->entity); });
}

} // namespace

void CombinationMultiplier::checkMultiplierIncrementation(Combination combination) {
    if (!isWhollyCovered(combination)) return;
    if (const auto known = find(combination); known != remembered.end()) {
        // The number it was first remembered with stays as it was.
        known->combination.multiplier++;
        return;
    }
    combination.multiplier++;
    // Keeps two shapes from starting with the same number where one step is enough: if both come
    // in with 1, the first is remembered with 2 and the second with 3.
    if (std::ranges::count(remembered, combination.multiplier, &Remembered::firstMultiplier)) combination.multiplier++;
    remembered.push_back({combination.multiplier, std::move(combination)});
}

void CombinationMultiplier::tryToApplyMultiplierToCombination(Combination& combination) {
    const auto known = find(combination);
    if (known == remembered.end()) return;
    combination.multiplier = known->combination.multiplier;
    engine().log.info("CombinationMultiplier : apply multiplier " + std::to_string(combination.multiplier) + " for combination");
}

void CombinationMultiplier::checkAndRemoveCombinationFromMap(const Combination& combination) {
    const auto known = find(combination);
    // Stays remembered as long as every piece is covered.
    if (known == remembered.end() || isWhollyCovered(combination)) return;
    engine().log.info("CombinationMultiplier : remove combination from pool");
    remembered.erase(known);
}

std::vector<CombinationMultiplier::Remembered>::iterator CombinationMultiplier::find(const Combination& combination) {
    return std::ranges::find_if(remembered, [&](const Remembered& known) {
        const std::vector<Cell*>&cells = known.combination.cellsForConvertation, &asked = combination.cellsForConvertation;
        // With equal sizes and no cell listed twice, finding each cell in the other list proves
        // the sets equal, whatever their order.
        return cells.size() == asked.size() && // the cell for the special piece may have moved since
               std::ranges::all_of(cells, [&](const Cell* cell) { return std::ranges::find(asked, cell) != asked.end(); });
    });
}
