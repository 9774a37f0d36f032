/*
 * Keeps at most one selected cell and turns each tap or swipe into a selection, a deselection or a
 * request sent through the events. handleClick first drops blocked input, then chooses between the
 * developers' piece, a swipe, a first tap, a second tap on the same cell and a tap on another. It
 * moves no pieces itself: that is left to whoever listens to the events. Blocking the field also
 * clears the selection.
 */
#include "board/engine/field_click_handler.h"

#include "board/model/cell.h"
#include "board/view/cell_view.h"
#include "board/view/sound_helper.h"

#include <cstdlib>

namespace {
constexpr GridPosition TAP{};
}

void FieldClickHandler::handlePress(const Cell& cell) const {
    if (!selectedCell) SoundHelper::playSelectSound(cell);
}

void FieldClickHandler::handleClick(Cell& touchedCell, GridPosition direction, bool doubleClickDisabled) {
    if (isClickBlocked(touchedCell)) return;

    if (putPieceOfDeveloper) {
        deselectSelectedCell();
        if (direction == TAP) putPieceOfDeveloper(touchedCell);
    } else if (direction != TAP) {
        deselectSelectedCell();
        onStartSwitchingProcessWithDirection(touchedCell, direction);
    } else if (!selectedCell)
        setTouchedCellAsSelected(touchedCell);
    else if (selectedCell.get() == &touchedCell)
        doubleTapOnSameCell(doubleClickDisabled);
    else
        tapOnNextCell(touchedCell);
}

bool FieldClickHandler::isClickBlocked(const Cell& touchedCell) const {
    if (clickBlocked || isLocked(touchedCell) || isBlockByCellModifier(touchedCell)) return true;
    const Entity* entity = touchedCell.entity;
    if (!entity) return !selectedCell; // a selected piece may move into a gap
    return isBlockedForAction(entity) || isHaveAnyModifier(*entity);
}

void FieldClickHandler::doubleTapOnSameCell(bool doubleClickDisabled) {
    Cell& cell = *selectedCell;
    // Sent without a partner, so the special piece fires alone; a rainbow is left out and only
    // loses its selection.
    if (!doubleClickDisabled && isContainBonus(&cell) && cell.entity->bonusType() != BonusTypes::RAINBOW)
        onStartSwitchingProcess(cell, nullptr);
    deselectSelectedCell();
}

void FieldClickHandler::tapOnNextCell(Cell& touchedCell) {
    Cell& selected = *selectedCell;
    const GridPosition distance = selected.positionInModel - touchedCell.positionInModel;
    // Only a neighbour by side passes: from 3,4 to 4,4 the sum is 1, to 4,5 it is 2. A far piece
    // takes over the selection, a far gap leaves it as it is.
    if (std::abs(distance.x) + std::abs(distance.y) != 1) {
        if (touchedCell.entity) {
            deselectSelectedCell();
            setTouchedCellAsSelected(touchedCell);
        }
        return;
    }
    // A gap has no piece to swap with, so only a special piece or a free gem may go there.
    const bool canMoveIntoGap = isContainBonus(&selected) || isFreeGem(selected);
    if (touchedCell.entity || canMoveIntoGap) onStartSwitchingProcess(selected, &touchedCell);
    deselectSelectedCell();
}

void FieldClickHandler::changeClickBlockingState(bool isBlocking) {
    if (isBlocking) deselectSelectedCell();
    clickBlocked = isBlocking;
    changeFieldBlockerFlag(isBlocking);
}

void FieldClickHandler::setTouchedCellAsSelected(Cell& cell) {
    selectedCell = &cell;
    if (cell.view) viewOf(cell)->setSelected(true);
}

void FieldClickHandler::deselectSelectedCell() {
    if (selectedCell && selectedCell->view) viewOf(*selectedCell)->setSelected(false);
    selectedCell = nullptr;
}
