// The bomb or the rocket that a glider brings along. It has no piece of its own: it goes off where the glider lands.
#pragma once

#include "board/specials/bonus_behaviour.h"

// None when the glider comes alone.
std::shared_ptr<BaseBonusBehaviour> makeGliderCargo(Attempt& attempt, Cell& target, DoubleBonusTypes cargo);
