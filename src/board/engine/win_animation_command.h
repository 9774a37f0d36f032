// The feast on the board of a won level: all special pieces fire, the moves left become new ones, and those fire too. Each of
// them earns coins.
#pragma once

#include "board/command.h"
#include "engine/routine.h"

#include <span>

class WinAnimationCommand final : public Command<CommandTypes::WIN_ANIMATION_COMMAND> {
public:
    using Command::Command;
    void execute(Done done) override;

private:
    Routine celebrate();
    Routine fireInTurn(std::size_t kinds);
    Routine useUpMoves();
    Routine useUpExtraMoves(Cell* cell);

    std::vector<Cell*> coveredCells() const;
    float uncover() const;                            // these return the seconds that it takes
    float fireAllOfType(BonusTypes type) const;       // that wait for it
    float fire(std::span<Cell* const> bonuses) const; // one after the other
    Cell* getRandomCellForBonus() const;              // none: no piece can become a special one
    bool isQuiet() const;

    bool hasBegun = false, wasQuiet = false;
    bool isFinale = false; // every special piece that comes now fires at once
    bool areExtraMovesUsed = false;
    static inline std::size_t nextBonusTypeIndex = 0; // the next win goes on from there
};
