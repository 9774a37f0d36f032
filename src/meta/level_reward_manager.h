// Some levels carry a reward. It is due in the lobby right after the win; who plays on without taking it has lost it.
#pragma once

#include "core/app_services.h"
#include "core/profile_services.h"
#include "core/reward_configs.h"

class LevelRewardManager : public ILevelRewardManager {
public:
    LevelRewardManager(const IConfigProvider& configs, IPlayerPersistenceManager& persistenceManager,
                       const ILevelProgression& levelProgression, IRewardManager& rewardManager)
        : configs(configs),
          persistenceManager(persistenceManager),
          levelProgression(levelProgression),
          rewardManager(rewardManager) {}
    LevelRewardProgression getRewardProgression(bool isPreviuosLevelsPair) const override;
    bool needToShowReward() const override;
    void markRewardAsShownAndApplied() override;
    std::optional<RewardItem> getLevelReward() const override;

private:
    std::shared_ptr<const LevelsCompleteConfig> rewardLevels() const { return configs.getConfig<LevelsCompleteConfig>(); }
    int getLastWonLevelWithReward() const;
    bool isRewardForLevelApplied(int level) const;

    const IConfigProvider& configs;
    IPlayerPersistenceManager& persistenceManager;
    const ILevelProgression& levelProgression;
    IRewardManager& rewardManager;
};
