// Sets the level's checked document up as a board, with its moves and goals and with all that is seen of it.
#pragma once

#include "board/command.h"

class GenerateGameFieldCommand final : public Command<CommandTypes::GENERATE_GAME_FIELD> {
public:
    using Command::Command;
    void execute(const LevelVO& level, Done done) override;
};
