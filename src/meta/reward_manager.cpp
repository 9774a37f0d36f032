/*
 * Turns a reward id into coins, boosters and lives for the player: the configured reward is
 * multiplied by the current factor, and its parts then go to the coins manager, the boosters in
 * the profile and the lives manager.
 */
#include "meta/reward_manager.h"
#include "core/booster_rules.h"
#include "core/player_data.h"
#include "engine/services.h"
#include "engine/text.h"

std::optional<RewardItem> RewardManager::getRewardById(int rewardId) const {
    return configProvider.getConfig<RewardsConfig>()->getReward(rewardId);
}

void RewardManager::apply(int rewardId, bool hasFreeBoosters) {
    const std::optional<RewardItem> held = getRewardById(rewardId);
    if (!held) return engine().log.error(concat("[RewardManager] there is no reward ", rewardId));

    // A multiplied copy, so the configured reward keeps its plain amounts and the next call starts
    // from them again.
    const RewardItem reward = times(*held, countFactor);
    coinsManager.addFreeCoins(reward.freeCoins);
    coinsManager.addPaidCoins(reward.paidCoins);

    PlayerData& player = *persistenceManager.player();
    const auto add = [&]<class Type>(PlayerBaseBoosters<Type>& boosters) {
        for (const Type type : VALUES<Type>) boosters.addBoostersByType(type, reward.*rulesOf(type).gift, hasFreeBoosters);
    };
    add(player.preGameBoosters), add(player.inGameBoosters);

    if (reward.restoreLives) livesManager.setLivesToMax();
    if (reward.unlimitedLivesfor > 0) livesManager.setUnlimitedLives(reward.unlimitedLivesfor);
}
