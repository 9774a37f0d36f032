// Groups of pieces of one colour: as found on the board, and as classified.
#pragma once

#include "board/model/level_model.h"

#include <vector>

// A match, or a move that would make one. It holds for the step it was made in; whoever keeps one longer drops it when
// the board is torn down.
struct Combination {
    static constexpr int DEFAULT_MULTIPLIER = 1;

    BonusTypes type = BonusTypes::SIMPLE; // the special piece it turns into
    GemColors combinationColor = GemColors::NONE;
    Cell* cellForConvertationInType = nullptr; // where that piece comes into being
    Cell* cellToSwitch = nullptr;              // of a possible move: the gap the matching piece moves into
    Cell* targetCell = nullptr;                // and the cell it comes from
    std::vector<Cell*> cellsForConvertation;   // the shape's cells first
    int multiplier = DEFAULT_MULTIPLIER;       // special pieces it makes

    bool isVertical() const;
    std::vector<Cell*> getAllCellsInCombination() const; // cellToSwitch first, also when there is none
};

struct RawCombination { // one connected region of one colour
    GridPosition origin, matrixSize;
    std::vector<Cell*> rawCellMatrix; // [column * height + row]; none where the region has no cell
    GemColors combinationColor = GemColors::NONE;
    std::vector<Cell*> tempCells; // in the order they were reached

    Cell* at(int column, int row) const { return rawCellMatrix[column * matrixSize.y + row]; }
};

struct SearchMatchesReturnObject { // what SEARCH_MATCHES completes with
    bool isSucess = false;         // the player still has a move
    std::vector<Combination> searchResult;
};
