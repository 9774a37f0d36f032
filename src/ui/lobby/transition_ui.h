// The lobby's screen: its bars, its popups, and between them what the play button does.
#pragma once

#include "ui/popups/popup_managers.h"

#include <any>

class BottomMapPanel;
class LevelStepsPopup;
class TopWalletPanel;
struct RewardItem;

class TransitionPopupsManager : public BasePopupManager {
public:
    Event<void()> allRewardsShown, rewardPopupClosed, levelWillStartSoon;
    void showLevelRewardPopup(const RewardItem& reward);

protected:
    void enabled() override;
    void disabled() override;

private:
    void onAllRewardsShown();
    void onRewardPopupClosed() { rewardPopupClosed(); }
    void onStartlevelPopupSuccess() { levelWillStartSoon(); }
};

class TransitionGUIManager : public Component {
public:
    static void describe(Description<TransitionGUIManager>& d);
    Ref<TopWalletPanel> topPanel;
    Ref<BottomMapPanel> bottomPanel;

    void showFakeTopPanel(bool withLives);
    void hideFakeTopPanel();
    void changePlayButtonState(bool isShown);

protected:
    void enabled() override;
    void disabled() override;

private:
    void onAuthProcessComplete();
    Routine showTopAndBottomBars();
};

class TransitionUIManager : public Component {
public:
    static void describe(Description<TransitionUIManager>& d);
    Ref<TransitionGUIManager> guiManager;
    Ref<TransitionPopupsManager> popupsManager;
    Ref<LevelStepsPopup> levelStepsPopup;
    Event<void()> allRewardsShown, rewardPopupClosed;

    void onPlayButtonClicked();
    bool isFree() const; // no popup and no gift has the player's attention
    template <class T> T* showPopup() { return popupsManager->showPopup<T>(); }
    template <class T> void hidePopup() { popupsManager->hidePopup<T>(); }

    // A command for buttons anywhere. It outlives the lobby, and does nothing when that has gone.
    void addCommand(std::string key, std::function<void(const std::any&)> toExecute);

protected:
    void enabled() override;
    void disabled() override;

private:
    void onAllRewardsShown() { allRewardsShown(); }
    void onRewardPopupClosed();
    void onRewardillBeShown();
    void onLevelWillStartSoon();
};
