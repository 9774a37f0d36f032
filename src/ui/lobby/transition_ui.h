// The lobby's screen: its bars, its popups, and between them what the play button does.
#pragma once

#include "ui/popups/popup_managers.h"

#include <any>

class BottomMapPanel;
class LevelStepsPopup;
class TopWalletPanel;

class TransitionPopupsManager : public BasePopupManager {};

class TransitionGUIManager : public Component {
public:
    static void describe(Description<TransitionGUIManager>& d);
    Ref<TopWalletPanel> topPanel;
    Ref<BottomMapPanel> bottomPanel;

    void showFakeTopPanel(bool withLives);
    void hideFakeTopPanel();
    void changePlayButtonState(bool isShown);

protected:
    void started() override { start(showTopAndBottomBars()); }

private:
    Routine showTopAndBottomBars(); // when the player is known
};

class TransitionUIManager : public Component {
public:
    static void describe(Description<TransitionUIManager>& d);
    Ref<TransitionGUIManager> guiManager;
    Ref<TransitionPopupsManager> popupsManager;
    Ref<LevelStepsPopup> levelStepsPopup;

    void onPlayButtonClicked();
    bool isFree() const; // no popup and no gift has the player's attention
    template <class T> T* showPopup() { return popupsManager->showPopup<T>(); }
    template <class T> void hidePopup() { popupsManager->hidePopup<T>(); }

    // A command for buttons anywhere. It outlives the lobby, and does nothing when that has gone.
    void addCommand(std::string key, std::function<void(const std::any&)> toExecute);

protected:
    void created() override;
};
