#include "board/specials/bonus_activator.h"

#include "board/model/cell.h"
#include "core/game_parameters.h"
#include "core/session.h"

void BonusActivator::activateBonusByBonus(Cell& target) {
    if (!isContainBonus(&target) || isImmuneToDamage(*target.entity) || target.entity->isBonusActive()) return;
    target.entity->setBonusActive(true);
    target.entity->stepsToActivate =
        GameSession::getGameParams().getIntValue(GameParametersKeys::STEPS_TO_ACTIVATE_BONUS_BY_ANOTHER_BONUS);
}
