// Finds the connected regions of one colour, on the whole board or around one cell. It knows no shapes, and no walls.
#pragma once

#include "board/component.h"
#include "board/model/combination.h"

#include <cstdint>
#include <span>
#include <vector>

class FieldCombinationSearcher : public BaseComponent {
public:
    using BaseComponent::BaseComponent;
    // Both answers hold until the next search.
    std::span<const RawCombination> findAllRawCombinations();                      // each region once
    std::span<const RawCombination> getRawCombinationsByColor(Cell& cellForCheck); // a multicolour gem: one for each neighbour

private:
    void prepare();
    void searchByColorType(Cell& cell);
    void searchCombination(Cell& start);
    bool isCorrectCombination(const RawCombination& region) const;
    bool isKnown(const RawCombination& region) const;
    void createAndFillRawCombinationMatrix(RawCombination& region) const;

    bool isChecked(const Cell& cell) const { return checkedBy[indexOf(cell)] == exploration; }
    void check(const Cell& cell) { checkedBy[indexOf(cell)] = exploration; }
    int indexOf(const Cell& cell) const { return cell.positionInModel.x * model->levelSize.y + cell.positionInModel.y; }

    std::vector<RawCombination> regions; // the first `found` of them count; the others keep their memory for later
    std::size_t found = 0;
    bool keepsRepeats = false;
    std::vector<std::uint32_t> checkedBy; // the exploration that reached a cell last
    std::uint32_t exploration = 0;
    std::vector<Cell*> neighborsStack;
};
