// Rocks a piece towards the cell that it should be moved into, again and again.
#pragma once

#include "engine/ref.h"
#include "engine/tween.h"

class Cell;
class EntityView;

class HintSwitchEffect : public Tracked {
public:
    void showHint(const Cell& switchCell, const Cell& targetCell); // one at a time: the shown one stays
    void hideHint();

private:
    void rock(EntityView& piece, Vec3 home, Vec3 towards);

    bool isHintShown = false;
    Tween rocking; // ends by itself when something else moves the piece
};
