#include "board/obstacles/obstacle_rules.h"
#include "board/view/modifier_view.h"
#include "board/view/sound_helper.h"

// Every hit brings out an apple. The hat stays, and so does the cell's one hit of the step.
void hitHat(Cell& cell, Modifier& hat, const CellHit&) {
    if (cell.isCellDamaged()) return;
    cell.reportDamage(DamageType::APPLE, CellModifierTypes::HAT);
    updateModifierAnimatorState(hat, true);
    if (cell.view) SoundHelper::playRemoveHPSound(CellModifierTypes::HAT);
}
