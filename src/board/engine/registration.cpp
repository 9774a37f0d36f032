#include "app/registration.h"

#include "board/engine/check_gamefield_command.h"
#include "board/engine/fall_down_command.h"
#include "board/engine/generate_game_field_command.h"
#include "board/engine/level_controller.h"
#include "board/engine/parse_level_config_command.h"
#include "board/engine/switch_entities_command.h"
#include "board/engine/toucher.h"
#include "engine/templates.h"

void registerBoardEngine() {
    registerComponent<LevelController>("LevelController");
    registerComponent<Toucher>("Toucher");
    registerCommand<ParseLevelConfigCommand>(CommandTypes::PARSE_CONFIG);
    registerCommand<GenerateGameFieldCommand>(CommandTypes::GENERATE_GAME_FIELD);
    registerCommand<PSwitchEntitiesCommand>(CommandTypes::P_SWITCH_ENTITIES);
    registerCommand<PFallDownCommand>(CommandTypes::P_FALL_DOWN);
    registerCommand<PCheckGamefieldStableAndFilledCommand>(CommandTypes::P_CHECK_GAMEFIELD_STABLE_AND_FILLED);
}
