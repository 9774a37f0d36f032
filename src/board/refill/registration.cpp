#include "app/registration.h"

#include "board/refill/algorithm_decision_command.h"
#include "board/refill/reshuffle_panel.h"
#include "board/refill/shuffle_entities_command.h"
#include "engine/templates.h"

void registerBoardRefill() {
    registerComponent<ReshufflePanel>("ReshufflePanel");
    registerCommand<PAlgorithmDecisionProcessCommand>();
    registerCommand<ShuffleEntitiesCommand>();
}
