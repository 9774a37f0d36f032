#include "board/model/cell_locks.h"

void CellBlockInfo::setBlockStatus(BlockPurpose purpose) { bits |= static_cast<int>(purpose); }
void CellBlockInfo::removeBlockStatus(BlockPurpose purpose) { bits &= ~static_cast<int>(purpose); }

bool CellBlockInfo::getBlockStatus(BlockPurpose purpose) const {
    if (purpose == BlockPurpose::ALL) return bits == static_cast<int>(purpose);
    return bits & static_cast<int>(purpose);
}
