/*
 * Brings the boosters chosen before the game onto the board as lights that fall on gems and turn
 * them into bonuses. For each enabled type, implement picks the bonus, a random cell is selected
 * and locked, and a light is sent to it. boosterTransfers counts the lights in the air, and a
 * routine holds back completion until it is zero.
 */
#include "board/boosters/show_pre_game_boosts_command.h"

#include "board/attempt.h"
#include "board/model/entity_pool.h"
#include "board/model/level_history.h"
#include "board/model/level_model.h"
#include "board/view/effect_creation_helper.h"
#include "board/view/sound_helper.h"
#include "board/view/trail_effect.h"
#include "core/booster_rules.h"
#include "core/game_parameters.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/server_services.h"
#include "core/session.h"
#include "engine/services.h"

namespace {

constexpr float SPEED = 8, DELAY = .2f; // units a second, seconds
constexpr Vec3 ABOVE_CELL{0, 5, 0};     // where they come from

}

void ShowPreGameBoostsCommand::execute(Done done) {
    // The command object lives as long as its attempt, so what an earlier run left behind is
    // cleared.
    allreadySelectedCells.clear();
    boosterTransfers = 0;
    PlayerPreGameBoosters& boosters = service<IPlayerPersistenceManager>().player()->preGameBoosters;
    for (const PreGameBoosterTypes type : VALUES<PreGameBoosterTypes>) {
        if (!boosters.isEnabled(type)) continue;
        implement(type);
        boosters.boosterWasUsed(type);
        service<IGameOfWhalesManager>().convertingEvent({{std::string(rulesOf(type).name), -1}}, "game");
    }
    // With nothing in the air there is no sound and no waiting: the command completes inside this
    // call.
    if (boosterTransfers == 0) return done();
    // This is the moment of landing: 0.2 + 5 / 8 = 0.825 seconds after the start.
    attempt.startRoutine(SoundHelper::playArrival(DELAY + ABOVE_CELL.y / SPEED));
    attempt.startRoutine(waitForAllTransfers(std::move(done)));
}

Routine ShowPreGameBoostsCommand::waitForAllTransfers(Done done) {
    co_await until([this] { return boosterTransfers <= 0; });
    done();
}

void ShowPreGameBoostsCommand::implement(PreGameBoosterTypes type) {
    switch (type) {
    case PreGameBoosterTypes::ROCKET:
        // The upper bound is exclusive, as the index in selectCellForIngameBooster also needs, so
        // the draw is 0 or 1.
        return startSpawningBooster(engine().random.whole(0, 2) == 1 ? BonusTypes::ROCKET_H : BonusTypes::ROCKET_V);
    case PreGameBoosterTypes::BOMB: return startSpawningBooster(BonusTypes::BOMB);
    case PreGameBoosterTypes::TWO_GLIDERS:
        // Two separate spawns: the gliders get different cells and are counted one by one.
        startSpawningBooster(BonusTypes::GLIDER);
        return startSpawningBooster(BonusTypes::GLIDER);
    case PreGameBoosterTypes::RAINBOW: return startSpawningBooster(BonusTypes::RAINBOW);
    }
}

void ShowPreGameBoostsCommand::startSpawningBooster(BonusTypes bonus) {
    if (Cell* cell = selectCellForIngameBooster())
        startConvertingCellToBonus(*cell, bonus);
    else
        engine().log.error("There is no place for ingame bonus");
}

// A plain gem that the level's maker left to chance and that no goal wants, but none on a stone.
Cell* ShowPreGameBoostsCommand::selectCellForIngameBooster() {
    // A copy, so that the erasing below leaves the history as it is.
    std::vector<Cell*> cells = attempt.history.notPredefinedCells;
    std::erase_if(cells, [&](const Cell* cell) {
        if (!isFreeGem(*cell) || isContainModifier(*cell, CellModifierTypes::STONE)) return true;
        // A goal protects its colour until it is completed: while red gems are still to be
        // collected no red gem is taken, afterwards they are free again.
        const auto wants = [&](const auto& target) {
            return !target.second.isCompleted() && target.second.isGemCollect() &&
                   target.second.getGemColor() == cell->entity->gemColor();
        };
        // A cell picked a moment ago still holds its gem until the light lands, so the list of
        // picks is what prevents choosing it twice.
        return std::ranges::any_of(attempt.board.targets.levelTargets, wants) ||
               std::ranges::find(allreadySelectedCells, cell) != allreadySelectedCells.end();
    });
    if (cells.empty()) return nullptr;
    return allreadySelectedCells.emplace_back(cells[engine().random.whole(0, static_cast<int>(cells.size()))]);
}

// Counting and locking come before the light is sent, so the routine waits for it and the gem
// stays in place meanwhile.
void ShowPreGameBoostsCommand::startConvertingCellToBonus(Cell& cell, BonusTypes bonus) {
    ++boosterTransfers;
    blockCell(cell, blockInitiator, BlockPurpose::ALL);
    const Vec3 place = getViewPosition(cell);
    EffectsPool& pool = attempt.effects.pool();
    Object& light = pool.getEffectInstanceByName(EffectNames::PREGAME_TRAIL_EFFECT_NAME);
    TrailEffect::spawnEffect(light, place + ABOVE_CELL, place, SPEED, DELAY)
        .onComplete.add(this, [this, &cell, &pool, &light, bonus] {
            pool.returnEffectToPool(EffectNames::PREGAME_TRAIL_EFFECT_NAME, light);
            attempt.pieces.tryToModifyCellEntityAsBonus(cell, bonus);
            unblockCell(cell, blockInitiator, BlockPurpose::ALL);
            // The entity is read after the conversion, so the immunity goes to the bonus that now
            // stands there.
            setAsImmuneForDamageForAWhile(*cell.entity, GameSession::getGameParams().getFloatValue(
                                                            GameParametersKeys::IMMUNE_TO_DAMAGE_AFTER_CONVERT_TIME));
            // Lowered last, so that the command completes with the bonus in place and the cell
            // unlocked.
            --boosterTransfers;
        });
}
