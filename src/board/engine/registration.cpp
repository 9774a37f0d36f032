/*
 * Makes the level controller known as a component and five board commands known by their types, so
 * that they can be created without their callers including these headers.
 */
#include "app/registration.h"

#include "board/engine/check_gamefield_command.h"
#include "board/engine/convert_and_explode_command.h"
#include "board/engine/fall_down_command.h"
#include "board/engine/level_controller.h"
#include "board/engine/switch_entities_command.h"
#include "board/engine/win_animation_command.h"
#include "engine/templates.h"

void registerBoardEngine() {
    // The string is the key of the registration and does not follow the class name when that is
    // changed.
    registerComponent<LevelController>("LevelController");
    registerCommand<PSwitchEntitiesCommand>();
    registerCommand<PConvertAndExplodeCommand>();
    registerCommand<PFallDownCommand>();
    registerCommand<WinAnimationCommand>();
    registerCommand<PCheckGamefieldStableAndFilledCommand>();
}
