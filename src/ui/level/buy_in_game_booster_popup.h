#pragma once

#include "ui/popups/booster_sale_popup.h"

class BuyInGameBoosterPopup : public BoosterSalePopup { // opened by the button of a booster that has run out
public:
    static void describe(Description<BuyInGameBoosterPopup>& d);
    static inline InGameBoosterTypes current_Type = InGameBoosterTypes::HAMMER;

protected:
    Offer offer() const override;
    bool tryToBuy() override;
    void onBought(const Offer& bought) override;
};
