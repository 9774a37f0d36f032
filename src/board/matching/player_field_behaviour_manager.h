/*
 * Keeps one level's counts and shares them read-only, while private methods turn moves and pairs
 * on the board into named counters.
 */
#pragma once

#include "core/player_field_behaviour.h"

/* Enough for passing by value; both have int underneath, and the full definitions must agree. */
enum class BonusTypes;
enum class DoubleBonusTypes;

class PlayerFieldBehaviourManager : public IPlayerFieldBehaviourManager {
public:
    /* Null until startLevel or addValue has run for the first time. */
    std::shared_ptr<const PlayerFieldBehaviourData> collectedData() const override { return data; }
    void startLevel() override;
    void addValue(std::string_view name, int value) override;
    void recordPossibleCombinationsToPlayerBehaviourData(const LevelModel& model, std::span<const Combination> readyCombinations,
                                                         std::span<const Combination> preparedCombinations) override;

private:
    void recordPossibleCombinationByType(BonusTypes type);
    void searchAndRecordReadyDoubleBonusesOnField(const LevelModel& model);
    void recordReadyDoubleBonusByType(DoubleBonusTypes type);

    std::shared_ptr<PlayerFieldBehaviourData> data;
};
