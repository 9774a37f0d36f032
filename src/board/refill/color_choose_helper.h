// Colours that complete nothing where they are put.
#pragma once

#include "board/model/level_model.h"

namespace ColorChooseHelper {
// By chance one of the level's colours that makes no line and no square there; none left: NONE.
GemColors getPossibleColorByNoCombinationCheck(const LevelModel& model, GridPosition position);
}
