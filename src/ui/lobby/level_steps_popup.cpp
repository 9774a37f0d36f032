/*
 * Draws the bar of levels before the next gift and drives its animation. showProgress lays out the
 * bar and sets the animator's values; after that the clips call back. Without a gift the marker
 * hops and animationNoGiftboxShown records the level. With one, the gift comes forward, a tap is
 * let through, showRewardPopup passes the reward on, and allRewardsShown records the level.
 * shown.reward stays filled until it is passed on.
 */
#include "ui/lobby/level_steps_popup.h"

#include "core/sound_manager.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/tween.h"

#include <algorithm>
#include <utility>

namespace {

constexpr const char *STEP_KEY = "Step", *NO_MOVE_KEY = "NoMove", *GIFT_KEY = "Gift", *TAP_KEY = "Tap";
constexpr float TIME_TO_HOP = .35f, TIME_TO_COME = .45f, BESIDE_GIFT = 92;
constexpr int BEHIND_POPUPS = 2, BEFORE_POPUPS = 4;

}

void LevelStep::describe(Description<LevelStep>& d) { d.fields<&LevelStep::done, &LevelStep::label>(); }

void LevelStepsPopup::describe(Description<LevelStepsPopup>& d) {
    using P = LevelStepsPopup;
    d.needs<Animator>()
        .needs<Canvas>()
        .fields<&P::steps, &P::levelNumbers, &P::marker, &P::doneLine, &P::gift, &P::waitingGift, &P::blockingBackground,
                &P::blockingBackgroundButton>()
        .operations<&P::onBackgroundClicked, &P::markerHops, &P::giftComesForward, &P::partOfGiftboxAnimationShown,
                    &P::animationNoGiftboxShown, &P::animationWithGiftboxShown, &P::giftHandedOver>();
}

void LevelStepsPopup::showProgress(const LevelStepsData& stepData) {
    shown = stepData;
    const int level = shown.progress.currentLevel, step = level - shown.progress.startLevel;
    if (shown.reward) rewardWillBeShown();
    layOut();

    // A gift that is due is always handed over, even if its move was seen before.
    auto* animator = get<Animator>();
    // With start 10, level 11 is step 1 and makes no move without a gift. Level 12 is step 2: when
    // new, the marker starts on 11 and STEP_KEY gets 1; when seen before, NO_MOVE_KEY gets 2.
    const bool isNew = engine().preferences.number(SHOW_ANIM_PREFS_KEY) != level && step > 1;
    const bool moves = shown.reward || isNew;
    blockingBackground->setActive(moves);
    blockingBackgroundButton->usable = false;
    get<Canvas>()->order = shown.reward ? BEFORE_POPUPS : BEHIND_POPUPS;
    marker->position.x = placeOf(moves ? level - 1 : level);
    animator->set(GIFT_KEY, shown.reward.has_value());
    animator->set(moves ? STEP_KEY : NO_MOVE_KEY, moves ? step - 1 : step);
}

// The bar has room for a few levels before the gift. They are those around the current one when the way is longer.
void LevelStepsPopup::layOut() {
    const int current = shown.progress.currentLevel, count = static_cast<int>(steps.size());
    // With five steps, start 10 and current 14 the bar begins at 13. A gift at 20 leaves it so,
    // and the last label turns from 17 into 20. A gift at 16 pulls the beginning back to 12, so
    // that 16 falls on the last step.
    firstLevel = std::max(shown.progress.startLevel + 1, current - 1);
    if (shown.giftLevel > 0) firstLevel = std::min(firstLevel, shown.giftLevel - count + 1);
    int level = firstLevel;
    for (const Ref<LevelStep>& step : steps) {
        step->object().setActive(level >= 1); // a first gift may come early
        step->label->text = std::to_string(level);
        step->done->setActive(level++ < current);
    }
    if (shown.giftLevel > 0) steps.back()->label->text = std::to_string(shown.giftLevel); // however far it is
    for (const Ref<Text>& number : levelNumbers) number->text = std::to_string(shown.reward ? shown.giftLevel : current);
    gift->setActive(shown.giftLevel > 0);
    doneLine->sizeDelta.x = placeOf(current) - doneLine->position.x;
}

float LevelStepsPopup::placeOf(int level) const {
    // Levels outside the bar take its nearest end, so there must be at least one step. With steps
    // 12 to 16 and the gift at 16, level 16 stands 92 short of the last step and level 17 right on
    // it.
    const int step = std::clamp(level - firstLevel, 0, static_cast<int>(steps.size()) - 1);
    const float place = steps[static_cast<std::size_t>(step)]->get<Rect>()->position.x;
    return level == shown.giftLevel ? place - BESIDE_GIFT : place; // which isn't reached before that level is won
}

void LevelStepsPopup::markerHops() {
    SoundManager::play(ScreenSoundKeys::MARKER_HOPS);
    moveAnchoredTo(*marker, {placeOf(shown.progress.currentLevel), marker->position.y}, TIME_TO_HOP).ease(Easing::IN_OUT_SINE);
}

void LevelStepsPopup::giftComesForward() {
    // The waiting gift begins over the one on the bar, scaled by the ratio of their widths, such
    // as 80 / 320 = .25. X starts slowly and Y fast, which bends its path.
    const float onBar = gift->get<Rect>()->size().x / waitingGift->get<Rect>()->size().x;
    waitingGift->setPosition(gift->position());
    waitingGift->setLocalScale({onBar, onBar, 1});
    moveLocalTo(*waitingGift, {}, TIME_TO_COME).only(Axis::X).ease(Easing::IN_SINE);
    moveLocalTo(*waitingGift, {}, TIME_TO_COME).only(Axis::Y).ease(Easing::OUT_SINE);
    scaleTo(*waitingGift, 1, TIME_TO_COME).ease(Easing::IN_OUT_SINE);
}

void LevelStepsPopup::partOfGiftboxAnimationShown() { blockingBackgroundButton->usable = true; }

void LevelStepsPopup::onBackgroundClicked() {
    blockingBackgroundButton->usable = false;
    get<Animator>()->setTrigger(TAP_KEY);
}

void LevelStepsPopup::animationNoGiftboxShown() {
    get<Animator>()->set(STEP_KEY, 0);
    blockingBackground->setActive(false);
    rememberLevel();
}

void LevelStepsPopup::enabled() { // another tab was opened while the gift waited
    if (shown.reward) showProgress(shown);
}

void LevelStepsPopup::disabled() { // or while the marker still moved
    // A gift starts over in enabled. A plain move is ended here, or the background would stay on
    // and the level unrecorded.
    if (shown.reward || !isMoving()) return;
    marker->position.x = placeOf(shown.progress.currentLevel);
    animationNoGiftboxShown();
}

void LevelStepsPopup::animationWithGiftboxShown() {
    // Emptied before the event, so that enabled can't replay a gift that was passed on. A reward
    // must be there.
    const RewardItem reward = *std::exchange(shown.reward, std::nullopt);
    showRewardPopup(reward);
}

void LevelStepsPopup::giftHandedOver() {
    // The background goes first: disabled would take one that is still on for an unfinished move
    // and record the level before allRewardsShown.
    blockingBackground->setActive(false);
    object().setActive(false);
}

void LevelStepsPopup::rememberLevel() {
    engine().preferences.set(SHOW_ANIM_PREFS_KEY, shown.progress.currentLevel);
    engine().preferences.save();
}
