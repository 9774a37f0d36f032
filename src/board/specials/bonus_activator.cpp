/*
 * Sorts what a blast finds in a cell: a bare special piece is only set to count down and fires
 * later by itself, while anything else is damaged and cleared away at once.
 */
#include "board/specials/bonus_activator.h"

#include "board/model/level_model.h"
#include "board/view/cell_view.h"
#include "core/game_parameters.h"
#include "core/session.h"

void BonusActivator::activateBonusByBonus(Cell& target) {
    if (!isContainBonus(&target)) return;
    Entity& bonus = *target.entity;
    // A piece that already counts down keeps its count, so a second blast can't put its firing
    // off.
    if (bonus.isBonusActive() || bonus.behaveComponent.isBonusActivated || bonus.behaveComponent.isImmuneForDamage) return;
    bonus.setBonusActive(true);
    bonus.stepsToActivate =
        GameSession::getGameParams().getIntValue(GameParametersKeys::STEPS_TO_ACTIVATE_BONUS_BY_ANOTHER_BONUS);
}

void BonusActivator::strike(Cell& target, EntityExplosionTypes type) {
    isFreeBonus(target) ? activateBonusByBonus(target) : hitDirectly(target, type);
}

void BonusActivator::hitDirectly(Cell& target, EntityExplosionTypes type) {
    target.tryToDamage(GemColors::NONE, type, false);
    if (target.view) viewOf(target)->setDestroyEffectGem();
    target.model->removeDestroyedEnities();
}
