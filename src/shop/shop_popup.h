/*
 * The shop's popup: it asks for the coin wallet, and its spinner is active from setWaiting(true)
 * until setWaiting(false).
 */
#pragma once

#include "ui/popups/popup_managers.h"

class ShopPopup : public BasePopup, public IShopPopup {
public:
    static void describe(Description<ShopPopup>& d);
    Ref<Object> spinner; // until the store has told its prices

    Wallet wallet() const override { return Wallet::COINS; }
    void setContentData() override { showFakeWalletBar(*this); }
    void setWaiting(bool isWaiting) override { spinner->setActive(isWaiting); }
};
