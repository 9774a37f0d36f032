#pragma once

#include "core/reward_configs.h"
#include "ui/popups/base_popup.h"
#include "ui/popups/reward_context.h"

class RewardsPopupContext : public DataContext { // "rewardsPopup" in the data behind the screens
public:
    Bindable<const Picture*> background{*this, "background"}, pattern{*this, "pattern"}, giftIcon{*this, "giftIcon"};
    Bindable<std::string> giftCount{*this, "giftCount"};
    std::shared_ptr<RewardContext> rewards;
};

// A gift that opens and hands out one thing after the other. It only shows them: whoever opened it grants the reward.
class ShowRewardsPopup : public BasePopup {
public:
    static void describe(Description<ShowRewardsPopup>& d);
    Event<void()> allRewardsShown; // told once, before the popup closes

    void show(const std::optional<RewardItem>& reward); // none: it closes at once
    void buttonClicked();
    void onCloseClicked() override;

    // Called by its clips.
    void giftOpenEnded();
    void rewardShown();
    void allEnded();

protected:
    void created() override;

private:
    int count() const { return context->rewards->rewardItems->Count(); }
    void reveal(int item);
    void setLook(std::string_view look);
    void close();

    static constexpr int CLOSED = -1, ALL_SHOWN = -10;
    int shownItem = CLOSED;
    std::shared_ptr<RewardsPopupContext> context;
};
