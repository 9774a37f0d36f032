// Turns taps and swipes on cells into requests for a move, and keeps the selected cell.
#pragma once

#include "board/model/types.h"
#include "engine/event.h"
#include "engine/ref.h"

class Cell;

class FieldClickHandler {
public:
    Event<void(bool isBlocked)> changeFieldBlockerFlag;
    Event<void(Cell& startCell, Cell* destinationCell)> onStartSwitchingProcess; // no destination: fire a special piece
    Event<void(Cell& cell, GridPosition direction)> onStartSwitchingProcessWithDirection;
    inline static std::function<void(Cell& cell)> putPieceOfDeveloper; // set while the developers' panel is open: taps go there

    void handlePress(const Cell& cell) const; // it answers at once, whatever the finger does next
    // A tap has the direction 0,0; a swipe points at a neighbour.
    void handleClick(Cell& touchedCell, GridPosition direction, bool doubleClickDisabled);
    bool isClickBlocked(const Cell& touchedCell) const;
    void changeClickBlockingState(bool isBlocking);
    bool getClickBlockingState() const { return clickBlocked; }
    void setTouchedCellAsSelected(Cell& cell);
    void deselectSelectedCell();

private:
    void doubleTapOnSameCell(bool doubleClickDisabled);
    void tapOnNextCell(Cell& touchedCell);

    Ref<Cell> selectedCell;
    bool clickBlocked = false;
};
