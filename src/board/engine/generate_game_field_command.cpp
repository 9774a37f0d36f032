#include "board/engine/generate_game_field_command.h"

#include "board/engine/level_history.h"
#include "board/level_controller.h"
#include "board/model/board_builder.h"
#include "board/obstacles/ingredients_fall_checker.h"
#include "board/view/level_view.h"
#include "core/session.h"

#include <algorithm>

void GenerateGameFieldCommand::initialize(ILevelController& levelController) {
    name = "GenerateGameField";
    BaseCommand::initialize(levelController);
}

void GenerateGameFieldCommand::executeExt(const std::any& data, Success success) {
    const LevelVO& level = *std::any_cast<const std::shared_ptr<const LevelVO>&>(data);
    controller->levelHistory->setMovesCount(level.countOfMoves);
    GameSession::Instance()->InvokeTrackingEvent(Tracking::TOTAL_MOVES_COUNT, level.countOfMoves);

    buildBoard(*controller->levelModel, level);
    controller->createLevelView();
    generateIngredientArrows();
    success({});
}

void GenerateGameFieldCommand::generateIngredientArrows() {
    const LevelModel& model = *controller->levelModel;
    if (!model.targets.hasTarget(Target::CollectTypes::INGREDIENT_1) &&
        !model.targets.hasTarget(Target::CollectTypes::INGREDIENT_2))
        return;
    const bool hasCatchers = std::ranges::any_of(
        model.getAllCells(), [](const Cell* cell) { return isContainModifier(*cell, CellModifierTypes::INGREDIENT_CATCH); });
    for (const GridPosition cell : GameFieldCalculationsHelper::getPositionsWithIngredientArrows(model, hasCatchers))
        controller->levelView->placeIngredientArrow(cell);
}
