/*
 * Runs the countdown of special pieces in two passes a step. The first looks through the board for
 * pieces with the active flag and makes a behaviour for those not yet known; the second lowers the
 * counts, takes out the behaviours that are due and runs them. The flag and the count live in the
 * piece while the behaviour waits here by its cell, so the two are compared anew in each step.
 */
#include "board/specials/bonus_behaviour_runner.h"

#include "board/model/level_history.h"
#include "board/specials/bomb_behaviour.h"
#include "board/specials/bonus_controllers.h"
#include "board/specials/glider_behaviour.h"
#include "board/specials/rainbow_behaviour.h"
#include "board/specials/rainbow_rainbow_behaviour.h"
#include "board/specials/rocket_behaviour.h"
#include "core/player_field_behaviour.h"
#include "core/session.h"

#include <algorithm>

namespace {

void recordDoubleBonus(DoubleBonusTypes type) {
    const auto count = [](std::string_view name) { service<IPlayerFieldBehaviourManager>().addValue(name, 1); };
    switch (type) {
    case DoubleBonusTypes::ROCKET_BOMB: return count("explodedRocketBomb");
    case DoubleBonusTypes::RAINBOW_RAINBOW: return count("explodedRainbowRainbow");
    case DoubleBonusTypes::JET_JET: return count("explodedGliderGlider");
    case DoubleBonusTypes::ROCKET_ROCKET: return count("explodedRocketRocket");
    case DoubleBonusTypes::BOMB_BOMB: return count("explodedBombBomb");
    case DoubleBonusTypes::JET_BOMB: return count("explodedGliderBomb");
    case DoubleBonusTypes::JET_ROCKET_H:
    case DoubleBonusTypes::JET_ROCKET_V: return count("explodedRocketGlider");
    case DoubleBonusTypes::RAINBOW_BOMB: return count("explodedBombRainbow");
    case DoubleBonusTypes::RAINBOW_JET: return count("explodedGliderRainbow");
    case DoubleBonusTypes::RAINBOW_ROCKET: return count("explodedRocketRainbow");
    case DoubleBonusTypes::NONE: return;
    }
}

// Counts a step down. A piece that was destroyed or replaced meanwhile holds its cells no longer: it fires at once.
bool isDue(const BaseBonusBehaviour& behaviour) {
    if (!behaviour.isPieceInPlace() || !behaviour.cell.entity->isBonusActive()) return true;
    Entity& piece = *behaviour.cell.entity;
    // The count is asked before it is lowered: a piece set to 2 goes to 1 and to 0 in two calls
    // and can fire in the third, while one set to 0 can fire in the very call that found it.
    if (piece.stepsToActivate > 0) {
        piece.stepsToActivate--;
        return false;
    }
    return !piece.behaveComponent.isFalling(); // its own blast would miss it
}

}

BonusBehaviourRunner::BonusBehaviourRunner(Attempt& attempt) : attempt(attempt), gliderHelper(attempt.board) {}
BonusBehaviourRunner::~BonusBehaviourRunner() = default;

// Each special piece has one behaviour, whatever it was swapped with.
BonusBehaviourRunner::Behaviour BonusBehaviourRunner::createBehaviourForBonus(Cell& cell) {
    switch (cell.entity->bonusType()) {
    case BonusTypes::BOMB: return std::make_shared<BombBehaviour>(attempt, cell);
    case BonusTypes::GLIDER: return std::make_shared<GliderBehaviour>(attempt, cell, gliderHelper);
    case BonusTypes::RAINBOW:
        if (cell.entity->doubleBonusType == DoubleBonusTypes::RAINBOW_RAINBOW)
            return std::make_shared<RainbowRainbowBehaviour>(attempt, cell);
        return std::make_shared<RainbowBehaviour>(attempt, cell);
    default: return std::make_shared<RocketBehaviour>(attempt, cell);
    }
}

void BonusBehaviourRunner::checkIfBonusesReadyToActivate() {
    for (Cell* cell : attempt.board.getAllCells()) {
        if (!isContainBonus(cell) || !cell->entity->isBonusActive()) continue;
        // A piece stays active for the whole countdown, so without this check it would get a
        // second behaviour in the next step.
        if (std::ranges::any_of(waiting, [&](const Behaviour& known) { return &known->cell == cell; })) continue;
        const Behaviour fresh = createBehaviourForBonus(*cell);
        attempt.history.switchHistory.removePairsByCell(*cell); // the swap that set it off is used up
        fresh->prepareToRun();
        recordDoubleBonus(cell->entity->doubleBonusType);
        waiting.push_back(fresh);
        if (cell->entity->stepsToActivate > 1) showArmed(*cell);
    }

    std::vector<Behaviour> due;
    // isDue() lowers a count as it answers, so it is asked once for each behaviour. Those due are
    // moved out before any of them runs, and the local list keeps them alive after the waiting
    // list has let go.
    std::erase_if(waiting, [&](const Behaviour& behaviour) {
        const bool fires = isDue(*behaviour);
        if (fires) due.push_back(behaviour);
        return fires;
    });
    for (const Behaviour& behaviour : due) activate(*behaviour);
}

void BonusBehaviourRunner::activate(BaseBonusBehaviour& behaviour) {
    if (behaviour.isPieceInPlace()) {
        Entity& piece = *behaviour.cell.entity;
        // The active flag goes down so that the next step doesn't take the piece up again, and the
        // activated one goes up so that other blasts don't set it off until complete() clears it.
        piece.setBonusActive(false);
        piece.behaveComponent.isBonusActivated = true;
        onActivateBonus(piece);
        behaviour.cell.setCellReadyForDamage(); // it goes with its blast, even if it has lost its cover in this very step
    }
    behaviour.run();
}
