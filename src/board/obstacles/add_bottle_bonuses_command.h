// What a broken bottle held flies out and turns plain pieces into special ones; with no such piece it waits for one.
#pragma once

#include "board/command.h"
#include "board/model/cell_locks.h"

class AddBottleBonusesCommand final : public Command<CommandTypes::ADD_BOTTLE_BONUSES> {
public:
    using Command::Command;
    void execute(Done done) override;

private:
    void checkBottleDrops();
    Cell* getCellForBonusPlacing() const; // by chance; none without a plain piece
    void startConvertingCellToBonus(const Cell& bottle, Cell& target, BonusTypes type);

    CellBlockInitiatorInfo blockInitiator;
};
