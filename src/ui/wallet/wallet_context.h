#pragma once

#include "ui/binding/data_context.h"

class IPlayerCoinsManager;
class IPlayerPersistenceManager;
class PlayerData;

class WalletContext : public DataContext { // "wallet" in the data behind the screens
public:
    WalletContext(IPlayerCoinsManager& playerCoinsManager, IPlayerPersistenceManager& profile);
    Bindable<int> coins{*this, "coins"}; // free and paid ones
    Bindable<int> stars{*this, "stars"};

private:
    void onCurrencyChanged(int total) { coins = total; }
    void onStarsChanged(int count) { stars = count; }
    void followStars(PlayerData& player);
};
