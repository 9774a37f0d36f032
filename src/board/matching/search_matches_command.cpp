/*
 * Runs the search for moves and chooses one hint for the player. If there are moves, the best of
 * them is the hint; if there are none, a pair of special pieces or a single one is looked for on
 * the board. The hint goes into the level's state and is also kept as previousHint, so that a
 * rainbow's partner can stay the same from one search to the next. The caller gets the result
 * through done, after both are stored.
 */
#include "board/matching/search_matches_command.h"

#include "board/model/common_use_methods.h"
#include "engine/services.h"

#include <algorithm>

namespace {

// A smaller number means a more powerful piece.
int priority(const Combination& combination) { return CommonUseMethods::convertTypeToPriority(combination.type); }

// Needs at least one cell. Rows 2, 3 and 4 give 3, and three cells in row 5 give 5; at equal
// priority the second move wins, as a larger y is lower on the board.
float meanRow(const Combination& combination) {
    float sum = 0;
    for (const Cell* cell : combination.cellsForConvertation) sum += static_cast<float>(cell->positionInModel.y);
    return sum / static_cast<float>(combination.cellsForConvertation.size());
}

// Of the most powerful moves the lowest on the board: what falls after it helps most.
const Combination& chooseSwap(const std::vector<Combination>& combinations) {
    // The list must not be empty, as the result is dereferenced at once; of full ties the first
    // move wins.
    return *std::ranges::min_element(combinations, [](const Combination& a, const Combination& b) {
        return priority(a) != priority(b) ? priority(a) < priority(b) : meanRow(a) > meanRow(b);
    });
}

bool isBareBonus(const Cell* cell) { return isFreeBonus(*cell) && !isBlockByCellModifier(*cell); }
bool isRainbow(const Cell* cell) { return isCurrentBonus(*cell->entity, BonusTypes::RAINBOW); }

// The gems that a rainbow can be swapped with.
std::vector<Cell*> findPartners(const Cell& rainbow) {
    std::vector<Cell*> partners;
    for (Cell* neighbour : rainbow.model->getNeighborCells(rainbow.positionInModel))
        if (isFreeGem(*neighbour) && !CommonUseMethods::isWallOnPath(rainbow, *neighbour)) partners.push_back(neighbour);
    return partners;
}

bool canBeUsed(const Cell& bonus) {
    // A rainbow beside nothing but a bomb fails here, yet chooseBonusHint can still find the pair
    // from the bomb's side.
    if (!isRainbow(&bonus) || !findPartners(bonus).empty()) return true;
    return std::ranges::any_of(bonus.model->getNeighborCells(bonus.positionInModel), [&](const Cell* neighbour) {
        return isBareBonus(neighbour) && isRainbow(neighbour) && !CommonUseMethods::isWallOnPath(bonus, *neighbour);
    });
}

} // namespace

void SearchMatchesCommand::execute(bool keepAllCombinations, Done done) {
    SearchMatchesReturnObject result;
    result.searchResult = matchSearcher.findAllPossiblesCombinationsOnField(keepAllCombinations);

    Combination& hint = attempt.level.hintCombination;
    hint = result.searchResult.empty() ? chooseBonusHint() : chooseSwap(result.searchResult);
    // True for a hint of special pieces as well, even though searchResult is empty then.
    result.isSucess = !hint.cellsForConvertation.empty();
    // Saved only now, because addPartner compares with the hint before this one.
    previousHint = hint;
    done(result);
}

// Two special pieces side by side, else the most powerful one. A MAX hint shows a piece to tap.
Combination SearchMatchesCommand::chooseBonusHint() const {
    std::vector<Cell*> usable;
    std::ranges::copy_if(attempt.board.getAllCells(), std::back_inserter(usable),
                         [](const Cell* cell) { return isBareBonus(cell) && canBeUsed(*cell); });
    Combination hint;
    // Without cells this counts as no hint, and execute reports no success.
    hint.type = BonusTypes::NONE;
    if (usable.empty()) return hint;

    for (Cell* bonus : usable)
        for (Cell* neighbour : bonus->model->getNeighborCells(bonus->positionInModel))
            if (isContainBonus(neighbour)) {
                // The type stays NONE for a pair; the cells alone tell of it.
                hint.cellToSwitch = bonus;
                hint.cellForConvertationInType = neighbour;
                hint.cellsForConvertation = {neighbour};
                return hint;
            }

    hint.type = BonusTypes::MAX;
    hint.cellsForConvertation = {*std::ranges::min_element(
        usable, {}, [](const Cell* cell) { return CommonUseMethods::convertTypeToPriority(cell->entity->bonusType()); })};
    if (isRainbow(hint.cellsForConvertation[0])) addPartner(hint, usable);
    return hint;
}

// A gem that the level collects, beside this rainbow or another one; else the gem shown last time, or any.
void SearchMatchesCommand::addPartner(Combination& hint, std::span<Cell* const> usableBonuses) const {
    const std::vector<GemColors> targetColors = attempt.board.targets.getColorTargetsIndexes();
    const auto isTarget = [&](const Cell* cell) {
        return std::ranges::find(targetColors, cell->entity->gemColor()) != targetColors.end();
    };
    for (Cell* rainbow : usableBonuses) { // the hinted one is the first of them
        if (!isRainbow(rainbow)) continue;
        const std::vector<Cell*> partners = findPartners(*rainbow);
        if (const auto partner = std::ranges::find_if(partners, isTarget); partner != partners.end()) {
            // This may replace the hinted rainbow by another one that has a wanted gem beside it.
            hint.cellsForConvertation = {rainbow, *partner};
            return;
        }
    }

    const std::vector<Cell*> partners = findPartners(*hint.cellsForConvertation[0]);
    if (partners.empty()) return;
    const std::vector<Cell*>& previous = previousHint.cellsForConvertation;
    // The size test guards previous[1], as a MAX hint may hold a single piece.
    const bool isShownAgain = previousHint.type == BonusTypes::MAX && previous.size() == 2 &&
                              std::ranges::find(partners, previous[1]) != partners.end();
    hint.cellsForConvertation.push_back(isShownAgain ? previous[1]
                                                     : partners[engine().random.whole(0, static_cast<int>(partners.size()))]);
}
