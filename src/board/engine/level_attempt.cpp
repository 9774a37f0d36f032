/*
 * Builds, starts and tears down one try at a level. load checks the level's document, fills the
 * controller's model, and then creates the view, the refill's decision maker and Play, which ties
 * attempt, commands and flow together. begin leads through the goals and the pre-game boosters to
 * the first search for matches, after which the controller's update drives the flow. Model,
 * history, pool and lockers belong to the controller and serve the next attempt too, so end must
 * clear out of them what belongs to this one.
 */
#include "board/engine/level_attempt.h"

#include "board/engine/level_controller.h"
#include "board/level_guests.h"
#include "board/model/board_builder.h"
#include "board/model/entity_pool.h"
#include "board/model/level_file.h"
#include "board/model/level_history.h"
#include "board/obstacles/ingredients_fall_checker.h"
#include "board/refill/fill_game_field.h"
#include "board/view/effect_creation_helper.h"
#include "board/view/fly_targets_view.h"
#include "board/view/resting_board.h"
#include "core/app_services.h"
#include "core/game_parameters.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "engine/services.h"

// attempt is given commands and flow before these are constructed, and they in turn are built from
// it. Nothing may be called through the attempt until all three stand, and the order of the
// members in the header has to stay.
LevelAttempt::Play::Play(LevelController& level, LevelView& view, FlyTargetsView& flights, GFF_DecisionMaker& refill,
                         Component& life)
    : attempt{.board = level.levelModel(),
              .history = level.levelHistory(),
              .pieces = level.entityPool(),
              .effects = level.effectsCreator(),
              .level = level,
              .view = view,
              .flights = flights,
              .refill = refill,
              .commands = commands,
              .flow = flow,
              .life = life},
      commands(attempt),
      flow(attempt) {}

bool LevelAttempt::load(LevelController& levelController) {
    controller = &levelController;
    controller->isPlayerDidFirstMove = false;
    controller->currentStatus = SessionStatus::PLAY;
    controller->levelHistory().chestCounter = controller->levelHistory().matchesInARow = 0;
    LevelModel& board = controller->levelModel();

    const std::shared_ptr<const LevelVO> level = service<ILevelLoader>().load(service<ILevelProgression>().getCurrentLevelId());
    const std::vector<std::string> faults = level ? checkLevel(*level) : std::vector<std::string>{"there is no such level"};
    // A missing or faulty level ends here, before view or play exist; the caller must not go on to
    // begin, which needs them.
    if (!faults.empty()) {
        engine().log.error("Level " + std::to_string(board.levelId) + " can't be played: " + faults.front());
        service<ISceneDataManager>().LoadScene(Scenes::TransitionScene);
        return false;
    }
    GameSession::Instance()->InvokeTrackingEvent(Tracking::LEVEL_MOVES_PARSED, level->countOfMoves);
    controller->levelHistory().setMovesCount(level->countOfMoves);
    GameSession::Instance()->InvokeTrackingEvent(Tracking::TOTAL_MOVES_COUNT, level->countOfMoves);

    buildBoard(board, *level);
    createLevelView();
    cellLocks = std::make_unique<CellBlockController>(board, *this);
    // Works on the board just built, ahead of the decision maker, which is given the targets next.
    countObstaclesInTargets(board);
    decisionMaker = std::make_unique<GFF_DecisionMaker>(board.levelId, controller->levelHistory().countOfMoves(),
                                                        board.targets.levelTargets, board.rtba);

    play = std::make_unique<Play>(*controller, *view, createFlyTargetView(), *decisionMaker, *this);
    play->flow.setStepTime(GameSession::getGameParams().getFloatValue(GameParametersKeys::STEP_TIME));
    play->flow.start();

    // The handler reaches into play, so it's added once play exists, and before onStartLevel and
    // the filling, so that no call from them is missed.
    decisionMaker->weHaveNoEntitiesToFall.add([this] { play->flow.needToStartAlgorithm(); });
    decisionMaker->onStartLevel();
    fillGameField(play->attempt);
    controller->entityPool().createFirstEntites();
    play->commands.createCommands();
    return true;
}

void LevelAttempt::begin() {
    initTutorialManager();
    if (controller->isNeedToShowTargetsPopup)
        controller->needToShowTargetsPopup();
    else
        onShowTargetsPopupHidden();
}

void LevelAttempt::createLevelView() {
    view = std::make_unique<LevelView>(controller->levelModel());
    controller->effectsCreator().watch(controller->levelModel());

    for (const GridPosition exit : GameFieldCalculationsHelper::getPositionsWithIngredientArrows(controller->levelModel()))
        view->placeIngredientArrow(exit);

    auto& rest = view->getView().add<RestingBoard>();
    rest.watch(controller->levelModel());
    // The state is read anew at each call rather than stored, so the answer follows a win, a loss
    // or a running cascade without being told.
    rest.isAtRest.add(this, [this] {
        return controller->isFullyGenerated && controller->currentStatus == SessionStatus::PLAY &&
               play->flow.isWaitingUserInput();
    });
    rest.isTeaching.add(this, [this] {
        const IHintManager* hints = play->flow.hintManager();
        const ITutorialManager* manager = tutorialManager();
        return (hints && hints->isHintShown()) || (manager && manager->getCurrentTutorialStep());
    });
}

FlyTargetsView& LevelAttempt::createFlyTargetView() {
    FlyTargetsView& flights = Object::create("FlyTargetsView").add<FlyTargetsView>();
    controller->levelModel().onTargetCollect.add(&flights, &FlyTargetsView::onTargetCollect);
    flights.TargetFlyEnded.add(this, [this](int value, std::string gemName) { controller->targetFlyEnded(value, gemName); });
    flights.GetLeftPanelMovesPosition.add(this, [this] { return controller->getLeftPanelMovesPosition(); });
    flights.getGoalTarget.add(this, [this](int index) { return controller->getGoalTarget(index); });
    flights.initialize(controller->levelModel());
    controller->flyTargetViewAdded(flights);
    return flights;
}

void LevelAttempt::initTutorialManager() {
    tutorials = scene::find("TutorialManager");
    ITutorialManager* manager = tutorialManager();
    if (!manager) return;
    // Stays false until onPreGameBoostersCommandEnded, when the board can be played.
    manager->isSceneReadyForTutorial = false;
    manager->initialize(*controller, controller->gamefieldLocker());
    manager->runStepsForLevel(controller->levelModel().levelId);
    manager->onStepStarted.add(this, [this, manager] { controller->tutorialStepStarted(*manager->getCurrentTutorialStep()); });
    manager->onStepEnded.add(this, [this, manager] { controller->tutorialStepEnded(*manager->getCurrentTutorialStep()); });
}

ITutorialManager* LevelAttempt::tutorialManager() const { return tutorials ? tutorials->get<ITutorialManager>() : nullptr; }

void LevelAttempt::onShowTargetsPopupHidden() {
    view->changeGameRootState(true);
    view->showAllEntities();
    play->commands.runCommand<CommandTypes::PRE_GAME_BOOSTS>([this] { onPreGameBoostersCommandEnded(); });
}

void LevelAttempt::onPreGameBoostersCommandEnded() {
    play->commands.runCommand<CommandTypes::SEARCH_MATCHES>(
        true, [this](const SearchMatchesReturnObject& found) { play->flow.onSearchMatchesCommandComplete(found); });
    // From here on LevelController::update lets the flow take its steps; until then it returns at
    // once.
    controller->isFullyGenerated = true;
    if (ITutorialManager* manager = tutorialManager()) manager->isSceneReadyForTutorial = true;
    controller->gameFieldFullyGenerated();
}

void LevelAttempt::end() {
    // Routines stop first, so none of them wakes up among cells and commands that are being taken
    // down.
    stopRoutines();
    controller->isFullyGenerated = false;

    // These outlive the cells they know.
    play->flow.hideHintsOnField();
    controller->fieldClicklHandler().deselectSelectedCell();
    controller->levelHistory().forgetCells();
    controller->gamefieldLocker().unlockAllCells();
    controller->doubleClickLocker().unlockAllCells();
    controller->hintCombination = {};

    // Commands go before the model whose cells they work on.
    play->commands.destroyCommandPool();
    controller->levelModel().destroyModel();
    // The flights stand on an object created without a parent, so they wouldn't go with the
    // attempt's own object.
    play->attempt.flights.object().destroyNow();
    object().destroyNow();
}

void LevelAttempt::destroyed() {
    // play is null when load gave up early; otherwise the commands go before the view.
    if (play) play->commands.destroyCommandPool();
    view.reset();
}
