// Special pieces set off special pieces.
#pragma once

class Cell;

namespace BonusActivator {
void activateBonusByBonus(Cell& target); // unless it was made a moment ago, counts down or fires
}
