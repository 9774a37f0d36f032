/*
 * Scales reward bundles and looks up rewards by linear search in the configured lists. For a
 * stretch of levels it sorts the reward levels together with the level asked about and takes that
 * level's neighbours. The stretch before is found from the lower end of the current one.
 */
#include "core/reward_configs.h"

#include "core/booster_rules.h"

#include <algorithm>
#include <cmath>

RewardItem times(RewardItem reward, float factor) {
    // Rounds up first, then applies both limits: 3 times 1.5 is 4.5 and becomes 5, and a negative
    // result becomes 0.
    const auto multiply = [&](int& count) {
        count = static_cast<int>(std::min<float>(std::max(0.f, std::ceil(static_cast<float>(count) * factor)), Amount::MOST));
    };
    multiply(reward.freeCoins), multiply(reward.paidCoins), multiply(reward.unlimitedLivesfor);
    for (const auto type : VALUES<PreGameBoosterTypes>) multiply(reward.*rulesOf(type).gift);
    for (const auto type : VALUES<InGameBoosterTypes>) multiply(reward.*rulesOf(type).gift);
    return reward;
}

std::optional<RewardItem> RewardsConfig::getReward(int rewardId) const {
    const auto found = std::ranges::find(rewards, rewardId, &RewardItem::id);
    return found == rewards.end() ? std::nullopt : std::optional(*found);
}

bool LevelsCompleteConfig::hasRewardForLevel(int level) const {
    return std::ranges::find(levels, level, &Item::levelId) != levels.end();
}

int LevelsCompleteConfig::getRewardForLevel(int level) const {
    const auto found = std::ranges::find(levels, level, &Item::levelId);
    return found == levels.end() ? 0 : found->rewardId;
}

std::vector<int> LevelsCompleteConfig::getLevelsWithReward(int currentLevel) const {
    std::vector<int> list;
    for (const Item& item : levels) list.push_back(item.levelId);
    // Added only when absent: a second copy would become its own neighbour.
    if (!hasRewardForLevel(currentLevel)) list.push_back(currentLevel);
    std::ranges::sort(list);
    return list;
}

LevelsCompleteConfig::LevelPair LevelsCompleteConfig::getCurrentLevelPair(int currentLevel) const {
    const std::vector<int> list = getLevelsWithReward(currentLevel);
    const auto current = std::ranges::find(list, currentLevel);
    // With rewards at 5, 10 and 20, level 12 gives {10, 20}, level 3 gives {1, 5} and level 25
    // gives {20, 1}.
    return {current == list.begin() ? 1 : *(current - 1), current + 1 == list.end() ? 1 : *(current + 1)};
}

LevelsCompleteConfig::LevelPair LevelsCompleteConfig::getPreviousLevelPair(int currentLevel) const {
    const std::vector<int> list = getLevelsWithReward(currentLevel);
    const auto previous = std::ranges::find(list, getCurrentLevelPair(currentLevel).previousLevel);
    // Nothing lies before the first entry. With rewards at 5, 10 and 20, level 7 gives {1, 5},
    // while level 12 goes on to {5, 10}.
    if (previous == list.begin() || previous == list.end()) return {1, list.front()};
    return {*(previous - 1), *previous};
}
