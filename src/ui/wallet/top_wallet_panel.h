// The strip at the top of a screen: lives, stars, coins and the settings. Above popups its coins and lives shine as a copy that
// can't be pressed.
#pragma once

#include "engine/widgets.h"

class TopWalletButton : public Component {
public:
    static void describe(Description<TopWalletButton>& d);
    Ref<Button> buttonComponent;
    Ref<Text> textComponent;
    Ref<Object> imageTransform; // its picture, where flights land
    Ref<Object> plus;           // where more can be bought

    void setText(std::string text) { textComponent->text = std::move(text); }
    void setAnimatorTrigger(std::string_view trigger) { get<Animator>()->setTrigger(trigger); }
    const Object& getTransform() const { return *imageTransform; }
    void changeButtonState(bool isUsable) { buttonComponent->usable = isUsable; }
    void showAbovePopups(bool isAbove);
};

class CoinsTopWalletButton : public TopWalletButton { // its text is bound to the wallet
public:
    void setFakeCoinsHorizonalPosition(int xPos);
    void setDefaultState();
    void setFakeWalletState(bool withLives); // without them it takes their place
};

class LivesTopWalletButton : public TopWalletButton {
public:
    static constexpr std::string_view SIMPLE_LIVES_TEXTURE_PATH = "View/Textures/UI/Popups/heart/heart_simple",
                                      UNLIMITED_LIVES_TEXTURE_PATH = "View/Textures/UI/Popups/heart/heart_unlimited";
    static void describe(Description<LivesTopWalletButton>& d);
    Ref<Sprite> heartImage;
    Ref<Text> livesTimerLabel;

    void onTimeUpdated(); // once a second
    void setDefaultState();
    void setFakeWalletState(bool withLives);

protected:
    void enabled() override;
    void disabled() override;

private:
    Routine follow();
    void setLivesText(int lives);
    void onUnlimitedModeChanged(bool isOn);
    void swapTimeWithCount(); // unlimited lives aren't counted, and only the time matters
    bool isTimeInField = false;
};

class TopWalletPanel : public Component {
public:
    static void describe(Description<TopWalletPanel>& d);
    Ref<CoinsTopWalletButton> coinsButton;
    Ref<LivesTopWalletButton> livesButton;
    Ref<TopWalletButton> starsButton;
    Ref<Button> settingsButton;

    void showHideFakeTopPanel(bool isShown, bool isShowLives);
    void setUIPanelElementsStatus(bool isUsable);

    // A won level brings coins and a star, which the wallet owns already but shows only when they have landed.
    void showForWin(int coins);
    void onLevelComplete(int coinsCurrentValue) { showCoins(coinsCurrentValue); }
    Vec3 getTopPanelCoinPosition() const { return coinsButton->getTransform().position(); }
    Vec3 getTopPanelStarPosition() const;
    void coinFlyEnded(int coins);
    void onStarFlyEnded();

    void letCoinsFlyIn(Vec3 from, int coins); // bought ones, which are the player's already

protected:
    void enabled() override { start(countDown()); }

private:
    Routine countDown(); // to the next life
    void showCoins(int coins) { coinsButton->setText(std::to_string(coins)); }
    void showLandedCoins();
    int coinsInFlight = 0; // bought ones that are yet to land
};
