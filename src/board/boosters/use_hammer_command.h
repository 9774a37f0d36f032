// The mitten strikes one cell: it takes down the walls around it and one layer of what is there.
#pragma once

#include "board/command.h"

#include <optional>
#include <span>

class UseHammerCommand final : public Command<CommandTypes::USE_HAMMER> {
public:
    using Command::Command;
    void execute(Cell& target, Done done) override;
};

std::optional<HammerDamageType> hammerHit(const Cell& cell); // what the mitten would strike there; none: only walls

// All walls of the cell, and those of its neighbours on these sides that stand against it.
void removeWallsAround(Cell& cell, std::span<const Directions> sides);
