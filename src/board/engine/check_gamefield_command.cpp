#include "board/engine/check_gamefield_command.h"

#include "board/i_level_controller.h"
#include "board/model/level_model.h"

void PCheckGamefieldStableAndFilledCommand::execute(Done done) {
    LevelModel& model = *controller->levelModel;
    model.isGameFieldReadyToFill = model.checkGameFieldIsReadyToFill();
    if (model.isGameFieldReadyToFill) model.checkGameFieldOnFilled(controller->isPlayerDidFirstMove);
    done();
}
