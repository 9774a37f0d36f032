/*
 * Sets up the moves, the board in the model and then the view over it, and calls done before it
 * returns, so nothing here waits for a later frame.
 */
#include "board/engine/generate_game_field_command.h"

#include "board/i_level_controller.h"
#include "board/model/board_builder.h"
#include "board/model/level_file.h"
#include "board/model/level_history.h"
#include "board/obstacles/ingredients_fall_checker.h"
#include "board/view/level_view.h"
#include "core/session.h"

void GenerateGameFieldCommand::execute(const LevelVO& level, Done done) {
    controller->levelHistory->setMovesCount(level.countOfMoves);
    GameSession::Instance()->InvokeTrackingEvent(Tracking::TOTAL_MOVES_COUNT, level.countOfMoves);

    buildBoard(*controller->levelModel, level);
    controller->createLevelView();
    // The exits are read from the finished board, and the arrows need the view that
    // createLevelView has just made.
    for (const GridPosition exit : GameFieldCalculationsHelper::getPositionsWithIngredientArrows(*controller->levelModel))
        controller->levelView->placeIngredientArrow(exit);
    done();
}
