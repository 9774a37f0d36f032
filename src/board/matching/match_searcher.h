// Lists the moves a player has: every combination that one swap of two neighbours would make.
#pragma once

#include "board/component.h"
#include "board/matching/possible_patterns.h"
#include "board/model/combination.h"

#include <cstdint>
#include <vector>

class MatchSearcher : public BaseComponent {
public:
    using BaseComponent::BaseComponent;
    // At most one move for each cell, found in board order; without keepAllCombinations, those that share cells are
    // thinned out. The list is the searcher's own and holds until its next search.
    const std::vector<Combination>& findAllPossiblesCombinationsOnField(bool keepAllCombinations);
    // The first move that the piece there takes part in, or none.
    const Combination* findCombinationByCell(GridPosition position);

    Event<void(const std::vector<Combination>&)> sendAllPossibleCombinations; // before they are thinned out

private:
    static constexpr std::int8_t NOTHING = -1;
    struct Place {                           // what the templates ask of a cell
        std::int8_t color = NOTHING;         // GemColors of the piece there; NONE: it is no gem
        std::int8_t matchingColor = NOTHING; // the same, where a move may use the gem as it stands
        bool isStart = false;                // a gem that no window covers
        bool canSwap = false;                // a free gap, or a piece that can move
        Walls walls;
    };
    struct Template { // one of PossiblePatternsHolder, its places as steps through `places`
        const PossibleCombination* combination;
        std::uint16_t near; // which of the cells looked at first belong to it
        std::int16_t gap, moving;
        std::array<std::int16_t, 5> neighbors;
        std::int16_t neighborCount;
        Directions wayOut, wayIn; // the sides of the gap and of the moving piece that face each other
    };

    void readBoard();
    void prepareTemplates();
    int step(GridPosition offset) const { return offset.x * columnStep + offset.y; }
    int indexOf(GridPosition position) const;
    std::uint16_t findNeededNeighbWithColors(int start, int color, std::uint16_t lookAt) const;
    bool checkNextDiagonalCells(int start, int color) const;
    void searchAt(GridPosition position);
    bool getAllPossCombinationsAtCell(GridPosition position, int color, std::uint16_t near, PossSearchType searchType);
    bool testCombinationPattern(const Template& pattern, int start, int color) const;

    std::vector<Combination> combinations;
    std::vector<Place> places; // the board with a rim around it, wide enough for every template
    int columnStep = 0;
    std::vector<Template> templates; // in the order in which they are tried
};
