#pragma once

#include "ui/popups/booster_slots.h"

class StartLevelPopup : public BasePopupWithBoosters { // before the current level: its goals, and what to take along
public:
    static void describe(Description<StartLevelPopup>& d);
    Ref<Object> targetsContainer;
    Ref<Text> popupHeaderText;
    Event<void()> onAppearanceComplete;

    void setContentData() override;
    void appearanceComplete() override { onAppearanceComplete(); }
    void onSuccessClicked() override;
};
