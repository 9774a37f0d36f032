#include "board/boosters/show_hints_command.h"

#include "board/engine/command_flow_controller.h"
#include "board/i_level_controller.h"
#include "board/level_guests.h"
#include "board/model/level_model.h"

void ShowHintsCommand::execute(Done done) {
    if (IHintManager* hints = controller->commandFlowController->hintManager()) {
        hints->hidePossiblePreviousHint(controller->levelModel->getAllCells());
        hints->showHint(controller->hintCombination);
    }
    done();
}
