// An effect played in a cell of the board. It shows a template of "Prefabs/Effects"; without that, or on a board that isn't
// seen, it keeps its times all the same. It never changes the board.
#pragma once

#include "engine/maths.h"
#include "engine/object.h"

#include <memory>
#include <string>
#include <vector>

class Cell;

class GameFieldEffect {
public:
    enum class Types { APPEAR, DESTROY, BLAST }; // the cell's piece takes part with its own animation, but for a blast

    GameFieldEffect(Types type, std::string effectName, Cell* cell, float lifetime); // seconds until the last of it is gone
    virtual ~GameFieldEffect() = default;

    virtual void simpleApplyEffect(); // needs nobody who keeps the effect afterwards
    Routine applyEffect();            // ends when it is complete; whoever waits for it keeps it

    float delayForAdditionalEffects = 0; // seconds
    std::vector<std::unique_ptr<GameFieldEffect>> additionalEffects;
    float effectCallbackTime = 0;           // from those until it counts as complete
    bool isEntityRelatedEffect = false;     // plays where the cell's piece is just now, not where the cell is
    bool ignoreChangeAnimatorState = false; // leaves the piece's animation alone
    Colour particleSystemColor{0, 0, 0, 0}; // clear: the template's own

protected:
    void createEffectInstance();

    const Ref<Cell> cellForEffect;
    Ref<Object> instance; // while it plays

private:
    void changeAnimatorState() const;

    const Types type;
    const std::string effectName;
    const float globalEffectLifetime;
};
