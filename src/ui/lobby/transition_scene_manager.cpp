/*
 * Sets up the lobby once the sign-in is over and the configs are ready, then keeps two things
 * going: the cycle of level gifts and the sign-in to the server. A gift goes from dueReward() to
 * the level steps popup, which asks for the rewards popup through an event; how that one ends
 * decides whether the gift is marked as applied or waits again. Both ends come back to
 * showLevelSteps(). Commands are stored in the root model, from where buttons reach the popups.
 */
#include "ui/lobby/transition_scene_manager.h"

#include "core/profile_services.h"
#include "core/session.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "ui/lobby/level_map.h"
#include "ui/lobby/level_steps_popup.h"
#include "ui/lobby/map_panels.h"
#include "ui/lobby/navigation_context.h"
#include "ui/lobby/settings_popup.h"
#include "ui/lobby/transition_ui.h"
#include "ui/popups/show_rewards_popup.h"
#include "ui/popups/small_popups.h"
#include "ui/wallet/more_lives_popup.h"

void TransitionSceneManager::describe(Description<TransitionSceneManager>& d) {
    d.fields<&TransitionSceneManager::uiManager, &TransitionSceneManager::uiRoot, &TransitionSceneManager::levelStepsPopup,
             &TransitionSceneManager::map>();
}

Routine TransitionSceneManager::initScene() {
    co_await until([] {
        const GameSession& session = *GameSession::Instance();
        return session.isAuthProcessComplete() && session.areConfigsReady;
    });
    DataBindContext& model = service<IModel>().getRootContext();
    model.setUIRoot(uiRoot.get());
    storeCommands();
    model.notifyAll();
    model.set("navigation", std::make_shared<NavigationContext>(model));

    // The listener has to be there before showLevelSteps() below hands over a reward, or the
    // request to show it could be missed.
    levelStepsPopup->showRewardPopup.add(this, [this](const RewardItem&) { showLevelReward(); });
    const auto& levels = service<ILevelProgression>();
    map->show(levels.getCurrentLevel(), levels.getMaxLevel().id);
    uiManager->guiManager->bottomPanel->playLevelButton->setLevel(levels.getCurrentLevel());
    const bool isUpdateDue = service<IApplicationUpdateChecker>().needToUpdate(); // its popup leaves no room for a gift
    showLevelSteps(isUpdateDue ? std::nullopt : dueReward());
    // Raised only when the lobby's own model, commands and map are set, so listeners can build on
    // them.
    entered(*uiManager);
    GameSession::Instance()->checkMandatoryUpdate();
    start(signIn());
}

bool TransitionSceneManager::isFree() const { return uiManager->isFree() && !scene::isEnding(); }

Routine TransitionSceneManager::signIn() {
    constexpr float TIME_BETWEEN_TRIALS = 30;
    // The loop has no end of its own. After each trial it rests 30 seconds whatever came of it,
    // and then waits again until a sign-in is needed and the lobby is free, so no popup or moving
    // gift is interrupted.
    for (auto& server = service<IClientServerAPI>();;) {
        co_await until([&] { return server.needsSignIn() && isFree(); });
        server.signInFromLobby(*this);
        co_await seconds(TIME_BETWEEN_TRIALS);
    }
}

void TransitionSceneManager::storeCommands() {
    using Lobby = TransitionUIManager;
    Lobby& lobby = *uiManager;
    // The commands outlive the lobby, yet may hold a plain reference to it: addCommand() tests
    // that the screen still exists before it runs them. As run is a function pointer, the lambdas
    // passed here can't capture anything.
    const auto add = [&](std::string key, void (*run)(Lobby&)) {
        lobby.addCommand(std::move(key), [&lobby, run](const std::any&) { run(lobby); });
    };
    add("showMessagePopup", [](Lobby& lobby) { lobby.showPopup<MessagePopup>(); });
    add("showSettingsPopup", [](Lobby& lobby) { lobby.showPopup<SettingsPopup>(); });
    add("showLivesPopup", [](Lobby& lobby) {
        lobby.showPopup<MoreLivesPopup>();
        engine().log.info("show lives popup");
    });
    add("showLoadingScreen", [](Lobby& lobby) { lobby.showPopup<LoadingScreen>(); });
    add("hideLoadingScreen", [](Lobby& lobby) { lobby.hidePopup<LoadingScreen>(); });
    // This one needs its argument, so it bypasses add(). The argument must hold exactly a
    // RewardItem, otherwise any_cast throws.
    lobby.addCommand("showRewardPopup", [&lobby](const std::any& reward) {
        lobby.showPopup<ShowRewardsPopup>()->show(std::any_cast<RewardItem>(reward));
    });
    add("hideRewardPopup", [](Lobby& lobby) { lobby.hidePopup<ShowRewardsPopup>(); });
    add("gotoGame", [](Lobby& lobby) { lobby.onPlayButtonClicked(); });
    add("showNoInternetConnectionPopup", [](Lobby& lobby) { lobby.showPopup<NoInternetConnectionPopup>(); });
}

// The way to the next gift

std::optional<RewardItem> TransitionSceneManager::dueReward() {
    const auto& rewards = service<ILevelRewardManager>();
    // On level 1 nothing has been won yet, so no reward is due whatever the manager says.
    const bool isDue = service<ILevelProgression>().getCurrentLevel() != 1 && rewards.needToShowReward();
    return isDue ? rewards.getLevelReward() : std::nullopt;
}

void TransitionSceneManager::showLevelSteps(const std::optional<RewardItem>& reward) {
    const auto& rewards = service<ILevelRewardManager>();
    LevelStepsData steps{.progress = rewards.getRewardProgression(reward.has_value()), .reward = reward};
    const int level = steps.progress.currentLevel;
    // The first stretch is counted from 0, not from level 1.
    if (steps.progress.startLevel == 1) steps.progress.startLevel = 0;
    const bool isGiftHere = !reward && service<IConfigProvider>().getConfig<LevelsCompleteConfig>()->hasRewardForLevel(level);
    const bool isGiftAhead = reward || steps.progress.nextLevel > 1;
    // Without a reward in hand, a current level of 5 that has a gift in the config gives 5; if it
    // has none and the next one is 10, it gives 10. A nextLevel of 1 or less then means no gift
    // ahead, and 0 stands for that.
    steps.giftLevel = isGiftHere ? level : isGiftAhead ? steps.progress.nextLevel : 0;
    levelStepsPopup->object().setActive(false); // begins anew
    levelStepsPopup->object().setActive(true);
    levelStepsPopup->showProgress(steps);
}

void TransitionSceneManager::showLevelReward() {
    auto* popup = uiManager->showPopup<ShowRewardsPopup>();
    // Both ways the popup can end are listened to, and whichever comes first removes both
    // listeners in leaveRewards().
    popup->allRewardsShown.add(this, &TransitionSceneManager::onAllRewardsShown);
    popup->closeCallback.add(this, &TransitionSceneManager::onRewardsClosedTooSoon);
    popup->show(dueReward()); // a newer document may have come while it waited
}

// With the close listener gone too, closing the popup after all rewards were shown doesn't count
// as closing too soon. The popup is looked up, not shown, so this doesn't open it again.
void TransitionSceneManager::leaveRewards() {
    auto* popup = uiManager->popupsManager->object().find<ShowRewardsPopup>();
    popup->allRewardsShown.remove(this, &TransitionSceneManager::onAllRewardsShown);
    popup->closeCallback.remove(this, &TransitionSceneManager::onRewardsClosedTooSoon);
}

void TransitionSceneManager::onRewardsClosedTooSoon() { // the gift waits again
    leaveRewards();
    showLevelSteps(dueReward());
}

void TransitionSceneManager::onAllRewardsShown() {
    leaveRewards();
    // Marked before the upload, so that the data sent already counts the gift as given. The steps
    // are drawn last, from the progress after it.
    service<ILevelRewardManager>().markRewardAsShownAndApplied();
    GameSession::Instance()->uploadUserData();
    levelStepsPopup->allRewardsShown();
    showLevelSteps(std::nullopt);
}
