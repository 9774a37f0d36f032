#include "ui/lobby/transition_ui.h"

#include "core/profile_services.h"
#include "core/session.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/text.h"
#include "ui/binding/data_bind_context.h"
#include "ui/lobby/level_steps_popup.h"
#include "ui/lobby/map_panels.h"
#include "ui/popups/show_rewards_popup.h"
#include "ui/popups/small_popups.h"
#include "ui/wallet/more_lives_popup.h"
#include "ui/wallet/top_wallet_panel.h"

#include <algorithm>

namespace {
constexpr float TIME_UNTIL_BARS = .5f;
}

// Popups

void TransitionPopupsManager::enabled() {
    BasePopupManager::enabled();
    object().find<ShowRewardsPopup>()->closeCallback.add(this, &TransitionPopupsManager::onRewardPopupClosed);
    if (BasePopup* popup = startLevelPopup())
        popup->successCallback.add(this, &TransitionPopupsManager::onStartlevelPopupSuccess);
}

void TransitionPopupsManager::disabled() {
    BasePopupManager::disabled();
    object().find<ShowRewardsPopup>()->closeCallback.remove(this, &TransitionPopupsManager::onRewardPopupClosed);
    if (BasePopup* popup = startLevelPopup())
        popup->successCallback.remove(this, &TransitionPopupsManager::onStartlevelPopupSuccess);
}

void TransitionPopupsManager::showLevelRewardPopup(const RewardItem& reward) {
    auto* popup = showPopup<ShowRewardsPopup>();
    popup->allRewardsShown.add(this, &TransitionPopupsManager::onAllRewardsShown);
    popup->show(reward);
}

void TransitionPopupsManager::onAllRewardsShown() {
    object().find<ShowRewardsPopup>()->allRewardsShown.remove(this, &TransitionPopupsManager::onAllRewardsShown);
    allRewardsShown();
}

// Bars

void TransitionGUIManager::describe(Description<TransitionGUIManager>& d) {
    d.fields<&TransitionGUIManager::topPanel, &TransitionGUIManager::bottomPanel>();
}

void TransitionGUIManager::enabled() {
    GameSession* session = GameSession::Instance();
    if (session->isReady && session->isAuthProcessComplete())
        start(showTopAndBottomBars());
    else
        session->OnAuthProcessComplete.add(this, &TransitionGUIManager::onAuthProcessComplete);
}

void TransitionGUIManager::disabled() {
    if (GameSession::isRunning())
        GameSession::Instance()->OnAuthProcessComplete.remove(this, &TransitionGUIManager::onAuthProcessComplete);
}

void TransitionGUIManager::onAuthProcessComplete() {
    GameSession::Instance()->OnAuthProcessComplete.remove(this, &TransitionGUIManager::onAuthProcessComplete);
    start(showTopAndBottomBars());
}

Routine TransitionGUIManager::showTopAndBottomBars() {
    co_await seconds(TIME_UNTIL_BARS);
    topPanel->object().setActive(true);
    bottomPanel->object().setActive(true);
}

void TransitionGUIManager::showFakeTopPanel(bool withLives) { topPanel->showHideFakeTopPanel(true, withLives); }
void TransitionGUIManager::hideFakeTopPanel() { topPanel->showHideFakeTopPanel(false, false); }
void TransitionGUIManager::changePlayButtonState(bool isShown) { bottomPanel->changePlayButtonState(isShown); }

// Between them

void TransitionUIManager::describe(Description<TransitionUIManager>& d) {
    d.fields<&TransitionUIManager::guiManager, &TransitionUIManager::popupsManager, &TransitionUIManager::levelStepsPopup>();
}

void TransitionUIManager::enabled() {
    popupsManager->rewardPopupClosed.add(this, &TransitionUIManager::onRewardPopupClosed);
    popupsManager->allRewardsShown.add(this, &TransitionUIManager::onAllRewardsShown);
    popupsManager->levelWillStartSoon.add(this, &TransitionUIManager::onLevelWillStartSoon);
    popupsManager->showFakeTopPanel.add(guiManager.get(), &TransitionGUIManager::showFakeTopPanel);
    popupsManager->hideFakeTopPanel.add(guiManager.get(), &TransitionGUIManager::hideFakeTopPanel);
    levelStepsPopup->rewardWillBeShown.add(this, &TransitionUIManager::onRewardillBeShown);
    levelStepsPopup->showRewardPopup.add(popupsManager.get(), &TransitionPopupsManager::showLevelRewardPopup);
}

void TransitionUIManager::disabled() {
    popupsManager->rewardPopupClosed.remove(this, &TransitionUIManager::onRewardPopupClosed);
    popupsManager->allRewardsShown.remove(this, &TransitionUIManager::onAllRewardsShown);
    popupsManager->levelWillStartSoon.remove(this, &TransitionUIManager::onLevelWillStartSoon);
    popupsManager->showFakeTopPanel.remove(guiManager.get(), &TransitionGUIManager::showFakeTopPanel);
    popupsManager->hideFakeTopPanel.remove(guiManager.get(), &TransitionGUIManager::hideFakeTopPanel);
    levelStepsPopup->rewardWillBeShown.remove(this, &TransitionUIManager::onRewardillBeShown);
    levelStepsPopup->showRewardPopup.remove(popupsManager.get(), &TransitionPopupsManager::showLevelRewardPopup);
}

void TransitionUIManager::addCommand(std::string key, std::function<void(const std::any&)> toExecute) {
    DataBindContext& model = service<IModel>().getRootContext();
    model.set(key, command([screen = Ref(this), key, toExecute = std::move(toExecute)](const std::any& argument) {
                  if (screen)
                      toExecute(argument);
                  else
                      engine().log.info(concat("The lobby has gone: ", key));
              }));
}

void TransitionUIManager::onPlayButtonClicked() {
    if (service<ILivesManager>().getLives() < 1)
        showPopup<MoreLivesPopup>();
    else
        popupsManager->ShowStartLevelPopup();
}

bool TransitionUIManager::isFree() const {
    return !levelStepsPopup->isMoving() &&
           std::ranges::none_of(popupsManager->object().findAll<BasePopup>(), &BasePopup::isActive);
}

void TransitionUIManager::onRewardPopupClosed() {
    rewardPopupClosed();
    guiManager->changePlayButtonState(true);
}

void TransitionUIManager::onRewardillBeShown() { guiManager->changePlayButtonState(false); }
void TransitionUIManager::onLevelWillStartSoon() { guiManager->changePlayButtonState(false); }
