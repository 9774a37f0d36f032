// The way to the next gift, in the upper corner of the lobby: a marker hops from level to level. A gift that it reaches comes
// forward and waits for a tap.
#pragma once

#include "core/profile_services.h"
#include "core/reward_configs.h"
#include "engine/widgets.h"

struct LevelStepsData {
    LevelRewardProgression progress;
    int giftLevel = 0;                // winning it brings the gift; 0: none is left
    std::optional<RewardItem> reward; // the gift that is due now
};

class LevelStep : public Component {
public:
    static void describe(Description<LevelStep>& d);
    Ref<Object> done;
    Ref<Text> label;
};

class LevelStepsPopup : public Component {
public:
    static inline const std::string SHOW_ANIM_PREFS_KEY = "ShownAnimationForLevel"; // whose move was seen last
    static void describe(Description<LevelStepsPopup>& d);
    std::vector<Ref<LevelStep>> steps;   // from left to right; the gift lies on the last one
    std::vector<Ref<Text>> levelNumbers; // the level that is played, or that has brought the gift
    Ref<Rect> marker, doneLine;
    Ref<Object> gift, waitingGift;
    Ref<Object> blockingBackground; // over the whole screen
    Ref<Button> blockingBackgroundButton;
    Event<void()> rewardWillBeShown;
    Event<void(const RewardItem&)> showRewardPopup;

    void showProgress(const LevelStepsData& stepData);
    void allRewardsShown() { rememberLevel(); }
    bool isMoving() const { return blockingBackground->isActiveItself(); } // or hands over a gift
    void onBackgroundClicked();

    // Called by its clips.
    void markerHops();
    void giftComesForward();
    void partOfGiftboxAnimationShown();
    void animationNoGiftboxShown();
    void animationWithGiftboxShown();
    void giftHandedOver(); // and covered by the popup

protected:
    void enabled() override;
    void disabled() override;

private:
    float placeOf(int level) const;
    void layOut();
    void rememberLevel(); // its move has been seen

    LevelStepsData shown;
    int firstLevel = 1; // at the left end
};
