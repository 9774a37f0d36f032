#include "board/model/obstacle_rules.h"

void hitColoredWoodBox(Cell& cell, Modifier& box, const CellHit& hit) {
    if (!hit.asNeighbour || hit.destroyColor == box.color) cell.changeCellModifierHitPoints();
}
