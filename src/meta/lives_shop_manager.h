/*
 * Declares the shop for lives, which keeps no state of its own and holds only references, so the
 * managers and the config provider must outlive it.
 */
#pragma once

#include "core/app_services.h"
#include "core/profile_services.h"

class LivesShopManager : public ILivesShopManager { // sells all missing lives at one price
public:
    LivesShopManager(ILivesManager& livesManager, IPlayerCoinsManager& playerCoinsManager, const IConfigProvider& configProvider)
        : livesManager(livesManager), playerCoinsManager(playerCoinsManager), configProvider(configProvider) {}
    bool hasEnoughMoneyToBuy() const override;
    void buyFiveLives() override;
    void initiatePurchase() override;

private:
    // Asks the config at each call, so nothing here goes stale when the config changes.
    int price() const;

    ILivesManager& livesManager;
    IPlayerCoinsManager& playerCoinsManager;
    const IConfigProvider& configProvider;
};
