#include "app/registration.h"

#include "board/specials/bonus_activation_command.h"
#include "board/specials/win_animation_command.h"

void registerBoardSpecials() {
    registerCommand<BonusActivationCommand>();
    registerCommand<WinAnimationCommand>();
}
