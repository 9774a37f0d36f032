#include "board/refill/fill_game_field.h"

#include "board/model/level_history.h"
#include "board/model/obstacle_rules.h"
#include "board/refill/foreman.h"
#include "board/refill/remnants_filler.h"

#include <algorithm>

namespace {

int countObstacles(const LevelModel& model, const Target& target) {
    const CellModifierTypes obstacle = target.getCellModifierType();
    const EntityModifierTypes cover = target.getEntityModifierType();
    int sum = 0;
    for (const Cell* cell : model.getAllCells()) {
        if (obstacle != CellModifierTypes::NONE)
            sum += countForGoal(obstacle, std::max(getModifierHitPoints(*cell, obstacle), 0));
        if (cover != EntityModifierTypes::NONE && cell->entity) sum += getModifierHitPoints(*cell->entity, cover) >= 0;
    }
    return sum;
}

int countTulips(const LevelModel& model) {
    return static_cast<int>(
        std::ranges::count_if(model.getAllCells(), [](const Cell* cell) { return cell->entity && isTulip(*cell->entity); }));
}

}

void fillGameField(Attempt& attempt) {
    LevelModel& model = attempt.board;
    std::vector<Cell*>& freeCells = attempt.history.notPredefinedCells;
    freeCells.clear();
    for (const GridPosition position : findFreeCells(model)) freeCells.push_back(model.getCell(position));

    GFF_Foreman(attempt).fillGameFieldOnLevelCreation();
    GFF_RemmantsFiller(model).fillFieldRemmants();
    countObstaclesInTargets(model);

    for (Cell* cell : model.getAllCells()) cell->modifiers.remove(CellModifierTypes::INITIAL_GENERATION_BLOCKER);
    model.isFieldCreated = true;
}

void countObstaclesInTargets(LevelModel& model) {
    for (auto& [key, target] : model.targets.levelTargets) {
        if (!target.isRemovable()) continue;
        if (target.isTulip()) {
            target.limitCount = countTulips(model);
            if (target.countOnStart == 0) target.countOnStart = target.limitCount; // the level names no figure of its own
        } else
            target.limitCount = target.countOnStart = countObstacles(model, target);
    }
    model.onLevelTargetChanges(model.targets);
}
