/*
 * Chooses what a refill should work towards by comparing configured worths with the worth the
 * board still lacks. The worths have to be filled in from the configuration before anything is
 * chosen. For new combinations a list of fitting patterns is set up and one is drawn from it;
 * marking the current type as used makes the search for the strongest pattern move on to another.
 * Ready bonuses are simply drawn from those that aren't worth too much.
 */
#include "board/refill/combination_choice.h"

#include "board/refill/chance.h"

#include <algorithm>

namespace {

float worthIn(const RtbaConfig::Combinations& worths, BonusTypes type) {
    switch (type) {
    case BonusTypes::SIMPLE: return worths.m3;
    case BonusTypes::ROCKET_H: return worths.rocketH;
    case BonusTypes::ROCKET_V: return worths.rocketV;
    case BonusTypes::GLIDER: return worths.glider;
    case BonusTypes::BOMB: return worths.bomb;
    case BonusTypes::RAINBOW: return worths.rainbow;
    default: return 0;
    }
}

}

void PossibleCombinationChooseHelper::getCombinationWorths(const RtbaConfig::Combinations& worths) {
    for (PossiblePatternData& pattern : combinationWeights) pattern.patternWorth = worthIn(worths, pattern.type);
}

float PossibleCombinationChooseHelper::worthOf(BonusTypes type) const {
    const auto found = std::ranges::find(combinationWeights, type, &PossiblePatternData::type);
    return found == combinationWeights.end() ? 0 : found->patternWorth;
}

void PossibleCombinationChooseHelper::setupPossibleCombinationsList(const GFF_FieldWorthData& fieldData) {
    curPossibleCombinations.clear();
    // A pattern must reach the average for each cell without exceeding the lack in total. With an
    // average of 2 and a lack of 10, a pattern worth 9 at 3 a cell is listed, and one worth 12 is
    // not. The list points into combinationWeights and holds no copies.
    for (const PossiblePatternData& pattern : combinationWeights)
        if (pattern.cellWorth() >= fieldData.averageCellWorth && pattern.patternWorth <= fieldData.lackOfWorth)
            curPossibleCombinations.push_back(&pattern);
    if (curPossibleCombinations.empty()) getMostPowerfullCombination(fieldData);
}

const PossiblePatternData& PossibleCombinationChooseHelper::getRandomPatternDataFromList() {
    // The list must have been set up before, which leaves at least one entry in it. The draw is
    // remembered because getNextMaxPatternType marks its type.
    currentPatternData = anyOf(curPossibleCombinations);
    return *currentPatternData;
}

// Forgets the types marked so far, so that the search for the strongest can start again from the
// top.
void PossibleCombinationChooseHelper::tryMaxPowerfullPatternAproach() { alreadyUsedPatterns.clear(); }

void PossibleCombinationChooseHelper::getMostPowerfullCombination(const GFF_FieldWorthData& fieldData) {
    // The first pattern is the fallback, even if it is used or worth too much, so the list never
    // ends up empty. For worths of 3, 8 and 12 and a lack of 10 the result is 8, and once that
    // type is used, 3.
    currentPatternData = &combinationWeights[0];
    for (const PossiblePatternData& pattern : combinationWeights) {
        const bool isUsed = std::ranges::find(alreadyUsedPatterns, pattern.type) != alreadyUsedPatterns.end();
        if (!isUsed && pattern.patternWorth > currentPatternData->patternWorth && pattern.patternWorth <= fieldData.lackOfWorth)
            currentPatternData = &pattern;
    }
    curPossibleCombinations.assign(1, currentPatternData);
}

// Marks the type, not the single pattern, so others of the same type are passed over as well. A
// pattern must have been chosen before.
void PossibleCombinationChooseHelper::getNextMaxPatternType() { alreadyUsedPatterns.push_back(currentPatternData->type); }

void ReadyCombinationChooseHelper::getBonusesWorths(const RtbaConfig::Combinations& worths) {
    for (Bonus& bonus : bonusWorthList) bonus.worth = worthIn(worths, bonus.type);
}

float ReadyCombinationChooseHelper::worthOf(BonusTypes type) const {
    const auto found = std::ranges::find(bonusWorthList, type, &Bonus::type);
    return found == bonusWorthList.end() ? 0 : found->worth;
}

float ReadyCombinationChooseHelper::smallestBonusWorth() const {
    // The list must not be empty, as the minimum of an empty range is undefined.
    return std::ranges::min(bonusWorthList, {}, &Bonus::worth).worth;
}

BonusTypes ReadyCombinationChooseHelper::getRandomPossibleBonusType(const GFF_FieldWorthData& fieldData) const {
    std::vector<BonusTypes> candidates;
    for (const Bonus& bonus : bonusWorthList)
        if (bonus.worth <= fieldData.lackOfWorth) candidates.push_back(bonus.type);
    // NONE tells the caller that even the cheapest bonus is worth more than the board lacks;
    // drawing from an empty list isn't allowed.
    return candidates.empty() ? BonusTypes::NONE : anyOf(candidates);
}
