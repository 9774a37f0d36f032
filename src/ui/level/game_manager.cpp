/*
 * Starts a level and leads the player out of it once it is won. When the session is ready, init()
 * makes a level controller or takes the one it was given, joins the controller's events to the
 * screen and the screen's events to the controller, and initializes it last. After the win popup
 * has hidden, the way out waits for the coins, goes through the chests if there are any, and ends
 * in the transition scene.
 */
#include "ui/level/game_manager.h"

#include "board/engine/level_controller.h"
#include "core/profile_services.h"
#include "core/server_services.h"
#include "core/session.h"
#include "engine/templates.h"
#include "ui/binding/data_bind_context.h"
#include "ui/debug/level_panels.h"
#include "ui/level/chest_reward_flow.h"
#include "ui/level/game_ui_manager.h"
#include "ui/level/goal_sound_player.h"
#include "ui/level/win_flow.h"

namespace {
constexpr float TIME_TO_LEAVE = 1.2f, TIME_TO_SEE_COINS = .2f;
}

GameManager::GameManager() = default;
GameManager::~GameManager() = default;

void GameManager::describe(Description<GameManager>& d) { d.fields<&GameManager::gameUIManager, &GameManager::uiRoot>(); }

void GameManager::started() { start(waitForSession()); }

Routine GameManager::waitForSession() {
    // The session is fetched anew at each check, because it may not exist yet when the waiting
    // begins.
    co_await until([] {
        const GameSession* session = GameSession::Instance();
        return session && session->isAuthProcessComplete() && session->areConfigsReady;
    });
    // Looked at only after the wait, so it can still be cleared while the player is signing in.
    if (!initAtStart) co_return;
    DataBindContext& model = service<IModel>().getRootContext();
    model.setUIRoot(uiRoot.get());
    model.notifyAll();
    init();
}

void GameManager::init() {
    // A controller brought from outside keeps its own setting for the targets popup; only one made
    // here has it switched on.
    if (!levelController) {
        levelController = &object().add<LevelController>();
        levelController->isNeedToShowTargetsPopup = true;
    }
    // Both sides are joined before initialize(), or whatever it raises would reach nobody.
    listenToLevel();
    listenToScreen();
    levelController->initialize();
}

void GameManager::listenToLevel() {
    GameUIManager* screen = gameUIManager.get();
    auto* winFlow = screen->get<GameUI_WinFlow>();
    ILevelController& level = *levelController;
    level.onValuesChange.add(screen, &GameUIManager::onValueChanges);
    level.onShowPopup.add(screen, &GameUIManager::onShowPopup);
    level.setLevelTargetChange.add(screen, &GameUIManager::onSetLevelTargetChange);
    level.onLevelComplete.add(screen, &GameUIManager::onLevelComplete);
    level.winFlowEnded.add(winFlow, &GameUI_WinFlow::onWinFlowEnded);
    level.flyTargetViewAdded.add(winFlow, &GameUI_WinFlow::onFlyTargetViewAdded);
    level.onLevelComplete.add(this, [](int, int) { service<IQuestUpdateSender>().updateQuest(1); });
    level.targetFlyEnded.add(screen, &GameUIManager::onTargetFlyEnded);
    level.getLeftPanelMovesPosition.add(screen, &GameUIManager::onGetLeftPanelMovesPosition);
    level.changeLevelTargetBySomeEvent.add(screen, &GameUIManager::onChangeLevelTargetBySomeEvent);
    level.getGoalTarget.add(screen, &GameUIManager::getGoalTarget);
    level.needToShowTargetsPopup.add(screen, &GameUIManager::onGameFieldGenerated);
    level.onWinFlowStarted.add(screen, &GameUIManager::onWinFlowStarted);
    level.fieldBlockerFlagChanged.add(screen, &GameUIManager::onFieldBlockerFlagChanged);
    level.tutorialStepStarted.add(screen, &GameUIManager::onTutorialStepStarted);
    level.tutorialStepEnded.add(screen, &GameUIManager::onTutorialStepEnded);
    level.showComboMessage.add(screen, &GameUIManager::showComboMessage);
    GoalSoundPlayer& goalSounds = object().add<GoalSoundPlayer>(); // after the counter has moved
    level.targetFlyEnded.add(&goalSounds, &GoalSoundPlayer::play);
    if (auto* developers = scene::first<GameUI_Debug>()) level.gameFieldFullyGenerated.add(developers, &GameUI_Debug::showDebug);
}

void GameManager::listenToScreen() {
    GameUIManager& screen = *gameUIManager;
    screen.restartLevel.add(this, [this] { levelController->restartLevelHandler(); });
    screen.addMoreMovesInited.add(this, [this] { levelController->onAddMoves(); });
    screen.showTargetsPopupHidden.add(this, [this] { levelController->onShowTargetsPopupHidden(); });
    auto& winFlow = *screen.get<GameUI_WinFlow>();
    winFlow.coinRecieverReadyToGetCoins.add(this, [this] { levelController->onStartWinFlow(); });
    winFlow.winPopupHidingComplete.add(this, &GameManager::onWinPopupHidingComplete);
}

void GameManager::onWinPopupHidingComplete() {
    // Held in a field because its popups close long after this method has returned. It keeps
    // references to the level's history, the popups and the wallet panel, so these have to outlive
    // it.
    chestRewardFlow = std::make_unique<ChestRewardFlow>(levelController->levelHistory(), *gameUIManager->get<GameUI_Popups>(),
                                                        *gameUIManager->get<GameUI_OtherElements>()->topPanel);
    start(chestRewardFlow->hasReward() ? openChests() : returnToMap());
}

Routine GameManager::openChests() {
    co_await untilCoinsLanded(); // the gifts hide the wallet, and after them the popup would tell of 0 coins
    gameUIManager->get<GameUI_WinFlow>()->winPopup->onCloseClicked();
    // Added before start(): a reward with nothing to show closes at once, and the whole flow can
    // then reach onComplete inside that call.
    chestRewardFlow->onComplete.add(this, [this] { start(returnToMap()); });
    chestRewardFlow->start();
}

Routine GameManager::returnToMap() {
    co_await seconds(TIME_TO_LEAVE);
    co_await untilCoinsLanded();
    gotoTransitionScene();
}

// The short pause is only for a player who had to wait for the coins. If they are down already,
// this ends at once, without the .2 seconds.
Routine GameManager::untilCoinsLanded() {
    const auto* winFlow = gameUIManager->get<GameUI_WinFlow>();
    if (winFlow->areCoinsLanded()) co_return;
    co_await until([winFlow] { return winFlow->areCoinsLanded(); });
    co_await seconds(TIME_TO_SEE_COINS);
}

// The fail popup and an exit before the first move come here too, so nothing in it may depend on a
// won level or on a GameManager.
void gotoTransitionScene() {
    service<ILevelLoader>().load(service<ILevelProgression>().getCurrentLevelId()); // so that it is there when it is asked for
    service<ISceneDataManager>().LoadScene(Scenes::TransitionScene);
}
