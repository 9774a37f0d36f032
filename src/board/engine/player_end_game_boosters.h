// What comes with extra moves when a level's own have run out.
#pragma once

#include "board/model/types.h"

#include <vector>

namespace PlayerEndGameBoosters {
std::vector<BonusTypes> getEndGameBonuses(int offerNumber); // a single NONE when there are only moves
}
