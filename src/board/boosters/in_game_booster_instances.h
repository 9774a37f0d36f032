// What is seen of a booster between the player's choice of a cell and the moment in which it acts on the board.
#pragma once

#include "board/model/cell.h"
#include "engine/object.h"

class InGameBoosterInstance : public Component { // its clip begins when it is shown
public:
    static void describe(Description<InGameBoosterInstance>& d);
    InGameBoosterTypes type = InGameBoosterTypes::HAMMER;
    bool isOnCell = true; // else in the middle of the board

    void showBoosterOnField(Cell& cell);

    // Called by its clip
    void AnimationEnded(); // once: the booster acts, and the player waits for it
    void hide() { object().setActive(false); }

private:
    Ref<Cell> selectedCell;
};

class InGameBoosterInstances : public Component { // its children are the four boosters
public:
    void useInGameBooster(InGameBoosterTypes type, Cell& cell);
};
