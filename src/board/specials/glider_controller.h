// Shows gliders from their launch to their landing. None of it touches the board.
#pragma once

#include <functional>

class Cell;
class ILevelController;

namespace GliderController {
void showLaunch(Cell& cell, bool isPair); // once, however many take off
// The flight of one: tells when it lands.
void activate(ILevelController& levelController, Cell& cell, Cell& target, std::function<void()> onComplete);
}
