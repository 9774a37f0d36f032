// Counts down the special pieces that were set off, and fires them.
#pragma once

#include "board/specials/glider_helper.h"
#include "engine/event.h"

#include <memory>
#include <vector>

class BaseBonusBehaviour;
class Cell;
class Entity;
struct Attempt;

class BonusBehaviourRunner {
public:
    explicit BonusBehaviourRunner(Attempt& attempt);
    ~BonusBehaviourRunner();
    void checkIfBonusesReadyToActivate(); // once a step

    Event<void(Entity&)> onActivateBonus; // it fires now

private:
    using Behaviour = std::shared_ptr<BaseBonusBehaviour>;
    Behaviour createBehaviourForBonus(Cell& cell);
    void activate(BaseBonusBehaviour& behaviour);

    Attempt& attempt;
    GliderHelper gliderHelper;
    std::vector<Behaviour> waiting; // those whose pieces count down, the first set off first
};
