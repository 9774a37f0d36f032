// Sells one pack of a booster for coins. What is on offer is up to the popup of its family; "Prefabs/UI/Popups/BoosterSale" is
// the look of all of them.
#pragma once

#include "core/booster_rules.h"
#include "core/player_boosters.h"
#include "engine/widgets.h"
#include "ui/popups/base_popup.h"

class BoosterSalePopup : public BasePopup {
public:
    static void describe(Description<BoosterSalePopup>& d);
    Ref<Sprite> boosterImage;
    Ref<Text> headerLabel, messageLabel, countLabel, priceLabel;

    Wallet wallet() const override { return Wallet::COINS; }
    bool returnsAfterShop() const override { return true; }
    void setContentData() override;
    void OnBuyClicked(); // too few coins lead to the shop

protected:
    struct Offer {
        BoosterRules booster;
        int count = 0, price = 0;
    };
    virtual Offer offer() const = 0;
    virtual bool tryToBuy() = 0;
    virtual void onBought(const Offer&) {} // before the popup leaves
};
