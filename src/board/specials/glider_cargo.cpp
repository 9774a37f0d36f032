/*
 * Makes and runs what a glider brings to its target: a bomb that strikes its whole area in one go,
 * or a rocket whose hits travel along the line as a wave. Both lock their cells first, hold the
 * board in run(), wait a moment for falling pieces and then strike, and both let go of the board
 * from a callback that also keeps them alive. They have no piece of their own, so a bare special
 * piece in their way, even on the target cell, is set off and not destroyed.
 */
#include "board/specials/glider_cargo.h"

#include "board/matching/wave_damage_dealer.h"
#include "board/model/obstacles_helper.h"
#include "board/refill/predictors.h"
#include "board/specials/bonus_controllers.h"
#include "board/view/shake_effect.h"
#include "board/view/sound_helper.h"

#include <algorithm>

namespace {

class GliderBombBehaviour : public BaseBonusBehaviour { // all of its blast comes at once
public:
    GliderBombBehaviour(Attempt& attempt, Cell& cell) : BaseBonusBehaviour(attempt, cell, nullptr) {
        // The base has chosen a pattern by what stands on the target cell, which says nothing of
        // the bomb that was brought, so it is replaced.
        pattern = PatternsOfExplosions::getSimpleExplodePatternByType(BonusTypes::BOMB);
        targets = pattern->getExplodeAreaByPattern(cell);
    }
    void prepareToRun() override {
        blockCell(cell, blockInitiator, BlockPurpose::ALL);
        blockTargets(BlockPurpose::ALL);
    }
    void run() override;

private:
    Routine explode(std::shared_ptr<BaseBonusBehaviour> alive);
    void damageNeighbors() const;
};

void GliderBombBehaviour::run() {
    holdBoard();
    attempt.startRoutine(explode(shared_from_this()));
}

// Much is falling where a glider has just set off.
Routine GliderBombBehaviour::explode(std::shared_ptr<BaseBonusBehaviour> alive) {
    std::vector<Cell*> area = targets;
    // The pattern's area comes without the centre, which is struck as well and so has to be waited
    // for too.
    area.push_back(&cell);
    co_await waitForFalling(std::move(area));

    SoundHelper::playExplosionSound(EntityExplosionTypes::BOMB);
    // The walls go first, because openNeighbours() stops at them: with a wall still up, the centre
    // wouldn't feel the gems beside it.
    removeInnerWalls(*pattern);
    shakeAroundBlast();
    // Has to come before the strikes, which remove destroyed pieces: a gem that is gone has no
    // colour to pass on.
    damageNeighbors();
    // The centre was kept out until now so that damageNeighbors() took it for a neighbour. From
    // here on it is struck and predicted like the rest.
    targets.push_back(&cell);
    GFF_SimplePredictor::predict(targets);
    for (Cell* target : targets) strike(*target, EntityExplosionTypes::BOMB);
    ObstaclesHelper::tryToRemoveHiddenStatue(model);
    // The last strike is done, but the board stays held until the blast has been shown and calls
    // back.
    BombController::activate(attempt, cell, [this, alive] { complete(); });
}

// Around the blast, and in its middle, the gems that go to pieces are felt.
void GliderBombBehaviour::damageNeighbors() const {
    for (const Cell* target : targets) {
        if (!isFreeGem(*target)) continue;
        // The hit carries the colour of the broken gem, so the neighbour learns what went to
        // pieces beside it; a neighbour of two such gems is hit once for each.
        const GemColors colour = target->entity->gemColor();
        for (Cell* neighbour : openNeighbours(*target))
            if (std::ranges::find(targets, neighbour) == targets.end())
                neighbour->tryToDamage(colour, EntityExplosionTypes::BOMB, true);
    }
}

class GliderRocketBehaviour : public BaseBonusBehaviour { // slower than a rocket that starts by itself
public:
    GliderRocketBehaviour(Attempt& attempt, Cell& cell, BonusTypes direction)
        : BaseBonusBehaviour(attempt, cell, nullptr), direction(direction), waveDamageDealer(attempt) {
        pattern = PatternsOfExplosions::getSimpleExplodePatternByType(direction);
        // The direction is handed over, since the target cell holds no rocket from which it could
        // be read.
        targets = pattern->getExplodeAreaByPattern(cell, isVertical());
        waveDamageDealer.onDamageApplied.add([this](Cell& target) { onDamageApplied(target); });
    }
    void prepareToRun() override { blockTargets(BlockPurpose::ALL); }
    void run() override;

private:
    bool isVertical() const { return direction == BonusTypes::ROCKET_V; }
    Routine fire(std::shared_ptr<BaseBonusBehaviour> alive);
    void onDamageApplied(Cell& target);
    void applyDamageToWalls(Cell& target) const;

    const BonusTypes direction;
    WaveDamageDealer waveDamageDealer;
};

void GliderRocketBehaviour::run() {
    holdBoard();
    attempt.startRoutine(fire(shared_from_this()));
}

// Only its start is struck so soon that a piece may still be falling into it.
Routine GliderRocketBehaviour::fire(std::shared_ptr<BaseBonusBehaviour> alive) {
    co_await waitForFalling({&cell});

    SoundHelper::playExplosionSound(isVertical() ? EntityExplosionTypes::ROCKET_V : EntityExplosionTypes::ROCKET_H);
    GFF_SimplePredictor::predict(targets);
    // Hits the sides of the start before the wave sets off, while the gem there, if there is one,
    // still stands.
    hitBesideLine(cell, isVertical(), true);
    // The callback comes when the wave has run its course, so the board is held until the far end
    // of the line has been struck.
    waveDamageDealer.applyDamage(cell.positionInModel, targets, [this, alive] {
        ObstaclesHelper::tryToRemoveHiddenStatue(model);
        complete();
    });
    RocketController::activate(attempt, cell, direction);
    ShakeEffect::applyShakeEffectUsingParameters(cell, targets, AnimationParameters::ROCKET_SHAKING);
}

void GliderRocketBehaviour::onDamageApplied(Cell& target) {
    // Comes before the strike, since only a bare gem that is still in place makes its open
    // neighbours feel the hit.
    hitBesideLine(target, isVertical(), &target == &cell);
    strike(target, EntityExplosionTypes::ROCKET);
    applyDamageToWalls(target);
}

void GliderRocketBehaviour::applyDamageToWalls(Cell& target) const { // those across its way
    using enum Directions;
    // A vertical rocket passes through the upper and lower edges of a cell, so those walls break.
    // The walls along its sides stay and go on sheltering the neighbours there.
    target.removeCellWall(isVertical() ? Walls{UP, DOWN} : Walls{LEFT, RIGHT});
}

}

std::shared_ptr<BaseBonusBehaviour> makeGliderCargo(Attempt& attempt, Cell& target, DoubleBonusTypes cargo) {
    switch (cargo) {
    case DoubleBonusTypes::JET_BOMB: return std::make_shared<GliderBombBehaviour>(attempt, target);
    case DoubleBonusTypes::JET_ROCKET_H: return std::make_shared<GliderRocketBehaviour>(attempt, target, BonusTypes::ROCKET_H);
    case DoubleBonusTypes::JET_ROCKET_V: return std::make_shared<GliderRocketBehaviour>(attempt, target, BonusTypes::ROCKET_V);
    // Null tells the glider to strike by itself; this is the case without cargo and for a pair of
    // gliders.
    default: return nullptr;
    }
}
