// The services that keep the player's profile.
#pragma once

#include "core/types.h"
#include "engine/event.h"

#include <memory>
#include <optional>

class Coins;
class PlayerData;
struct RewardItem;

class IPlayerPersistenceManager {
public:
    virtual ~IPlayerPersistenceManager() = default;
    Event<void(PlayerData&)> onSetPlayerData; // another profile took the old one's place
    virtual PlayerData* player() const = 0;   // none until one is set or loaded
    virtual void setPlayerData(std::unique_ptr<PlayerData> data) = 0;
    virtual void setInitialData() = 0;
    virtual void save() = 0;
    virtual void load() = 0;
    virtual bool localDataExist() const = 0;
    virtual void dropMeta() = 0; // the rooms begin anew
};

// Free coins are spent first.
class IPlayerCoinsManager {
public:
    virtual ~IPlayerCoinsManager() = default;
    Event<void(int total)> currencyChanges;
    virtual Coins& coins() const = 0;
    virtual void setCoins(Coins* coins) = 0; // the record of the current profile
    virtual void setDefaultValue() = 0;
    virtual int getFreeCoinsGained() const = 0; // since the level started
    virtual int getPaidCoinsGained() const = 0; // by the last addition
    virtual int getFreeCoinsSpent() const = 0;  // by the last purchase
    virtual int getPaidCoinsSpent() const = 0;
    virtual void buy(int price) = 0; // the caller has checked that the coins suffice
    virtual void addPaidCoins(int paidCoins) = 0;
    virtual void addFreeCoins(int award) = 0;
    virtual void onLevelStarted() = 0;
};

class ILevelProgression {
public:
    virtual ~ILevelProgression() = default;
    virtual LevelID getCurrentLevelId() const = 0; // with the newest version, for which all that were downloaded are listed
    virtual int getCurrentLevel() const { return getCurrentLevelId().id; }
    virtual void setCurrentLevel(int levelId, int version) = 0;
    virtual LevelID getMaxLevel() const = 0;
    virtual void gotoNextLevel() = 0;
    virtual void gotoPreviousLevel() = 0;
};

class IBoosterLocker { // boosters that the player's level hasn't reached yet
public:
    virtual ~IBoosterLocker() = default;
    virtual bool areBoostersLocked() const = 0; // those chosen before a level, all of them
    virtual bool areBoosterOfTypeLocked(PreGameBoosterTypes type) const = 0;
    virtual bool areBoosterOfTypeLocked(InGameBoosterTypes type) const = 0;
};

class ILivesManager {
public:
    virtual ~ILivesManager() = default;
    Event<void(int lives)> onLivesChanged;
    Event<void(bool isOn)> onUnlimitedModeChanged;
    virtual void start() = 0;
    virtual void setDefaultValues() = 0;
    virtual int getLives() const = 0;
    virtual void removeLife() = 0;
    virtual void addLife() = 0;
    virtual void update(float dt) = 0;
    virtual void onBecameActive() = 0;
    virtual int getSecondsToNewLife() const = 0;
    virtual int getUnlimitedLivesSeconds() const = 0;
    bool hasUnlimitedLives() const { return getUnlimitedLivesSeconds() >= 1; }
    virtual bool hasMaxLives() const = 0;
    virtual void setLivesToMax() = 0;
    virtual void setUnlimitedLives(int minutes) = 0;
};

class ILivesShopManager {
public:
    virtual ~ILivesShopManager() = default;
    Event<void()> onNotEnoughMoney;
    Event<void(int price)> onItemBought;
    virtual bool hasEnoughMoneyToBuy() const = 0;
    virtual void buyFiveLives() = 0;
    virtual void initiatePurchase() = 0;
};

// Grants entries of the "rewards" document.
class IRewardManager {
public:
    virtual ~IRewardManager() = default;
    virtual void applyReward(int rewardId) = 0;
    virtual void applyPaidReward(int rewardId) = 0; // its boosters count as bought
    virtual void setCountFactor(float countFactor) = 0;
    virtual std::optional<RewardItem> getRewardById(int rewardId) const = 0;
};

struct LevelRewardProgression { // the stretch of levels between two rewards
    int currentLevel = 0, startLevel = 0, nextLevel = 0;
};
class ILevelRewardManager {
public:
    virtual ~ILevelRewardManager() = default;
    virtual LevelRewardProgression getRewardProgression(bool isPreviuosLevelsPair) const = 0;
    virtual bool needToShowReward() const = 0;
    virtual void markRewardAsShownAndApplied() = 0;
    virtual std::optional<RewardItem> getLevelReward() const = 0;
};
