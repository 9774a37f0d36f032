#include "board/engine/check_gamefield_command.h"

#include "board/attempt.h"
#include "board/model/level_model.h"

void PCheckGamefieldStableAndFilledCommand::execute(Done done) {
    LevelModel& model = attempt.board;
    model.isGameFieldReadyToFill = model.checkGameFieldIsReadyToFill();
    if (model.isGameFieldReadyToFill) model.checkGameFieldOnFilled(attempt.level.isPlayerDidFirstMove);
    done();
}
