/*
 * Finds the colour that a set of cells passes on, and frees statues that have come to light. The
 * statue pass walks the origins kept by the model, tests each footprint, takes the modifier off
 * the uncovered ones, then credits goals and asks the model whether the level is complete. It
 * reads the cells as they stand, so the hits of the step must be applied first.
 */
#include "board/model/obstacles_helper.h"

#include "board/model/level_model.h"
#include "board/model/obstacle_rules.h"
#include "core/sound_manager.h"

namespace {

// One covered cell keeps the whole statue in place: a size of 2 by 3 means up to six cells to
// test.
bool isUncovered(const LevelModel& model, GridPosition origin, GridPosition size) {
    for (int column = 0; column < size.x; column++)
        for (int row = 0; row < size.y; row++) {
            const Cell* cell = model.getCell(origin + GridPosition{column, row});
            const bool isOrigin = column == 0 && row == 0; // the statue doesn't hide itself
            if (isOrigin ? isContainAnyModifierExcept(cell, OBSTACLES_UP_TO<Bulk::BURIED>)
                         : isContainAnyModifierExcept(cell, OBSTACLES_UP_TO<Bulk::MARK>))
                return false;
        }
    return true;
}

} // namespace

GemColors ObstaclesHelper::findDestroyedColor(std::span<Cell* const> cellsToDestroy) {
    for (const Cell* cell : cellsToDestroy)
        if (isContainGem(cell) && cell->entity->gemColor() != GemColors::MULTICOLOR) return cell->entity->gemColor();
    // Also the answer for an empty span or one without gems.
    return GemColors::MULTICOLOR;
}

void ObstaclesHelper::tryToRemoveHiddenStatue(LevelModel& model) {
    std::vector<GridPosition> found;
    for (const auto& [origin, size] : model.hiddenStatuesOriginCellsPosition) {
        if (!isUncovered(model, origin, size)) continue;
        SoundManager::play(SoundKeys::HIDDEN_STATUE_DESTROY);
        model.getCell(origin)->modifiers.remove(CellModifierTypes::HIDDEN_STATUE);
        found.push_back(origin);
    }
    // Erased after the loop, because erasing inside it could invalidate the iterator that walks
    // the same container.
    for (const GridPosition origin : found) model.hiddenStatuesOriginCellsPosition.remove(origin);
    if (model.targets.hasTarget(Target::RemoveTypes::HIDDEN_STATUE))
        model.increaseTargetByType(CellModifierTypes::HIDDEN_STATUE, found);
    model.checkLevelTargetsComplete();
}
