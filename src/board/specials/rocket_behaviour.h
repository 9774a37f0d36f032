// A rocket clears its row or column from the middle outwards; two of them both, one with a bomb three of each.
#pragma once

#include "board/matching/wave_damage_dealer.h"
#include "board/specials/bonus_behaviour.h"

class RocketBehaviour : public BaseBonusBehaviour {
public:
    RocketBehaviour(Attempt& attempt, Cell& cell);
    void prepareToRun() override;
    void run() override;

private:
    void onDamageApplied(Cell& target);
    void applyDamageToWalls(Cell& target) const;

    const DoubleBonusTypes doubleBonusType;
    const BonusTypes direction;
    const EntityExplosionTypes explosionType;
    WaveDamageDealer waveDamageDealer;
};
