// Chooses how the things of the board go to pieces. Lives on the level controller's object, with the pool of effects.
#pragma once

#include "board/model/types.h"
#include "board/view/effects_pool.h"
#include "board/view/game_field_effect.h"

class EntityViews;
class LevelModel;

class EffectCreationHelper : public Component {
public:
    void initialize(EntityViews& pieces); // once a level
    void watch(LevelModel& board);        // each attempt's: plays what its cells and walls lose

    std::unique_ptr<GameFieldEffect> createEffectByType(Cell& cell) const; // for its piece; most special pieces have none
    void createAndPlayEntityDestroyEffect(Cell& cell) const;
    void playWallDestroyEffect(Cell& cell, Directions side) const;
    void playAppearEffect(Cell& cell, bool isRainbow) const; // a special piece comes into being

    EffectsPool& pool() const { return *effectsPool; }

private:
    EffectsPool* effectsPool = nullptr;
};
