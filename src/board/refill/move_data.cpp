#include "board/refill/move_data.h"

void GFF_BaseMoveData::addStartFieldData(const GFF_FieldWorthData& fieldData) {
    worthyCellsCount = fieldData.worthyCellsCount;
    fullFieldWorth = fieldData.fullFieldWorth;
    singleCellWorth = fieldData.currentCellWorth;
    startMoveWorthOfField = fieldData.currentFieldWorth;
}

void GFF_BaseMoveData::addEndMoveWorth(const GFF_FieldWorthData& fieldData) {
    endMoveWorthOfField = fullFieldWorth - fieldData.lackOfWorth;
    endMoveWorthOfFieldWithBonuses = fullFieldWorth - fieldData.lackOfWorthIncludeReadyBonuses;
}
