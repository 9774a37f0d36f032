// Some levels carry a reward. It is due in the lobby right after the win; who plays on without taking it has lost it.
#pragma once

#include "core/profile_services.h"
#include "core/services.h"

class LevelRewardManager : public ILevelRewardManager {
public:
    LevelRewardManager(const IConfigProvider& configProvider, IPlayerPersistenceManager& persistenceManager,
                       const ILevelProgression& levelProgression, IRewardManager& rewardManager)
        : configProvider(configProvider),
          persistenceManager(persistenceManager),
          levelProgression(levelProgression),
          rewardManager(rewardManager) {}
    LevelRewardProgression getRewardProgression(bool isPreviuosLevelsPair) const override;
    bool needToShowReward() const override;
    void markRewardAsShownAndApplied() override;
    std::optional<RewardItem> getLevelReward() const override;

private:
    int getLastWonLevelWithReward() const;
    bool isRewardForLevelApplied(int level) const;

    const IConfigProvider& configProvider;
    IPlayerPersistenceManager& persistenceManager;
    const ILevelProgression& levelProgression;
    IRewardManager& rewardManager;
};
