/*
 * Makes this folder's components and commands known to the game. It has to run before
 * checkCommandsAreRegistered and before an attempt creates its commands, since both read the table
 * filled here.
 */
#include "app/registration.h"

#include "board/boosters/debug_bonus_commands.h"
#include "board/boosters/dice_command.h"
#include "board/boosters/hint_manager.h"
#include "board/boosters/in_game_booster_instances.h"
#include "board/boosters/line_sweep.h"
#include "board/boosters/show_end_game_boost_command.h"
#include "board/boosters/show_hints_command.h"
#include "board/boosters/show_pre_game_boosts_command.h"
#include "board/boosters/use_hammer_command.h"
#include "engine/templates.h"

void registerBoardBoosters() {
    registerComponent<HintManager>("HintManager");
    registerComponent<InGameBoosterInstance>("InGameBoosterInstance");
    registerComponent<InGameBoosterInstances>("InGameBoosterInstances");
    // This stores a maker under the command's TYPE, not a command; each attempt later makes its
    // own instance.
    registerCommand<ShowHintsCommand>();
    registerCommand<ShowPreGameBoostsCommand>();
    registerCommand<ShowEndGameBoostCommand>();
    registerCommand<AddDebugBonusRandomlyCommand>();
    registerCommand<AddDebugBonusAtPositionCommand>();
    registerCommand<UseHammerCommand>();
    registerCommand<DiceCommand>();
    // Both come from one template and differ in TYPE and rules, so they take separate places in
    // the table.
    registerCommand<TrainCommand>();
    registerCommand<FireworkCommand>();
}
