// An eaten pie bursts: the board jumps, and a wave from its cell hits every cell once, sets off the special pieces that it
// meets and leaves no wall.
#pragma once

#include "board/command.h"
#include "board/model/cell_locks.h"
#include "engine/routine.h"

class PieDestroyCommand final : public Command<CommandTypes::PIE_DESTROY> {
public:
    using Command::Command;
    void execute(Cell& pie, Done done) override;

private:
    Routine strike(Done done);

    Cell* startCell = nullptr; // of the pie that burst last: it draws the wave of one before it, if that has yet to begin
    CellBlockInitiatorInfo blockInitiator;
};
