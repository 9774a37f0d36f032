// Lets a blast spread: every cell is hit the later, the farther it lies from the centre.
#pragma once

#include "board/attempt.h"

#include <span>
#include <vector>

class WaveDamageDealer : public Tracked { // its owner keeps it until its last wave has landed
public:
    explicit WaveDamageDealer(Attempt& attempt) : attempt(attempt) {}

    float waveExplosionCoef = 0.1f; // seconds for each cell of distance
    float launchDelay = 0.15f;      // seconds; a wave takes the value it has when the wave starts

    Event<void(Cell&)> onDamageApplied; // a wave has reached that cell: what it does there is up to the listeners

    // `complete` comes once, after the wave's last hit.
    void applyDamage(GridPosition epicenter, std::span<Cell* const> targets, std::function<void()> complete);
    // Hits them as neighbours of something destroyed. No wave waits for these; they also land without the dealer.
    void damageNeighboursAfterDelay(const Cell& epicenter, std::span<Cell* const> targets, EntityExplosionTypes explType,
                                    float additionalDelay);

private:
    static Routine wave(Ref<WaveDamageDealer> dealer, GridPosition epicenter, std::vector<Cell*> targets,
                        std::function<void()> complete);
    static Routine hit(Ref<WaveDamageDealer> dealer, Cell* target, float delay, int* pending);

    Attempt& attempt;
};
