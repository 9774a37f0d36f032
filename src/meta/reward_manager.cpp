#include "meta/reward_manager.h"
#include "core/booster_rules.h"
#include "core/player_data.h"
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
    const auto add = [&]<class Type>(PlayerBaseBoosters<Type>& boosters) {
        for (const Type type : VALUES<Type>)
            boosters.addBoostersByType(type, scaled((*reward).*rulesOf(type).gift), hasFreeBoosters);
    };
    add(player.preGameBoosters), add(player.inGameBoosters);

    if (reward->restoreLives) livesManager.setLivesToMax();
    if (reward->unlimitedLivesfor > 0) livesManager.setUnlimitedLives(scaled(reward->unlimitedLivesfor));
}
