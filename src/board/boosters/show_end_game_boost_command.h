#pragma once

#include "board/command.h"

class ShowEndGameBoostCommand final : public Command<CommandTypes::END_GAME_BOOSTS> { // what was bought with extra moves
public:
    using Command::Command;
    void execute(const std::vector<BonusTypes>& bought, Done done) override;
};
