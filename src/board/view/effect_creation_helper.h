// Plays what the things of the board leave behind when they come and go. Lives on the level controller's object, with the
// pool of effects.
#pragma once

#include "board/model/types.h"
#include "board/view/effects_pool.h"
#include "engine/routine.h"

class Cell;
class EntityViews;
class LevelModel;

class EffectCreationHelper : public Component {
public:
    void initialize(EntityViews& pieces); // once a level
    void watch(LevelModel& board);        // each attempt's

    void createAndPlayEntityDestroyEffect(Cell& cell) const; // for a rainbow that fires and a cookie that is bitten

    EffectsPool& pool() const { return *effectsPool; }

private:
    void soundDestroyedGem(); // by a blast: many of them are a rising run of pops
    Routine pop(int number, float delay);

    int pops = 0; // of this run
    double lastPop = -1;
    EffectsPool* effectsPool = nullptr;
};
