#pragma once

#include "ui/popups/booster_sale_popup.h"

class BuyBoosterPopup : public BoosterSalePopup { // opened by a slot whose booster has run out
public:
    static void describe(Description<BuyBoosterPopup>& d);
    void setup(PreGameBoosterTypes offered) { type = offered; }

protected:
    Offer offer() const override;
    bool tryToBuy() override;
    void onBought(const Offer& bought) override; // its picture flies to its slot

private:
    PreGameBoosterTypes type{};
};
