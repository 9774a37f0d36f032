/*
 * Trades coins for a full set of lives at the price in the economy config. initiatePurchase()
 * makes the checks and reports the sale to analytics, while buyFiveLives() does just the trade and
 * tells onItemBought.
 */
#include "meta/lives_shop_manager.h"
#include "core/economy_config.h"
#include "core/player_data.h"
#include "core/server_services.h"
#include "core/session.h"

int LivesShopManager::price() const { return configProvider.getConfig<EconomyConfig>()->livesBooster; }

bool LivesShopManager::hasEnoughMoneyToBuy() const { return playerCoinsManager.coins().getCurrency() >= price(); }

// Nothing is checked here, so the caller must know that the coins suffice.
void LivesShopManager::buyFiveLives() {
    const int paid = price();
    livesManager.setLivesToMax();
    playerCoinsManager.buy(paid);
    onItemBought(paid);
}

void LivesShopManager::initiatePurchase() {
    // The coins are checked first, so a player who is short of them hears of that even with full
    // lives.
    if (!hasEnoughMoneyToBuy()) return onNotEnoughMoney();
    if (livesManager.hasMaxLives()) return;
    const int paid = price();
    buyFiveLives();
    GameSession::Instance()->sendCoinsSpentEvent(CoinsSpentReason::BUY_LIVES, "BUY_LIVES");
    const bool isInLevel = service<ISceneDataManager>().currentScene == Scenes::GameScene;
    // Spent coins are reported as a negative number: a price of 100 becomes -100.
    service<IGameOfWhalesManager>().convertingEvent({{"coins", -paid}, {"restore_lives_pack", 1}}, isInLevel ? "game" : "shop");
}
