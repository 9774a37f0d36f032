/*
 * Declares the dice booster's command, which keeps its own shuffler for the attempt.
 */
#pragma once

#include "board/command.h"
#include "board/refill/shuffler.h"

class DiceCommand final : public Command<CommandTypes::USE_DICE> { // deals all loose gems anew
public:
    using Command::Command;
    void execute(Done done) override;

private:
    GFF_Shuffler shuffler{attempt};
};
