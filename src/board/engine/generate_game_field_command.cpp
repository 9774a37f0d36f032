#include "board/engine/generate_game_field_command.h"

#include "board/engine/level_history.h"
#include "board/i_level_controller.h"
#include "board/model/board_builder.h"
#include "board/model/level_file.h"
#include "board/obstacles/ingredients_fall_checker.h"
#include "board/view/level_view.h"
#include "core/session.h"

#include <algorithm>

void GenerateGameFieldCommand::execute(const LevelVO& level, Done done) {
    controller->levelHistory->setMovesCount(level.countOfMoves);
    GameSession::Instance()->InvokeTrackingEvent(Tracking::TOTAL_MOVES_COUNT, level.countOfMoves);

    buildBoard(*controller->levelModel, level);
    controller->createLevelView();
    generateIngredientArrows();
    done();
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
