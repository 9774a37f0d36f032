// Every dialog of the game. It waits inactive below the popup manager of its scene, which shows it by its class:
//     popups.showPopup<ErrorPopup>();
// Its template is made of "Prefabs/UI/Popup"; its buttons call onSuccessClicked and onCloseClicked.
#pragma once

#include "core/types.h"
#include "engine/animator.h"

class LevelModel;

class BasePopup : public Component {
public:
    static void describe(Description<BasePopup>& d);

    Event<void()> successCallback, closeCallback;
    Event<void(BasePopup&)> showShopPopup, showFakeWalletBar, hideFakeWalletBar; // asked of its manager
    Event<void(PreGameBoosterTypes)> onBuyBoosterClick;                          // likewise

    // What a player sees of the wallet above it while it is open.
    enum class Wallet { NONE, COINS, COINS_AND_LIVES };
    virtual Wallet wallet() const { return Wallet::NONE; }
    virtual bool returnsAfterShop() const { return false; } // shown again when the shop that it led to is closed

    void initialize(LevelModel& data) { model = &data; } // in a level
    void reopen();                                       // one that is leaving stays
    bool isOpen() const { return isActive() && !isHiding; }

    virtual void setContentData() {} // once for each showing, when the player's data is there
    virtual void onSuccessClicked();
    virtual void onCloseClicked();

    // Called by its clips.
    virtual void appearanceComplete() {}
    virtual void hiddingComplete();

protected:
    void created() override;
    void enabled() override;
    virtual void playAppearanceSoundEffect();
    virtual void playHiddingSoundEffect();
    virtual void closeDispatch() { closeCallback(); }
    void hide();   // takes no more touches
    void remain(); // likewise, but is seen until the next scene is there
    void vanish(); // has gone

    LevelModel* model = nullptr;

private:
    Routine setContentRoutine();
    void fitScreen();
    bool isHiding = false;
};
