// How special pieces are shown while they act. None of it touches the board, and the calls back come without a picture too.
#pragma once

#include "board/model/types.h"

#include <functional>
#include <span>

class Cell;
struct Attempt;

void showArmed(const Cell& cell); // a swapped piece gathers itself for the steps until it fires

namespace BombController { // one that a glider brought bursts at once, and calls back half a second later
void activate(Attempt& attempt, Cell& cell, std::function<void()> onComplete = {});
}
namespace RocketController { // a flight to the first obstacle or far beyond the board, both ways; more of them for a pair
void activate(Attempt& attempt, const Cell& cell, BonusTypes direction);
}
namespace RainbowController { // calls back when every target has been reached
void activate(Attempt& attempt, Cell& cell, std::span<Cell* const> targets, std::function<void()> onComplete);
}
namespace RainbowRainbowController { // calls back when the board is about to be swept
void activate(Attempt& attempt, Cell& cell, std::function<void()> onComplete);
}
