/*
 * Tests a swap in a fixed order and returns the first reason that applies: busy, then blocked,
 * then empty. It only reads the two cells and changes nothing.
 */
#include "board/engine/swap_rules.h"

#include "board/model/cell.h"
#include "board/model/common_use_methods.h"

namespace {

// A null cell counts as not busy, so a missing destination gets past the first test in whyNotSwap.
bool isBusy(const Cell* cell) { return cell && getBlockStatus(*cell, BlockPurpose::SWITCHING); }
bool isFiring(const Cell& cell) { return isContainBonus(&cell) && cell.entity->behaveComponent.isBonusActivated; }
bool holdsPieceInPlace(const Cell& cell) {
    return isBlockByCellModifier(cell) || (cell.entity && (isNotSwitchable(*cell.entity) || isHaveAnyModifier(*cell.entity)));
}

}

SwapRefusal whyNotSwap(const Cell& start, const Cell* destination) {
    if (isBusy(&start) || isBusy(destination) || isFiring(start)) return SwapRefusal::BUSY;
    const bool isMoving = start.entity && isBlockedForAction(start.entity); // it may be falling in just now
    // The order matters: everything after isCellObstacleToSwitch dereferences destination, while
    // that call still takes the pointer.
    if (isMoving || isCellObstacleToSwitch(destination) || CommonUseMethods::isWallOnPath(start, *destination) ||
        holdsPieceInPlace(start) || holdsPieceInPlace(*destination))
        return SwapRefusal::BLOCKED;
    // One gap is enough for a swap, as the piece then simply moves into it; only two gaps give
    // EMPTY.
    return start.entity || destination->entity ? SwapRefusal::NONE : SwapRefusal::EMPTY;
}
