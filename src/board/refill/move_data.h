// The record of one refill: what the board offered before it and after it, and the moves that it has prepared.
#pragma once

#include "board/model/types.h"
#include "board/refill/field_worth.h"

#include <vector>

enum class GFF_DECISION_TYPES {
    STANDART,            // prepare moves
    QUICK_AUTOFILL,      // one group that explodes where it lands; nobody asks for it yet
    FULL_BUDGET_AUTOFILL // special pieces enter as they are
};

struct GFF_CombinationData { // a group of one colour that one swap turns into a match
    BonusTypes type = BonusTypes::NONE;
    GemColors color = GemColors::NONE;
    std::vector<GridPosition> cells; // the one it was planned from first
};

struct GFF_BaseMoveData {
    GFF_DECISION_TYPES moveDecision = GFF_DECISION_TYPES::STANDART;
    int worthyCellsCount = 0;
    float singleCellWorth = 0, fullFieldWorth = 0;
    float startMoveWorthOfField = 0, endMoveWorthOfField = 0;
    float endMoveWorthOfFieldWithBonuses = 0; // special pieces counted in
    std::vector<GFF_CombinationData> combinationsByMove;

    void addStartFieldData(const GFF_FieldWorthData& fieldData);
    void addEndMoveWorth(const GFF_FieldWorthData& fieldData);
    float getFieldNeededfWorth(float percents) const { return fullFieldWorth / 100 * percents; }
};
