#include "board/specials/bomb_behaviour.h"

#include "board/matching/explosion_types.h"
#include "board/model/obstacles_helper.h"
#include "board/refill/predictors.h"
#include "board/specials/bonus_controllers.h"
#include "board/view/sound_helper.h"
#include "core/game_parameters.h"

#include <algorithm>

BombBehaviour::BombBehaviour(Attempt& attempt, Cell& cell)
    : BaseBonusBehaviour(attempt, cell, cell.entity), doubleBonusType(cell.entity->doubleBonusType), waveDamageDealer(attempt) {
    targets = pattern->getExplodeAreaByPattern(cell);
    waveDamageDealer.launchDelay = gameTime(GameParametersKeys::BOMB_LAUNCH_DELAY);
    waveDamageDealer.waveExplosionCoef = 0;
    waveDamageDealer.onDamageApplied.add([this](Cell& target) { strike(target, EntityExplosionTypes::BOMB); });
}

void BombBehaviour::prepareToRun() {
    holdBoard();
    blockCell(cell, blockInitiator, BlockPurpose::ALL);
    blockTargets(BlockPurpose::FALLING | BlockPurpose::SWITCHING);
}

void BombBehaviour::run() {
    GFF_SimplePredictor::predict(cell);
    GFF_SimplePredictor::predict(targets);
    SoundHelper::playExplosionSound(ExplosionTypeHelper::getExplosionType(BonusTypes::BOMB, doubleBonusType));
    removeInnerWalls(*pattern);
    waveDamageDealer.applyDamage(cell.positionInModel, targets, [this, alive = shared_from_this()] {
        ObstaclesHelper::tryToRemoveHiddenStatue(model);
        complete();
    });
    damageDistantNeighbors();
    BombController::activate(attempt, cell);
    shakeAroundBlast();

    // The bomb itself goes at once.
    blockCellForAWhile(cell, blockInitiator, BlockPurpose::ALL,
                       gameTime(GameParametersKeys::BOMB_EXPLOSION_CELL_LOCK_TIME) + waveDamageDealer.launchDelay);
    cell.tryToDamage(GemColors::NONE, EntityExplosionTypes::BOMB, false);
    model.removeDestroyedEnities();
}

// What stands around the blast feels the gems that go to pieces beside it.
void BombBehaviour::damageDistantNeighbors() {
    const auto isInBlast = [&](const Cell* target) {
        return target == &cell || (std::ranges::find(targets, target) != targets.end() && !isFreeBonus(*target));
    };
    std::vector<Cell*> neighbours;
    for (const Cell* target : targets)
        if (isFreeGem(*target))
            std::ranges::copy_if(openNeighbours(*target), std::back_inserter(neighbours), std::not_fn(isInBlast));
    waveDamageDealer.damageNeighboursAfterDelay(cell, neighbours, EntityExplosionTypes::BOMB,
                                                gameTime(GameParametersKeys::BOMB_EXPLOSION_CELL_LOCK_TIME));
}
