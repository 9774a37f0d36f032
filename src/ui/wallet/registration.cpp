/*
 * Registers the wallet's buttons, its panel and the lives popup as engine components, each under a
 * string that repeats its class name.
 */
#include "app/registration.h"

#include "engine/templates.h"
#include "ui/wallet/more_lives_popup.h"
#include "ui/wallet/top_wallet_panel.h"

void registerUiWallet() {
    registerComponent<TopWalletButton>("TopWalletButton");
    registerComponent<CoinsTopWalletButton>("CoinsTopWalletButton");
    registerComponent<LivesTopWalletButton>("LivesTopWalletButton");
    registerComponent<TopWalletPanel>("TopWalletPanel");
    registerComponent<MoreLivesPopup>("MoreLivesPopup");
}
