/*
 * Gives the player configured rewards by their id. The two public ways to apply one differ only in
 * the flag that goes with its boosters.
 */
#pragma once

#include "core/app_services.h"
#include "core/profile_services.h"

class RewardManager : public IRewardManager {
public:
    RewardManager(const IConfigProvider& configProvider, IPlayerCoinsManager& coinsManager, ILivesManager& livesManager,
                  IPlayerPersistenceManager& persistenceManager)
        : configProvider(configProvider),
          coinsManager(coinsManager),
          livesManager(livesManager),
          persistenceManager(persistenceManager) {}
    void applyReward(int rewardId) override { apply(rewardId, true); }
    void applyPaidReward(int rewardId) override { apply(rewardId, false); }
    // Nothing here sets it back after a reward: a factor of 2 holds for each later one until 1 is
    // set again.
    void setCountFactor(float factor) override { countFactor = factor; }
    std::optional<RewardItem> getRewardById(int rewardId) const override;

private:
    void apply(int rewardId, bool hasFreeBoosters);

    // Borrowed, not owned: all four services must outlive this object.
    const IConfigProvider& configProvider;
    IPlayerCoinsManager& coinsManager;
    ILivesManager& livesManager;
    IPlayerPersistenceManager& persistenceManager;
    float countFactor = 1; // some offers give more than their pack holds
};
