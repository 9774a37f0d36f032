// The wallet: works on the coins of the profile that is played with, and remembers what was gained and spent last.
#pragma once

#include "core/player_data.h"
#include "core/profile_services.h"

class PlayerCoinsManager : public IPlayerCoinsManager, public Tracked {
public:
    Coins& coins() const override { return *record; }
    void setCoins(Coins* coins) override;
    void setDefaultValue() override;
    int getFreeCoinsGained() const override { return freeCoinsGained; }
    int getPaidCoinsGained() const override { return paidCoinsGained; }
    int getFreeCoinsSpent() const override { return freeCoinsSpent; }
    int getPaidCoinsSpent() const override { return paidCoinsSpent; }
    void buy(int price) override;
    void addPaidCoins(int paidCoins) override;
    void addFreeCoins(int award) override;
    void onLevelStarted() override;

private:
    void onCoinsChanged(int) { currencyChanges(record->getCurrency()); }

    std::unique_ptr<Coins> ownRecord = std::make_unique<Coins>(); // while there is no profile
    Ref<Coins> record = ownRecord.get();
    int freeCoinsGained = 0, paidCoinsGained = 0, freeCoinsSpent = 0, paidCoinsSpent = 0;
};
