/*
 * Keeps who has locked which cell and for what. A cell has one hold per holder, and sumUp folds
 * the holds into a summary that getBlockStatus reads without a search. Locking and releasing both
 * end in sumUp; a change that left it out would make the summary stale.
 */
#include "board/engine/cell_block_controller.h"

#include "engine/fail.h"

#include <algorithm>

CellBlockController::CellBlockController(LevelModel& model, Component& attempt)
    : attempt(attempt), rows(model.levelSize.y), cells(model.levelSize.x * model.levelSize.y) {
    for (Cell* cell : model.getAllCells()) cell->cellBlockController = this;
}

bool CellBlockController::getBlockStatus(const Cell& cell, BlockPurpose purpose) const {
    const CellHolds& held = cells[indexOf(cell)];
    // ALL asks whether a single holder has locked the cell for everything; separate locks of
    // several holders do not add up to it.
    return purpose == BlockPurpose::ALL ? held.isHeldForAll : held.purposes & static_cast<int>(purpose);
}

const CellBlockInfo& CellBlockController::getCellBlockInfo(const Cell& cell, const CellBlockInitiatorInfo& holder) const {
    // The cast is there because find is not const; nothing is changed. A holder that has never
    // locked this cell makes it fail.
    return const_cast<CellHolds&>(cells[indexOf(cell)]).find(holder.life()).info;
}

void CellBlockController::blockCell(Cell& cell, CellBlockInitiatorInfo& holder, BlockPurpose purpose) {
    CellHolds& held = cells[indexOf(cell)];
    auto hold = std::ranges::find(held.holds, holder.life(), &Hold::holder);
    // A further lock by the same holder goes into its existing hold instead of adding another.
    if (hold == held.holds.end()) hold = held.holds.insert(hold, {holder.life(), {}});
    hold->info.setBlockStatus(purpose);
    held.sumUp();
}

void CellBlockController::unblockCell(Cell& cell, CellBlockInitiatorInfo& holder, BlockPurpose purpose) {
    release(cell, holder.life(), purpose);
}

void CellBlockController::blockCellForAWhile(Cell& cell, CellBlockInitiatorInfo& holder, BlockPurpose purpose, float time) {
    blockCell(cell, holder, purpose);
    // The wait runs as a routine of the attempt, and the caller goes on at once.
    attempt.start(releaseLater(&cell, holder.life(), purpose, time));
}

// The holder itself may be gone by then, its lock is not.
Routine CellBlockController::releaseLater(Cell* cell, Life holder, BlockPurpose purpose, float time) {
    co_await seconds(time);
    release(*cell, holder, purpose);
}

void CellBlockController::release(const Cell& cell, Life holder, BlockPurpose purpose) {
    CellHolds& held = cells[indexOf(cell)];
    // The hold stays in the list even when its purposes are gone, so its holder can still be
    // looked up later.
    held.find(holder).info.removeBlockStatus(purpose);
    held.sumUp();
}

CellBlockController::Hold& CellBlockController::CellHolds::find(Life holder) {
    const auto hold = std::ranges::find(holds, holder, &Hold::holder);
    if (hold == holds.end()) fail("A cell is asked about the lock of one who has never locked it");
    return *hold;
}

// The summary is rebuilt from all holds, as clearing a bit directly could undo another's lock. If
// two holders lock for FALLING and one releases it, the bit is set again from the other.
void CellBlockController::CellHolds::sumUp() {
    purposes = 0;
    isHeldForAll = false;
    for (const Hold& hold : holds) {
        for (const BlockPurpose one : {BlockPurpose::FALLING, BlockPurpose::SWITCHING, BlockPurpose::MATCHING})
            if (hold.info.getBlockStatus(one)) purposes |= static_cast<int>(one);
        isHeldForAll |= hold.info.getBlockStatus(BlockPurpose::ALL);
    }
}
