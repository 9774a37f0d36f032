// The locks of one attempt. A holder has one set of purposes on a cell: taking one twice changes nothing, and the first
// timed release lets go of it.
#pragma once

#include "board/model/level_model.h"
#include "engine/routine.h"

#include <deque>
#include <vector>

class CellBlockController final : public ICellBlockController {
public:
    CellBlockController(LevelModel& model, Component& attempt); // every cell of the board asks it from now on

    bool getBlockStatus(const Cell& cell, BlockPurpose purpose) const override;
    const CellBlockInfo& getCellBlockInfo(const Cell& cell, const CellBlockInitiatorInfo& holder) const override;
    void blockCell(Cell& cell, CellBlockInitiatorInfo& holder, BlockPurpose purpose) override;
    void unblockCell(Cell& cell, CellBlockInitiatorInfo& holder, BlockPurpose purpose) override;
    void blockCellForAWhile(Cell& cell, CellBlockInitiatorInfo& holder, BlockPurpose purpose, float seconds) override;

private:
    struct Hold {
        Life holder;
        CellBlockInfo info;
    };
    struct CellHolds {
        std::deque<Hold> holds; // in the order in which they were first taken; a released one stays, and where it is
        int purposes = 0;       // of all holders together
        bool isHeldForAll = false;
        Hold& find(Life holder); // there must be one
        void sumUp();
    };
    std::size_t indexOf(const Cell& cell) const { return cell.positionInModel.x * rows + cell.positionInModel.y; }
    void release(const Cell& cell, Life holder, BlockPurpose purpose);
    Routine releaseLater(Cell* cell, Life holder, BlockPurpose purpose, float time);

    Component& attempt;
    const int rows;
    std::vector<CellHolds> cells;
};
