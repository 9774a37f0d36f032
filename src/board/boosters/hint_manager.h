// Shows the player who waits a move: the piece that should go rocks towards its place, those that it would match sway, and lights
// run around a match that makes a special piece. On the scene's object "HintManager".
#pragma once

#include "board/level_guests.h"
#include "board/view/hint_switch_effect.h"
#include "engine/object.h"

class HintManager : public Component, public IHintManager {
public:
    void setHintEnabled(bool enabled) override { hintEnabled = enabled; } // what is shown stays meanwhile
    void showHint(const Combination& hintCombination) override;
    bool isHintShown() const override { return isShown; }
    void hideHint(const SwitchPair& switchPair) override;
    void hidePossiblePreviousHint(std::span<Cell* const> allCells) override;

private:
    bool hintEnabled = true, isShown = false;
    std::vector<Ref<Cell>> combinationToShowHint; // also when it is hidden again
    HintSwitchEffect hintSwitchEffect;
};
