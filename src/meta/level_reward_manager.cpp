/*
 * Finds out whether a level reward is due and hands it out once. The last reward level behind the
 * player comes from the level pair in the config, and the history in the profile tells whether it
 * was paid. needToShowReward() is the question to ask first; getLevelReward() then gives the item
 * to show, and markRewardAsShownAndApplied() pays it.
 */
#include "meta/level_reward_manager.h"
#include "board/level_guests.h"
#include "core/player_data.h"
#include "core/server_services.h"
#include "core/session.h"

LevelRewardProgression LevelRewardManager::getRewardProgression(bool isPreviuosLevelsPair) const {
    const int level = levelProgression.getCurrentLevel();
    const auto pair =
        isPreviuosLevelsPair ? rewardLevels()->getPreviousLevelPair(level) : rewardLevels()->getCurrentLevelPair(level);
    return {level, pair.previousLevel, pair.nextLevel};
}

int LevelRewardManager::getLastWonLevelWithReward() const { return getRewardProgression(false).startLevel; }

bool LevelRewardManager::isRewardForLevelApplied(int level) const {
    // Only the presence of the level counts, not the value stored with it.
    return persistenceManager.player()->levelRewardsHistory.contains(level);
}

bool LevelRewardManager::needToShowReward() const {
    const int won = getLastWonLevelWithReward();
    return !isRewardForLevelApplied(won) && rewardLevels()->hasRewardForLevel(won) &&
           levelProgression.getCurrentLevel() == won + 1;
}

std::optional<RewardItem> LevelRewardManager::getLevelReward() const {
    const int won = getLastWonLevelWithReward();
    return rewardManager.getRewardById(rewardLevels()->getRewardForLevel(won));
}

void LevelRewardManager::markRewardAsShownAndApplied() {
    const int won = getLastWonLevelWithReward();
    // A second call for the same level ends here, so the reward isn't paid twice.
    if (isRewardForLevelApplied(won)) return;
    rewardManager.applyReward(rewardLevels()->getRewardForLevel(won));
    service<IGameOfWhalesManager>().profileEvent(service<IGameOfWhalesParametersMaker>().makeProfileParameters());
    persistenceManager.player()->levelRewardsHistory[won] = true;
}
