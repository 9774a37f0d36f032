// Turns a match into its special piece.
#pragma once

#include "board/component.h"
#include "board/model/combination.h"
#include "board/view/convert_tween_handler.h"

class CombinationConverter : public BaseComponent {
public:
    using BaseComponent::BaseComponent;
    // The piece comes into being where the player's swap ended, or else began, if that belongs to the match.
    void updateCellForConvertation(Combination& combination, Cell* swipeDestinationCell, Cell* startSwipeCell) const;
    void convertCombinationByType(Combination& combination);

private:
    Cell* takeSwitchedCell(const Combination& combination) const;
    std::vector<Cell*> dealWithCombination(const Combination& combination);
    void spawnBonusesByMultiplier(const Combination& combination) const;
    void spawnSingleBonus(Combination& combination, Cell* target) const;

    ConvertTweenHandler convertTweenHandler;
    CellBlockInitiatorInfo blockInitiator;
};
