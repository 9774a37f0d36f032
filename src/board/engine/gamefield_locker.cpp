/*
 * Keeps the locked cells in a plain list that each lock call extends and each question searches
 * from the front; a cell may stand in it twice.
 */
#include "board/engine/gamefield_locker.h"

#include "board/model/level_model.h"

#include <algorithm>

void GamefieldLocker::lockCells(std::span<Cell* const> cells) {
    lockedCells.insert(lockedCells.end(), cells.begin(), cells.end());
}

void GamefieldLocker::lockAllCells() { lockCells(levelModel.getAllCells()); }

// Adds to the list, so an excepted cell that was locked before stays locked.
void GamefieldLocker::lockAllCellsExcept(std::span<Cell* const> cells) {
    std::ranges::copy_if(levelModel.getAllCells(), std::back_inserter(lockedCells),
                         [&](Cell* cell) { return std::ranges::find(cells, cell) == cells.end(); });
}

bool GamefieldLocker::isCellLocked(const Cell& cell) const { return std::ranges::find(lockedCells, &cell) != lockedCells.end(); }
