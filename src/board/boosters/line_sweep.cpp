/*
 * Sends a train or a firework across the board and damages one row or column in step with it.
 * LineSweep::start works out an entry point off the screen, from which both the visible effect and
 * the damage wave set out. WaveDamageDealer reports cells back through onDamageApplied, which
 * locks them, takes down walls and strikes. When the wave is over, its callback lowers
 * activeBonusCounter, removes the tints and completes the command. What differs between the two
 * boosters is in their SweepRules.
 */
#include "board/boosters/line_sweep.h"

#include "board/boosters/use_hammer_command.h"
#include "board/level_guests.h"
#include "board/model/level_model.h"
#include "board/model/obstacles_helper.h"
#include "board/specials/bonus_activator.h"
#include "board/view/animation_parameters.h"
#include "board/view/cell_view.h"
#include "board/view/effect_creation_helper.h"
#include "core/game_parameters.h"
#include "core/session.h"
#include "core/sound_manager.h"
#include "engine/drawing.h"
#include "engine/tween.h"

// The flight takes 30 / 8 = 3.75 seconds after the start delay. An empty burst means that the
// train just goes back to its pool at the end.
const SweepRules TRAIN_RULES{.type = InGameBoosterTypes::TRAIN,
                             .isRow = true,
                             .delayPerCell = AnimationParameters::TRAIN_WAVE_EXPLOSTION_DELAY_COEF,
                             .speed = 8,
                             .flight = 30,
                             .effect = "train_to_launch",
                             .burst = {},
                             .sound = ScreenSoundKeys::TRAIN_PASSES};
const SweepRules FIREWORKS_RULES{.type = InGameBoosterTypes::FIREWORKS,
                                 .isRow = false,
                                 .delayPerCell = AnimationParameters::FIREWORK_WAVE_EXPLOSTION_DELAY_COEF,
                                 .speed = 11,
                                 .flight = 10.45f,
                                 .effect = "fireworks_to_launch",
                                 .burst = "fireworks_burst",
                                 .sound = ScreenSoundKeys::FIREWORKS_RISE};

namespace {

constexpr float BEYOND_SCREEN = 1; // units
constexpr float START_DELAY = 0.1f, BURST_LIFETIME = 1.5f;

// The sweep keeps the aimed cell's own coordinate across its path and takes the other one from the
// screen's edge. Without a main camera it starts at the aimed cell itself.
Vec3 entryTo(const Cell& aimed, bool isRow) {
    const Vec3 place = getViewPosition(aimed);
    const Camera* camera = Camera::main();
    if (!camera) return place;
    if (isRow) return {camera->fromViewport({1, 0}).x + BEYOND_SCREEN, place.y};
    return {place.x, camera->fromViewport({0, 0}).y - BEYOND_SCREEN};
}

// Where the wave starts from, counted in cells.
GridPosition epicentreAt(Vec3 entry, const Cell& aimed) {
    // World units become cells here. Rows count downwards while y grows upwards, hence the minus
    // for the row. With cells of size 1 and column 3 aimed at, an entry 6.5 units to the right
    // gives 9.5, cut to column 9; for row 4, an entry 5 units below gives row 9. The result may
    // lie outside the board.
    const Vec3 way = (entry - getViewPosition(aimed)) * (1 / getViewSize(aimed));
    const auto [column, row] = aimed.positionInModel;
    return {static_cast<int>(way.x + static_cast<float>(column)), static_cast<int>(static_cast<float>(row) - way.y)};
}

}

std::vector<Cell*> sweptCells(const Cell& aimed, bool isRow) {
    const LevelModel& board = *aimed.model;
    if (!isRow) return board.getColumn(aimed.positionInModel.x);
    std::vector<Cell*> row;
    // Places of the row that have no cell are left out, so the list may be shorter than the board
    // is wide.
    for (int column = 0; column < board.levelSize.x; ++column)
        if (Cell* cell = board.getCell(column, aimed.positionInModel.y)) row.push_back(cell);
    return row;
}

// The handler is added once here and not in start, as a second one would strike cells twice when
// the same command runs again. The rules are kept by reference and have to outlive the sweep.
LineSweep::LineSweep(Attempt& attempt, const SweepRules& rules) : attempt(attempt), rules(rules), waveDamageDealer(attempt) {
    waveDamageDealer.waveExplosionCoef = rules.delayPerCell;
    waveDamageDealer.onDamageApplied.add([this](Cell& target) { onDamageApplied(target); });
}

LineSweep::~LineSweep() { // the attempt may end while it is under way
    if (isUnderWay) tintFieldForBooster(rules.type, false);
}

// The counter raised here is lowered in the wave's callback, so the two must stay paired. The
// effect and the wave share one entry point; changing it for one alone would break their step.
void LineSweep::start(Cell& aimed, Done done) {
    LevelModel& board = attempt.board;
    isUnderWay = true;
    board.isGameFieldReadyToFill = false;
    board.activeBonusCounter++;

    const std::vector<Cell*> targets = sweptCells(aimed, rules.isRow);
    if (!rules.isRow) // else what its wave sets in motion would slip past it
        for (Cell* target : targets) blockCell(*target, blockInitiator, BlockPurpose::FALLING | BlockPurpose::SWITCHING);

    const Vec3 entry = entryTo(aimed, rules.isRow);
    launch(entry, getViewSize(aimed));
    waveDamageDealer.applyDamage(epicentreAt(entry, aimed), targets, [this, &board, done = std::move(done)] {
        ObstaclesHelper::tryToRemoveHiddenStatue(board);
        board.activeBonusCounter--;
        showRestOfBoard();
        done({.isSucess = true, .boosterType = rules.type});
    });
    // This runs as soon as applyDamage returns, not in the callback that ends the wave.
    board.removeDestroyedEnities();
}

void LineSweep::launch(Vec3 from, float size) const {
    EffectsPool& pool = attempt.effects.pool();
    Object& effect = pool.getEffectInstanceByName(rules.effect);
    effect.setPosition(from);
    // The train is turned by a quarter because it travels to the left; the firework keeps its
    // upright picture.
    effect.setLocalAngles({0, 0, rules.isRow ? 90.f : 0.f});
    effect.setLocalScale({size, size, 1});
    effect.setActive(true);
    const Vec3 end = from + (rules.isRow ? Vec3{-1, 0} : Vec3{0, 1}) * rules.flight;
    // The callbacks refer to the rules object and the pool, not to this sweep, so they do not need
    // the sweep to be alive when the flight ends. The effect must go back under the name it was
    // taken by.
    moveTo(effect, end, 0)
        .speed(rules.speed)
        .ease(Easing::LINEAR)
        .delay(START_DELAY)
        .onStart([&rules = rules] { SoundManager::play(rules.sound); })
        .onComplete([&rules = rules, &pool, &effect, end] {
            if (!rules.burst.empty()) pool.show(rules.burst, end, BURST_LIFETIME);
            pool.returnEffectToPool(rules.effect, effect);
        });
}

// The cell is locked before it is struck, so that the lock already stands when the strike changes
// what is there.
void LineSweep::onDamageApplied(Cell& target) {
    using enum Directions;
    const float lockTime = // the fireworks' one is a setting of the game, and longer than their wave takes for a cell
        rules.isRow ? rules.delayPerCell
                    : GameSession::getGameParams().getFloatValue(GameParametersKeys::FIREWORK_WAVE_EXPLOSTION_DELAY_COEF);
    blockCellForAWhile(target, blockInitiator, BlockPurpose::ALL, lockTime);
    // Just the neighbours beside the path are named. Those along it are swept themselves and lose
    // their walls in their own turn.
    removeWallsAround(target, rules.isRow ? std::array{UP, DOWN} : std::array{LEFT, RIGHT});
    BonusActivator::strike(target, EntityExplosionTypes::BOMB);
}

void LineSweep::showRestOfBoard() {
    // Cleared first, so that the destructor does not take the tint away a second time.
    isUnderWay = false;
    for (const Cell* cell : attempt.board.getAllCells())
        if (cell->view) viewOf(*cell)->tintView(false);
    tintFieldForBooster(rules.type, false);
}
