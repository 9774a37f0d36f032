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
    registerCommand<ParseLevelConfigCommand>();
    registerCommand<GenerateGameFieldCommand>();
    registerCommand<PSwitchEntitiesCommand>();
    registerCommand<PFallDownCommand>();
    registerCommand<PCheckGamefieldStableAndFilledCommand>();
}
