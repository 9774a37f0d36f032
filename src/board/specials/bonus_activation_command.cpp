#include "board/specials/bonus_activation_command.h"

#include "board/attempt.h"
#include "board/model/entity_pool.h"
#include "board/model/pictures.h"
#include "board/view/entity_view.h"
#include "board/view/game_field_effect.h"
#include "core/game_parameters.h"
#include "core/session.h"

namespace {

constexpr float MERGE_EFFECT_LIFETIME = 1; // seconds

void activateBonus(Entity& bonus, std::string_view steps) {
    bonus.setBonusActive(true);
    bonus.stepsToActivate = GameSession::getGameParams().getIntValue(steps);
}

int strength(BonusTypes type) { // of two different pieces the stronger one stays
    switch (type) {
    case BonusTypes::RAINBOW: return 3;
    case BonusTypes::GLIDER: return 2;
    case BonusTypes::ROCKET_V:
    case BonusTypes::ROCKET_H: return 1;
    default: return 0;
    }
}

bool isMerged(const Cell* cell) { return isContainEntity(cell) && cell->entity->doubleBonusType != DoubleBonusTypes::NONE; }

}

void BonusActivationCommand::execute(Cell& start, Cell* destination, Done done) {
    activate(start, destination);
    done();
}

void BonusActivationCommand::activate(Cell& start, Cell* destination) const {
    if (isMerged(&start) || isMerged(destination)) return;
    if (isContainBonus(&start) && isContainBonus(destination)) return merge(start, *destination);
    const Cell* bonus = isContainBonus(&start) ? &start : destination;
    if (isContainBonus(bonus))
        activateBonus(*bonus->entity, destination ? GameParametersKeys::STEPS_TO_ACTIVATE_SWITCHED_BONUS
                                                  : GameParametersKeys::STEPS_TO_ACTIVATE_BONUS);
}

// The piece in the destination fires for both; the other one is an empty shell that the blast sweeps away. The weaker one
// counts as used now, the merged one when it fires.
void BonusActivationCommand::merge(Cell& selectedCell, Cell& destinationCell) const {
    Entity &shell = *selectedCell.entity, &merged = *destinationCell.entity;
    const BonusTypes first = shell.bonusType(), second = merged.bonusType();
    const bool isFirstStronger = strength(first) > strength(second);

    Cell& used = isFirstStronger ? destinationCell : selectedCell;
    attempt.board.tryCollectTarget(used, {.type = DamageType::BONUS, .bonusType = used.entity->bonusType()});

    const bool areRockets = isRocket(shell) && isRocket(merged);
    const BonusTypes kind = areRockets ? BonusTypes::ROCKET_H : isFirstStronger ? first : second;
    merged.setDoubleBonusType(first, second);
    attempt.pieces.modifyEntity(merged, kind);
    activateBonus(merged, GameParametersKeys::STEPS_TO_ACTIVATE_SWITCHED_BONUS);
    attempt.pieces.modifyEntity(shell, EntityTypes::NONE);
    const BonusTypes other = kind == second ? first : second;
    if (EntityView* view = viewOf(merged)) view->carry(pictureOfPiece(merged.type, static_cast<int>(other)));
    playGameFieldEffect(destinationCell, "bonus_merge_effect", MERGE_EFFECT_LIFETIME);
}
