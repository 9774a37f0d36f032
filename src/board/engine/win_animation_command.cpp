/*
 * Plays out the end of a won level over many calls of execute. The first call starts celebrate, a
 * routine that strips covers, fires the special pieces and turns the moves left into new ones
 * until none remain. It then sets isFinale, after which each call fires whatever special piece is
 * on the board. Pieces with extra moves are used up by routines of their own. The command
 * completes once the board has stayed quiet for two calls in a row.
 */
#include "board/engine/win_animation_command.h"

#include "board/attempt.h"
#include "board/engine/command_flow_controller.h"
#include "board/model/entity_pool.h"
#include "board/model/level_history.h"
#include "board/model/level_model.h"
#include "board/view/fly_targets_view.h"
#include "board/view/sound_helper.h"
#include "core/sound_manager.h"
#include "engine/services.h"

#include <algorithm>

namespace {

constexpr float TIME_BETWEEN_BONUSES = .3f; // that fire, and after the last one
constexpr float TIME_TO_HIT_COVER = 1;
constexpr int HITS_ON_COVER = 2;

constexpr std::array NEW_BONUSES{BonusTypes::ROCKET_H, BonusTypes::ROCKET_V, BonusTypes::GLIDER, BonusTypes::BOMB};
constexpr std::array FIRING_ORDER{BonusTypes::GLIDER, BonusTypes::BOMB, BonusTypes::ROCKET_H, BonusTypes::ROCKET_V,
                                  BonusTypes::RAINBOW};
// These are counts, not indices: 4 takes in gliders, bombs and both rockets, 3 leaves out the
// vertical ones. Rainbows are reached only when all kinds are fired together.
constexpr std::size_t UP_TO_ROCKET_V = 4, UP_TO_ROCKET_H = 3; // of the firing order

std::vector<Cell*> cellsWith(const LevelModel& board, auto fits) {
    std::vector<Cell*> found;
    std::ranges::copy_if(board.getAllCells(), std::back_inserter(found),
                         [&](const Cell* cell) { return cell->entity && fits(*cell->entity); });
    return found;
}

void hit(Entity& piece, EntityModifierTypes cover) {
    if (getModifierHitPoints(piece, cover) > 0) piece.modifiers.damage(cover);
}

void takeOffAllCovers(Entity& piece) {
    // Works on a copy, because damage may change the piece's own list during the loop.
    const std::vector<Modifier> covers = piece.modifiers.all();
    for (const Modifier& cover : covers) {
        // With the hit points at 1, a single damage call is enough, however many there were.
        piece.modifiers.setHp(cover.type, 1);
        piece.modifiers.damage(cover.type);
    }
}

}

// For done, exchange must return true from the previous call while wasQuiet already holds true
// from this one. The answers true, false, true therefore do not complete; the next true does.
void WinAnimationCommand::execute(Done done) {
    const auto extraMoves = cellsWith(attempt.board, isAdditionalMovesBonus);
    if (!areExtraMovesUsed && !extraMoves.empty()) {
        areExtraMovesUsed = true;
        for (Cell* cell : extraMoves) attempt.startRoutine(useUpExtraMoves(cell));
    }
    // exchange returns the old value, so only the first call starts the routine.
    if (!std::exchange(hasBegun, true)) attempt.startRoutine(celebrate());
    if (isFinale)
        for (const BonusTypes type : FIRING_ORDER) fireAllOfType(type);

    // In between, the last pieces that fell may have matched.
    if (std::exchange(wasQuiet, isQuiet()) && wasQuiet) done();
}

bool WinAnimationCommand::isQuiet() const {
    // All moves must be spent and no special piece left, even an idle one, since it still has to
    // fire.
    return attempt.history.countOfMoves() <= 0 && attempt.board.isGameFieldStable() &&
           cellsWith(attempt.board, [](const Entity& piece) {
               return piece.behaveComponent.isFalling() || isBonus(piece);
           }).empty();
}

Routine WinAnimationCommand::celebrate() {
    // uncover runs once and gives the latest moment to wait for; the wait ends earlier if no
    // covered piece is left.
    const double latest = engine().clock.time + uncover();
    while (engine().clock.time < latest && !coveredCells().empty()) co_await nextFrame();
    // The body runs at least once, so special pieces on the board fire even when no moves are
    // left. It repeats when useUpMoves found no room for a piece and returned with moves unspent.
    do {
        co_await fireInTurn(UP_TO_ROCKET_V);
        // Unlike fireInTurn, this takes in rainbows and pieces that are still falling.
        co_await seconds(fire(cellsWith(attempt.board, isBonus)));
        co_await useUpMoves();
    } while (attempt.history.countOfMoves() > 0);
    co_await fireInTurn(UP_TO_ROCKET_H);
    isFinale = true;
}

// Windows come off all pieces, ice and chains off special ones: they would only lose them when they fire.
std::vector<Cell*> WinAnimationCommand::coveredCells() const {
    return cellsWith(attempt.board, [](const Entity& piece) {
        return isBonus(piece) ? isHaveAnyModifier(piece) : getModifierHitPoints(piece, EntityModifierTypes::WINDOW) > 0;
    });
}

float WinAnimationCommand::uncover() const {
    float longest = 0;
    for (Cell* cell : coveredCells()) {
        float time = 0;
        for (const auto cover : {EntityModifierTypes::WINDOW, EntityModifierTypes::CHAIN, EntityModifierTypes::ICE})
            if (cell->entity) time += attempt.pieces.setEntityModifierHpToZeroAndDestroyEntity(*cell, cover);
        // Covers of one piece add up, but pieces are uncovered side by side: with .5 + .3 seconds
        // on one and .6 on another, the result is .8.
        longest = std::max(longest, time);
    }
    return longest;
}

// Each kind fires again with those after it, as others may have come down meanwhile; only the newest is waited for.
Routine WinAnimationCommand::fireInTurn(std::size_t kinds) {
    // With kinds = 3 the rounds are glider; glider, bomb; glider, bomb, horizontal rocket. If the
    // newest kind is absent, its wait is 0 and the next round follows without a pause.
    for (std::size_t newest = 0; newest < kinds; ++newest) {
        float wait = 0;
        for (std::size_t kind = 0; kind <= newest; ++kind) wait = fireAllOfType(FIRING_ORDER[kind]);
        co_await seconds(wait);
    }
}

float WinAnimationCommand::fireAllOfType(BonusTypes type) const {
    return fire(cellsWith(attempt.board, [type](const Entity& piece) {
        // Pieces that already fire are left out, which lets execute call this again and again in
        // the finale.
        const EntityBehaviourComponent& state = piece.behaveComponent;
        return isCurrentBonus(piece, type) && !state.isBonusActivated && !piece.isBonusActive() && !state.isFalling();
    }));
}

// Sets the pieces off .3 seconds apart: three of them start at 0, .3 and .6, and the result is
// 1.2, with one more gap after the last.
float WinAnimationCommand::fire(std::span<Cell* const> bonuses) const {
    if (bonuses.empty()) return 0;
    float wait = 0;
    for (Cell* cell : bonuses) {
        Entity& piece = *cell->entity;
        takeOffAllCovers(piece);
        if (!piece.isBonusActive() && !piece.behaveComponent.isBonusActivated) {
            piece.behaveComponent.isImmuneForDamage = false;
            piece.setBonusActive(true);
            // The delay is counted in whole steps, rounded down: .6 seconds at .25 a step gives 2.
            piece.stepsToActivate = static_cast<int>(wait / attempt.flow.getStepTime());
        }
        // A piece that fires already takes up its gap too, so the delay depends only on the place
        // in the span.
        wait += TIME_BETWEEN_BONUSES;
    }
    return wait + TIME_BETWEEN_BONUSES;
}

// Moves

Routine WinAnimationCommand::useUpMoves() {
    ILevelHistory& history = attempt.history;
    int made = 0;
    while (history.countOfMoves() > 0) {
        Cell* cell = getRandomCellForBonus();
        if (!cell) {
            // Those on the board may make room. Without any, nothing ever will.
            const LevelModel& board = attempt.board;
            // A count of 0 ends the loop in celebrate. Otherwise the moves are kept, and celebrate
            // fires what is there before it tries again.
            if (board.isGameFieldStable() && cellsWith(board, isBonus).empty()) history.setMovesCount(0);
            co_return;
        }
        attempt.flights.showSpawnWinBonusEffect(getViewPosition(*cell));
        co_await seconds(FlyTargetsView::WIN_BONUS_FLY_TIME);
        attempt.pieces.tryToModifyCellEntityAsBonus(*cell, NEW_BONUSES[nextBonusTypeIndex]);
        // Goes round the four kinds: after index 3, the bomb, (3 + 1) % 4 leads back to 0.
        nextBonusTypeIndex = (nextBonusTypeIndex + 1) % NEW_BONUSES.size();
        // The move is spent only when its piece exists, so isQuiet stays false while the effect is
        // still flying.
        history.nextMoveStarted();
        SoundManager::play(SoundKeys::BONUS_CREATION);
        SoundHelper::playPop(made++); // in the frame in which the piece is there
    }
}

Cell* WinAnimationCommand::getRandomCellForBonus() const {
    auto cells = cellsWith(attempt.board, [](const Entity& piece) { return !isBonus(piece) && !isHaveAnyModifier(piece); });
    std::vector<Cell*> open; // from the others a rainbow on its way would take the new piece unfired
    std::ranges::copy_if(cells, std::back_inserter(open), [](const Cell* cell) { return !isLocked(*cell); });
    // Locked cells serve only as a fallback when there is no open one.
    if (!open.empty()) cells = std::move(open);
    if (cells.empty()) return nullptr;
    const int others = static_cast<int>(cells.size()) - 1; // the last one is never chosen, unless it is alone
    // The upper bound is exclusive: five cells give whole(0, 4) and so an index from 0 to 3, a
    // single cell gives whole(0, 1) and so 0.
    return cells[static_cast<std::size_t>(engine().random.whole(0, std::max(others, 1)))];
}

// A piece with extra moves goes too.
Routine WinAnimationCommand::useUpExtraMoves(Cell* cell) {
    // Lives in the coroutine across the waits, so the same initiator that sets the block also
    // lifts it.
    CellBlockInitiatorInfo initiator;
    // Keeps the piece from falling out of this cell while its covers are being hit.
    blockCell(*cell, initiator, BlockPurpose::FALLING);
    // The piece is read from the cell again each round, as it may be gone after the wait. There
    // are at most two rounds, and none for a piece without covers.
    for (int hits = 0; hits < HITS_ON_COVER && cell->entity && isHaveAnyModifier(*cell->entity); ++hits) {
        hit(*cell->entity, EntityModifierTypes::CHAIN);
        hit(*cell->entity, EntityModifierTypes::ICE);
        if (isHaveAnyModifier(*cell->entity)) co_await seconds(TIME_TO_HIT_COVER);
    }
    co_await nextFrame();
    unblockCell(*cell, initiator, BlockPurpose::FALLING);
    // Comes right after the block is lifted, with no wait between, so the piece is hit before it
    // can fall.
    cell->tryToDamage(GemColors::NONE, EntityExplosionTypes::BOMB, false);
}
