// Fetches the document of the level that the player has reached.
#pragma once

#include "board/command.h"

class ParseLevelConfigCommand final : public Command<CommandTypes::PARSE_CONFIG> {
public:
    using Command::Command;
    void execute(Done done) override;
};
