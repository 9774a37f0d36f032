#include "board/model/level_model.h"
#include "board/model/obstacle_rules.h"

// The cells of a basket share its candles. Its first cell shows them, and reports the one that went.
void shareCandles(Cell& cell, int hpLeft) {
    constexpr auto BASKET = CellModifierTypes::BASKET;
    for (const GridPosition position : cell.connectedCellsCoord[BASKET]) {
        Cell* part = cell.model->getCell(position);
        if (!part) continue;
        part->modifiers.setHp(BASKET, hpLeft);
        if (part->compositeRootItemCoord[BASKET] == position) cell.reportDamage(DamageType::CANDLE);
    }
}
