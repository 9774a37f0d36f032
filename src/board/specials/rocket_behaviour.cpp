/*
 * Fires a rocket as a wave of damage along its line. prepareToRun works out and blocks the cells,
 * and run starts the wave together with sound, animation and shake. The wave calls onDamageApplied
 * for a cell when it gets there, and completes the behaviour at its end.
 */
#include "board/specials/rocket_behaviour.h"

#include "board/matching/explosion_types.h"
#include "board/model/obstacles_helper.h"
#include "board/refill/predictors.h"
#include "board/specials/bonus_controllers.h"
#include "board/view/shake_effect.h"
#include "board/view/sound_helper.h"
#include "core/game_parameters.h"

#include <cstdlib>

RocketBehaviour::RocketBehaviour(Attempt& attempt, Cell& cell)
    : BaseBonusBehaviour(attempt, cell, cell.entity),
      doubleBonusType(cell.entity->doubleBonusType),
      direction(cell.entity->bonusType()),
      explosionType(ExplosionTypeHelper::getExplosionType(direction, doubleBonusType)),
      waveDamageDealer(attempt) {
    waveDamageDealer.waveExplosionCoef = AnimationParameters::ROCKET_WAVE_EXPLOSTION_DELAY_COEF;
    waveDamageDealer.onDamageApplied.add([this](Cell& target) { onDamageApplied(target); });
}

void RocketBehaviour::prepareToRun() {
    holdBoard();
    blockCell(cell, blockInitiator, BlockPurpose::ALL);
    targets = pattern->getExplodeAreaByPattern(cell, direction == BonusTypes::ROCKET_V);
    blockTargets(BlockPurpose::FALLING | BlockPurpose::SWITCHING);
}

void RocketBehaviour::run() {
    SoundHelper::playExplosionSound(explosionType);
    GFF_SimplePredictor::predict(targets);
    // The wave ends later than this call, so the callback holds a shared pointer to keep the
    // object alive.
    waveDamageDealer.applyDamage(cell.positionInModel, targets, [this, alive = shared_from_this()] {
        ObstaclesHelper::tryToRemoveHiddenStatue(model);
        complete();
    });
    blockCellForAWhile(cell, blockInitiator, BlockPurpose::ALL, gameTime(GameParametersKeys::ROCKET_EXPLOSION_CELL_LOCK_TIME));
    if (isPieceInPlace()) cell.entity->changeAnimatorState(EntityAnimationTypes::DESTROY);
    RocketController::activate(attempt, cell, direction);
    ShakeEffect::applyShakeEffectUsingParameters(cell, targets, AnimationParameters::ROCKET_SHAKING);
    model.removeDestroyedEnities();
}

void RocketBehaviour::onDamageApplied(Cell& target) {
    hitBesideLine(target, direction == BonusTypes::ROCKET_V, &target == &cell && isPieceInPlace());
    // Before the strike, because the check for a cookie needs the piece as it was when the rocket
    // arrived.
    applyDamageToWalls(target);
    strike(target, explosionType);
}

// Walls across the way go. A cookie ends it, and keeps the wall behind its back.
void RocketBehaviour::applyDamageToWalls(Cell& target) const {
    const auto [right, down] = target.positionInModel - cell.positionInModel;
    const bool isWithBomb = doubleBonusType == DoubleBonusTypes::ROCKET_BOMB, isAlone = doubleBonusType == DoubleBonusTypes::NONE;
    // With a bomb the lines are three cells wide, so offsets of -1, 0 and 1 still lie on them.
    const int width = isWithBomb ? 1 : 0;
    // On the rocket's own cell both offsets are 0; the second condition keeps a lone rocket from
    // breaking walls across its line there. A pair goes both ways.
    const bool alongRow = std::abs(down) <= width && !(isAlone && direction == BonusTypes::ROCKET_V);
    const bool alongColumn = std::abs(right) <= width && !(isAlone && direction == BonusTypes::ROCKET_H);
    const bool isEnd = !isWithBomb && target.entity && isCookie(*target.entity);
    Walls broken;
    for (const Directions side : WALL_ORDER) {
        const auto [x, y] = step(side);
        // The product is negative for a side that faces the rocket. With the target at (2, 0), the
        // side with step (-1, 0) gives -2 and breaks even at a cookie, while (1, 0) gives 2 and is
        // kept there.
        const bool isBehind = x * right + y * down >= 0;
        broken.set(side, (x != 0 ? alongRow : alongColumn) && !(isEnd && isBehind));
    }
    target.removeCellWall(broken);
}
