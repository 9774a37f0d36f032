// The ways out of a level that isn't won: more moves for coins, another try, leaving.
#pragma once

#include "board/model/types.h"
#include "engine/widgets.h"
#include "ui/popups/booster_slots.h"

class OutOfMovesReward : public Component { // one thing that the offer gives
public:
    static void describe(Description<OutOfMovesReward>& d);
    Ref<Sprite> rewardImage;
    Ref<Text> countText;
    void setMovesReward(int moves);
    void setBoosterReward(BonusTypes type, int count);
};

class PreFailPopup : public BasePopup { // each purchase in an attempt leads to the next offer
public:
    static void describe(Description<PreFailPopup>& d);
    Ref<Object> targetsContainer, boosterContainer;
    Ref<Text> caption, description, priceText;

    Wallet wallet() const override { return Wallet::COINS_AND_LIVES; }
    bool returnsAfterShop() const override { return true; }
    void setContentData() override;
    void onSuccessClicked() override;

protected:
    void enabled() override;
    void playAppearanceSoundEffect() override;

private:
    void initializeLevelConditionals();
    void initReward();
};

class FailLevelPopup : public BasePopupWithBoosters {
public:
    static void describe(Description<FailLevelPopup>& d);
    Ref<Object> targetsContainer;
    Ref<Object> livesLabelContainer, nothingLost; // one of them shows
    Ref<Text> headerLabel;

    Wallet wallet() const override { return Wallet::COINS_AND_LIVES; }
    void setContentData() override;
    void onCloseClicked() override;

protected:
    void enabled() override;
    void playAppearanceSoundEffect() override;
};

class ExitLevelPopup : public BasePopup {
public:
    static void describe(Description<ExitLevelPopup>& d);
    Ref<Rect> panel;
    Ref<Object> lives; // what it costs
    static inline Event<void(bool isOpen)> exitPopupStatus;

    void exitLevelCallback(); // "Quit"

protected:
    void enabled() override;
    void disabled() override { exitPopupStatus(false); }

private:
    void quitLevel();
};
