// Special pieces set off special pieces.
#pragma once

#include "board/model/types.h"

class Cell;

namespace BonusActivator {
void activateBonusByBonus(Cell& target); // unless it was made a moment ago, counts down or fires
// A blast reaches the cell: a bare special piece is set off if that is possible, everything else takes the hit.
void strike(Cell& target, EntityExplosionTypes type);
void hitDirectly(Cell& target, EntityExplosionTypes type); // whatever is there
}
