// A bomb, or two swapped together: everything around it is hit at the same moment.
#pragma once

#include "board/matching/wave_damage_dealer.h"
#include "board/specials/bonus_behaviour.h"

class BombBehaviour : public BaseBonusBehaviour {
public:
    BombBehaviour(Attempt& attempt, Cell& cell);
    void prepareToRun() override;
    void run() override;

private:
    void damageDistantNeighbors();

    const DoubleBonusTypes doubleBonusType;
    WaveDamageDealer waveDamageDealer;
};
