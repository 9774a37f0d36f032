/*
 * Joins the lobby's bars, popups and level steps, which don't know one another. Events of the
 * popups and the level steps are routed to the bars when the screen is created; commands go the
 * other way, from the root model to the popups. The bars appear by themselves, a moment after the
 * sign-in is over.
 */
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

namespace {
constexpr float TIME_UNTIL_BARS = .5f;
}

// Bars

void TransitionGUIManager::describe(Description<TransitionGUIManager>& d) {
    d.fields<&TransitionGUIManager::topPanel, &TransitionGUIManager::bottomPanel>();
}

Routine TransitionGUIManager::showTopAndBottomBars() {
    co_await until([] { return GameSession::Instance()->isAuthProcessComplete(); });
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

void TransitionUIManager::created() {
    // The listeners belong to the bars and hold a plain pointer to them, not to this manager.
    TransitionGUIManager* bars = guiManager.get();
    popupsManager->showFakeTopPanel.add(bars, &TransitionGUIManager::showFakeTopPanel);
    popupsManager->hideFakeTopPanel.add(bars, &TransitionGUIManager::hideFakeTopPanel);

    // The play button makes room for a gift.
    levelStepsPopup->rewardWillBeShown.add(bars, [bars] { bars->changePlayButtonState(false); });
    // The button hidden for a gift comes back however the rewards popup was closed. That popup
    // must already exist under the popups manager, even if it isn't shown.
    popupsManager->object().find<ShowRewardsPopup>()->closeCallback.add(bars, [bars] { bars->changePlayButtonState(true); });
}

void TransitionUIManager::addCommand(std::string key, std::function<void(const std::any&)> toExecute) {
    DataBindContext& model = service<IModel>().getRootContext();
    // The key is copied into the command as well, for the log line. The Ref is tested before
    // toExecute runs, since that may refer to the lobby directly, as the commands of
    // TransitionSceneManager do.
    model.set(key, command([screen = Ref(this), key, toExecute = std::move(toExecute)](const std::any& argument) {
                  if (screen)
                      toExecute(argument);
                  else
                      engine().log.info(concat("The lobby has gone: ", key));
              }));
}

void TransitionUIManager::onPlayButtonClicked() {
    // One life is enough to go on to the start popup; with none the player is offered more.
    if (service<ILivesManager>().getLives() < 1)
        showPopup<MoreLivesPopup>();
    else
        popupsManager->ShowStartLevelPopup();
}

// TransitionSceneManager::signIn() waits for this, so a gift still on its way holds it back just
// like an open popup.
bool TransitionUIManager::isFree() const { return !levelStepsPopup->isMoving() && !popupsManager->isAnyOpen(); }
