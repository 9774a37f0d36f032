#include "board/specials/bonus_activator.h"

#include "board/model/cell.h"
#include "core/game_parameters.h"
#include "core/session.h"

void BonusActivator::activateBonusByBonus(Cell& target) {
    if (!isContainBonus(&target)) return;
    Entity& bonus = *target.entity;
    if (bonus.isBonusActive() || bonus.behaveComponent.isBonusActivated || bonus.behaveComponent.isImmuneForDamage) return;
    bonus.setBonusActive(true);
    bonus.stepsToActivate =
        GameSession::getGameParams().getIntValue(GameParametersKeys::STEPS_TO_ACTIVATE_BONUS_BY_ANOTHER_BONUS);
}
