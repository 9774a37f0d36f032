// The player's swaps whose matches are still to come.
#pragma once

#include "board/model/types.h"

#include <vector>

class Cell;
struct Combination;

struct SwitchPair { // the colours are those of the pieces after the swap; no destination: a special piece was tapped
    SwitchPair() = default;
    SwitchPair(Cell* startCell, Cell* destinationCell);
    bool operator==(const SwitchPair&) const = default;
    bool contains(const Cell* cell) const { return cell && (cell == startCell || cell == destinationCell); }

    Cell* startCell = nullptr;
    GemColors startCellGemColor = GemColors::NONE;
    Cell* destinationCell = nullptr;
    GemColors destinationCellGemColor = GemColors::NONE;
};

class SwitchHistory {
public:
    const std::vector<SwitchPair>& getSwitchPairs() const { return switchPairs; } // in the order of the swaps
    void addSwitchPair(Cell* startCell, Cell* destinationCell) { switchPairs.emplace_back(startCell, destinationCell); }
    std::vector<SwitchPair> getPairsByCombination(const Combination& combination) const; // those with one of its cells
    void clearPairByCombination(const Combination& combination);
    void removePairsByCell(const Cell& cell);
    void clearAll() { switchPairs.clear(); }

private:
    std::vector<SwitchPair> switchPairs;
};
