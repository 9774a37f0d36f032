/*
 * Starts and stops the three parts of a hint: the switch effect, the swaying pieces and the
 * outline. showHint() remembers the cells it animates, and hideHint() resets those along with the
 * two cells of the player's swap. Both do nothing while hints are disabled, so a hint has to be
 * hidden before they are switched off.
 */
#include "board/boosters/hint_manager.h"

#include "board/model/combination.h"
#include "board/view/entity_view.h"
#include "board/view/hint_outline.h"

namespace {

HintOutlineComponent* outline() {
    const Object* object = scene::find("HintOutline");
    return object ? object->get<HintOutlineComponent>() : nullptr;
}

void resetHintAtCell(const Cell* cell) {
    // Pieces that aren't playing a tip are left alone, so other animations go on undisturbed.
    if (!cell || !cell->entity || !cell->entity->viewComponent || !viewOf(*cell->entity)->isPlayingTip()) return;
    cell->entity->resetAllAnimationStates();
    cell->entity->changeAnimatorState(EntityAnimationTypes::RESET_TIP);
}

}

void HintManager::showHint(const Combination& hint) {
    if (!hintEnabled) return;
    isShown = true;
    if (hint.targetCell && hint.cellToSwitch) hintSwitchEffect.showHint(*hint.targetCell, *hint.cellToSwitch);

    combinationToShowHint.assign(hint.cellsForConvertation.begin(), hint.cellsForConvertation.end());
    if (hint.cellToSwitch) combinationToShowHint.push_back(hint.cellToSwitch);
    for (const auto& cell : combinationToShowHint) {
        if (!cell->entity) continue;
        cell->entity->resetAllAnimationStates();
        // The two cells of the swap are left to the switch effect.
        if (cell.get() != hint.targetCell && cell.get() != hint.cellToSwitch)
            cell->entity->changeAnimatorState(EntityAnimationTypes::TIP);
    }
    // A simple match sways without an outline.
    if (hint.type == BonusTypes::SIMPLE) return;
    if (auto* lights = outline()) lights->showHint(combinationToShowHint);
}

void HintManager::hideHint(const SwitchPair& switchPair) {
    if (!hintEnabled) return;
    isShown = false;
    for (const auto& cell : combinationToShowHint) resetHintAtCell(cell.get());
    resetHintAtCell(switchPair.destinationCell);
    resetHintAtCell(switchPair.startCell);
    if (auto* lights = outline()) lights->hideHint();
    hintSwitchEffect.hideHint();
}

// Works even while hints are disabled, and leaves isShown as it is.
void HintManager::hidePossiblePreviousHint(std::span<Cell* const> allCells) {
    for (const Cell* cell : allCells) resetHintAtCell(cell);
}
