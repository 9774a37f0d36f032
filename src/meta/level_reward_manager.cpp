#include "meta/level_reward_manager.h"
#include "board/level_guests.h"
#include "core/player_data.h"
#include "core/reward_configs.h"
#include "core/server_services.h"
#include "core/session.h"

LevelRewardProgression LevelRewardManager::getRewardProgression(bool isPreviuosLevelsPair) const {
    const auto rewards = configProvider.getConfig<LevelsCompleteConfig>();
    const int level = levelProgression.getCurrentLevelId().id;
    const auto pair = isPreviuosLevelsPair ? rewards->getPreviousLevelPair(level) : rewards->getCurrentLevelPair(level);
    return {level, pair.previousLevel, pair.nextLevel};
}

int LevelRewardManager::getLastWonLevelWithReward() const { return getRewardProgression(false).startLevel; }

bool LevelRewardManager::isRewardForLevelApplied(int level) const {
    return persistenceManager.player()->levelRewardsHistory.contains(level);
}

bool LevelRewardManager::needToShowReward() const {
    const int won = getLastWonLevelWithReward();
    return !isRewardForLevelApplied(won) && configProvider.getConfig<LevelsCompleteConfig>()->hasRewardForLevel(won) &&
           levelProgression.getCurrentLevelId().id == won + 1;
}

std::optional<RewardItem> LevelRewardManager::getLevelReward() const {
    const int won = getLastWonLevelWithReward();
    return rewardManager.getRewardById(configProvider.getConfig<LevelsCompleteConfig>()->getRewardForLevel(won));
}

void LevelRewardManager::markRewardAsShownAndApplied() {
    const int won = getLastWonLevelWithReward();
    if (isRewardForLevelApplied(won)) return;
    rewardManager.applyReward(configProvider.getConfig<LevelsCompleteConfig>()->getRewardForLevel(won));
    service<IGameOfWhalesManager>().profileEvent(service<IGameOfWhalesParametersMaker>().makeProfileParameters());
    persistenceManager.player()->levelRewardsHistory[won] = true;
}
