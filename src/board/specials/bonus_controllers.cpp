/*
 * Plays the pictures and sounds of special pieces: one swelling while a piece counts down, then
 * the blast, the flights or the beams when it fires. Effects come from the pool of the attempt or
 * are played on a cell, and what takes longer runs as a routine of the attempt. The callbacks hang
 * on fixed delays and not on the end of an animation, so the behaviours that wait for them go on
 * at the same moment whatever is to be seen.
 */
#include "board/specials/bonus_controllers.h"

#include "board/attempt.h"
#include "board/model/level_model.h"
#include "board/view/cell_view.h"
#include "board/view/effect_creation_helper.h"
#include "board/view/entity_view.h"
#include "board/view/game_field_effect.h"
#include "board/view/gem_colours.h"
#include "board/view/shake_effect.h"
#include "core/sound_manager.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/tween.h"

#include <algorithm>

namespace {

using Times = AnimationParameters;

constexpr float ROCKET_SPEED = 33, MAX_ROCKET_DISTANCE = 60; // in units
// Seconds
constexpr float ARMED_TIME = 0.42f, ARMED_EFFECT_LIFETIME = 0.7f;
constexpr float BOMB_SWELLING_TIME = 0.24f, ROCKET_LAUNCH_DELAY = 0.15f, ROCKET_BURST_LIFETIME = 1,
                RAINBOW_CALLBACK_DELAY = 1.75f;
constexpr float MOST_TIME_TO_FIRE = 3; // of an armed rainbow where frames are slow: it dims the board anew as it fires

// Positive angles turn anticlockwise: 90 brings what points up round to the left.
float turnedTo(Directions way) { // degrees, for what points up
    switch (way) {
    case Directions::LEFT: return 90;
    case Directions::RIGHT: return -90;
    case Directions::DOWN: return 180;
    default: return 0;
    }
}

void launchRocket(EffectsPool& pool, const LevelModel& model, const Cell& cell, GridPosition shift, Directions way) {
    const Vec3 start = getViewPosition(cell) + toWorld(shift) * getViewSize(cell);
    GridPosition end = cell.positionInModel + shift;
    while (!model.isPositionOutOfBounds(end.x, end.y) && !isStopRocketPatternSearch(model.getCell(end))) end = end + step(way);
    // The walk above begins with the start cell itself and ends at the first stopping cell or off
    // the board. Off the board there is no cell to aim at, so the rocket gets a far point in its
    // direction instead.
    const Cell* obstacle = model.getCell(end);
    const Vec3 destination = obstacle ? getViewPosition(*obstacle) : start + toWorld(step(way)) * MAX_ROCKET_DISTANCE;

    // A rocket from the pool may still have the place and angle of an earlier flight, so both are
    // set before it is shown.
    Object& rocket = pool.getEffectInstanceByName(EffectNames::ROCKET_TO_LAUNCH_NAME);
    const Vec3 angles{0, 0, turnedTo(way)};
    rocket.setPosition(start);
    rocket.setLocalAngles(angles);
    rocket.setActive(true);
    // The pace comes from the speed and not from the 0 given as time: the full 60 units at 33 a
    // second take about 1.8 seconds, after the launch delay of 0.15. The rocket goes back to the
    // pool only when it arrives, so nothing else may return it before.
    moveTo(rocket, destination, 0)
        .speed(ROCKET_SPEED)
        .ease(Easing::LINEAR)
        .delay(ROCKET_LAUNCH_DELAY)
        .onComplete([&pool, &rocket, destination, angles] {
            pool.show(EffectNames::ROCKET_MEET_OBSTACLE_NAME, destination, ROCKET_BURST_LIFETIME).setLocalAngles(angles);
            pool.returnEffectToPool(EffectNames::ROCKET_TO_LAUNCH_NAME, rocket);
        });
}

// A line runs out to the gem, and holds it until all of them go.
Routine showBeam(const Cell* rainbow, Cell* target) {
    const float delay = engine().effectsRandom.real(0, Times::RAINBOW_BEAM_MAX_DELAY);
    co_await seconds(delay);
    if (!target->entity) co_return; // its gem has gone meanwhile
    const Ref<Object> head = instantiate("Prefabs/Effects/rainbow_beam", &rainbow->view->object());
    Line& line = *head->find<Line>();
    line.colour = huesOf(isContainGem(target) ? target->entity->gemColor() : GemColors::NONE).trail;
    line.from = line.to = head->position();
    co_await moveTo(*head, getViewPosition(*target), Times::RAINBOW_BEAM_FLY_TIME).ease(Easing::LINEAR).onUpdate([&line, head] {
        line.to = head->position();
    });
    // The random delay is taken off the stay, so beams that start apart vanish together: one that
    // starts 0.1 seconds late stays 0.1 seconds less. The blast effect below is timed in the same
    // way.
    head->destroy(Times::RAINBOW_BEAM_STAY_ON_ENTITY_TIME - delay);
    // The flight has taken time, so the cell is asked again whether its gem is still there.
    if (isFreeGem(*target) && target->entity->viewComponent)
        viewOf(*target->entity)->setRendererLayer(Layer::MIDDLE); // it will go: it comes out of the dark
    playGameFieldEffect(*target, "rainbow_gem_blast_effect",
                        Times::RAINBOW_BEAM_STAY_ON_ENTITY_TIME - delay + Times::RAINBOW_BLAST_ADDITIONAL_DELAY, line.colour);
}

bool isWorthABeam(const Cell* target) {
    // A special piece that is immune can't be set off by another one, so no beam is spent on it.
    return target->view && target->entity && !(isBonus(*target->entity) && target->entity->behaveComponent.isImmuneForDamage);
}

// The callback comes by value, so that it lives in the routine until the delay is over.
Routine completeLater(std::function<void()> onComplete, float delay) {
    co_await seconds(delay);
    onComplete();
}

}

void showArmed(const Cell& cell) {
    const bool isBomb = cell.entity->bonusType() == BonusTypes::BOMB;
    playGameFieldEffect(cell, isBomb ? "bomb_armed_effect" : "bonus_armed_effect", ARMED_EFFECT_LIFETIME);
    if (!cell.entity->viewComponent) return;
    viewOf(*cell.entity)->setRendererLayer(Layer::MIDDLE); // before its own light, which would hide it
    Object& view = viewOf(*cell.entity)->getViewTransform();
    const auto swell = [&view](Vec3 scale, TouchSoundKeys sound) {
        SoundManager::play(sound);
        scaleTo(view, scale, ARMED_TIME).ease(Easing::OUT_SINE);
    };
    switch (cell.entity->bonusType()) {
    case BonusTypes::RAINBOW: dimBoard(cell, MOST_TIME_TO_FIRE); return swell({1.5f, 1.5f, 1}, TouchSoundKeys::RAINBOW_GATHERS);
    case BonusTypes::BOMB: // and draws breath: its blast begins with a bomb of the usual size
        SoundManager::play(TouchSoundKeys::BOMB_SWELLS);
        // Three quarters of the 0.42 seconds, 0.315, go into swelling to 1.35, and the last 0.105
        // bring it back to 1.
        sequence(view, {scaleTo(view, 1.35f, ARMED_TIME * 0.75f).ease(Easing::OUT_SINE), scaleTo(view, 1, ARMED_TIME * 0.25f)})
            .ease(Easing::LINEAR);
        return;
    case BonusTypes::ROCKET_V: return swell({1.18f, 0.78f, 1}, TouchSoundKeys::ROCKET_DRAWS_BACK); // crouches before it leaps
    case BonusTypes::ROCKET_H: return swell({0.78f, 1.18f, 1}, TouchSoundKeys::ROCKET_DRAWS_BACK);
    default: return;
    }
}

void BombController::activate(Attempt& attempt, Cell& cell, std::function<void()> onComplete) {
    // The cell may be empty by now: a bomb that came with a glider calls this after its strikes.
    const bool areTwo = cell.entity && cell.entity->doubleBonusType == DoubleBonusTypes::BOMB_BOMB;
    const Object& blast = attempt.effects.pool().show(
        areTwo ? EffectNames::DOUBLE_BOMB_DESTROY_NAME : EffectNames::BOMB_DESTROY_NAME, getViewPosition(cell),
        onComplete ? Times::SIMPLE_EFFECT_CALLBACK_DELAY : Times::BOMB_DESTROY_EFFECT_LIFETIME);
    const Object* smoke =
        playGameFieldEffect(cell, areTwo ? "bomb_bomb_smoke_effect" : "bomb_smoke_effect", Times::BOMB_DESTROY_EFFECT_LIFETIME);
    if (!onComplete) return;
    // Skips the first 0.24 seconds of the particles, the swelling, so that this blast bursts at
    // once. The smoke may be missing, hence the check.
    for (const Object* seen : {&blast, smoke})
        if (seen)
            for (Particles* particles : seen->findAll<Particles>()) particles->advance(BOMB_SWELLING_TIME);
    attempt.startRoutine(completeLater(std::move(onComplete), Times::SIMPLE_EFFECT_CALLBACK_DELAY));
}

void RocketController::activate(Attempt& attempt, const Cell& cell, BonusTypes direction) {
    using enum Directions;
    EffectsPool& pool = attempt.effects.pool();
    pool.show(EffectNames::ROCKET_INIT_EXPLOSION_NAME, getViewPosition(cell), ROCKET_BURST_LIFETIME);
    const DoubleBonusTypes pair = cell.entity ? cell.entity->doubleBonusType : DoubleBonusTypes::NONE;
    const int width = pair == DoubleBonusTypes::ROCKET_BOMB ? 1 : 0;
    const bool isCross = width > 0 || pair == DoubleBonusTypes::ROCKET_ROCKET;
    // A single rocket flies two ways, a pair of rockets four. A rocket with a bomb sends three
    // side by side in each of the four ways, twelve in all, and the direction passed in no longer
    // matters.
    for (const Directions way : {RIGHT, LEFT, DOWN, UP}) {
        const bool isVertical = way == DOWN || way == UP;
        if (!isCross && isVertical != (direction == BonusTypes::ROCKET_V)) continue;
        // The shift is always across the flight: columns beside each other for the vertical ways,
        // rows for the others.
        for (int beside = -width; beside <= width; ++beside)
            launchRocket(pool, attempt.board, cell, isVertical ? GridPosition{beside, 0} : GridPosition{0, beside}, way);
    }
}

void RainbowController::activate(Attempt& attempt, Cell& cell, std::span<Cell* const> targets, std::function<void()> onComplete) {
    attempt.effects.createAndPlayEntityDestroyEffect(cell);
    dimBoard(cell, Times::RAINBOW_BEAM_STARTING_DELAY + RAINBOW_CALLBACK_DELAY);
    // The lambda captures nothing and takes all it needs as parameters. Those are kept in the
    // routine, while captures would be gone with the lambda when this function returns, long
    // before the first delay is over.
    const auto show = [](const Attempt* attempt, const Cell* rainbow, std::vector<Cell*> gems,
                         std::function<void()> onComplete) -> Routine {
        co_await seconds(Times::RAINBOW_BEAM_STARTING_DELAY);
        // The beams run side by side as routines of their own. The callback doesn't wait for them
        // but comes 1.75 seconds after their start, even if there are none.
        for (Cell* gem : gems) attempt->startRoutine(showBeam(rainbow, gem));
        co_await seconds(RAINBOW_CALLBACK_DELAY);
        onComplete();
    };
    std::vector<Cell*> gems;
    // The span belongs to the caller, so the cells are copied out of it before the routine starts.
    std::ranges::copy_if(targets, std::back_inserter(gems), isWorthABeam);
    attempt.startRoutine(show(&attempt, &cell, std::move(gems), std::move(onComplete)));
}

// The whole board jumps when it begins, and again before it is swept.
void RainbowRainbowController::activate(Attempt& attempt, Cell& cell, std::function<void()> onComplete) {
    const auto show = [](const Cell* rainbow, std::function<void()> onComplete) -> Routine {
        const auto shake = [rainbow] {
            ShakeEffect::applyShakeEffectUsingParameters(*rainbow, rainbow->model->getAllCells(), Times::RR_SHAKING);
        };
        shake();
        co_await seconds(RAINBOW_CALLBACK_DELAY);
        shake();
        // The sweep comes one and a half shaking times after the second jump. The dimming below is
        // asked for only one of them, so it runs out half a shaking time before the callback.
        co_await seconds(Times::RR_SHAKING.tweenTime * 1.5f);
        onComplete();
    };
    attempt.effects.createAndPlayEntityDestroyEffect(cell);
    dimBoard(cell, RAINBOW_CALLBACK_DELAY + Times::RR_SHAKING.tweenTime);
    attempt.startRoutine(show(&cell, std::move(onComplete)));
}
