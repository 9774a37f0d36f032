/*
 * Compares what the board should be worth, cell worth times countable cells, with what its moves
 * and special pieces bring, and keeps the difference as a lack. countFieldWorthData sets both
 * lacks anew, the two decreaseLackOfWorth take worth off them, and countAverageCellWorth spreads
 * what remains over the free cells.
 */
#include "board/refill/field_worth.h"

#include "board/model/combination.h"
#include "board/refill/combination_choice.h"

#include <algorithm>

namespace {

bool isWorthy(const LevelModel& model, const Cell& cell) {
    if (isBlockByCellModifier(cell) || isGemGenerationBlocker(cell)) return false;
    // An empty cell counts only before the field is created, while it is yet to be filled.
    if (!cell.entity) return !model.isFieldCreated;
    const Entity& entity = *cell.entity;
    if (!canBeMached(entity) || isCookie(entity) || isAdditionalMovesBonus(entity) || isIngredient(entity)) return false;
    return entity.is(EntityTypes::NONE) || isGem(entity) || !isBlockByModifiers(entity);
}

}

void GFF_FieldWorthData::countAverageCellWorth() {
    // A lack of 60 over 20 free cells gives 3. Too much worth makes the lack negative, and that
    // gives 0, as does a board without free cells, which would otherwise divide by zero.
    averageCellWorth = freeCellsCount > 0 && lackOfWorth > 0 ? lackOfWorth / static_cast<float>(freeCellsCount) : 0;
}

void GFF_FieldDataManager::countWorthyCellsAndFieldWorth(const LevelModel& model) {
    fieldData.worthyCellsCount =
        static_cast<int>(std::ranges::count_if(model.getAllCells(), [&](const Cell* cell) { return isWorthy(model, *cell); }));
    fieldData.fullFieldWorth = fieldData.currentCellWorth * static_cast<float>(fieldData.worthyCellsCount);
}

void GFF_FieldDataManager::countFieldWorthData(const LevelModel& model, std::span<const Combination> combinations,
                                               const PossibleCombinationChooseHelper& combinationWorth,
                                               const ReadyCombinationChooseHelper& readyBonusesWorth) {
    countWorthyCellsAndFieldWorth(model);
    fieldData.currentFieldWorth = 0;
    for (const Combination& combination : combinations) fieldData.currentFieldWorth += combinationWorth.worthOf(combination.type);

    float readyWorth = 0;
    for (const Cell* cell : model.getAllCells())
        if (isContainBonus(cell)) readyWorth += readyBonusesWorth.worthOf(cell->entity->bonusType());
    fieldData.currentFieldWorthIncludeReadyBonuses = readyWorth + fieldData.currentFieldWorth;

    // 50 cells worth 2 make 100; moves of 30 and special pieces of 25 leave lacks of 70 and 45.
    fieldData.lackOfWorth = fieldData.fullFieldWorth - fieldData.currentFieldWorth;
    fieldData.lackOfWorthIncludeReadyBonuses = fieldData.fullFieldWorth - fieldData.currentFieldWorthIncludeReadyBonuses;
}

void GFF_FieldDataManager::decreaseLackOfWorth(const PossiblePatternData& pattern) {
    fieldData.lackOfWorth -= pattern.patternWorth;
    fieldData.lackOfWorthIncludeReadyBonuses -= pattern.patternWorth;
    fieldData.freeCellsCount -= pattern.cellsInCombination;
}

// A special piece is not a move, so the lack that ignores ready pieces stays as it was, and so do
// the free cells.
void GFF_FieldDataManager::decreaseLackOfWorth(float bonusWorth) { fieldData.lackOfWorthIncludeReadyBonuses -= bonusWorth; }
