// Two pieces changing places, and the ways in which they don't. The board itself is none of their business.
#pragma once

#include "board/model/cell.h"

class ISwitchEffect {
public:
    virtual ~ISwitchEffect() = default;
    virtual void show(Cell& startCell, Cell& destinationCell) = 0; // before the pieces belong to their new cells
    virtual float getEffectDuration() const = 0;                   // seconds
};

class SwitchEffect : public ISwitchEffect {
public:
    static constexpr float SWITCH_ANIM_TIME = 0.24499999f;
    void show(Cell& startCell, Cell& destinationCell) override;
    float getEffectDuration() const override { return SWITCH_ANIM_TIME; }
};

class SwitchBackEffect : public ISwitchEffect { // there and back again
public:
    void show(Cell& startCell, Cell& destinationCell) override;
    float getEffectDuration() const override { return 2 * SwitchEffect::SWITCH_ANIM_TIME; }
};

class IWrongSwitchEffect {
public:
    virtual ~IWrongSwitchEffect() = default;
    virtual void show(Cell& cell, GridPosition direction) = 0;
};

class WrongSwitchEffect : public IWrongSwitchEffect { // a nudge towards where the piece can't go
public:
    void show(Cell& cell, GridPosition direction) override;
};
