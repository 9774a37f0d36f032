/*
 * Carries a glider from its launch to its last landing. The launch sends a wave over the cells
 * around it, then one glider flies off, or three for a pair of gliders, and each landing either
 * strikes its cell or hands over to a behaviour for the cargo. The board is held from
 * prepareToRun() until the last landing, which a counter of gliders in the air tells. Flights and
 * waves outlast run(), so their callbacks hold a shared pointer to this object.
 */
#include "board/specials/glider_behaviour.h"

#include "board/model/obstacles_helper.h"
#include "board/refill/predictors.h"
#include "board/specials/bonus_activator.h"
#include "board/specials/glider_cargo.h"
#include "board/specials/glider_controller.h"
#include "board/specials/glider_helper.h"
#include "board/view/shake_effect.h"
#include "core/game_parameters.h"
#include "core/sound_manager.h"
#include "engine/services.h"

#include <algorithm>

namespace {

void shakeAround(Cell& cell, ShakeEffect::Way way) {
    Cell* const epicenter[] = {&cell};
    ShakeEffect::applyShakeEffectUsingParameters(cell, epicenter, AnimationParameters::JET_SHAKING, way);
}

}

GliderBehaviour::GliderBehaviour(Attempt& attempt, Cell& cell, GliderHelper& gliderHelper)
    : BaseBonusBehaviour(attempt, cell, cell.entity),
      doubleBonusType(cell.entity->doubleBonusType),
      gliderHelper(gliderHelper),
      waveDamageDealer(attempt) {
    targets = pattern->getExplodeAreaByPattern(cell);
    waveDamageDealer.launchDelay = gameTime(GameParametersKeys::GLIDER_LAUNCH_DELAY);
    waveDamageDealer.waveExplosionCoef = 0;
    // A bare pointer is right here: the dealer is a member, and a shared pointer kept in it would
    // make the behaviour hold itself for ever.
    waveDamageDealer.onDamageApplied.add([this](Cell& target) { strike(target, EntityExplosionTypes::JET); });
}

void GliderBehaviour::prepareToRun() {
    holdBoard();
    blockCell(cell, blockInitiator, BlockPurpose::FALLING);
    blockTargets(BlockPurpose::FALLING | BlockPurpose::SWITCHING);
}

void GliderBehaviour::run() {
    applyDamageToLaunchPattern();

    GliderController::showLaunch(cell, doubleBonusType == DoubleBonusTypes::JET_JET);
    const int count = doubleBonusType == DoubleBonusTypes::JET_JET ? 3 : 1;
    // Only the first glider gets the cargo. For a pair of gliders that is JET_JET, for which
    // makeGliderCargo() returns null, so all three strike by themselves.
    for (int i = 0; i < count; ++i) launch(selectTargetCell(i), i == 0 ? doubleBonusType : DoubleBonusTypes::NONE);

    cell.tryToDamage(GemColors::NONE, EntityExplosionTypes::JET, false);
    model.removeDestroyedEnities();
    // With the piece forgotten, strike() treats this cell like the others, and complete() won't
    // clear the flag of whatever stands here by then.
    if (!isPieceInPlace()) forgetPiece();
}

void GliderBehaviour::applyDamageToLaunchPattern() {
    shakeAround(cell, ShakeEffect::Way::INWARDS);
    removeInnerWalls(*pattern);
    // The wave sets off only after the launch delay, so the cell stays locked that much longer
    // than a struck one.
    blockCellForAWhile(cell, blockInitiator, BlockPurpose::ALL,
                       gameTime(GameParametersKeys::BOMB_EXPLOSION_CELL_LOCK_TIME) + waveDamageDealer.launchDelay);
    waveDamageDealer.applyDamage(cell.positionInModel, targets, [this, alive = shared_from_this()] {
        ObstaclesHelper::tryToRemoveHiddenStatue(model);
        model.removeDestroyedEnities();
    });
    waveDamageDealer.launchDelay = 0; // the wave has begun; those around it feel it sooner
    damageNeighbors(targets);
    GFF_SimplePredictor::predict(targets);
    GFF_SimplePredictor::predict(cell);
}

// What stands beside bare gems that are struck feels it, but for what the launch strikes itself.
void GliderBehaviour::damageNeighbors(std::span<Cell* const> gems) {
    std::vector<Cell*> neighbours;
    for (const Cell* gem : gems) {
        if (!isFreeGem(*gem)) continue;
        for (Cell* neighbour : openNeighbours(*gem)) {
            // This holds for landings too: a neighbour of the target that lies in the launch area,
            // or is the launch cell, isn't hit again.
            if (neighbour == &cell || std::ranges::find(targets, neighbour) != targets.end()) continue;
            neighbours.push_back(neighbour);
            // The hit comes only after the delay below, so the neighbour is locked from now on to
            // stay where it is until then.
            blockCellForAWhile(*neighbour, blockInitiator, BlockPurpose::ALL,
                               gameTime(GameParametersKeys::BOMB_EXPLOSION_CELL_LOCK_TIME));
        }
    }
    waveDamageDealer.damageNeighboursAfterDelay(cell, neighbours, EntityExplosionTypes::JET,
                                                gameTime(GameParametersKeys::CELL_BLOCK_AFTER_EXPLOSION_TIME));
}

Cell& GliderBehaviour::selectTargetCell(int gliderIndex) const {
    const CellList launchArea = model.getNeighborCells(cell.positionInModel);
    const auto candidates = gliderHelper.getGliderTargets(cell, launchArea, engine().random.whole(0, 2));
    // With two candidates, three gliders take numbers 0, 1 and 0, so they share targets when there
    // are too few. The list is gathered anew for each glider.
    if (!candidates.empty()) return *candidates[gliderIndex % candidates.size()];
    const auto& all = model.getAllCells();
    // Nothing is worth a flight, so any cell will do. The upper end of whole() is left out, which
    // keeps the index inside the list.
    return *all[engine().random.whole(0, static_cast<int>(all.size()))];
}

void GliderBehaviour::launch(Cell& target, DoubleBonusTypes cargo) {
    SoundManager::play(SoundKeys::GLIDER_ACTION);
    ++inTheAir;
    GliderController::activate(attempt, cell, target, cargo, [this, alive = shared_from_this(), &target, cargo] {
        // land() goes on after this callback has returned, so it is given the shared pointer to
        // keep in its own routine.
        attempt.startRoutine(land(alive, &target, cargo));
    });
}

// Whatever stands on the cell by now.
Routine GliderBehaviour::land(std::shared_ptr<BaseBonusBehaviour> /*alive*/, Cell* target, DoubleBonusTypes cargo) {
    SoundManager::play(SoundKeys::GLIDER_DESTROY);
    shakeAround(*target, ShakeEffect::Way::OUTWARDS);
    if (const auto brought = makeGliderCargo(attempt, *target, cargo)) {
        brought->prepareToRun();
        // run() holds the board for the cargo before this glider lets go of it below, so the turn
        // can't end between the two. It also takes a shared pointer of its own, so the local one
        // may go.
        brought->run();
    } else {
        if (target->entity && target->entity->behaveComponent.isFalling())
            blockCellForAWhile(*target, blockInitiator, BlockPurpose::FALLING,
                               gameTime(GameParametersKeys::CELL_BLOCK_AFTER_EXPLOSION_TIME));
        co_await waitForFalling({target});
        applyDamageToTargetCell(*target);
    }
    model.removeDestroyedEnities();
    gliderHelper.clearReservedCell(*target);
    ObstaclesHelper::tryToRemoveHiddenStatue(model);
    // With three gliders the first two landings leave 2 and 1, and only the third releases the
    // board.
    if (--inTheAir == 0) complete();
}

void GliderBehaviour::applyDamageToTargetCell(Cell& target) {
    GFF_SimplePredictor::predict(target);
    // A bare special piece isn't damaged here but begins to count down, and its blast comes later.
    if (isFreeBonus(target))
        BonusActivator::activateBonusByBonus(target);
    else {
        target.tryToDamage(GemColors::NONE, EntityExplosionTypes::JET_ACTION, false);
        blockCellForAWhile(target, blockInitiator, BlockPurpose::FALLING,
                           gameTime(GameParametersKeys::CELL_BLOCK_AFTER_EXPLOSION_TIME));
    }
    SoundManager::play(SoundKeys::GLIDER_HITS_TARGET);
    Cell* const struck[] = {&target};
    damageNeighbors(struck); // a gem just destroyed is still there
}
