// The shapes that one swap turns into a match.
#pragma once

#include "board/matching/offsets.h"

#include <span>

class Cell;
class LevelModel;

enum class PossSearchType { Diagonal, Distant, All }; // Distant: a line of three completed along the line

struct PossibleCombination { // places are relative to the cell where the search starts; that cell has the shape's colour
    BonusTypes type;         // what the swap makes
    int pattern;
    Directions direction;        // how the pattern is turned
    GridPosition switchPosition; // the gap into which the matching piece moves
    Offsets neighbors;           // the other cells of that colour
    int indexOfNeibourSwitch;    // which of them moves; -1: the piece on the first cell does
    PossSearchType searchType = PossSearchType::Diagonal;

    Cell* getTargetCell(const LevelModel& model, GridPosition start) const; // where the moving piece stands
};

struct PossiblePatternsHolder {
    // By pattern, then by direction, in the order in which they are tried.
    static std::span<const PossibleCombination> getPatterns(BonusTypes type);
    // None where a pattern isn't made in that direction: lines of four have two of the four.
    static const PossibleCombination* getCombinationPattern(BonusTypes type, int pattern, Directions direction);
    static int getNeededPatternCombinationsCount(BonusTypes type);
};
