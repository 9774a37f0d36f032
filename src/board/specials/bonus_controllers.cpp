#include "board/specials/bonus_controllers.h"

#include "board/level_controller.h"

namespace {

constexpr float CALLBACK_TIME = 0.5f; // seconds

Routine completeLater(std::function<void()> onComplete, float delay) {
    co_await seconds(delay);
    onComplete();
}

}

void BombController::activate(ILevelController& levelController, Cell&, std::function<void()> onComplete) {
    if (onComplete) levelController.startRoutine(completeLater(std::move(onComplete), CALLBACK_TIME));
}

void RocketController::activate(ILevelController&, Cell&, BonusTypes) {}
