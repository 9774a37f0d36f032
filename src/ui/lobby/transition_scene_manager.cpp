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

void TransitionSceneManager::enabled() { uiManager->allRewardsShown.add(this, &TransitionSceneManager::onAllRewardsShown); }
void TransitionSceneManager::disabled() { uiManager->allRewardsShown.remove(this, &TransitionSceneManager::onAllRewardsShown); }

void TransitionSceneManager::started() { start(waitForSession()); }

Routine TransitionSceneManager::waitForSession() {
    co_await until([] {
        const GameSession* session = GameSession::Instance();
        return session && session->isReady && session->isAuthProcessComplete() && session->areConfigsReady;
    });
    initScene();
}

void TransitionSceneManager::initScene() {
    DataBindContext& model = service<IModel>().getRootContext();
    model.setUIRoot(uiRoot.get());
    storeCommands();
    model.notifyAll();
    model.set("navigation", std::make_shared<NavigationContext>(model));

    const auto& levels = service<ILevelProgression>();
    map->show(levels.getCurrentLevelId().id, levels.getMaxLevel().id);
    uiManager->guiManager->bottomPanel->playLevelButton->setLevel(levels.getCurrentLevelId().id);
    const auto& rewards = service<ILevelRewardManager>();
    const bool isRewardDue = levels.getCurrentLevelId().id != 1 && rewards.needToShowReward();
    showLevelSteps(isRewardDue ? rewards.getLevelReward() : std::nullopt);
    entered(*uiManager);
}

void TransitionSceneManager::storeCommands() {
    TransitionUIManager& ui = *uiManager;
    const auto add = [&](std::string key, auto run) { ui.addCommand(std::move(key), [&ui, run](const std::any&) { run(ui); }); };
    add("showMessagePopup", [](auto& ui) { ui.template showPopup<MessagePopup>(); });
    add("showSettingsPopup", [](auto& ui) { ui.template showPopup<SettingsPopup>(); });
    add("showLivesPopup", [](auto& ui) {
        ui.template showPopup<MoreLivesPopup>();
        engine().log.info("show lives popup");
    });
    add("showLoadingScreen", [](auto& ui) { ui.template showPopup<LoadingScreen>(); });
    add("hideLoadingScreen", [](auto& ui) { ui.template hidePopup<LoadingScreen>(); });
    ui.addCommand("showRewardPopup",
                  [&ui](const std::any& reward) { ui.showPopup<ShowRewardsPopup>()->show(std::any_cast<RewardItem>(reward)); });
    add("hideRewardPopup", [](auto& ui) { ui.template hidePopup<ShowRewardsPopup>(); });
    add("gotoGame", [](auto& ui) { ui.onPlayButtonClicked(); });
    add("showNoInternetConnectionPopup", [](auto& ui) { ui.template showPopup<NoInternetConnectionPopup>(); });
}

// The way to the next gift

void TransitionSceneManager::showLevelSteps(const std::optional<RewardItem>& reward) {
    const auto& rewards = service<ILevelRewardManager>();
    LevelStepsData steps{.progress = rewards.getRewardProgression(reward.has_value()), .reward = reward};
    const int level = steps.progress.currentLevel;
    if (steps.progress.startLevel == 1) steps.progress.startLevel = 0;
    const bool isGiftHere = !reward && service<IConfigProvider>().getConfig<LevelsCompleteConfig>()->hasRewardForLevel(level);
    const bool isGiftAhead = reward || steps.progress.nextLevel > 1;
    steps.giftLevel = isGiftHere ? level : isGiftAhead ? steps.progress.nextLevel : 0;
    levelStepsPopup->object().setActive(true);
    levelStepsPopup->showProgress(steps);
}

void TransitionSceneManager::onAllRewardsShown() {
    service<ILevelRewardManager>().markRewardAsShownAndApplied();
    GameSession::Instance()->uploadUserData();
    levelStepsPopup->allRewardsShown();
    showLevelSteps(std::nullopt);
}
