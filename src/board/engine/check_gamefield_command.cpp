#include "board/engine/check_gamefield_command.h"

#include "board/attempt.h"
#include "board/engine/command_flow_controller.h"
#include "board/model/level_model.h"

void PCheckGamefieldStableAndFilledCommand::execute(Done done) {
    LevelModel& model = attempt.board;
    model.isGameFieldReadyToFill = model.checkGameFieldIsReadyToFill();
    // Nothing falls while the level waits for a move: a gap that it rests with stays as it is after a refused one, too.
    const bool restsAsItIs = attempt.flow.isWaitingUserInput() && model.isGameFieldFilled;
    if (model.isGameFieldReadyToFill && !restsAsItIs) model.checkGameFieldOnFilled(attempt.level.isPlayerDidFirstMove);
    done();
}
