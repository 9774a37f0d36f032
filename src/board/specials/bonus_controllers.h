// How special pieces are shown while they act. None of it touches the board. Boards that aren't seen only keep the times.
#pragma once

#include "board/model/types.h"

#include <functional>

class Cell;
class ILevelController;

namespace BombController {
void activate(ILevelController& levelController, Cell& cell, std::function<void()> onComplete = {}); // comes after half a second
}
namespace RocketController {
void activate(ILevelController& levelController, Cell& cell, BonusTypes direction); // its flight ends by itself
}
