/*
 * Declares a command that spans many frames: execute starts the lights, and done is called when
 * the last has landed.
 */
#pragma once

#include "board/command.h"
#include "board/model/cell_locks.h"
#include "engine/routine.h"

class ShowPreGameBoostsCommand final : public Command<CommandTypes::PRE_GAME_BOOSTS>,
                                       public Tracked { // chosen ones fall onto the board
public:
    using Command::Command;
    void execute(Done done) override;

private:
    void implement(PreGameBoosterTypes type);
    void startSpawningBooster(BonusTypes bonus);
    Cell* selectCellForIngameBooster();
    void startConvertingCellToBonus(Cell& cell, BonusTypes bonus);
    Routine waitForAllTransfers(Done done);

    // A lock is looked up by its holder, so the same one must lock and unlock.
    CellBlockInitiatorInfo blockInitiator;
    // Picks of the current run, kept so that no cell is chosen twice.
    std::vector<Cell*> allreadySelectedCells;
    int boosterTransfers = 0; // that are still falling
};
