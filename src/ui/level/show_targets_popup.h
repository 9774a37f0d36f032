#pragma once

#include "engine/widgets.h"
#include "ui/popups/base_popup.h"

class LevelTargets;
class Target;

class TargetElement : public Component { // one goal
public:
    static void describe(Description<TargetElement>& d);
    Ref<Sprite> image;
    Ref<Text> name, count;
    void setup(const Target& target);
    void setAnchorPosition(float x, float pivotX);
};

class ShowTargetsPopup : public BasePopup { // passes by before the board appears
public:
    static void describe(Description<ShowTargetsPopup>& d);
    Event<void()> popupHided;
    Ref<TargetElement> target1, target2;
    void show(LevelTargets& targets);
    void animationEnded();

private:
    Routine reallyHidePopupAfterWait();
};
