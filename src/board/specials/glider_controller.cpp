#include "board/specials/glider_controller.h"

#include "board/level_controller.h"
#include "board/model/cell_view.h"
#include "board/model/entity_pool.h"
#include "board/model/entity_view.h"
#include "board/view/game_field_effect.h"
#include "board/view/level_view.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/tween.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float GLIDER_LAUNCH_DELAY = 0.7f; // seconds until it takes off
constexpr float GLIDER_FLIGHT_SPEED = 7;    // units a second
constexpr int JET_SORTING_ORDER = 10;
constexpr float NOSE_ANGLE = 45; // in its picture, where 0 is to the right
constexpr int PATH_POINTS = 30;
constexpr float TRAIL_LIFE = 1; // seconds that the last of it takes to fade

// Half a circle over the way, on either side; its points are closer together near the start.
std::vector<Vec3> calculateJetPath(Vec3 start, Vec3 end) {
    const float side = engine().effectsRandom.whole(0, 2) == 0 ? -0.5f : 0.5f;
    const Vec3 way = end - start, aside = Vec3(way.y, -way.x) * side;
    std::vector<Vec3> points;
    for (int i = 0; i < PATH_POINTS; ++i) {
        const float along = std::pow(static_cast<float>(i) / (PATH_POINTS - 1), 2.f);
        const float height = std::sqrt(std::max(0.f, 1 - std::pow(2 * along - 1, 2.f)));
        points.push_back(start + way * along + aside * height);
    }
    return points;
}

// Quick away, quick in, calm on the way.
float flightEase(float t) { return 3 * 0.45f * t * (1 - t) * (1 - t) + 3 * 0.55f * t * t * (1 - t) + t * t * t; }

Routine fly(ILevelController* controller, Cell* cell, Cell* target, std::function<void()> onComplete) {
    const Vec3 start = getViewPosition(*cell), end = getViewPosition(*target);
    Object& flight = Object::create("Glider", &controller->levelView->getView());
    flight.setPosition(start);
    flight.setLocalAngles({0, 0, NOSE_ANGLE});
    instantiate("Prefabs/Effects/jet_trail_effect", start, &flight);
    Entity& glider =
        controller->entityPool->createEntityWithoutPool(EntityTypes::BONUS, static_cast<int>(BonusTypes::GLIDER), start);
    EntityView& view = *glider.viewComponent;
    view.setEntityParent(flight);
    view.object().setLocalAngles({0, 0, -NOSE_ANGLE});
    view.setRendererLayer(Layer::TOP);
    view.setRendererSortLayer(JET_SORTING_ORDER);
    if (target->view) target->view->showGliderTargetEffect();

    co_await seconds(GLIDER_LAUNCH_DELAY);
    if (cell != target)
        co_await moveAlong(flight, {calculateJetPath(start, end), true, PATH_POINTS}, 0)
            .speed(GLIDER_FLIGHT_SPEED)
            .ease(flightEase)
            .facePath(1.f / PATH_POINTS);

    controller->entityPool->destroyEntity(glider);
    flight.destroy(TRAIL_LIFE);
    GameFieldEffect(GameFieldEffect::Types::BLAST, "glider_blast_effect", target, 2.5f).simpleApplyEffect();
    if (target->view) target->view->hideGliderTargetEffect();
    onComplete();
}

}

void GliderController::showLaunch(Cell& cell, bool isPair) {
    GameFieldEffect effect(GameFieldEffect::Types::DESTROY, isPair ? "glider_glider_destroy_effect" : "glider_destroy_effect",
                           &cell, 3);
    effect.ignoreChangeAnimatorState = true;
    effect.simpleApplyEffect();
}

void GliderController::activate(ILevelController& levelController, Cell& cell, Cell& target, std::function<void()> onComplete) {
    levelController.startRoutine(fly(&levelController, &cell, &target, std::move(onComplete)));
}
