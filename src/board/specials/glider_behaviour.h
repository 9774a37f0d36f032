// Strikes around itself, then flies to a cell that matters and strikes there, or brings a bomb or a rocket to it.
#pragma once

#include "board/matching/wave_damage_dealer.h"
#include "board/specials/bonus_behaviour.h"

class GliderHelper;

class GliderBehaviour : public BaseBonusBehaviour {
public:
    GliderBehaviour(Attempt& attempt, Cell& cell, GliderHelper& gliderHelper);
    void prepareToRun() override;
    void run() override;

private:
    void applyDamageToLaunchPattern();
    void damageNeighbors(std::span<Cell* const> gems);

    Cell& selectTargetCell(int gliderIndex) const;
    void launch(Cell& target, DoubleBonusTypes cargo);
    Routine land(std::shared_ptr<BaseBonusBehaviour> alive, Cell* target, DoubleBonusTypes cargo);
    void applyDamageToTargetCell(Cell& target);

    const DoubleBonusTypes doubleBonusType;
    GliderHelper& gliderHelper;
    WaveDamageDealer waveDamageDealer;
    int inTheAir = 0;
};
