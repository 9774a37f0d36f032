// The piece under a finger: it grows and leans after the finger, and springs home when it is let go. Whatever else moves it takes
// it over at once.
#pragma once

#include "engine/maths.h"
#include "engine/ref.h"

class Cell;
class EntityView;

class HeldPiece {
public:
    void take(Cell& under);
    void lean(Vec3 way); // of the finger since then, in the world
    void letGo();

private:
    bool isStillHeld() const;

    Ref<Cell> cell;
    Ref<EntityView> piece;
};
