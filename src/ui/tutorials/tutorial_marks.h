// What points at things in a tutorial: the hand on the board, and the lights around parts of the screen.
#pragma once

#include "board/model/cell.h"
#include "engine/object.h"

class TutorialPalmController : public Component { // on the scene's object "TutorialPalmController"
public:
    void show(Cell* selectedCell, Cell* destinationCell); // without a destination it taps twice
    void showTap(const Cell& cell);
    void hide();

private:
    void place(const Cell& cell, const char* gesture);
    Ref<Object> palmInstance; // hangs on a cell, and goes with the board
};

class TutorialUIHighlighter : public Component {
public:
    static void describe(Description<TutorialUIHighlighter>& d);
    Ref<Object> movesCounterHighlighter, targetsHighlighter;
    void highlightMoveCounter();
    void highlightTargets();
    void hideAll();
};

class TutorialUIBoostersHighlighter : public Component {
public:
    static void describe(Description<TutorialUIBoostersHighlighter>& d);
    std::vector<Ref<Object>> highlighters; // by the booster's type
    void highlightBooster(InGameBoosterTypes type);
    void sink(InGameBoosterTypes type);                  // stays lit, below what opens over the level
    const Object* button(InGameBoosterTypes type) const; // around that light
    void hideAll();
};
