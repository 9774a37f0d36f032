// Shows gliders from their launch to their landing. None of it touches the board.
#pragma once

#include "board/model/types.h"

#include <functional>

class Cell;
struct Attempt;

namespace GliderController {
void showLaunch(Cell& cell, bool isPair); // once, however many take off
// The flight of one, with what it brings: tells when it lands.
void activate(Attempt& attempt, Cell& cell, Cell& target, DoubleBonusTypes cargo, std::function<void()> onComplete);
}
