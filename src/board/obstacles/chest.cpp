#include "board/obstacles/obstacle_rules.h"

void hitChest(Cell& cell, Modifier&, const CellHit& hit) {
    if (hit.type == EntityExplosionTypes::KEY_CHEST) cell.changeCellModifierHitPoints();
}
