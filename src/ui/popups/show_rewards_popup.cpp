#include "ui/popups/show_rewards_popup.h"

#include "core/session.h"
#include "core/sound_manager.h"
#include "engine/resources.h"
#include "engine/templates.h"
#include "engine/text.h"
#include "ui/binding/data_bind_context.h"

namespace {
constexpr std::string_view FOLDER = "View/Textures/UI/Popups/Reward Popup/";
}

void ShowRewardsPopup::describe(Description<ShowRewardsPopup>& d) {
    using P = ShowRewardsPopup;
    d.is<BasePopup>().operations<&P::buttonClicked, &P::giftOpenEnded, &P::rewardShown, &P::allEnded>();
}

void ShowRewardsPopup::created() {
    BasePopup::created();
    context = std::make_shared<RewardsPopupContext>();
    service<IModel>().getRootContext().set("rewardsPopup", context);
}

void ShowRewardsPopup::setLook(std::string_view look) {
    context->background = resources::picture(concat(FOLDER, "background/", look));
    context->pattern = resources::picture(concat(FOLDER, "pattern/", look));
}

void ShowRewardsPopup::show(const std::optional<RewardItem>& reward) {
    shownItem = CLOSED;
    if (!reward) return close();
    context->rewards = std::make_shared<RewardContext>(*reward);
    context->set("rewards", context->rewards);
    setLook("gift");
    get<Animator>()->setTrigger("Start");
}

void ShowRewardsPopup::giftOpenEnded() {
    if (shownItem == CLOSED) reveal(0);
}

void ShowRewardsPopup::reveal(int item) {
    if (item >= count()) {
        shownItem = ALL_SHOWN;
        setLook("gift");
        return get<Animator>()->setTrigger("ShowAll");
    }
    shownItem = item;
    const auto& list = context->rewards->rewardItems;
    const auto shown = std::static_pointer_cast<RewardItemContext>(list->at(item));
    const bool isTime = *shown->rewardIcon == RewardContext::UnlimitedLivesFor;
    shown->prefixString = isTime ? "" : "x ";
    shown->measureUnit = isTime ? " min" : "";
    list->replace(item, shown); // so that its row says it too
    context->giftCount = concat(*shown->prefixString, *shown->count, *shown->measureUnit);
    context->giftIcon = *shown->icon;
    setLook("coin");
    SoundManager::play(ScreenSoundKeys::REWARD_JUMPS_OUT);
    get<Animator>()->setTrigger("OneMore");
}

void ShowRewardsPopup::rewardShown() {
    if (shownItem >= 0) reveal(shownItem + 1);
}

void ShowRewardsPopup::buttonClicked() {
    if (shownItem == ALL_SHOWN)
        get<Animator>()->setTrigger("End");
    else
        reveal(shownItem + 1);
}

void ShowRewardsPopup::allEnded() {
    allRewardsShown();
    close();
}

void ShowRewardsPopup::onCloseClicked() {
    if (isOpen()) close();
}

void ShowRewardsPopup::close() { // first, since the next gift may be opened by whoever hears of it
    vanish();
    playHiddingSoundEffect();
    closeDispatch();
}
