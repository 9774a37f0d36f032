// The boosters that a player takes along into the next level: four slots in the popups before a level and after a lost one.
#pragma once

#include "core/types.h"
#include "engine/widgets.h"
#include "ui/popups/base_popup.h"

class StartLevelBooster : public Component { // one slot: switches its booster on and off, or asks to buy it when there is none
public:
    static void describe(Description<StartLevelBooster>& d);
    Ref<Sprite> boosterView, bgView, checkmarkView, counterView;
    Ref<Text> textCounter;
    Ref<Object> tutorialLight;
    Event<void(PreGameBoosterTypes)> onBuyBooster;

    void initialize(PreGameBoosterTypes type);
    void boosterButtonClicked();
    PreGameBoosterTypes getBoosterType() const { return boosterType; }
    void setAsTutorial(bool isTaught); // shines above the dark of a tutorial

protected:
    void created() override;

private:
    void setupView(bool isLocked);
    void showState();
    void showCount();
    PreGameBoosterTypes boosterType{};
    bool isOn = false;
};

class BasePopupWithBoosters : public BasePopup {
public:
    static void describe(Description<BasePopupWithBoosters>& d);
    Ref<Object> boosterContainer;

    void setContentData() override;
    void changeBoosterTutorialStateByType(PreGameBoosterTypes type, bool isTaught);

private:
    std::vector<StartLevelBooster*> slots() const { return boosterContainer->findAll<StartLevelBooster>(); }
};
