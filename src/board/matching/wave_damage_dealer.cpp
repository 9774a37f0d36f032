#include "board/matching/wave_damage_dealer.h"

#include "board/model/cell.h"

#include <cmath>

namespace {

float distance(GridPosition from, GridPosition to) {
    return std::hypot(static_cast<float>(to.x - from.x), static_cast<float>(to.y - from.y));
}

Routine hitAsNeighbour(Cell* target, EntityExplosionTypes type, float delay) {
    co_await seconds(delay);
    target->tryToDamage(GemColors::NONE, type, true);
}

} // namespace

void WaveDamageDealer::applyDamage(GridPosition epicenter, std::span<Cell* const> targets, std::function<void()> complete) {
    attempt.startRoutine(wave(this, epicenter, {targets.begin(), targets.end()}, std::move(complete)));
}

Routine WaveDamageDealer::wave(Ref<WaveDamageDealer> dealer, GridPosition epicenter, std::vector<Cell*> targets,
                               std::function<void()> complete) {
    co_await seconds(dealer->launchDelay);
    if (!dealer) co_return;
    int pending = static_cast<int>(targets.size()); // its hits count it down; the wave outlives them
    for (Cell* target : targets) {
        const float delay = distance(epicenter, target->positionInModel) * dealer->waveExplosionCoef;
        dealer->attempt.startRoutine(hit(dealer, target, delay, &pending));
    }
    co_await until([&pending] { return pending == 0; });
    if (complete) complete();
}

Routine WaveDamageDealer::hit(Ref<WaveDamageDealer> dealer, Cell* target, float delay, int* pending) {
    co_await seconds(delay);
    if (dealer) dealer->onDamageApplied(*target);
    --*pending;
}

void WaveDamageDealer::damageNeighboursAfterDelay(const Cell& epicenter, std::span<Cell* const> targets,
                                                  EntityExplosionTypes explType, float additionalDelay) {
    for (Cell* target : targets) {
        const float spreading = distance(epicenter.positionInModel, target->positionInModel) * waveExplosionCoef;
        attempt.startRoutine(hitAsNeighbour(target, explType, launchDelay + additionalDelay + spreading));
    }
}
