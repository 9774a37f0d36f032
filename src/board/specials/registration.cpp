/*
 * Registers the command that belongs to the special pieces.
 */
#include "app/registration.h"

#include "board/specials/bonus_activation_command.h"

void registerBoardSpecials() { registerCommand<BonusActivationCommand>(); }
