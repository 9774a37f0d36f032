/*
 * Keeps the player's swaps in two stores: a list from which pairs are erased by combination or by
 * cell, and a two-slot record that this erasing leaves alone. Colours are read once, when the pair
 * is built, so a pair has to be added after the pieces have changed places.
 */
#include "board/model/switch_history.h"

#include "board/model/combination.h"

#include <algorithm>

namespace {
GemColors colorOn(const Cell* cell) { return cell && cell->entity ? cell->entity->gemColor() : GemColors::NONE; }
auto touches(const Combination& combination) {
    return [&](const SwitchPair& pair) {
        return std::ranges::any_of(combination.cellsForConvertation, [&](const Cell* cell) { return pair.contains(cell); });
    };
}
}

SwitchPair::SwitchPair(Cell* startCell, Cell* destinationCell)
    : startCell(startCell),
      startCellGemColor(colorOn(startCell)),
      destinationCell(destinationCell),
      destinationCellGemColor(colorOn(destinationCell)) {}

void SwitchHistory::addSwitchPair(Cell* startCell, Cell* destinationCell) {
    // The newer pair moves to the front slot and the new one takes the back: after swaps A, B and
    // C the slots hold B and C.
    lastPairs = {lastPairs[1], switchPairs.emplace_back(startCell, destinationCell)};
}

std::vector<SwitchPair> SwitchHistory::getPairsByCombination(const Combination& combination) const {
    std::vector<SwitchPair> pairs;
    std::ranges::copy_if(switchPairs, std::back_inserter(pairs), touches(combination));
    return pairs;
}

void SwitchHistory::clearPairByCombination(const Combination& combination) { std::erase_if(switchPairs, touches(combination)); }

void SwitchHistory::removePairsByCell(const Cell& cell) {
    std::erase_if(switchPairs, [&](const SwitchPair& pair) { return pair.contains(&cell); });
}
