// The player's swaps: those whose matches are still to come, and the latest.
#pragma once

#include "board/model/types.h"

#include <array>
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
    const std::vector<SwitchPair>& getSwitchPairs() const { return switchPairs; }     // in the order of the swaps
    const std::array<SwitchPair, 2>& getLastSwitchPairs() const { return lastPairs; } // whatever has become of them
    void addSwitchPair(Cell* startCell, Cell* destinationCell);
    std::vector<SwitchPair> getPairsByCombination(const Combination& combination) const; // those with one of its cells
    void clearPairByCombination(const Combination& combination);
    void removePairsByCell(const Cell& cell);
    void clearAll() { *this = {}; }

private:
    std::vector<SwitchPair> switchPairs;
    std::array<SwitchPair, 2> lastPairs;
};
