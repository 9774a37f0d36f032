// Looks at the end of every step whether the board has come to rest.
#pragma once

#include "board/command.h"

class PCheckGamefieldStableAndFilledCommand final : public Command<CommandTypes::P_CHECK_GAMEFIELD_STABLE_AND_FILLED> {
public:
    using Command::Command;
    void execute(Done done) override;
};
