// The level's screen: shows what the level tells, and tells the level what the player chose in its popups.
// On the same object: GameUI_Popups, GameUI_Targets, GameUI_OtherElements and GameUI_WinFlow.
#pragma once

#include "core/types.h"
#include "engine/drawing.h"
#include "ui/level/tutorial_popup.h"
#include "ui/popups/popup_managers.h"

class ComboMessage;
class GameUI_OtherElements;
class GameUI_Targets;
class GameUI_WinFlow;
class ITutorialStep;
class LeftPanel;
class LeftPanelTarget;
class LevelTargets;
class Rect;
class RightPanel;
class Target;
class TopWalletPanel;

class GameUI_Popups : public BasePopupManager { // hands the level's board to each popup
protected:
    void created() override;
    void open(BasePopup& popup) override;

private:
    void showInGameBoosterPopup(InGameBoosterTypes type);
};

class GameUIManager : public Component {
public:
    static void describe(Description<GameUIManager>& d);

    // What the player's choices lead to.
    Event<void()> restartLevel, addMoreMovesInited, showTargetsPopupHidden;

    // The level tells:
    void onValueChanges(std::string eventType, int value);
    void onShowPopup(std::string popupName) { start(showPopup(std::move(popupName))); }
    void onSetLevelTargetChange(LevelTargets& targets);
    void onChangeLevelTargetBySomeEvent(int targetIndex, Target& target);
    void onTargetFlyEnded(int targetIndex, std::string gemName);
    void onGameFieldGenerated();
    void onWinFlowStarted();
    void onFieldBlockerFlagChanged(bool isBlocked);
    void onLevelComplete(int playerCoins, int levelReward);
    void onTutorialStepStarted(ITutorialStep& step);
    void onTutorialStepEnded(ITutorialStep& step);
    void ShowTutorialPopup(const std::string& text, TutorialPopup::Layout layout, bool raycast, std::function<void()> onClick,
                           float gameFieldCenter, std::span<const Bounds> lit = {}, // which it shouldn't cover
                           const Object* thing = nullptr);                          // at which it points, beside the board
    void HideTutorialPopup();
    void showComboMessage(int matchesInARow, float fieldCenter);

    // and asks:
    Object* getGoalTarget(int index); // where collected pieces fly to
    Vec3 onGetLeftPanelMovesPosition();

    void onRestartLevel();
    void onExitClicked(); // nothing is lost before the first move

protected:
    void created() override;

private:
    Routine showTargetsPopup();
    Routine showPopup(std::string popupName);
    void onShowTargetsPopupHided();
    void listenToPopups();
    void onPreFailClose();
    void closePlayersPopups();

    GameUI_Popups* popups = nullptr;
    GameUI_Targets* targets = nullptr;
    GameUI_OtherElements* other = nullptr;
    bool hasShownBoard = false;
};

class GameUI_Targets : public Component { // the goals in the left panel
public:
    static void describe(Description<GameUI_Targets>& d);
    std::vector<Ref<LeftPanelTarget>> targetsView; // by the target's index
    Ref<Rect> plaque;                              // behind them, with room for two
    void setLevelTargetsChange(LevelTargets& targets);
    void setLevelTargetChangeBySomeEvent(int index, Target& target);
    void changeTargetView(int index);
    void hide();
    Object* getGoalTarget(int index);

private:
    LeftPanelTarget* view(int index) const;
};

class GameUI_OtherElements : public Component {
public:
    static void describe(Description<GameUI_OtherElements>& d);
    Ref<Sprite> background;
    Ref<LeftPanel> leftPanel;
    Ref<RightPanel> rightPanel;
    Ref<TopWalletPanel> topPanel; // its fields show above popups, and when the level is won
    Ref<ComboMessage> comboMessage;
    void hideSidePanels();
    void startShowSidePanels();
    void showFakeTopPanel(bool withLives);
    void hideFakeTopPanel();
    void onInGameBoosterChangeState(InGameBoosterTypes type, bool state); // chosen, or at work

protected:
    void enabled() override;
    void disabled() override;
};
