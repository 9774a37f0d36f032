// Shows the move that the last search has found, in place of the hint before it.
#pragma once

#include "board/command.h"

class ShowHintsCommand final : public Command<CommandTypes::SHOW_HINTS_COMMAND> {
public:
    using Command::Command;
    void execute(Done done) override;
};
