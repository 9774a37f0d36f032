#include "app/registration.h"

#include "board/boosters/debug_bonus_commands.h"
#include "board/boosters/hint_manager.h"
#include "board/boosters/show_hints_command.h"
#include "engine/templates.h"

void registerBoardBoosters() {
    registerComponent<HintManager>("HintManager");
    registerCommand<ShowHintsCommand>();
    registerCommand<AddDebugBonusRandomlyCommand>();
    registerCommand<AddDebugBonusAtPositionCommand>();
}
