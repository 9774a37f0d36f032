#include "board/engine/level_controller.h"

#include "board/boosters/player_end_game_boosters.h"
#include "board/engine/command_flow_controller.h"
#include "board/level_guests.h"
#include "board/model/common_use_methods.h"
#include "board/specials/glider_helper.h"
#include "board/view/effect_creation_helper.h"
#include "board/view/fly_targets_view.h"
#include "board/view/level_view.h"
#include "board/view/switch_effects.h"
#include "core/economy_config.h"
#include "core/game_parameters.h"
#include "core/player_data.h"
#include "core/player_field_behaviour.h"
#include "core/profile_services.h"
#include "core/server_services.h"
#include "core/session.h"
#include "core/sound_manager.h"
#include "engine/services.h"

class LevelAttempt : public Component {}; // runs an attempt's routines

namespace {

constexpr std::array LOAD_COMMANDS{CommandTypes::PARSE_CONFIG, CommandTypes::GENERATE_GAME_FIELD, CommandTypes::FILL_GAME_FIELD,
                                   CommandTypes::PRE_GAME_BOOSTS};
constexpr std::array IN_GAME_BOOSTERS{"hammer", "dice", "train", "firework"}; // by InGameBoosterTypes, as offers name them

constexpr int MOST_PURCHASES_OF_MOVES = 5; // after one more the moves end for good

GameSession& session() { return *GameSession::Instance(); }

}

LevelController::LevelController() = default;
LevelController::~LevelController() = default;

// Loading

void LevelController::initialize() {
    IServiceLocator& locator = *GameSession::getServiceLocator();
    if (!locator.hasService<ILevelController>()) locator.registerService<ILevelController>(this);

    levelHistory = &history;
    fieldClicklHandler = &clickHandler;
    gamefieldLocker = &inputLocker;
    doubleClickLocker = &doubleTapLocker;
    commandRunner = &commands;
    entityPool = board.entityCreator = &pool;
    entityViews = std::make_unique<EntityViews>();
    pool.views = entityViews.get();
    effectsCreator = &object().add<EffectCreationHelper>();
    effectsCreator->initialize(*entityViews);
    history.onChangeCountOfMoves.add(this, &LevelController::onChangeCountOfMoves);
    clickHandler.changeFieldBlockerFlag.add(this, [this](bool isBlocked) { fieldBlockerFlagChanged(isBlocked); });
    clickHandler.onStartSwitchingProcess.add(this, [this](Cell& start, Cell* target) { startSwitchingProcess(start, target); });
    clickHandler.onStartSwitchingProcessWithDirection.add(
        this, [this](Cell& start, GridPosition direction) { startSwitchingProcess(start, direction); });
    wrongSwitchEffect = std::make_unique<WrongSwitchEffect>();
    initLevelModel();

    session().InvokeTrackingEvent(Tracking::LEVEL_LOAD, board.levelId);
    session().InvokeTrackingEvent(Tracking::LEVEL_VERSION_CHANGED, board.levelVersion);
    service<IPlayerFieldBehaviourManager>().startLevel();
    service<ISceneDataManager>().currentScene = Scenes::GameScene;

    initCommandFlowController();
    initializationStart();
    isInitialized = true;
}

void LevelController::initLevelModel() {
    levelModel = &board;
    board.onLevelTargetsComplete.add(this, &LevelController::onLevelTargetsComplete);
    board.onLevelTargetChanges.add(this, [this](LevelTargets& targets) { setLevelTargetChange(targets); });
    board.onWallpaperWasDamaged.add(this, &LevelController::onWallpaperWasDamaged);
    board.weHaveDestroyedGems.add(this, [this] { commandFlowController->needToStartAlgorithm(); });
    board.onMoreMoves.add(this, [this](int moves) { history.addMoreMoves(moves); });
    board.onColorBottleWasDestroyed.add(
        this, [this](Cell& bottle) { history.bottleDropsHistory[&bottle] = bottle.bottleAdditionalData->dropsToUse; });
    board.onPieWasDestroyed.add(this, [this](Cell& pie) { commands.runCommand<CommandTypes::PIE_DESTROY>(pie); });

    const LevelID level = service<ILevelProgression>().getCurrentLevelId();
    board.levelId = level.id;
    board.levelVersion = level.version;
    onValuesChange(EventTypes::CHANGE_LEVEL_NUMBER, level.id);
    onValuesChange(EventTypes::CHANGE_LEVEL_VERSION, level.version);
}

void LevelController::initCommandFlowController() { // unless the scene has brought one
    if (commandFlowController) return;
    flow = std::make_unique<CommandFlowController>(*this);
    commandFlowController = flow.get();
    flow->flowStopOnFail.add(this, &LevelController::onFail);
    flow->flowStopOnWin.add(this, &LevelController::onWinFlowEnded);
    flow->setStepTime(GameSession::getGameParams().getFloatValue(GameParametersKeys::STEP_TIME));
}

void LevelController::initializationStart() {
    attempt = &Object::create("Attempt", &object()).add<LevelAttempt>();
    isPlayerDidFirstMove = false;
    commandFlowController->start();
    for (const CommandTypes type : LOAD_COMMANDS) commands.createCommand(type);
    commands.runCommand<CommandTypes::PARSE_CONFIG>(
        [this](const std::shared_ptr<const LevelVO>& level) { generateLevel(level.get()); });
}

void LevelController::generateLevel(const LevelVO* level) {
    const std::vector<std::string> faults = level ? checkLevel(*level) : std::vector<std::string>{"there is no such level"};
    if (!faults.empty()) {
        engine().log.error("Level " + std::to_string(board.levelId) + " can't be played: " + faults.front());
        service<ISceneDataManager>().LoadScene(Scenes::TransitionScene);
        return;
    }
    session().InvokeTrackingEvent(Tracking::LEVEL_MOVES_PARSED, level->countOfMoves);
    commands.runCommand<CommandTypes::GENERATE_GAME_FIELD>(*level);
    cellLocks = std::make_unique<CellBlockController>(board, *this);
    commands.runCommand<CommandTypes::FILL_GAME_FIELD>([this] { onFieldFilled(); });
}

void LevelController::createLevelView() {
    view = std::make_unique<LevelView>(board);
    levelView = view.get();
    effectsCreator->watch(board);
    view->cellWasTouched.add(this, &LevelController::cellTouchHandler);
    view->sendForInGameBoosterUseCommand.add(this, &LevelController::onSendForInGameBoosterUseCommand);
}

void LevelController::initFieldFillDecision() {
    decisionMaker =
        std::make_unique<GFF_DecisionMaker>(board.levelId, history.countOfMoves(), board.targets.levelTargets, board.rtba);
    howFillTheFieldDecisionMaker = decisionMaker.get();
    decisionMaker->weHaveNoEntitiesToFall.add(this, [this] { commandFlowController->needToStartAlgorithm(); });
    decisionMaker->onStartLevel();
}

void LevelController::onFieldFilled() {
    pool.createFirstEntites();
    createFlyTargetView();
    commands.createOtherCommands();
    initTutorialManager();
    if (isNeedToShowTargetsPopup)
        needToShowTargetsPopup();
    else
        onShowTargetsPopupHidden();
}

void LevelController::createFlyTargetView() {
    FlyTargetsView& flights = Object::create("FlyTargetsView").add<FlyTargetsView>();
    flyTargetsView = &flights;
    board.onTargetCollect.add(&flights, &FlyTargetsView::onTargetCollect);
    flights.TargetFlyEnded.add(this, [this](int value, std::string gemName) { targetFlyEnded(value, gemName); });
    flights.GetLeftPanelMovesPosition.add(this, [this] { return getLeftPanelMovesPosition(); });
    flights.getGoalTarget.add(this, [this](int index) { return getGoalTarget(index); });
    flights.initialize(board.levelSize);
    flyTargetViewAdded(flights);
}

void LevelController::initTutorialManager() {
    const Object* found = scene::find("TutorialManager");
    auto* manager = found ? found->get<ITutorialManager>() : nullptr;
    if (!manager) return;
    tutorialManager = dynamic_cast<Component*>(manager);
    manager->isSceneReadyForTutorial = false;
    manager->initialize(*this, inputLocker);
    manager->runStepsForLevel(board.levelId);
    manager->onStepStarted.add(attempt.get(), [this, manager] { tutorialStepStarted(*manager->getCurrentTutorialStep()); });
    manager->onStepEnded.add(attempt.get(), [this, manager] { tutorialStepEnded(*manager->getCurrentTutorialStep()); });
}

void LevelController::onShowTargetsPopupHidden() {
    view->changeGameRootState(true);
    view->showAllEntities();
    commands.runCommand<CommandTypes::PRE_GAME_BOOSTS>([this] { onPreGameBoostersCommandEnded(); });
}

void LevelController::onPreGameBoostersCommandEnded() {
    commands.runCommand<CommandTypes::SEARCH_MATCHES>(
        true, [this](const SearchMatchesReturnObject& found) { commandFlowController->onSearchMatchesCommandComplete(found); });
    isFullyGenerated = true;
    if (auto* tutorials = dynamic_cast<ITutorialManager*>(tutorialManager.get())) tutorials->isSceneReadyForTutorial = true;
    gameFieldFullyGenerated();
}

// A slow frame runs one step like any other, and the next step waits its full time again.
void LevelController::update(float dt) {
    if (!isInitialized || !commandFlowController->isWorking() || !isFullyGenerated) return;
    if (timeToNextStep > 0) {
        timeToNextStep -= dt;
        return;
    }
    timeToNextStep = commandFlowController->getStepTime();
    commandFlowController->nextStep();
}

// Moves

void LevelController::cellTouchHandler(Cell& cell, GridPosition direction) {
    if (inputLocker.isCellLocked(cell))
        wrongSwitchEffect->show(cell, direction);
    else
        clickHandler.handleClick(cell, direction, doubleTapLocker.isCellLocked(cell));
}

void LevelController::startSwitchingProcess(Cell& selected, GridPosition direction) {
    Cell* target = board.getCell(selected.positionInModel + direction);
    const auto isHeld = [](const Cell& cell) { return cell.entity && isNotSwitchable(*cell.entity); };
    if (!target || isCellObstacleToSwitch(target) || CommonUseMethods::isWallOnPath(selected, *target) || isHeld(selected) ||
        isHeld(*target))
        return wrongSwitchEffect->show(selected, direction);
    if (target->type == CellTypes::NONE || (!selected.entity && !target->entity)) return;
    if (target->entity && (inputLocker.isCellLocked(*target) || isHaveAnyModifier(*target->entity)))
        return wrongSwitchEffect->show(selected, direction);
    startSwitchingProcess(selected, target);
}

void LevelController::startSwitchingProcess(Cell& selected, Cell* target) {
    checkPlayersFirstMove();
    commandFlowController->switchEntities(selected, target);
}

void LevelController::checkPlayersFirstMove() {
    if (isPlayerDidFirstMove) return;
    isPlayerDidFirstMove = true;
    service<IPlayerCoinsManager>().onLevelStarted();
    session().InvokeTrackingEvent(Tracking::LEVEL_START);
}

void LevelController::onChangeCountOfMoves(std::string name, int value) {
    if (value == 0)
        clickHandler.changeClickBlockingState(true);
    else if (value > 0 && currentStatus == SessionStatus::PLAY)
        clickHandler.changeClickBlockingState(false);
    onValuesChange(name, value);
}

void LevelController::onWallpaperWasDamaged(Cell& cell) {
    CellBlockInitiatorInfo initiator(CellBlockInitiatorInfo::BlockedBy::Wallpaper);
    blockCellForAWhile(cell, initiator, BlockPurpose::ALL,
                       GameSession::getGameParams().getFloatValue(GameParametersKeys::GEM_EXPLOSION_TIME));
    history.onWallpaperWasDamaged(cell);
}

void LevelController::onSendCurrentMoveData(std::shared_ptr<const GFF_BaseMoveData> data) {
    history.addMoveDataToHistory(data);
    decisionMaker->makeDecisionForMove(currentStatus, *data);
}

float LevelController::getClampedSingleCellWorth() const {
    return currentStatus == SessionStatus::PLAY ? decisionMaker->getTargetsPerMoveData().currentCellWorthClamped : 0;
}

void LevelController::tryToShowComboMessage() { showComboMessage(matchesInARow, view->getGameFieldXCenter()); }

std::vector<Cell*> LevelController::getTutorialExceptCells() const {
    const auto* tutorials = dynamic_cast<const ITutorialManager*>(tutorialManager.get());
    return tutorials ? tutorials->getTutorialExceptCells(board.levelId) : std::vector<Cell*>{};
}

// In-level boosters

void LevelController::onSendForInGameBoosterUseCommand(InGameBoosterTypes type, Cell& cell) {
    commandFlowController->inGameBoosterUsing();
    service<IGameOfWhalesManager>().convertingEvent({{IN_GAME_BOOSTERS.at(static_cast<std::size_t>(type)), -1}}, "game");
    const auto onEnd = [this](const InGameBoosterCommandReturnValue& result) { onInGameBoosterCommandEnded(result); };
    switch (type) {
    case InGameBoosterTypes::HAMMER: return commands.runCommand<CommandTypes::USE_HAMMER>(cell, onEnd);
    case InGameBoosterTypes::DICE: return commands.runCommand<CommandTypes::USE_DICE>(onEnd);
    case InGameBoosterTypes::TRAIN: return commands.runCommand<CommandTypes::USE_TRAIN>(cell, onEnd);
    case InGameBoosterTypes::FIREWORKS: return commands.runCommand<CommandTypes::USE_FIREWORK>(cell, onEnd);
    }
}

void LevelController::onInGameBoosterCommandEnded(const InGameBoosterCommandReturnValue& result) {
    if (result.isSucess) {
        checkPlayersFirstMove();
        service<IPlayerPersistenceManager>().player()->inGameBoosters.boosterWasUsed(result.boosterType);
        checkInGameBoosterTutorialStep(result.boosterType);
    }
    // It may have completed the last target: nobody plays on during the win.
    if (currentStatus == SessionStatus::PLAY) clickHandler.changeClickBlockingState(false);
    commandFlowController->inGameBoosterUsed();
}

void LevelController::onInGameBoosterBuyed(InGameBoosterTypes type, int price) {
    decisionMaker->onInGameBoosterBuyed(type, price);
}

// The end of the moves

void LevelController::movesEnded() {
    if (currentStatus == SessionStatus::WIN) return;
    if (board.failCounter > MOST_PURCHASES_OF_MOVES) return onFail();
    clickHandler.changeClickBlockingState(true);
    onShowPopup(PopupNames::PRE_FAIL_POPUP);
}

void LevelController::onAddMoves() {
    decisionMaker->onMovesBuyed(session().getEndGameBoosterPrice(board.failCounter));
    history.addMoreMoves(session().getEndGameBoosterMoves(board.failCounter));
    commands.runCommand<CommandTypes::END_GAME_BOOSTS>(PlayerEndGameBoosters::getEndGameBonuses(board.failCounter));
    ++board.failCounter;
    session().InvokeTrackingEvent(Tracking::MOVES_BOOSTER, 1);
    currentStatus = SessionStatus::PLAY;
    clickHandler.changeClickBlockingState(false);
}

void LevelController::onFail() {
    clickHandler.changeClickBlockingState(true);
    session().InvokeTrackingEvent(Tracking::LEVEL_FAIL, exitData());
    currentStatus = SessionStatus::FAIL;
    session().uploadUserData();
    onShowPopup(PopupNames::FAIL_POPUP);
}

void LevelController::levelLost() {
    session().lostLive();
    decisionMaker->rtba_Manager.onLevelLost();
}

LevelExitTrackingData LevelController::exitData() const {
    return {decisionMaker->getLevelAndPlayeRTBAData(), history.countOfMoves()};
}

// A level won

void LevelController::onLevelTargetsComplete() {
    startPreWinFlow();
    board.onLevelTargetsComplete.remove(this, &LevelController::onLevelTargetsComplete); // once is enough
    service<ILevelProgression>().gotoNextLevel();
    session().AddFreeCoins(service<IConfigProvider>().getConfig<EconomyConfig>()->levelComplete.levelReward);
    session().InvokeTrackingEvent(Tracking::LEVEL_COMPLETE, exitData());
    decisionMaker->rtba_Manager.onLevelTargetsComplete();
}

void LevelController::startPreWinFlow() {
    onWinFlowStarted();
    isLevelCompleted = true;
    currentStatus = SessionStatus::WIN;
    service<ISpecialOfferAvailabilityChecker>().check();
    clickHandler.changeClickBlockingState(true);
    session().InvokeTrackingEvent(Tracking::WINFLOW_STARTED);
    SoundManager::play(UISoundKeys::LEVEL_END_WIN);
    onLevelComplete(session().GetCoins(), service<IConfigProvider>().getConfig<EconomyConfig>()->levelComplete.levelReward);
}

void LevelController::onStartWinFlow() { commandFlowController->startWinFlow(); }

void LevelController::onWinFlowEnded() {
    session().addStarAfterWin();
    session().sendFreeCoinsGainEvent();
    session().InvokeTrackingEvent(Tracking::WINFLOW_COMPLETE);
    GliderHelper::setupJetMultiplier(1);
    service<IGameOfWhalesManager>().profileEvent(service<IGameOfWhalesParametersMaker>().makeProfileParameters());
    winFlowEnded();
    session().uploadUserData();
}

void LevelController::win_TEST_ONLY() {
    history.setMovesCount(0);
    onLevelTargetsComplete();
}

void LevelController::setSingleTurn_TEST_ONLY() { history.setMovesCount(1); }

// Another attempt

void LevelController::restartLevelHandler() {
    if (session().GetLives() != 0)
        onRestart();
    else
        onShowPopup(PopupNames::NO_MORE_LIVES_POPUP);
}

void LevelController::onRestart() {
    isFullyGenerated = false;
    destroyOldManagers();
    currentStatus = SessionStatus::PLAY;
    initializationStart();
    clickHandler.changeClickBlockingState(false);
}

void LevelController::destroyOldManagers() {
    if (attempt) attempt->object().destroyNow(); // whatever is still to come of this attempt doesn't
    GliderHelper::setupJetMultiplier(1);
    if (decisionMaker) decisionMaker->rtba_Manager.removeOneMorePlayerTry();
    session().InvokeTrackingEvent(Tracking::LEVEL_RETRY);

    // These outlive the cells they know.
    commandFlowController->hideHintsOnField();
    clickHandler.deselectSelectedCell();
    history.switchHistory.clearAll();
    history.bottleDropsHistory.clear();
    history.notPredefinedCells.clear();
    inputLocker.unlockAllCells();
    doubleTapLocker.unlockAllCells();
    hintCombination = {};

    commands.destroyCommandPool();
    board.destroyModel();
    levelView = nullptr;
    view.reset();
    cellLocks.reset();
    if (flyTargetsView) flyTargetsView->object().destroyNow();
    flyTargetsView = nullptr;
}

void LevelController::destroyCommandPool() { commands.destroyCommandPool(); }

Running LevelController::startRoutine(Routine routine) { return attempt->start(std::move(routine)); }

void LevelController::disabled() {
    IServiceLocator* locator = GameSession::getServiceLocator();
    if (locator && locator->hasService<ILevelController>()) locator->unregisterService<ILevelController>(this);
}

void LevelController::destroyed() { commands.destroyCommandPool(); }
