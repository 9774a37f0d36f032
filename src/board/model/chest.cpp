#include "board/model/obstacle_rules.h"

void hitChest(Cell& cell, Modifier&, const CellHit& hit) {
    if (hit.type != EntityExplosionTypes::KEY_CHEST) return;
    if (cell.view) cell.view->showKeyTurning();
    cell.changeCellModifierHitPoints();
}
