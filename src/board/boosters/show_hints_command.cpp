/*
 * Old hints are hidden on all cells before the new one is shown; without a hint manager the
 * command simply completes.
 */
#include "board/boosters/show_hints_command.h"

#include "board/attempt.h"
#include "board/engine/command_flow_controller.h"
#include "board/level_guests.h"
#include "board/model/level_model.h"

void ShowHintsCommand::execute(Done done) {
    if (IHintManager* hints = attempt.flow.hintManager()) {
        hints->hidePossiblePreviousHint(attempt.board.getAllCells());
        hints->showHint(attempt.level.hintCombination);
    }
    done();
}
