// Prepares the board of a new attempt: its goals counted, its free cells filled, no match ready and some moves to make.
#pragma once

#include "board/command.h"

class FillGameFieldCommand final : public Command<CommandTypes::FILL_GAME_FIELD> {
public:
    using Command::Command;
    void execute(Done done) override;

private:
    void updateObstaclesCountInTargets();
};
