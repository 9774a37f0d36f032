#include "app/registration.h"

#include "board/refill/algorithm_decision_command.h"
#include "board/refill/fill_game_field_command.h"
#include "board/refill/simple_dealing.h"

void registerBoardRefill() {
    registerCommand<FillGameFieldCommand>(CommandTypes::FILL_GAME_FIELD);
    registerCommand<PAlgorithmDecisionProcessCommand>(CommandTypes::P_PROCESS_ALGORITHM);
    registerCommand<ShuffleEntitiesCommand>(CommandTypes::SHUFFLE_ENTITIES);
}
