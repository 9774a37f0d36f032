#include "board/model/combination.h"

bool Combination::isVertical() const {
    return cellsForConvertation.size() >= 3 &&
           cellsForConvertation[0]->positionInModel.x == cellsForConvertation[1]->positionInModel.x;
}

std::vector<Cell*> Combination::getAllCellsInCombination() const {
    std::vector<Cell*> cells{cellToSwitch};
    cells.insert(cells.end(), cellsForConvertation.begin(), cellsForConvertation.end());
    return cells;
}
