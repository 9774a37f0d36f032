// Looks beyond the fall that a refill is planned for: old gems may match there, and what has just come in then goes on and
// could match by itself.
#pragma once

#include "board/matching/combination_comparer.h"
#include "board/matching/field_combination_searcher.h"
#include "board/refill/fall_down_calculator.h"
#include "board/refill/move_data.h"

class CascadeForesight : public BaseComponent {
public:
    using BaseComponent::BaseComponent;

    // The board holds the fallen pieces. New gems that would match later without the player get other colours, those of
    // planned moves only if nothing else helps.
    void keepNewGemsApart(const FallGameFieldVO& fall, std::span<const GFF_CombinationData> plannedMoves);

private:
    using NewGems = std::vector<const FallGameFieldVO::EntityPositionData*>;
    const FallGameFieldVO::EntityPositionData* findMatchingGem(const NewGems& newGems); // the first that would match by itself
    std::vector<Cell*> findMatchedCells();
    void letFall();

    FieldCombinationSearcher searcher{*model};
    CombinationComparer comparer{*model};
    FullFallDownCalculatorComponent fallCalculator{*model};
    std::vector<Entity*> passing; // pieces that only enter the trial
};
