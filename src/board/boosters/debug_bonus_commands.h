// Developers put pieces on the board.
#pragma once

#include "board/command.h"

class AddDebugBonusRandomlyCommand final : public Command<CommandTypes::ADD_DEBUG_BONUS_RANDOMLY> {
public:
    using Command::Command;
    void execute(BonusTypes type, Done done) override; // in place of a gem that no goal wants
};

class AddDebugBonusAtPositionCommand final : public Command<CommandTypes::ADD_DEBUG_BONUS_ON_POSITION> {
public:
    using Command::Command;
    void execute(Cell& cell, EntityTypes type, int subtype, Done done) override; // a gem or a special piece
};
