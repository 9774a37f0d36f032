#include "meta/reward_manager.h"
#include "core/player_data.h"
#include "core/reward_configs.h"
#include "engine/services.h"
#include "engine/text.h"

#include <cmath>

std::optional<RewardItem> RewardManager::getRewardById(int rewardId) const {
    return configProvider.getConfig<RewardsConfig>()->getReward(rewardId);
}

// In single precision: ten times 1.1 are eleven, not twelve.
int RewardManager::scaled(int amount) const { return static_cast<int>(std::ceil(static_cast<float>(amount) * countFactor)); }

void RewardManager::apply(int rewardId, bool hasFreeBoosters) {
    const std::optional<RewardItem> reward = getRewardById(rewardId);
    if (!reward) return engine().log.error(concat("[RewardManager] there is no reward ", rewardId));

    coinsManager.addFreeCoins(scaled(reward->freeCoins));
    coinsManager.addPaidCoins(scaled(reward->paidCoins));

    PlayerData& player = *persistenceManager.player();
    const auto add = [&](auto& boosters, auto type, int count) {
        boosters.addBoostersByType(type, scaled(count), hasFreeBoosters);
    };
    add(player.preGameBoosters, PreGameBoosterTypes::ROCKET, reward->preLevelBooster1);
    add(player.preGameBoosters, PreGameBoosterTypes::BOMB, reward->preLevelBooster2);
    add(player.preGameBoosters, PreGameBoosterTypes::TWO_GLIDERS, reward->preLevelBooster3);
    add(player.preGameBoosters, PreGameBoosterTypes::RAINBOW, reward->preLevelBooster4);
    add(player.inGameBoosters, InGameBoosterTypes::HAMMER, reward->hammer);
    add(player.inGameBoosters, InGameBoosterTypes::DICE, reward->dice);
    add(player.inGameBoosters, InGameBoosterTypes::FIREWORKS, reward->firework);
    add(player.inGameBoosters, InGameBoosterTypes::TRAIN, reward->train);

    if (reward->restoreLives) livesManager.setLivesToMax();
    if (reward->unlimitedLivesfor > 0) livesManager.setUnlimitedLives(scaled(reward->unlimitedLivesfor));
}
