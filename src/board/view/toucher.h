// Turns a finger on a cell into a tap or a swipe.
#pragma once

#include "board/model/types.h"
#include "board/view/held_piece.h"
#include "engine/pointer.h"

class Cell;

class Toucher : public Component, public PressTarget {
public:
    Event<void(Cell& cell, GridPosition direction)> touchEvent; // 0,0: a tap
    Event<void(const Cell& cell)> wasPressed;                   // by a finger that may yet tap or swipe
    Event<bool(const Cell& cell)> canBeMoved;                   // only then its piece follows the finger
    Ref<Cell> cell;
    bool isTouchEnabled = true; // off while a booster is being aimed

    void pressed(Touch touch) override;
    void moved(Touch touch) override;
    void exited(Touch touch) override;
    void released(Touch touch) override;

    static GridPosition directionOf(Vec2 swipe); // on the screen, y up

private:
    void raise(GridPosition direction);

    HeldPiece heldPiece;
    Vec2 touchPosition;
    bool isEventReleased = false; // this press has already been a swipe
    bool isButtonPressed = false;
};
