// A booster in the right panel: how many the player has, the way to buy more, and aiming one at the board.
#pragma once

#include "board/level_guests.h"
#include "engine/widgets.h"

class Cell;

class InGameBoosterButton : public Component {
public:
    static void describe(Description<InGameBoosterButton>& d);
    static inline Event<void(InGameBoosterTypes type)> showInGameBoosterPopup; // it has run out

    InGameBoosterTypes type = InGameBoosterTypes::HAMMER;
    Ref<Sprite> icon, background, counterBack;
    Ref<Text> counter;
    Ref<Object> plus; // in place of the counter when there is none left

    void clicked();
    bool isSelected() const { return selected.get() == this; }
    void setButtonState(bool isEnabled); // a locked one stays off
    void onClickBlockedFlagChanged(bool isBlocked);
    void onTutorialStepStarted(const ITutorialStep& step);
    void onWinFlowStarted();

protected:
    void created() override;
    void enabled() override;
    void disabled() override;
    void update(float) override;

private:
    void setSelected(bool isSelected);
    void onCountChanged(InGameBoosterTypes changed, int count);
    void showCount(int count);
    void aim(Vec3 point);
    Routine letGo();

    static inline Ref<InGameBoosterButton> selected; // one at most
    bool isCanUse = true, isWon = false;
    bool wasAiming = false; // when it was pressed: that tap lets a booster go, however slow it is
};
