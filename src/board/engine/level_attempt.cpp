#include "board/engine/level_attempt.h"

#include "board/engine/field_click_handler.h"
#include "board/engine/gamefield_locker.h"
#include "board/i_level_controller.h"
#include "board/level_guests.h"
#include "board/model/entity_pool.h"
#include "board/model/level_file.h"
#include "board/model/level_history.h"
#include "board/view/effect_creation_helper.h"
#include "board/view/fly_targets_view.h"
#include "board/view/resting_board.h"
#include "core/game_parameters.h"
#include "core/session.h"
#include "engine/services.h"

namespace {
constexpr std::array LOAD_COMMANDS{CommandTypes::PARSE_CONFIG, CommandTypes::GENERATE_GAME_FIELD, CommandTypes::FILL_GAME_FIELD,
                                   CommandTypes::PRE_GAME_BOOSTS}; // the helpers of all others read the filled board
}

void LevelAttempt::initialize(ILevelController& levelController) {
    controller = &levelController;
    controller->isPlayerDidFirstMove = false;
    controller->currentStatus = SessionStatus::PLAY;
    controller->levelHistory->chestCounter = 0;
    commands = std::make_unique<CommandRunner>(*controller);
    controller->commandRunner = commands.get();
    for (const CommandTypes type : LOAD_COMMANDS) commands->createCommand(type);
    flow = std::make_unique<CommandFlowController>(*controller);
    controller->commandFlowController = flow.get();
    flow->setStepTime(GameSession::getGameParams().getFloatValue(GameParametersKeys::STEP_TIME));
    flow->start();
}

void LevelAttempt::load() {
    commands->runCommand<CommandTypes::PARSE_CONFIG>(
        [this](const std::shared_ptr<const LevelVO>& level) { generateLevel(level.get()); });
}

void LevelAttempt::generateLevel(const LevelVO* level) {
    const std::vector<std::string> faults = level ? checkLevel(*level) : std::vector<std::string>{"there is no such level"};
    if (!faults.empty()) {
        engine().log.error("Level " + std::to_string(controller->levelModel->levelId) + " can't be played: " + faults.front());
        service<ISceneDataManager>().LoadScene(Scenes::TransitionScene);
        return;
    }
    GameSession::Instance()->InvokeTrackingEvent(Tracking::LEVEL_MOVES_PARSED, level->countOfMoves);
    commands->runCommand<CommandTypes::GENERATE_GAME_FIELD>(*level);
    cellLocks = std::make_unique<CellBlockController>(*controller->levelModel, *controller);
    commands->runCommand<CommandTypes::FILL_GAME_FIELD>([this] { onFieldFilled(); });
}

void LevelAttempt::createLevelView() {
    view = std::make_unique<LevelView>(*controller->levelModel);
    controller->levelView = view.get();
    controller->effectsCreator->watch(*controller->levelModel);

    auto& rest = view->getView().add<RestingBoard>();
    rest.watch(*controller->levelModel);
    rest.isAtRest.add(this, [this] {
        return controller->isFullyGenerated && controller->currentStatus == SessionStatus::PLAY && flow->isWaitingUserInput();
    });
    rest.isTeaching.add(this, [this] {
        const IHintManager* hints = flow->hintManager();
        const ITutorialManager* manager = tutorialManager();
        return (hints && hints->isHintShown()) || (manager && manager->getCurrentTutorialStep());
    });
}

void LevelAttempt::initFieldFillDecision() {
    const LevelModel& board = *controller->levelModel;
    decisionMaker = std::make_unique<GFF_DecisionMaker>(board.levelId, controller->levelHistory->countOfMoves(),
                                                        board.targets.levelTargets, board.rtba);
    controller->howFillTheFieldDecisionMaker = decisionMaker.get();
    decisionMaker->weHaveNoEntitiesToFall.add([this] { flow->needToStartAlgorithm(); });
    decisionMaker->onStartLevel();
}

void LevelAttempt::onFieldFilled() {
    controller->entityPool->createFirstEntites();
    createFlyTargetView();
    commands->createOtherCommands();
    initTutorialManager();
    if (controller->isNeedToShowTargetsPopup)
        controller->needToShowTargetsPopup();
    else
        onShowTargetsPopupHidden();
}

void LevelAttempt::createFlyTargetView() {
    FlyTargetsView& flights = Object::create("FlyTargetsView").add<FlyTargetsView>();
    controller->flyTargetsView = &flights;
    controller->levelModel->onTargetCollect.add(&flights, &FlyTargetsView::onTargetCollect);
    flights.TargetFlyEnded.add(this, [this](int value, std::string gemName) { controller->targetFlyEnded(value, gemName); });
    flights.GetLeftPanelMovesPosition.add(this, [this] { return controller->getLeftPanelMovesPosition(); });
    flights.getGoalTarget.add(this, [this](int index) { return controller->getGoalTarget(index); });
    flights.initialize(*controller->levelModel);
    controller->flyTargetViewAdded(flights);
}

void LevelAttempt::initTutorialManager() {
    tutorials = scene::find("TutorialManager");
    ITutorialManager* manager = tutorialManager();
    if (!manager) return;
    manager->isSceneReadyForTutorial = false;
    manager->initialize(*controller, *controller->gamefieldLocker);
    manager->runStepsForLevel(controller->levelModel->levelId);
    manager->onStepStarted.add(this, [this, manager] { controller->tutorialStepStarted(*manager->getCurrentTutorialStep()); });
    manager->onStepEnded.add(this, [this, manager] { controller->tutorialStepEnded(*manager->getCurrentTutorialStep()); });
}

ITutorialManager* LevelAttempt::tutorialManager() const { return tutorials ? tutorials->get<ITutorialManager>() : nullptr; }

std::vector<Cell*> LevelAttempt::getTutorialExceptCells() const {
    const ITutorialManager* manager = tutorialManager();
    return manager ? manager->getTutorialExceptCells(controller->levelModel->levelId) : std::vector<Cell*>{};
}

void LevelAttempt::onShowTargetsPopupHidden() {
    view->changeGameRootState(true);
    view->showAllEntities();
    commands->runCommand<CommandTypes::PRE_GAME_BOOSTS>([this] { onPreGameBoostersCommandEnded(); });
}

void LevelAttempt::onPreGameBoostersCommandEnded() {
    commands->runCommand<CommandTypes::SEARCH_MATCHES>(
        true, [this](const SearchMatchesReturnObject& found) { flow->onSearchMatchesCommandComplete(found); });
    controller->isFullyGenerated = true;
    if (ITutorialManager* manager = tutorialManager()) manager->isSceneReadyForTutorial = true;
    controller->gameFieldFullyGenerated();
}

void LevelAttempt::end() {
    stopRoutines();
    controller->isFullyGenerated = false;

    // These outlive the cells they know.
    flow->hideHintsOnField();
    controller->fieldClicklHandler->deselectSelectedCell();
    controller->levelHistory->forgetCells();
    controller->gamefieldLocker->unlockAllCells();
    controller->doubleClickLocker->unlockAllCells();
    controller->hintCombination = {};

    commands->destroyCommandPool();
    controller->levelModel->destroyModel();
    if (FlyTargetsView* flights = std::exchange(controller->flyTargetsView, nullptr)) flights->object().destroyNow();
    object().destroyNow();
}

void LevelAttempt::destroyed() {
    commands->destroyCommandPool();
    view.reset();
    controller->levelView = nullptr;
    controller->howFillTheFieldDecisionMaker = nullptr;
}
