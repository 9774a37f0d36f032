/*
 * Books coins on the current record and passes its changes on. Both kinds of coins report through
 * onCoinsChanged(), which tells the listeners of currencyChanges the new total. The counters of
 * gained and spent coins live beside the record and start again with each level.
 */
#include "meta/player_coins_manager.h"

void PlayerCoinsManager::setCoins(Coins* coins) {
    // The listeners come off first, since the old record may be ownRecord, which is replaced and
    // destroyed below.
    if (record) {
        record->freeCoinsChanges.remove(this, &PlayerCoinsManager::onCoinsChanged);
        record->paidCoinsChanges.remove(this, &PlayerCoinsManager::onCoinsChanged);
    }
    if (!coins) ownRecord = std::make_unique<Coins>();
    record = coins ? coins : ownRecord.get();
    record->freeCoinsChanges.add(this, &PlayerCoinsManager::onCoinsChanged);
    record->paidCoinsChanges.add(this, &PlayerCoinsManager::onCoinsChanged);
    // Another record may hold another total, though none of its coins changed.
    currencyChanges(record->getCurrency());
}

void PlayerCoinsManager::setDefaultValue() {
    record->setPaidCoins(0);
    record->setFreeCoins(0);
}

void PlayerCoinsManager::buy(int price) {
    // Free coins go first: with 30 of them, a price of 100 takes 30 free and 70 paid coins.
    freeCoinsSpent = std::min(price, record->freeCoins());
    paidCoinsSpent = price - freeCoinsSpent;
    record->setFreeCoins(record->freeCoins() - freeCoinsSpent);
    if (paidCoinsSpent > 0) record->setPaidCoins(record->paidCoins() - paidCoinsSpent);
}

void PlayerCoinsManager::addFreeCoins(int award) {
    // The sum is made in 64 bits, so it can't overflow on the way to the setter.
    record->setFreeCoins(std::int64_t{record->freeCoins()} + award);
    freeCoinsGained += award;
}

void PlayerCoinsManager::addPaidCoins(int paidCoins) {
    // This holds the last pack only, while free coins add up over a level.
    paidCoinsGained = paidCoins;
    freeCoinsGained = 0; // what comes with a pack wasn't won in the level
    record->setPaidCoins(std::int64_t{record->paidCoins()} + paidCoins);
}

void PlayerCoinsManager::onLevelStarted() { freeCoinsGained = paidCoinsGained = freeCoinsSpent = paidCoinsSpent = 0; }
