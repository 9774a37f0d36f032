/*
 * Plays one glider's flight as a routine. The glider and its shadow are put on the start cell,
 * turn towards their way while the launch delay runs, and follow one curve that is computed once
 * and shifted for the shadow. On arrival both are destroyed, a blast is shown on the target, and
 * the callback comes last.
 */
#include "board/specials/glider_controller.h"

#include "board/attempt.h"
#include "board/view/animation_parameters.h"
#include "board/view/cell_view.h"
#include "board/view/game_field_effect.h"
#include "board/view/level_view.h"
#include "engine/animator.h"
#include "engine/services.h"
#include "engine/templates.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr float GLIDER_LAUNCH_DELAY = 0.7f; // seconds until it takes off
constexpr float TURN_TIME = 0.25f;          // the last of them, towards its way
constexpr float TRAIL_LIFE = 1;
constexpr float NOSE_ANGLE = 45; // degrees, where it points on its cell
constexpr Vec3 SHADOW{0.1f, -0.3f};
constexpr int PATH_POINTS = 30;

// Half a circle over the way, on either side; its points are closer together near the start.
std::vector<Vec3> calculateJetPath(Vec3 start, Vec3 end) {
    // Drawn from effectsRandom, while targets are drawn from random, so that showing a flight
    // takes no draw from the latter.
    const float side = engine().effectsRandom.whole(0, 2) == 0 ? -0.5f : 0.5f;
    // The way turned by a right angle, at half its length, is the radius: for a way of (4, 0) this
    // is (0, -2) or (0, 2).
    const Vec3 way = end - start, aside = Vec3(way.y, -way.x) * side;
    std::vector<Vec3> points;
    for (int i = 0; i < PATH_POINTS; ++i) {
        const float along = std::pow(static_cast<float>(i) / (PATH_POINTS - 1), 2.f);
        // 0 at both ends and 1 halfway. Rounding can push the difference just below 0, and its
        // root would then be NaN.
        const float height = std::sqrt(std::max(0.f, 1 - std::pow(2 * along - 1, 2.f)));
        points.push_back(start + way * along + aside * height);
    }
    return points;
}

float angleOf(Vec3 way) { return std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>; }

// Quick away, calm on the way, quick in.
float flightEase(float t) { return 3 * 0.45f * t * (1 - t) * (1 - t) + 3 * 0.55f * t * t * (1 - t) + t * t * t; }

Tween flyAlong(Object& object, std::vector<Vec3> path, Vec3 aside = {}) {
    for (Vec3& point : path) point = point + aside;
    return moveAlong(object, {std::move(path), true, PATH_POINTS}, 0)
        .speed(AnimationParameters::GLIDER_FLIGHT_SPEED)
        .ease(flightEase)
        .facePath(1.f / PATH_POINTS);
}

Object& addToBoard(const LevelView& view, const char* name, Vec3 position) {
    Object& board = view.getView();
    Object* object = instantiate(std::string("Prefabs/GameScene/Entities/") + name, position, &board);
    // Without the prefab an empty object stands in, so the flight still runs and still calls back.
    if (!object) object = &Object::create(name, &board);
    object->setLocalAngles({0, 0, NOSE_ANGLE});
    return *object;
}

const char* lookWith(DoubleBonusTypes cargo) {
    switch (cargo) {
    case DoubleBonusTypes::JET_BOMB: return "flying_glider_with_bomb";
    case DoubleBonusTypes::JET_ROCKET_H:
    case DoubleBonusTypes::JET_ROCKET_V: return "flying_glider_with_rocket";
    default: return "flying_glider";
    }
}

// The routine outlives the call that starts it: cargo and callback are held by value, while the
// view and both cells have to last until the landing.
Routine fly(const LevelView* view, const Cell* cell, Cell* target, DoubleBonusTypes cargo, std::function<void()> onComplete) {
    const Vec3 start = getViewPosition(*cell);
    Object& glider = addToBoard(*view, lookWith(cargo), start);
    Object& shadow = addToBoard(*view, "glider_shadow", start + SHADOW);
    if (target->view) viewOf(*target)->showGliderTargetEffect();

    // A path from a cell to itself has no length and no heading, so only the launch delay is kept.
    if (cell == target)
        co_await seconds(GLIDER_LAUNCH_DELAY);
    else {
        const std::vector<Vec3> path = calculateJetPath(start, getViewPosition(*target));
        // Half a circle sets off almost sideways: for a way of (4, 0) the first step points about
        // 88 degrees off it, so the straight line to the target would give a wrong heading.
        const Vec3 heading{0, 0, angleOf(path[1] - path[0])};
        // Begins after 0.45 s and ends at 0.7 s, just when the wait below is over and the flight
        // begins.
        for (Object* object : {&glider, &shadow}) turnTo(*object, heading, TURN_TIME).delay(GLIDER_LAUNCH_DELAY - TURN_TIME);
        co_await seconds(GLIDER_LAUNCH_DELAY);
        flyAlong(shadow, path, SHADOW);
        co_await flyAlong(glider, path);
    }

    shadow.destroy();
    if (auto* animator = glider.get<Animator>()) animator->setTrigger("land");
    // No new particles; the glider object stays for TRAIL_LIFE so that those already out can fade.
    for (Particles* trail : glider.findAll<Particles>()) trail->rate = 0;
    glider.destroy(TRAIL_LIFE);
    playGameFieldEffect(*target, "glider_blast_effect", AnimationParameters::BLAST_EFFECT_LIFETIME);
    if (target->view) viewOf(*target)->hideGliderTargetEffect();
    onComplete();
}

}

void GliderController::showLaunch(Cell& cell, bool isPair) {
    playGameFieldEffect(cell, isPair ? "glider_glider_destroy_effect" : "glider_destroy_effect",
                        AnimationParameters::JET_DESTROY_EFFECT_LIFETIME);
}

void GliderController::activate(Attempt& attempt, Cell& cell, Cell& target, DoubleBonusTypes cargo,
                                std::function<void()> onComplete) {
    attempt.startRoutine(fly(&attempt.view, &cell, &target, cargo, std::move(onComplete)));
}
