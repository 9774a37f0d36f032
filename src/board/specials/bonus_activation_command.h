// What the player's move sets off: the special piece that was swapped or tapped, or two of them made into one.
#pragma once

#include "board/command.h"

class BonusActivationCommand final : public Command<CommandTypes::P_BONUS_ACTIVATION> {
public:
    using Command::Command;
    void execute(Cell& start, Cell* destination, Done done) override;

private:
    void activate(Cell& start, Cell* destination) const;
    void merge(Cell& selectedCell, Cell& destinationCell) const;
};
