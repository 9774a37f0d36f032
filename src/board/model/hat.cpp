#include "board/model/obstacle_rules.h"

// Every hit brings out an apple. The hat stays, and so does the cell's one hit of the step.
void hitHat(Cell& cell, Modifier& hat, const CellHit&) {
    if (cell.isCellDamaged()) return;
    cell.reportDamage(DamageType::APPLE, CellModifierTypes::HAT);
    if (hat.modifierView) hat.modifierView->showHit(hat);
    if (cell.view) cell.view->showObstacleHit(CellModifierTypes::HAT, false);
}
