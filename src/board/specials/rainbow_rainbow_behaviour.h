// Two rainbows: no wall stays, and a wave goes over the whole board, which moves freely until they fire.
#pragma once

#include "board/matching/wave_damage_dealer.h"
#include "board/specials/bonus_behaviour.h"

class RainbowRainbowBehaviour : public BaseBonusBehaviour {
public:
    RainbowRainbowBehaviour(Attempt& attempt, Cell& cell);
    void prepareToRun() override;
    void run() override;

private:
    void sweep();

    WaveDamageDealer waveDamageDealer;
};
