// What kind of blast a special piece makes, alone or swapped with another one.
#pragma once

#include "board/model/types.h"

struct ExplosionTypeHelper {
    static EntityExplosionTypes getExplosionType(BonusTypes bonusType, DoubleBonusTypes doubleBonusType); // a pair counts first
};
