// Counts down the special pieces that were set off, and fires them.
#pragma once

#include "engine/event.h"

class Entity;
class ILevelController;

class BonusBehaviourRunner {
public:
    explicit BonusBehaviourRunner(ILevelController& levelController);
    void checkIfBonusesReadyToActivate(); // once a step

    Event<void(Entity&)> onActivateBonus; // it fires now
};
