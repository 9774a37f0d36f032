// Places the board between the side panels and makes it as large as they allow. What counts are the cells that it has: a
// board whose left columns are holes stands in the middle all the same.
#pragma once

#include "engine/maths.h"

class LevelModel;

struct LevelViewPositioning {
    static constexpr float LARGEST_SCALE = 1.05f;

    float scale = 1;
    Vec3 position; // of the board's root, which the full grid surrounds evenly

    static LevelViewPositioning calculate(const LevelModel& model, float cellSize); // for the screen as it is now
};
