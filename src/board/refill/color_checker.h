// Finds the colour in which a group of cells becomes exactly the move that was planned, and no match yet.
#pragma once

#include "board/matching/combination_comparer.h"
#include "board/matching/field_combination_searcher.h"
#include "board/matching/match_searcher.h"
#include "board/model/switch_history.h"

class GFF_ColorChecker : public BaseComponent {
public:
    explicit GFF_ColorChecker(LevelModel& model);
    using Swaps = std::span<const SwitchPair>;
    // Gems that stand there already keep their colour. The last swaps must not match with them again: by repeating those, the
    // player would spend move after move on a board that stays as it is. NONE: no colour will do.
    GemColors checkCombinationOnColors(std::span<Cell* const> cells, BonusTypes type, Swaps lastSwaps);

private:
    bool checkCombinationOnColor(std::span<Cell* const> cells, BonusTypes type, Swaps lastSwaps, GemColors color);
    bool isMatchedBy(const SwitchPair& swap, GemColors color);
    bool isInMatch(Cell& cell);
    bool isInStrongerMove(const Cell& cell, BonusTypes type);

    FieldCombinationSearcher searcher{*model};
    CombinationComparer comparer{*model};
    MatchSearcher matchSearcher{*model};
    std::vector<GemColors> allPossibleColors;
};
