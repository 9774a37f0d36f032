// What everything that damages the board asks before and after its hits.
#pragma once

#include "board/model/types.h"

#include <span>

class Cell;
class LevelModel;

struct ObstaclesHelper {
    // The colour that a match carries to bottles, pies and coloured boxes: that of its first gem with a real one.
    static GemColors findDestroyedColor(std::span<Cell* const> cellsToDestroy);
    // Takes away and counts every statue that nothing covers any more.
    static void tryToRemoveHiddenStatue(LevelModel& model);
};
