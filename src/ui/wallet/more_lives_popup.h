#pragma once

#include "engine/widgets.h"
#include "ui/popups/base_popup.h"

class MoreLivesPopup : public BasePopup { // how long until the next life, and all of them at once for coins
public:
    static void describe(Description<MoreLivesPopup>& d);
    Ref<Text> priceLabel, livesCountText, descriptionText;
    Ref<Object> timerPanel;
    Ref<Text> timerCounterDescr, timerCounterText;
    Ref<Sprite> heartImage;
    Ref<Button> buyLivesButton;

    Wallet wallet() const override { return Wallet::COINS; }
    bool returnsAfterShop() const override { return true; }
    void setContentData() override;
    void buyClicked();

protected:
    void disabled() override;
    void paused(bool) override;

private:
    void onLivesChanges(int lives);
    void onSucessLivesBuy(int price);
    void onNotEnoughMoneyToBuyLives();
    void showView();
    Routine countDown();
    bool isFollowing = false; // the lives and their shop
};
