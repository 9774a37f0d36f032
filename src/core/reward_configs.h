// What the player is given, for which levels, and how far the game goes.
#pragma once

#include "core/amount.h"
#include "core/base_config.h"

#include <optional>
#include <vector>

struct RewardItem { // a bundle; everything that is given away names one by its id
    int id = 0;
    std::string name;
    int freeCoins = 0, paidCoins = 0;
    int preLevelBooster1 = 0, preLevelBooster2 = 0, preLevelBooster3 = 0,
        preLevelBooster4 = 0; // rockets, bombs, gliders, rainbows
    int hammer = 0, train = 0, firework = 0, dice = 0;
    bool restoreLives = false;
    int unlimitedLivesfor = 0; // minutes
    template <class J> void json(J& j) {
        j("id", id), j("name", name), j("freeCoins", freeCoins, Amount{}), j("paidCoins", paidCoins, Amount{});
        j("preLevelBooster1", preLevelBooster1, Amount{}), j("preLevelBooster2", preLevelBooster2, Amount{});
        j("preLevelBooster3", preLevelBooster3, Amount{}), j("preLevelBooster4", preLevelBooster4, Amount{});
        j("hammer", hammer, Amount{}), j("train", train, Amount{}), j("firework", firework, Amount{}), j("dice", dice, Amount{});
        j("restoreLives", restoreLives), j("unlimitedLivesfor", unlimitedLivesfor, Amount{});
    }
};

// What is in it when an offer multiplies it: in single precision, where ten times 1.1 are eleven, and rounded up.
RewardItem times(RewardItem reward, float factor);

struct RewardsConfig : BaseConfig {
    static constexpr std::string_view NAME = ConfigNames::REWARDS_CONFIG;
    static constexpr std::array<std::string_view, 1> MAIN_MEMBERS{"rewards"};
    std::vector<RewardItem> rewards;
    std::optional<RewardItem> getReward(int rewardId) const;
    template <class J> void json(J& j) { BaseConfig::json(j), j("rewards", rewards); }
};

struct LevelsCompleteConfig : BaseConfig {
    static constexpr std::string_view NAME = ConfigNames::LEVELS_COMPLETE_CONFIG;
    static constexpr std::array<std::string_view, 1> MAIN_MEMBERS{"levels"};
    struct Item {
        int id = 0, levelId = 0, rewardId = 0;
        template <class J> void json(J& j) { j("id", id), j("levelId", levelId, Amount{}), j("rewardId", rewardId); }
    };
    struct LevelPair {
        int previousLevel = 1, nextLevel = 1;
        bool operator==(const LevelPair&) const = default;
    };
    std::vector<Item> levels;

    bool hasRewardForLevel(int level) const;
    int getRewardForLevel(int level) const;                 // 0: none
    LevelPair getCurrentLevelPair(int currentLevel) const;  // the reward levels around it; 1 where there is none
    LevelPair getPreviousLevelPair(int currentLevel) const; // the stretch before that, for a reward just won
    template <class J> void json(J& j) { BaseConfig::json(j), j("levels", levels); }

private:
    std::vector<int> getLevelsWithReward(int currentLevel) const;
};

struct ChestConfig : BaseConfig {
    static constexpr std::string_view NAME = ConfigNames::CHEST_CONFIG;
    static constexpr std::array<std::string_view, 1> MAIN_MEMBERS{"rewardId"};
    int rewardId = 0;
    template <class J> void json(J& j) { BaseConfig::json(j), j("rewardId", rewardId); }
};

struct LevelsConfig : BaseConfig {
    static constexpr std::string_view NAME = ConfigNames::LEVELS_CONFIG;
    static constexpr std::array<std::string_view, 1> MAIN_MEMBERS{"maxLevel"};
    int maxLevel = 0; // no level above it is offered
    template <class J> void json(J& j) { BaseConfig::json(j), j("maxLevel", maxLevel, Amount{}); }
};
