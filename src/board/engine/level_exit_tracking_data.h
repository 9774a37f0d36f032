#pragma once

#include "board/refill/balancing.h"

struct LevelExitTrackingData { // goes with LEVEL_COMPLETE, LEVEL_FAIL and LEVEL_EXIT: service<ILevelController>().exitData()
    GFF_RTBA_BonusData bonusesData;
    int countOfMoves = 0; // left
};
