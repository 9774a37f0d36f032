/*
 * Fires a rainbow in stages. The constructor finds the swap partner and the cells to take,
 * prepareToRun blocks them, and run starts the show, whose callback leads to land. There the cells
 * are damaged or, if the rainbow was paired, turned into special pieces that fire some steps
 * later.
 */
#include "board/specials/rainbow_behaviour.h"

#include "board/model/entity_pool.h"
#include "board/model/level_history.h"
#include "board/model/obstacles_helper.h"
#include "board/refill/predictors.h"
#include "board/specials/bonus_controllers.h"
#include "board/view/cell_view.h"
#include "core/game_parameters.h"
#include "core/session.h"
#include "core/sound_manager.h"
#include "engine/services.h"

namespace {
constexpr int MAX_ADDITIONAL_STEPS = 3; // so that the new pieces don't fire as one
constexpr BlockPurpose STAND_STILL = BlockPurpose::FALLING | BlockPurpose::SWITCHING;
}

RainbowBehaviour::RainbowBehaviour(Attempt& attempt, Cell& cell)
    : BaseBonusBehaviour(attempt, cell, cell.entity), doubleBonusType(cell.entity->doubleBonusType) {
    // The call in the argument also sets switchPartner, on which the later stages rely. Without a
    // swap the pattern gets NONE as the colour.
    targets = pattern->getExplodeAreaByPattern(cell, findSwitchPartnerAndColor());
    GFF_SimplePredictor::predict(targets);
    GFF_SimplePredictor::predict(cell);
}

GemColors RainbowBehaviour::findSwitchPartnerAndColor() {
    GemColors color = GemColors::NONE;
    // The rainbow's cell may be either end of the pair; partner and colour come from the other
    // end. There is no early exit, so the last matching pair wins.
    for (const SwitchPair& pair : attempt.history.switchHistory.getSwitchPairs()) {
        if (!pair.contains(&cell)) continue;
        const bool isStart = pair.startCell == &cell;
        switchPartner = isStart ? pair.destinationCell : pair.startCell;
        color = isStart ? pair.destinationCellGemColor : pair.startCellGemColor;
    }
    return color;
}

void RainbowBehaviour::prepareToRun() {
    blockCell(cell, blockInitiator, BlockPurpose::ALL);
    if (switchPartner) blockCell(*switchPartner, blockInitiator, STAND_STILL);
    blockTargets(STAND_STILL);
}

void RainbowBehaviour::run() {
    holdBoard();
    SoundManager::play(SoundKeys::RAINBOW_ACTION);
    // The captured shared pointer keeps this object alive until the callback has run.
    RainbowController::activate(attempt, cell, targets, [this, alive = shared_from_this()] { land(); });
}

void RainbowBehaviour::land() {
    const float blockTime = gameTime(GameParametersKeys::CELL_BLOCK_AFTER_RAINBOW_EXPLOSION_TIME);
    for (Cell* target : targets) {
        if (doubleBonusType != DoubleBonusTypes::NONE)
            tryToSpawnBonus(*target);
        else if (target != switchPartner)
            damage(*target);
        blockCellForAWhile(*target, blockInitiator, STAND_STILL, blockTime);
    }

    blockCellForAWhile(cell, blockInitiator, BlockPurpose::ALL, blockTime);
    cell.tryToDamage(GemColors::NONE, EntityExplosionTypes::RAINBOW, false);
    if (switchPartner) {
        blockCellForAWhile(*switchPartner, blockInitiator, STAND_STILL, blockTime);
        // A special piece on the partner's cell is not hit here.
        if (!isContainBonus(switchPartner)) damage(*switchPartner);
    }
    // Has to follow all the damage: damage() still reads the colour of gems that are already
    // destroyed.
    model.removeDestroyedEnities();
    ObstaclesHelper::tryToRemoveHiddenStatue(model);
    complete();
}

// What stands beside a gem feels it go, as in a match.
void RainbowBehaviour::damage(Cell& target) const {
    target.tryToDamage(GemColors::NONE, EntityExplosionTypes::RAINBOW, false);
    if (target.view) viewOf(target)->setDestroyEffectGem();
    // A gem that only loses a cover is still there, and its neighbours feel nothing.
    if (!isDestroyed(target.entity)) return;
    for (Cell* neighbour : openNeighbours(target))
        neighbour->tryToDamage(target.entity->gemColor(), EntityExplosionTypes::RAINBOW_GEM, true);
}

void RainbowBehaviour::tryToSpawnBonus(Cell& target) const {
    // Drawn before the check, so a rocket's direction uses up a random number even where nothing
    // is spawned.
    const BonusTypes type = getBonusToSpawn();
    if (!isAllowedToSpawnBonus(target)) return target.tryToDamage(GemColors::NONE, EntityExplosionTypes::RAINBOW, false);
    if (target.entity)
        attempt.pieces.modifyEntity(*target.entity, type);
    else
        attempt.pieces.createEntity(type, &target);
    target.entity->setBonusActive(true);
    // The upper bound is exclusive, so 0 to 3 steps are added: with a base of 2 a piece gets 2 to
    // 5.
    target.entity->stepsToActivate =
        GameSession::getGameParams().getIntValue(GameParametersKeys::STEPS_TO_ACTIVATE_BONUS_SPAWNED_BY_RAINBOW) +
        engine().random.whole(0, MAX_ADDITIONAL_STEPS + 1);
}

BonusTypes RainbowBehaviour::getBonusToSpawn() const {
    switch (doubleBonusType) {
    case DoubleBonusTypes::RAINBOW_BOMB: return BonusTypes::BOMB;
    case DoubleBonusTypes::RAINBOW_JET: return BonusTypes::GLIDER;
    default: return engine().random.whole(0, 2) == 0 ? BonusTypes::ROCKET_H : BonusTypes::ROCKET_V;
    }
}
