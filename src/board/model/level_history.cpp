/*
 * Counts the moves left, keeps the record of the current move and finds which cells changed
 * between two looks at the board. nextMoveStarted spends a move and opens a fresh record, which
 * wallpaper damage then marks.
 */
#include "board/model/level_history.h"

#include "board/model/cell.h"
#include "engine/fail.h"

void GamefieldStateHistory::rememberAndCompareFieldState(std::span<Cell* const> allCells) {
    for (const Cell* cell : allCells) {
        CellState now;
        now.blockedForAction = getBlockStatus(*cell, BlockPurpose::FALLING);
        if (const Entity* entity = cell->entity) {
            now.hasEntity = true;
            now.isFalling = entity->behaveComponent.isFalling();
            now.type = entity->type;
            now.subtype = entity->subtype;
        }
        const auto [known, isNew] = cellsState.try_emplace(cell->positionInModel, now);
        // A cell seen for the first time counts as unchanged, having nothing to be compared with.
        if (isNew) continue;
        CellState& before = known->second;
        // When a piece leaves, hasEntity alone marks the cell changed. With its type carried over,
        // the next look at the still empty cell finds no difference.
        if (!now.hasEntity) { // the last piece is remembered
            now.isFalling = before.isFalling;
            now.type = before.type;
            now.subtype = before.subtype;
        }
        const bool sameEntity = now.hasEntity == before.hasEntity && now.isFalling == before.isFalling &&
                                now.type == before.type && now.subtype == before.subtype;
        now.changed = !sameEntity || now.blockedForAction != before.blockedForAction;
        before = now;
    }
}

std::vector<GridPosition> GamefieldStateHistory::getListUpdatedCells() const {
    std::vector<GridPosition> positions;
    for (const auto& [position, state] : cellsState)
        if (state.changed) positions.push_back(position);
    return positions;
}

// bottleDropsHistory and notPredefinedCells hold Cell pointers, which would dangle;
// gamefieldStateHistory is keyed by position and stays.
void ILevelHistory::forgetCells() {
    switchHistory.clearAll();
    bottleDropsHistory.clear();
    notPredefinedCells.clear();
}

void LevelHistory::setMovesCount(int movesCount) {
    movesLeft = movesCount;
    onChangeCountOfMoves(EventTypes::CHANGE_COUNT_MOVES, movesLeft);
}

// Two swaps may start together on the last move: the second one is free.
void LevelHistory::nextMoveStarted() {
    // Listeners hear the new count while moveIndex and currentMove still belong to the previous
    // move.
    if (movesLeft > 0) setMovesCount(movesLeft - 1);
    ++moveIndex;
    currentMove = {};
}

void LevelHistory::onWallpaperWasDamaged() { currentMove.isWallpaperDamagedOnMove = true; }

const GFF_BaseMoveData& LevelHistory::getCurrentTurnFieldFillData() const {
    if (!lastRefill) fail("No refill has been recorded in this level");
    // The reference is backed by lastRefill, so don't keep it past the next addMoveDataToHistory.
    return *lastRefill;
}
