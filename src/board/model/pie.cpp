#include "board/model/obstacle_rules.h"

// Gems destroyed beside it take the slice of their colour. That doesn't use up the cell's one hit of the step: matches of
// different colours each take theirs.
void hitPie(Cell& cell, Modifier& pie, const CellHit& hit) {
    const bool isByGems = hit.type == EntityExplosionTypes::RAINBOW_GEM || hit.type == EntityExplosionTypes::COMBINATION;
    if (!hit.asNeighbour || !isByGems || !pie.takeSlice(hit.destroyColor)) return;
    cell.changeCellModifierHitPoints();
    if (isContainModifier(cell, CellModifierTypes::PIE))
        cell.setCellReadyForDamage();
    else
        cell.reportDamage(DamageType::CELL_MODIFIER, CellModifierTypes::PIE);
}
