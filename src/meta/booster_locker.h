/*
 * Tells whether a booster is still locked by comparing the player's current level with the first
 * level listed for its type. Both typed questions end in isBefore(), which uses the value of the
 * enum as the index into the table.
 */
#pragma once

#include "core/profile_services.h"
#include "engine/names.h"

class BoosterLocker : public IBoosterLocker {
public:
    // The first level of each type: nothing is locked at present.
    static constexpr std::array LEVELS_FOR_BOOSTER_STEPS{1, 1, 1, 1};
    static constexpr std::array levelsToUnlockInGameBoosters{1, 1, 1, 1};

    explicit BoosterLocker(const ILevelProgression& levelProgression) : levelProgression(levelProgression) {}
    // One type answers for the boosters as a whole.
    bool areBoostersLocked() const override { return areBoosterOfTypeLocked(PreGameBoosterTypes::TWO_GLIDERS); }
    bool areBoosterOfTypeLocked(PreGameBoosterTypes type) const override { return isBefore(LEVELS_FOR_BOOSTER_STEPS, type); }
    bool areBoosterOfTypeLocked(InGameBoosterTypes type) const override { return isBefore(levelsToUnlockInGameBoosters, type); }

private:
    // The array size is tied to the number of enum values, so a table that lacks an entry doesn't
    // compile. With a first level of 5, a booster is locked at level 4 and open at level 5.
    template <class Type> bool isBefore(const std::array<int, VALUES<Type>.size()>& firstLevels, Type type) const {
        return levelProgression.getCurrentLevel() < firstLevels.at(static_cast<std::size_t>(type));
    }
    const ILevelProgression& levelProgression;
};
