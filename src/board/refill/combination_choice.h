// What moves and special pieces are worth to the player, and which of them the refill adds next.
#pragma once

#include "board/refill/field_worth.h"
#include "core/rtba_config.h"

#include <array>
#include <span>
#include <vector>

struct PossiblePatternData { // a kind of move, by what it makes
    BonusTypes type;
    int cellsInCombination;
    float patternWorth = 0;
    float cellWorth() const { return patternWorth / static_cast<float>(cellsInCombination); }
};

class PossibleCombinationChooseHelper {
public:
    void getCombinationWorths(const RtbaConfig::Combinations& worths); // before each refill
    float worthOf(BonusTypes type) const;
    float smallestCombWorth() const { return combinationWeights[0].patternWorth; }

    // The candidates: all that the board still lacks and that fill its free cells fast enough, else the most powerful one.
    void setupPossibleCombinationsList(const GFF_FieldWorthData& fieldData);
    const PossiblePatternData& getRandomPatternDataFromList(); // it becomes the current one
    std::span<const PossiblePatternData* const> getPossibleCombinations() const { return curPossibleCombinations; }
    const PossiblePatternData& currentPattern() const { return *currentPatternData; }

    // When that has left a lack: one kind after the other, the most powerful first.
    void tryMaxPowerfullPatternAproach();
    void getMostPowerfullCombination(const GFF_FieldWorthData& fieldData); // it becomes the only candidate
    void getNextMaxPatternType();                                          // the current one has had its turn

private:
    std::array<PossiblePatternData, 6> combinationWeights{{{BonusTypes::SIMPLE, 3},
                                                           {BonusTypes::ROCKET_H, 4},
                                                           {BonusTypes::ROCKET_V, 4},
                                                           {BonusTypes::GLIDER, 4},
                                                           {BonusTypes::BOMB, 5},
                                                           {BonusTypes::RAINBOW, 5}}};
    std::vector<const PossiblePatternData*> curPossibleCombinations;
    const PossiblePatternData* currentPatternData = nullptr;
    std::vector<BonusTypes> alreadyUsedPatterns; // until the next such round
};

class ReadyCombinationChooseHelper { // special pieces as they stand on the board
public:
    void getBonusesWorths(const RtbaConfig::Combinations& worths); // before each refill
    float worthOf(BonusTypes type) const;
    float smallestBonusWorth() const;
    BonusTypes getRandomPossibleBonusType(const GFF_FieldWorthData& fieldData) const; // one that the board has room for

private:
    struct Bonus {
        BonusTypes type;
        float worth = 0;
    };
    std::array<Bonus, 5> bonusWorthList{
        {{BonusTypes::ROCKET_H}, {BonusTypes::ROCKET_V}, {BonusTypes::GLIDER}, {BonusTypes::BOMB}, {BonusTypes::RAINBOW}}};
};
