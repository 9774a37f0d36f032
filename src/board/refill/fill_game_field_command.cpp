#include "board/refill/fill_game_field_command.h"

#include "board/engine/level_history.h"
#include "board/refill/foreman.h"
#include "board/refill/remnants_filler.h"

#include <algorithm>
#include <numeric>

namespace {

constexpr std::array COUNTED_BY_CELLS{Target::RemoveTypes::PIE, Target::RemoveTypes::WOOD_BOX,
                                      Target::RemoveTypes::COLORED_WOOD_BOX, Target::RemoveTypes::BOTTLE,
                                      Target::RemoveTypes::ICE}; // all others by hit points

// On the cells, or, when none has it, on their pieces.
int countObstacles(const LevelModel& model, const Target& target) {
    const bool byCells = std::ranges::find(COUNTED_BY_CELLS, target.removeGoal) != COUNTED_BY_CELLS.end();
    const auto count = [&](auto hitPointsOf) {
        int sum = 0;
        for (const Cell* cell : model.getAllCells())
            if (const int hp = hitPointsOf(*cell); hp >= 0) sum += byCells ? 1 : hp;
        return sum;
    };
    const int onCells = target.getCellModifierType() == CellModifierTypes::NONE
                            ? 0
                            : count([&](const Cell& cell) { return getModifierHitPoints(cell, target.getCellModifierType()); });
    if (onCells > 0 || target.getEntityModifierType() == EntityModifierTypes::NONE) return onCells;
    return count(
        [&](const Cell& cell) { return cell.entity ? getModifierHitPoints(*cell.entity, target.getEntityModifierType()) : -1; });
}

int countTulips(const LevelModel& model) {
    return static_cast<int>(
        std::ranges::count_if(model.getAllCells(), [](const Cell* cell) { return cell->entity && isTulip(*cell->entity); }));
}

}

void FillGameFieldCommand::initialize(ILevelController& levelController) {
    name = "FillGameField";
    BaseCommand::initialize(levelController);
}

void FillGameFieldCommand::executeExt(const std::any&, Success success) {
    LevelModel& model = *controller->levelModel;
    updateObstaclesCountInTargets();
    controller->initFieldFillDecision();

    std::vector<Cell*>& freeCells = controller->levelHistory->notPredefinedCells;
    freeCells.clear();
    for (const GridPosition position : findFreeCells(model)) freeCells.push_back(model.getCell(position));

    createAndInitComponent<GFF_Foreman>()->fillGameFieldOnLevelCreation();
    createAndInitComponent<GFF_RemmantsFiller>()->fillFieldRemmants();
    updateObstaclesCountInTargets();

    for (Cell* cell : model.getAllCells())
        cell->modifiers.remove(static_cast<int>(CellModifierTypes::INITIAL_GENERATION_BLOCKER));
    model.isFieldCreated = true;
    success({});
}

void FillGameFieldCommand::updateObstaclesCountInTargets() {
    LevelModel& model = *controller->levelModel;
    for (auto& [key, target] : model.targets.levelTargets) {
        if (!target.isRemovable()) continue;
        if (target.isTulip())
            target.limitCount = countTulips(model);
        else
            target.limitCount = target.countOnStart = countObstacles(model, target);
    }
    model.onLevelTargetChanges(model.targets);
}
