/*
 * Settles once, at construction, which cells are exits, and collects the ingredients found there
 * at each fall check. On a board with catch cells an ingredient must first be marked as caught, by
 * the fall check itself or by a swap onto such a cell. The mark is kept on the piece and not on
 * the cell, so it goes where the piece goes.
 */
#include "board/obstacles/ingredients_fall_checker.h"

#include "core/sound_manager.h"

#include <algorithm>

namespace {
bool isCatcher(const Cell& cell) { return isContainModifier(cell, CellModifierTypes::INGREDIENT_CATCH); }
bool hasCatchers(const LevelModel& model) {
    return std::ranges::any_of(model.getAllCells(), [](const Cell* cell) { return isCatcher(*cell); });
}
bool collectsIngredients(const LevelModel& model) {
    return model.targets.hasTarget(Target::CollectTypes::INGREDIENT_1) ||
           model.targets.hasTarget(Target::CollectTypes::INGREDIENT_2);
}
}

IngredientsFallCheckerComponent::IngredientsFallCheckerComponent(LevelModel& board) : BaseComponent(board) {
    isActing = collectsIngredients(*model);
    usesCatchers = hasCatchers(*model);
    // With catchers every cell is searched, since a marked piece may have moved off the catcher
    // before the next check.
    exits = usesCatchers ? model->getAllCells() : GameFieldCalculationsHelper::getLowestCells(*model);
}

void IngredientsFallCheckerComponent::checkIngredientsFall() {
    if (!isActing) return;
    for (Cell* cell : exits) {
        // An ingredient that still carries a modifier of its own has to wait, even on an exit.
        if (!isContainIngredient(cell) || isHaveAnyModifier(*cell->entity)) continue;
        if (isContainModifier(*cell, CellModifierTypes::PORTAL)) continue;
        // A caught one is collected wherever it has been taken since.
        bool& isCaught = cell->entity->behaveComponent.isCatchedByIngredientCatcher;
        // Without catchers, standing on one of the exits is enough. With them, a mark set earlier
        // is kept, because |= never clears it.
        isCaught |= !usesCatchers || isCatcher(*cell);
        if (isCaught) collectIngredient(*cell);
    }
}

void IngredientsFallCheckerComponent::checkIngredientsAfterSwitch(std::span<Cell* const> cells) {
    if (!isActing || !usesCatchers) return;
    for (Cell* cell : cells)
        if (isContainIngredient(cell) && isCatcher(*cell)) cell->entity->behaveComponent.isCatchedByIngredientCatcher = true;
}

void IngredientsFallCheckerComponent::collectIngredient(Cell& cell) {
    model->collectIngredient(cell);
    SoundManager::play(SoundKeys::INGREDIENT_DESTROY);
}

std::vector<Cell*> GameFieldCalculationsHelper::getLowestCells(const LevelModel& model) {
    std::vector<Cell*> lowest;
    for (Cell* cell : model.getAllCells()) {
        // A later cell of the same column replaces the one before, which relies on getAllCells
        // giving each column in one run from top to bottom. Columns 0, 0, 1 leave the second and
        // the third cell.
        if (!lowest.empty() && lowest.back()->positionInModel.x == cell->positionInModel.x) lowest.pop_back();
        lowest.push_back(cell);
    }
    return lowest;
}

// With catchers on each of them; else in each column on the lowest cell that has none right below it, entrances left out.
std::vector<GridPosition> GameFieldCalculationsHelper::getPositionsWithIngredientArrows(const LevelModel& model) {
    std::vector<GridPosition> positions;
    if (!collectsIngredients(model)) return positions;
    const bool usesCatchers = hasCatchers(model);
    for (const Cell* cell : model.getAllCells()) {
        const GridPosition position = cell->positionInModel;
        if (usesCatchers) {
            if (isCatcher(*cell)) positions.push_back(position);
            continue;
        }
        if (!isAllowedToShowIngredientArrows(*cell) || model.isCellExist(position + step(Directions::DOWN))) continue;
        // A column with a gap has several cells with nothing right below them; the last one found
        // takes the arrow.
        if (!positions.empty() && positions.back().x == position.x) positions.pop_back();
        positions.push_back(position);
    }
    return positions;
}
