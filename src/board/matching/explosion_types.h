// What kind of blast a special piece makes, alone or swapped with another one.
#pragma once

#include "board/model/types.h"

#include <vector>

class Cell;

struct ExplosionTypeHelper {
    static EntityExplosionTypes getExplosionType(BonusTypes bonusType, DoubleBonusTypes doubleBonusType); // a pair counts first
    static EntityExplosionTypes getExplosionTypeByBonusType(BonusTypes bonusType);
    static EntityExplosionTypes getExplosionTypeByDoubleBonusType(DoubleBonusTypes doubleBonusType);
};

struct ExplosionVO { // one blast
    EntityExplosionTypes explosionType = EntityExplosionTypes::NONE;
    std::vector<Cell*> explosionArea;
};
