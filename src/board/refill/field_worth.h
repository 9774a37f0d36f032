// How much help a board offers: every move and every special piece has its worth, and the level's pace sets the budget.
#pragma once

#include "board/model/level_model.h"

struct GFF_FieldWorthData {
    float currentCellWorth = 0; // the budget of one cell
    float averageCellWorth = 0; // what each free cell has to add
    int freeCellsCount = 0, worthyCellsCount = 0;
    float fullFieldWorth = 0; // the budget
    float currentFieldWorth = 0, currentFieldWorthIncludeReadyBonuses = 0;
    float lackOfWorth = 0, lackOfWorthIncludeReadyBonuses = 0; // below 0: the board offers more than its budget

    void countAverageCellWorth();
};

class PossibleCombinationChooseHelper;
class ReadyCombinationChooseHelper;
struct Combination;
struct PossiblePatternData;

struct GFF_FieldDataManager {
    GFF_FieldWorthData fieldData;

    void countFieldWorthData(const LevelModel& model, std::span<const Combination> combinations,
                             const PossibleCombinationChooseHelper& combinationWorth,
                             const ReadyCombinationChooseHelper& readyBonusesWorth);
    void countWorthyCellsAndFieldWorth(const LevelModel& model);
    void decreaseLackOfWorth(const PossiblePatternData& pattern); // a move has been prepared
    void decreaseLackOfWorth(float bonusWorth);                   // a special piece will enter
};
