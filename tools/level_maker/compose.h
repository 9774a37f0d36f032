// Makes the level that a row of the plan describes.
#pragma once

#include "board/model/level_file.h"
#include "level_maker/plan.h"

LevelVO compose(const LevelPlan& plan, const Shape& shape, int moves);

// The gems of a lesson and those around them, so that each taught move makes exactly what it should. Everything else stays
// free: boosters chosen before the level fall only on gems that its file doesn't name.
void layLesson(LevelVO& level, const LevelPlan& plan, const Shape& shape);

bool fillsCell(std::string_view thing);                    // no piece stands there
std::optional<RawTarget> goalNamed(std::string_view name); // none: nobody counts such a thing
