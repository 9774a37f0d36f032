// What the refill tells developers about its choices, as long as they have switched it on.
#pragma once

#include "board/model/combination.h"
#include "board/refill/combination_choice.h"
#include "board/refill/move_data.h"

struct GFF_RTBA_BonusData;

class GFF_Loger : public Tracked { // one for each of those that plan refills
public:
    inline static bool logsState = false;
    inline static Event<void()> refillBegins; // the developers' switch sets logsState anew

    GFF_Loger(); // hears of every count of the pace and of the help

    void init(); // before each refill
    void showCurrentDecision(GFF_DECISION_TYPES neededDecision, int currentMove) const;
    void showFieldValuesBeforeAddingNewCombinationLog(const GFF_FieldWorthData& fieldData) const;
    void showCurrentCombinationLog(std::span<const Combination> combinations,
                                   const PossibleCombinationChooseHelper& weights) const;
    void sucessfulCombinationLog(const GFF_CombinationData& planned, const PossiblePatternData& pattern,
                                 std::span<const PossiblePatternData* const> possibleTypes);
    void showFieldValuesAfterCombinationLog(const GFF_FieldWorthData& fieldData) const;
    void showReadyBonusLog(BonusTypes type, float worth, GridPosition position) const;
    void showAutofillCombinationLog(const GFF_CombinationData& autofillData) const;
    void showWorthyCellsCountLog(const GFF_FieldWorthData& fieldData) const;
    void showFieldValuesAfterMoveLog(const GFF_FieldWorthData& fieldData) const;

private:
    void showTheoryAndRealClampedValues(float theoryMin, float theoryMax, float realMin, float realMax) const;
    void showBonusesDataLog(const GFF_RTBA_BonusData& bonusesData) const;

    struct Planned { // of one kind during this refill
        int count = 0;
        float patternWorth = 0;
    };
    OrderedMap<BonusTypes, Planned> logsCombinations;
};
