#include "ui/wallet/wallet_context.h"

#include "core/player_data.h"
#include "core/profile_services.h"

WalletContext::WalletContext(IPlayerCoinsManager& playerCoinsManager, IPlayerPersistenceManager& profile) {
    coins = playerCoinsManager.coins().getCurrency();
    playerCoinsManager.currencyChanges.add(this, &WalletContext::onCurrencyChanged);
    if (profile.player()) followStars(*profile.player());
    profile.onSetPlayerData.add(this, &WalletContext::followStars);
}

void WalletContext::followStars(PlayerData& player) {
    stars = player.playerStarsManager.stars();
    player.playerStarsManager.starsChanges.add(this, &WalletContext::onStarsChanged);
}
