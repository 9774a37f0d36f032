#include "board/model/cell_locks.h"

#include "board/model/cell.h"

CellBlockInitiatorInfo::CellBlockInitiatorInfo(Cell& cell) : cell(&cell) {
    if (isContainBonus(&cell)) bonusType = cell.entity->bonusType();
}

std::string CellBlockInitiatorInfo::getCellName() const {
    if (!cell) return "none";
    return "Cell_" + std::to_string(cell->positionInModel.x) + "_" + std::to_string(cell->positionInModel.y);
}

void CellBlockInfo::setBlockStatus(BlockPurpose purpose) { bits |= static_cast<int>(purpose); }
void CellBlockInfo::removeBlockStatus(BlockPurpose purpose) { bits &= ~static_cast<int>(purpose); }

bool CellBlockInfo::getBlockStatus(BlockPurpose purpose) const {
    if (purpose == BlockPurpose::ALL) return bits == static_cast<int>(purpose);
    return bits & static_cast<int>(purpose);
}
