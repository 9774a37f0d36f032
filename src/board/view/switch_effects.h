// Two pieces changing places, and the ways in which they don't. The board itself is none of their business.
#pragma once

#include "board/model/cell.h"
#include "board/view/animation_parameters.h"

class ISwitchEffect {
public:
    virtual ~ISwitchEffect() = default;
    virtual void show(Cell& startCell, Cell& destinationCell) = 0; // before the pieces belong to their new cells
    virtual float getEffectDuration() const = 0;                   // seconds
};

class SwitchEffect : public ISwitchEffect { // they pass each other, the first one in front
public:
    void show(Cell& startCell, Cell& destinationCell) override;
    float getEffectDuration() const override { return AnimationParameters::SWITCH_ANIM_TIME; }
};

class CombineBonusesEffect : public ISwitchEffect { // two special pieces become one: the stronger covers the other
public:
    void show(Cell& startCell, Cell& destinationCell) override;
    float getEffectDuration() const override { return AnimationParameters::SWITCH_ANIM_TIME; }
};

class SwitchBackEffect : public ISwitchEffect { // there and back again, in a small loop around each other
public:
    void show(Cell& startCell, Cell& destinationCell) override;
    float getEffectDuration() const override { return 2 * AnimationParameters::SWITCH_ANIM_TIME; }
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

Directions chooseSwipeDirection(const Cell& initial, const Cell& target); // how the trail of a swapped piece is turned
