/*
 * Counts what the board offers the player in a level: moves by the piece they make, and pairs of
 * special pieces lying side by side. A finding becomes a call of addValue with the name of a
 * counter, and the data's json method is given a Counter that adds to the member of that name. A
 * name that matches no member changes nothing and reports nothing, so the strings here must agree
 * with the data.
 */
#include "board/matching/player_field_behaviour_manager.h"
#include "board/model/combination.h"

#include <algorithm>

namespace {

struct Counter { // finds the member of that name
    std::string_view name;
    int value;
    void operator()(std::string_view member, int& count) const {
        if (member == name) count += value;
    }
};

}

// Makes a new object instead of clearing the old one: whoever still holds the last level's
// collectedData keeps its numbers.
void PlayerFieldBehaviourManager::startLevel() { data = std::make_shared<PlayerFieldBehaviourData>(); }

void PlayerFieldBehaviourManager::addValue(std::string_view name, int value) {
    // Values that come before startLevel are counted too, in data made here.
    if (!data) startLevel();
    Counter counter{name, value};
    data->json(counter);
}

void PlayerFieldBehaviourManager::recordPossibleCombinationsToPlayerBehaviourData(
    const LevelModel& model, std::span<const Combination> readyCombinations, std::span<const Combination> preparedCombinations) {
    for (const Combination& combination : readyCombinations) recordPossibleCombinationByType(combination.type);
    // Prepared moves go to the same counters as ready ones.
    for (const Combination& combination : preparedCombinations) recordPossibleCombinationByType(combination.type);
    searchAndRecordReadyDoubleBonusesOnField(model);
}

void PlayerFieldBehaviourManager::recordPossibleCombinationByType(BonusTypes type) {
    switch (type) {
    case BonusTypes::SIMPLE: return addValue("match3OnField", 1);
    case BonusTypes::ROCKET_V:
    case BonusTypes::ROCKET_H: return addValue("possibleRocketOnField", 1);
    case BonusTypes::GLIDER: return addValue("possibleGliderOnField", 1);
    case BonusTypes::BOMB: return addValue("possibleBombOnField", 1);
    case BonusTypes::RAINBOW: return addValue("possibleRainbowOnField", 1);
    default: return;
    }
}

// Each special piece belongs to one pair at most.
void PlayerFieldBehaviourManager::searchAndRecordReadyDoubleBonusesOnField(const LevelModel& model) {
    std::vector<const Cell*> paired;
    const auto isFree = [&](const Cell* cell) { return isContainBonus(cell) && std::ranges::find(paired, cell) == paired.end(); };

    const std::vector<Cell*>& cells = model.getAllCells();
    // The backward walk decides who pairs: with special pieces A, B, C in a row and no others
    // near, C takes B and A stays alone.
    for (auto cell = cells.rbegin(); cell != cells.rend(); ++cell) {
        if (!isFree(*cell)) continue;
        for (const GridPosition side : SIDE_NEIGHBOURS) {
            const Cell* neighbour = model.getCell((*cell)->positionInModel + side);
            if (!isFree(neighbour)) continue;
            recordReadyDoubleBonusByType(
                Entity::getDoubleBonusTypeByBonusTypes((*cell)->entity->bonusType(), neighbour->entity->bonusType()));
            // Both are taken out, so the pair is not counted again when the walk reaches the
            // neighbour.
            paired.insert(paired.end(), {*cell, neighbour});
            // The cell itself is tested only before this loop, so without the break one piece
            // could pair with several neighbours.
            break;
        }
    }
}

void PlayerFieldBehaviourManager::recordReadyDoubleBonusByType(DoubleBonusTypes type) {
    switch (type) {
    case DoubleBonusTypes::ROCKET_BOMB: return addValue("readyRocketBombOnField", 1);
    case DoubleBonusTypes::RAINBOW_RAINBOW: return addValue("readyRainbowRainbowOnField", 1);
    case DoubleBonusTypes::JET_JET: return addValue("readyGliderGliderOnField", 1);
    case DoubleBonusTypes::ROCKET_ROCKET: return addValue("readyRocketRocketOnField", 1);
    case DoubleBonusTypes::BOMB_BOMB: return addValue("readyBombBombOnField", 1);
    case DoubleBonusTypes::JET_BOMB: return addValue("readyGliderBombOnField", 1);
    case DoubleBonusTypes::JET_ROCKET_H:
    case DoubleBonusTypes::JET_ROCKET_V: return addValue("readyRocketGliderOnField", 1);
    case DoubleBonusTypes::RAINBOW_BOMB: return addValue("readyBombRainbowOnField", 1);
    case DoubleBonusTypes::RAINBOW_JET: return addValue("readyGliderRainbowOnField", 1);
    case DoubleBonusTypes::RAINBOW_ROCKET: return addValue("readyRocketRainbowOnField", 1);
    case DoubleBonusTypes::NONE: return;
    }
}
