// Remembers special shapes whose every piece is covered: each match that only weakens the covers adds one special piece to
// those that come out in the end.
#pragma once

#include "board/model/combination.h"

#include <vector>

class CombinationMultiplier {
public:
    void checkMultiplierIncrementation(Combination combination);
    void tryToApplyMultiplierToCombination(Combination& combination);
    void checkAndRemoveCombinationFromMap(const Combination& combination); // once one of its pieces is free

private:
    struct Remembered {
        int firstMultiplier; // what it was remembered with
        Combination combination;
    };
    std::vector<Remembered>::iterator find(const Combination& combination);

    std::vector<Remembered> remembered;
};
