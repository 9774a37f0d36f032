// A rainbow takes every gem of one colour: that of the gem it was swapped with, else the most frequent one. Swapped with another
// special piece, it turns those gems into such pieces, which then fire one after the other.
#pragma once

#include "board/specials/bonus_behaviour.h"

class RainbowBehaviour : public BaseBonusBehaviour {
public:
    RainbowBehaviour(Attempt& attempt, Cell& cell);
    void prepareToRun() override;
    void run() override;

private:
    GemColors findSwitchPartnerAndColor();
    void land();
    void damage(Cell& target) const;
    void tryToSpawnBonus(Cell& target) const;
    BonusTypes getBonusToSpawn() const;

    const DoubleBonusTypes doubleBonusType;
    Cell* switchPartner = nullptr; // it was swapped with what came to stand there
};
