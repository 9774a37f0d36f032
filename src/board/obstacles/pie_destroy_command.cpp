/*
 * Plays out a pie's burst over several frames. The first part locks the board, holds back the
 * refill and counts one more active bonus, then starts a routine that shakes the board and sends
 * the wave. After the wave the routine takes down the walls, gives the count back and reports the
 * end.
 */
#include "board/obstacles/pie_destroy_command.h"

#include "board/matching/wave_damage_dealer.h"
#include "board/model/obstacles_helper.h"
#include "board/refill/predictors.h"
#include "board/specials/bonus_activator.h"
#include "board/view/game_field_effect.h"
#include "board/view/shake_effect.h"
#include "core/game_parameters.h"
#include "core/session.h"

#include <set>

namespace {

constexpr float COMPLETION_COEF = 1.5f;                  // of the shake's time: then the wave begins
constexpr float BURST_LIFETIME = 2, SPLASH_LIFETIME = 1; // seconds

// Its cells are hit one after the other, and it loses one candle for all of them.
bool isKnownBasket(const Cell& cell, std::set<GridPosition>& baskets) {
    constexpr auto BASKET = CellModifierTypes::BASKET;
    // The first cell of a basket puts its root into the set and is hit; later cells with the same
    // root find it there. The modifier is tested first, as at() needs an entry for the basket.
    return isContainModifier(cell, BASKET) && !baskets.insert(cell.compositeRootItemCoord.at(BASKET)).second;
}

}

void PieDestroyCommand::execute(Cell& pie, Done done) {
    LevelModel& model = attempt.board;
    startCell = &pie;
    for (Cell* target : model.getAllCells()) blockCell(*target, blockInitiator, BlockPurpose::ALL);
    model.isGameFieldReadyToFill = false;
    // Taken back at the end of strike, so each burst leaves the count as it found it.
    model.activeBonusCounter++;
    GFF_BasePredictor::predict(model.getAllCells());
    playGameFieldEffect(pie, "pie_destroy_effect", BURST_LIFETIME);
    attempt.startRoutine(strike(std::move(done)));
}

Routine PieDestroyCommand::strike(Done done) {
    LevelModel& model = attempt.board;
    constexpr const ShakeParameters& SHAKING = AnimationParameters::RR_SHAKING;
    ShakeEffect::applyShakeEffectUsingParameters(*startCell, model.getAllCells(), SHAKING);
    // A tween time of .4 seconds makes the wave begin after .6.
    co_await seconds(SHAKING.tweenTime * COMPLETION_COEF);

    const float lockTime = GameSession::getGameParams().getFloatValue(GameParametersKeys::BOMB_EXPLOSION_CELL_LOCK_TIME);
    WaveDamageDealer wave(attempt);
    std::set<GridPosition> baskets;
    bool isOver = false;
    // The callbacks refer to locals of the routine, which live on in its frame during the wait
    // below.
    wave.onDamageApplied.add([&](Cell& target) {
        blockCellForAWhile(target, blockInitiator, BlockPurpose::ALL, lockTime);
        playGameFieldEffect(target, "cream_splash", SPLASH_LIFETIME);
        if (!isKnownBasket(target, baskets)) BonusActivator::strike(target, EntityExplosionTypes::RAINBOW_RAINBOW);
    });
    wave.applyDamage(startCell->positionInModel, model.getAllCells(), [&] { isOver = true; });
    model.removeDestroyedEnities();
    // Waiting on a flag also works when the wave ends within applyDamage itself.
    co_await until([&] { return isOver; });

    for (Cell* target : model.getAllCells()) target->removeCellWall(ALL_WALLS);
    ObstaclesHelper::tryToRemoveHiddenStatue(model);
    model.activeBonusCounter--;
    done();
}
