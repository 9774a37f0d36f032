// The way out of a won level: a few words, the coins that the last blasts earn, the popup that counts them, and the flight of
// star and coins to the wallet. It shows what the player has received already, and changes nothing.
#pragma once

#include "board/view/fly_targets_view.h"
#include "engine/widgets.h"
#include "ui/popups/base_popup.h"

class GameUI_Targets;
class TopWalletPanel;

class CoinReciever : public Component { // a coin, and how many of them
public:
    static void describe(Description<CoinReciever>& d);
    Ref<Text> label;
    Ref<Object> icon; // coins land on it, or leave it
    Ref<Animator> rays;

    void showCoins(int coins);
    void hit();
    Vec3 getPosition() const { return icon->position(); }
};

class StarRecieverOnWinPopup : public Component, public IStarReciever {
public:
    static void describe(Description<StarRecieverOnWinPopup>& d);
    void hideStarReciever() override;
    void disactivate() override { object().setActive(false); }
};

class WinPopup : public BasePopup {
public:
    static void describe(Description<WinPopup>& d);
    Ref<Text> levelLabel;
    Ref<CoinReciever> coinReciever;
    Ref<Object> star, continueButton;

    void setContentData() override;
    void appearanceComplete() override { isReady = true; }
    void onBackgroundClicked(); // a tap anywhere, once

protected:
    void enabled() override;
    void playAppearanceSoundEffect() override;

private:
    bool isReady = false;
};

class GameUI_WinFlow : public Component {
public:
    static void describe(Description<GameUI_WinFlow>& d);
    Ref<Object> completePanel;
    Ref<CoinReciever> coinsReciever; // above the board
    Ref<WinPopup> winPopup;
    Event<void()> coinRecieverReadyToGetCoins; // the feast on the board may begin
    Event<void()> winPopupHidingComplete;      // the last coins are on their way

    void onFlyTargetViewAdded(FlyTargetsView& flights);
    void onLevelComplete(int playerCoins, int levelReward, float gameFieldCenter);
    void onWinFlowEnded() { start(showWinPopup()); }
    bool areCoinsLanded() const { return coinsToTopPanelCount <= 0; }

protected:
    void created() override;

private:
    Routine showCoinReciever();
    Routine showWinPopup();
    Routine handOver();
    void onCoinFlyStart(int coins);
    void onCoinFlyEnded(int coins);
    TopWalletPanel& topPanel() const;

    Ref<FlyTargetsView> flyView;
    enum class Coins { COMING, COUNTED, LEAVING } state = Coins::COMING;
    int fullWinCoins = 0;         // above the board, then in the popup
    int currentPlayerCoins = 0;   // in the wallet, as far as they have landed
    int coinsToLeave = 0;         // still in the popup
    int coinsToTopPanelCount = 0; // on their way to the wallet
    bool isStarThere = false;
};
