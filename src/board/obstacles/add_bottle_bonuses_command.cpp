/*
 * Sends the special pieces recorded for broken bottles to plain gems drawn at random. The chosen
 * cell is blocked at once, a trail flies to it from the bottle, and the landing converts the piece
 * and unblocks the cell. The command reports done without waiting for the flights, so the cleared
 * ready flag is what holds the board meanwhile.
 */
#include "board/obstacles/add_bottle_bonuses_command.h"

#include "board/attempt.h"
#include "board/model/entity_pool.h"
#include "board/model/level_history.h"
#include "board/refill/chance.h"
#include "board/view/effect_creation_helper.h"
#include "board/view/sound_helper.h"
#include "board/view/trail_effect.h"
#include "core/game_parameters.h"
#include "core/session.h"

#include <cmath>

namespace {

constexpr float SPEED = 5, DELAY = .2f; // units a second, seconds

}

void AddBottleBonusesCommand::execute(Done done) {
    checkBottleDrops();
    done();
}

void AddBottleBonusesCommand::checkBottleDrops() {
    BottleDropsHistory& broken = attempt.history.bottleDropsHistory;
    for (auto& [bottle, drops] : broken)
        for (BottleDrop& drop : drops) {
            if (drop.bonusType == BonusTypes::NONE) continue;
            Cell* target = getCellForBonusPlacing();
            // Returns before the history is cleared. Drops already sent were set to NONE, so a
            // later run skips them and takes up the rest.
            if (!target) return;
            startConvertingCellToBonus(*bottle, *target, std::exchange(drop.bonusType, BonusTypes::NONE));
        }
    broken.clear();
}

Cell* AddBottleBonusesCommand::getCellForBonusPlacing() const {
    std::vector<Cell*> suitable;
    for (Cell* cell : attempt.board.getAllCells())
        if (isFreeGem(*cell) && !getBlockStatus(*cell, BlockPurpose::FALLING)) suitable.push_back(cell);
    return suitable.empty() ? nullptr : anyOf(suitable);
}

void AddBottleBonusesCommand::startConvertingCellToBonus(const Cell& bottle, Cell& target, BonusTypes type) {
    attempt.board.isGameFieldReadyToFill = false; // the turn waits for it
    // Blocked before the next drop is placed, so that getCellForBonusPlacing doesn't offer the
    // same gem twice.
    blockCell(target, blockInitiator, BlockPurpose::ALL);
    const auto land = [this, cell = Ref(&target), type] {
        if (!cell) return; // the attempt has ended meanwhile, and this command with it
        attempt.pieces.tryToModifyCellEntityAsBonus(*cell, type);
        unblockCell(*cell, blockInitiator, BlockPurpose::ALL);
        const float immunity =
            GameSession::getGameParams().getFloatValue(GameParametersKeys::IMMUNE_TO_DAMAGE_AFTER_CONVERT_TIME);
        if (!cell->entity) return;
        setAsImmuneForDamageForAWhile(*cell->entity, immunity);
    };
    EffectsPool& pool = attempt.effects.pool();
    Object& trail = pool.getEffectInstanceByName(EffectNames::TRAIL_EFFECT_NAME);
    const Vec3 from = getViewPosition(bottle), to = getViewPosition(target);
    // Uses the same speed and delay as the trail, so that the sound falls on its landing: 10 units
    // take 0.2 + 10 / 5 = 2.2 seconds.
    attempt.startRoutine(SoundHelper::playArrival(DELAY + std::hypot(to.x - from.x, to.y - from.y) / SPEED));
    // The pool is held through a Ref and tested, as it may be gone by the time the trail ends.
    TrailEffect::spawnEffect(trail, from, to, SPEED, DELAY).onComplete.add([land, pool = Ref(&pool), trail = &trail] {
        land();
        if (pool) pool->returnEffectToPool(EffectNames::TRAIL_EFFECT_NAME, *trail);
    });
}
