// Colours for gems that are to complete nothing where they are put: no match, and no move that wasn't planned.
#pragma once

#include "board/model/level_model.h"

namespace ColorChooseHelper {
struct Choice {
    GemColors color = GemColors::NONE;
    bool isEveryColorExcluded = false; // each would have made a match or a move: this one makes a move
};
Choice choose(const LevelModel& model, GridPosition position);

// The same for callers that only put the gem there. Where every colour would match at once, any of them does: a gem
// without a colour could never leave the board.
GemColors getPossibleColorByNoCombinationCheck(const LevelModel& model, GridPosition position);
GemColors anyColor(const LevelModel& model);
}
