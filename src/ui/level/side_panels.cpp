#include "ui/level/side_panels.h"

#include "board/model/targets.h"
#include "core/sound_manager.h"
#include "engine/resources.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "ui/level/in_game_booster_button.h"
#include "ui/level/settings_panel.h"

namespace {
constexpr Vec2 LARGE_PICTURE{190, 190}; // of goals that are many things in one
constexpr int FEW_MOVES = 5;            // the figure beats from here on
constexpr float COUNT_TIME = .5f;
}

// Both panels

void SidePanel::describe(Description<SidePanel>& d) { d.needs<Rect>().fields<&SidePanel::background>(); }

void SidePanel::setPanelAnchPositionAndView() {
    auto* rect = get<Rect>();
    if (!placeInScene) placeInScene = rect->position.x;
    const Device& device = engine().device;
    const bool hasCutOut = device.safeSize.x > 0 && device.screen.x > device.safeSize.x;
    // Held the other way round, a phone has it on the right: both panels give way alike.
    const float cutOut = std::max(device.safeFrom.x, device.screen.x - device.safeFrom.x - device.safeSize.x);
    const float indent = hasCutOut ? cutOut / Canvas::scale() + INDENT_FROM_SAFE_AREA : 0;
    rect->position.x = isLeft() ? *placeInScene + indent : *placeInScene - indent;
    sizeInPixels = std::abs(rect->position.x) + rect->size().x;

    const std::string folder = isLeft() ? "View/Textures/UI/Game Scene Left Panel/" : "View/Textures/UI/Game Scene Right Panel/";
    background->picture = resources::picture(folder + (hasCutOut ? "panel01" : "panel02"));
}

// The left one

void LeftPanel::describe(Description<LeftPanel>& d) {
    d.is<SidePanel>()
        .fields<&LeftPanel::movesLabel, &LeftPanel::levelLabel, &LeftPanel::settingsButton, &LeftPanel::movesAnimator,
                &LeftPanel::settingsPanel>();
}

void LeftPanel::changeMovesLabel(int value) {
    const auto show = [label = movesLabel](float now) { label->text = std::to_string(static_cast<int>(now)); };
    counting.stop();
    if (isActive() && value > moves + 1) {
        counting = countTo(object(), static_cast<float>(moves), static_cast<float>(value), COUNT_TIME, show);
        SoundManager::play(ScreenSoundKeys::REWARD_JUMPS_OUT);
    } else
        show(static_cast<float>(value));
    moves = value;
    showWhetherFew();
    movesAnimator->setTrigger("Change");
}
void LeftPanel::showWhetherFew() { movesAnimator->set("few", moves <= FEW_MOVES && !isWon); }
void LeftPanel::changeLevelLabel(int value) { levelLabel->text = "Level " + std::to_string(value); }

void LeftPanel::updateSettingsButton() { settingsButton->usable = !isWon && !isTaught && !isBoosterOn; }

void LeftPanel::changeSettingsButtonState(bool state) {
    isTaught = !state;
    updateSettingsButton();
}

void LeftPanel::winFlowStarted() {
    isWon = true;
    updateSettingsButton();
}

void LeftPanel::onInGameBoosterChangeState(bool state) {
    isBoosterOn = state;
    updateSettingsButton();
    settingsPanel->disableSettingPanel();
}

Vec3 LeftPanel::getLeftPanelMovesPosition() {
    movesAnimator->setTrigger("Shot");
    return movesLabel->object().position();
}

// The right one

void RightPanel::describe(Description<RightPanel>& d) { d.is<SidePanel>(); }

void RightPanel::winFlowStarted() {
    for (InGameBoosterButton* button : object().findAll<InGameBoosterButton>()) button->onWinFlowStarted();
}

void RightPanel::onClickBlockedFlagChanged(bool isBlocked) {
    for (InGameBoosterButton* button : object().findAll<InGameBoosterButton>()) button->onClickBlockedFlagChanged(isBlocked);
}

void RightPanel::onTutorialStepStarted(const ITutorialStep& step) {
    for (InGameBoosterButton* button : object().findAll<InGameBoosterButton>()) button->onTutorialStepStarted(step);
}

void RightPanel::onTutorialStepEnded() {
    for (InGameBoosterButton* button : object().findAll<InGameBoosterButton>()) button->setButtonState(true);
}

// Goals

void LeftPanelTarget::describe(Description<LeftPanelTarget>& d) {
    d.needs<Animator>().fields<&LeftPanelTarget::image, &LeftPanelTarget::completeCheckmark, &LeftPanelTarget::label>();
}

void LeftPanelTarget::setup(const Target& target) {
    missing = target.limitCount - target.currentCount;
    image->picture = target.getView();
    if (target.isHiddenStatueTarget() || target.isCandle()) image->get<Rect>()->sizeDelta = LARGE_PICTURE;
    completeCheckmark->object().setActive(false);
    object().setActive(true);
    show();
}

void LeftPanelTarget::changeView() {
    --missing;
    show();
    get<Animator>()->setTrigger("Hit");
}

void LeftPanelTarget::show() {
    label->text = missing > 0 ? std::to_string(missing) : "";
    if (missing <= 0) completeCheckmark->object().setActive(true);
}

void LeftPanelTarget::showSingleTarget() {
    auto* rect = get<Rect>();
    rect->anchorMin.y = rect->anchorMax.y = .5f;
    rect->position.y = 0;
}
