// Rocks a piece towards the cell that it should be moved into, again and again.
#pragma once

#include "engine/tween.h"

class Cell;

class HintSwitchEffect {
public:
    void showHint(const Cell& switchCell, const Cell& targetCell); // one at a time: the shown one stays
    void hideHint();

private:
    Tween rocking; // ends by itself when something else moves the piece
};
