// Finds the colour in which a group of cells becomes exactly the move that was planned, and no match yet.
#pragma once

#include "board/matching/combination_comparer.h"
#include "board/matching/field_combination_searcher.h"
#include "board/matching/match_searcher.h"

class GFF_ColorChecker : public BaseComponent {
public:
    explicit GFF_ColorChecker(LevelModel& model);
    // Gems that stand there already keep their colour. NONE: no colour will do.
    GemColors checkCombinationOnColors(std::span<Cell* const> cells, BonusTypes type);

private:
    bool checkCombinationOnColor(std::span<Cell* const> cells, BonusTypes type, GemColors color);
    bool isInMatch(Cell& cell);
    bool isInStrongerMove(const Cell& cell, BonusTypes type);

    FieldCombinationSearcher searcher{*model};
    CombinationComparer comparer{*model};
    MatchSearcher matchSearcher{*model};
    std::vector<GemColors> allPossibleColors;
};
