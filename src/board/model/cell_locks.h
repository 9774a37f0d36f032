// Who keeps the others off a cell, and from what.
#pragma once

#include "board/model/types.h"
#include "engine/ref.h"

class Cell;

enum class BlockPurpose { NONE = 0, FALLING = 1, SWITCHING = 2, MATCHING = 4, ALL = 7 }; // bits
constexpr BlockPurpose operator|(BlockPurpose a, BlockPurpose b) {
    return static_cast<BlockPurpose>(static_cast<int>(a) | static_cast<int>(b));
}

// A holder of locks: make one, and take and release every lock with it.
class CellBlockInitiatorInfo : public Tracked {};

class CellBlockInfo { // what one holder keeps from one cell
public:
    void setBlockStatus(BlockPurpose purpose);
    void removeBlockStatus(BlockPurpose purpose);
    bool getBlockStatus(BlockPurpose purpose) const; // ALL: only when all three are held
private:
    int bits = 0;
};

class ICellBlockController {
public:
    virtual ~ICellBlockController() = default;
    virtual bool getBlockStatus(const Cell& cell, BlockPurpose purpose) const = 0; // by any holder
    virtual const CellBlockInfo& getCellBlockInfo(const Cell& cell, const CellBlockInitiatorInfo& holder) const = 0;
    virtual void blockCell(Cell& cell, CellBlockInitiatorInfo& holder, BlockPurpose purpose) = 0;
    virtual void unblockCell(Cell& cell, CellBlockInitiatorInfo& holder, BlockPurpose purpose) = 0;
    virtual void blockCellForAWhile(Cell& cell, CellBlockInitiatorInfo& holder, BlockPurpose purpose, float seconds) = 0;
};
