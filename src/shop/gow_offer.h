// The offers service's own offers: a pack of the shop with more in it, for a while.
#pragma once

#include "engine/services.h"
#include "ui/binding/data_context.h"
#include "ui/popups/base_popup.h"

class TransitionUIManager;

class GameOfWhalesOfferPopup : public BasePopup { // its widgets show "gowOffer"
public:
    Wallet wallet() const override { return Wallet::COINS; }
    void setContentData() override { showFakeWalletBar(*this); }
};

class GOWOfferContext : public DataContext { // "gowOffer"
public:
    explicit GOWOfferContext(const SpecialOffer& offer);
    Event<void()> onOfferExpired;
    Bindable<std::string> timer{*this, "timer"}, header{*this, "header"}, price{*this, "price"};
    Bindable<int> percent{*this, "percent"}, regularPrice{*this, "regularPrice"}, offerPrice{*this, "offerPrice"}; // in coins

private:
    void startTimer();
    void showContents();
    void retriveProductPrice();
    void onPurchaseOffer();
    const SpecialOffer offer;
};

class GameOfWhalesContext : public DataContext { // "gameOfWhales"; a new one at each entry of the lobby
public:
    GameOfWhalesContext();
    Bindable<bool> offersAvailable{*this, "offersAvailable"};

private:
    void specialOfferAppeared(const SpecialOffer& offer);
    void specialOfferDisappeared(const SpecialOffer& offer);
};

void showOffersOfService(TransitionUIManager& lobby); // also by themselves, once in a run
