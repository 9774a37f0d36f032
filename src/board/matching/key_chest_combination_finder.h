// Keys that have come to lie above a closed chest.
#pragma once

#include "board/model/level_model.h"

#include <vector>

struct KeyChestPair {
    Cell* key;
    Cell* chest;
};

struct KeyChestCombinationFinder {
    static std::vector<KeyChestPair> findCombinations(const LevelModel& model);
};
