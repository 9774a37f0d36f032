// What stands left and right of the board.
#pragma once

#include "board/level_guests.h"
#include "engine/tween.h"
#include "engine/widgets.h"

class SettingsPanel;
class Target;

class SidePanel : public Component, public ISidePanel { // inside the screen's safe area
public:
    static void describe(Description<SidePanel>& d);
    static constexpr float INDENT_FROM_SAFE_AREA = 30;
    Ref<Sprite> background;
    void setPanelAnchPositionAndView() override;

private:
    std::optional<float> placeInScene;
};

class LeftPanel : public SidePanel { // moves, level, goals, settings
public:
    static void describe(Description<LeftPanel>& d);
    Ref<Text> movesLabel, levelLabel;
    Ref<Button> settingsButton;
    Ref<Animator> movesAnimator;
    Ref<SettingsPanel> settingsPanel;

    bool isLeft() const override { return true; }
    void changeMovesLabel(int value);
    void changeLevelLabel(int value);
    void changeSettingsButtonState(bool state); // off while a tutorial's step runs
    void winFlowStarted();
    void onInGameBoosterChangeState(bool state);
    Vec3 getLeftPanelMovesPosition(); // special pieces made from the remaining moves come out of the figure

protected:
    void enabled() override { showWhetherFew(); }

private:
    void showWhetherFew();
    void updateSettingsButton();
    int moves = 0;
    bool isWon = false, isTaught = false, isBoosterOn = false;
    Tween counting;
};

class RightPanel : public SidePanel { // boosters
public:
    static void describe(Description<RightPanel>& d);
    bool isLeft() const override { return false; }
    void winFlowStarted();
    void onClickBlockedFlagChanged(bool isBlocked);
    void onTutorialStepStarted(const ITutorialStep& step); // leaves the booster that it teaches, if any
    void onTutorialStepEnded();
};

class LeftPanelTarget : public Component { // one goal and what is missing of it
public:
    static void describe(Description<LeftPanelTarget>& d);
    Ref<Sprite> image, completeCheckmark;
    Ref<Text> label;

    void setup(const Target& target);
    void changeView(); // one step further
    void showSingleTarget();

private:
    void show();
    int missing = 0;
};
