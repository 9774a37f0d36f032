/*
 * Joins the player's input, the board and the running attempt, and decides what a win, a loss, a
 * booster or a retry means for the session. Touches pass from the view through the lockers to the
 * click handler, whose events come back as swaps handed to the flow, and update then runs that
 * flow one step at a time. The flow reports the end of the moves, of a turn and of the win back
 * here. Board, history, pool and lockers live as long as the controller; flow, view and refill
 * belong to the current attempt, which onRestart replaces.
 */
#include "board/engine/level_controller.h"

#include "board/engine/level_attempt.h"
#include "board/engine/player_end_game_boosters.h"
#include "board/engine/swap_rules.h"
#include "board/level_guests.h"
#include "board/model/level_file.h"
#include "board/view/effect_creation_helper.h"
#include "board/view/fly_targets_view.h"
#include "board/view/level_view.h"
#include "board/view/switch_effects.h"
#include "core/booster_rules.h"
#include "core/economy_config.h"
#include "core/game_parameters.h"
#include "core/player_data.h"
#include "core/player_field_behaviour.h"
#include "core/profile_services.h"
#include "core/server_services.h"
#include "core/session.h"
#include "engine/services.h"

namespace {

constexpr int MOST_PURCHASES_OF_MOVES = 5; // after one more the moves end for good

GameSession& session() { return *GameSession::Instance(); }
bool hasPlayerLeft() { return scene::isEnding(); } // the board moves on while the next scene's pictures are read

}

LevelController::LevelController() = default;
LevelController::~LevelController() = default;

// Loading

void LevelController::initialize() {
    IServiceLocator& locator = *GameSession::getServiceLocator();
    if (!locator.hasService<ILevelController>()) locator.registerService<ILevelController>(this);

    board.entityCreator = &pool;
    entityViews = std::make_unique<EntityViews>();
    pool.views = entityViews.get();
    effects = &object().add<EffectCreationHelper>();
    effects->initialize(*entityViews);
    // Attached before beginAttempt, which sets the count of moves, so that the first value can be
    // heard too.
    history.onChangeCountOfMoves.add(this, &LevelController::onChangeCountOfMoves);
    clickHandler.changeFieldBlockerFlag.add(this, [this](bool isBlocked) { fieldBlockerFlagChanged(isBlocked); });
    clickHandler.onStartSwitchingProcess.add(this, [this](Cell& start, Cell* target) { startSwitchingProcess(start, target); });
    clickHandler.onStartSwitchingProcessWithDirection.add(
        this, [this](Cell& start, GridPosition direction) { startSwitchingProcess(start, direction); });
    wrongSwitchEffect = std::make_unique<WrongSwitchEffect>();
    initLevelModel();

    session().InvokeTrackingEvent(Tracking::LEVEL_LOAD, board.levelId);
    session().InvokeTrackingEvent(Tracking::LEVEL_VERSION_CHANGED, board.levelVersion);
    service<ISceneDataManager>().currentScene = Scenes::GameScene;

    beginAttempt();
}

void LevelController::initLevelModel() {
    // These are attached once, since the board outlives a retry; the flow and view of each attempt
    // are wired in beginAttempt.
    board.onLevelTargetsComplete.add(this, &LevelController::onLevelTargetsComplete);
    board.onLevelTargetChanges.add(this, [this](LevelTargets& targets) { setLevelTargetChange(targets); });
    board.onWallpaperWasDamaged.add(this, &LevelController::onWallpaperWasDamaged);
    board.weHaveDestroyedGems.add(this, [this] { commandFlowController().needToStartAlgorithm(); });
    board.onMoreMoves.add(this, [this](const Cell& cell, int moves) {
        history.addMoreMoves(moves);
        currentAttempt().flights.showMoreMoves(cell);
    });
    board.onColorBottleWasDestroyed.add(
        this, [this](Cell& bottle) { history.bottleDropsHistory[&bottle] = bottle.bottleAdditionalData->dropsToUse; });
    board.onPieWasDestroyed.add(this, [this](Cell& pie) { commandRunner().runCommand<CommandTypes::PIE_DESTROY>(pie); });

    const LevelID level = service<ILevelProgression>().getCurrentLevelId();
    board.levelId = level.id;
    board.levelVersion = level.version;
    onValuesChange(EventTypes::CHANGE_LEVEL_NUMBER, level.id);
    onValuesChange(EventTypes::CHANGE_LEVEL_VERSION, level.version);
}

void LevelController::beginAttempt() {
    service<IPlayerFieldBehaviourManager>().startLevel();
    attempt = &Object::create("Attempt", &object()).add<LevelAttempt>();
    // Disabling runs disabled(), which takes this out of the service locator; nothing gets wired
    // to an attempt that failed to load.
    if (!attempt->load(*this)) return setEnabled(false); // until the scene changes nobody finds a level here
    listenToView();
    commandFlowController().movesEnded.add(this, &LevelController::movesEnded);
    commandFlowController().turnEnded.add(this, &LevelController::tryToShowComboMessage);
    commandFlowController().flowStopOnFail.add(this, &LevelController::onFail);
    commandFlowController().flowStopOnWin.add(this, &LevelController::onWinFlowEnded);
    attempt->begin();
}

void LevelController::listenToView() {
    levelView().cellWasTouched.add(this, &LevelController::cellTouchHandler);
    levelView().cellWasPressed.add(this, [this](const Cell& cell) {
        if (!inputLocker.isCellLocked(cell)) clickHandler.handlePress(cell);
    });
    // The same checks that a tap meets, so the view can tell beforehand whether a cell responds;
    // the swap itself may still be refused by whyNotSwap.
    levelView().canBeMoved.add(
        this, [this](const Cell& cell) { return !inputLocker.isCellLocked(cell) && !clickHandler.isClickBlocked(cell); });
    levelView().sendForInGameBoosterUseCommand.add(this, &LevelController::onSendForInGameBoosterUseCommand);
}

// Fetched anew on each call: a retry replaces the attempt, and a reference kept across onRestart
// would point into the old one.
Attempt& LevelController::currentAttempt() const { return attempt->asCommandsKnowIt(); }
void LevelController::onShowTargetsPopupHidden() { attempt->onShowTargetsPopupHidden(); }

// A slow frame runs one step like any other, and the next step waits its full time again.
void LevelController::update(float dt) {
    // isFullyGenerated is asked first, because a failed load leaves no play and so no flow to ask.
    if (!isFullyGenerated || !commandFlowController().isWorking()) return;
    // With a step time of 0.1 and frames of 0.03 the timer goes to 0.07, 0.04, 0.01 and -0.02;
    // each of these four frames returns, and the fifth runs the next step.
    if (timeToNextStep > 0) {
        timeToNextStep -= dt;
        return;
    }
    timeToNextStep = commandFlowController().getStepTime();
    commandFlowController().nextStep();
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
    const SwapRefusal refusal = whyNotSwap(selected, target);
    // EMPTY is dropped without a sign; other refusals show the wrong-switch effect.
    if (refusal == SwapRefusal::EMPTY) return;
    const bool isKept = target && target->entity && inputLocker.isCellLocked(*target); // a gap is free all the same
    if (refusal != SwapRefusal::NONE || isKept) return wrongSwitchEffect->show(selected, direction);
    startSwitchingProcess(selected, target);
}

// From here on a life is at stake, whatever becomes of the move.
void LevelController::startSwitchingProcess(Cell& selected, Cell* target) {
    checkPlayersFirstMove();
    commandFlowController().switchEntities(selected, target);
}

void LevelController::checkPlayersFirstMove() {
    // Swaps, successful boosters and the win all come through here, and the flag lets only the
    // first of them count; LevelAttempt::load resets it.
    if (isPlayerDidFirstMove) return;
    isPlayerDidFirstMove = true;
    service<IPlayerCoinsManager>().onLevelStarted();
    session().InvokeTrackingEvent(Tracking::LEVEL_START);
}

void LevelController::onChangeCountOfMoves(std::string name, int value) {
    // At 0 input is blocked. A positive count gives it back only during PLAY, so a count that
    // changes after a win doesn't hand the board to the player; a negative one is just passed on.
    if (value == 0)
        clickHandler.changeClickBlockingState(true);
    else if (value > 0 && currentStatus == SessionStatus::PLAY)
        clickHandler.changeClickBlockingState(false);
    onValuesChange(name, value);
}

void LevelController::onWallpaperWasDamaged(Cell& cell) {
    CellBlockInitiatorInfo initiator;
    blockCellForAWhile(cell, initiator, BlockPurpose::ALL,
                       GameSession::getGameParams().getFloatValue(GameParametersKeys::GEM_EXPLOSION_TIME));
    history.onWallpaperWasDamaged();
}

// A cascade is praised once, though its turn ends again after a reshuffle.
void LevelController::tryToShowComboMessage() {
    // exchange hands over the count and leaves 0 in one step: after 4 matches the first call shows
    // 4, and a second one with no match in between shows 0.
    showComboMessage(std::exchange(history.matchesInARow, 0), levelView().getGameFieldXCenter());
}

// In-level boosters

void LevelController::onSendForInGameBoosterUseCommand(InGameBoosterTypes type, Cell& cell) {
    // Opens the span that inGameBoosterUsed closes when the command calls back.
    commandFlowController().inGameBoosterUsing();
    history.matchesInARow = history.matchesThreeInRow = 0;
    service<IGameOfWhalesManager>().convertingEvent({{std::string(rulesOf(type).name), -1}}, "game");
    const auto onEnd = [this](const InGameBoosterCommandReturnValue& result) { onInGameBoosterCommandEnded(result); };
    switch (type) {
    case InGameBoosterTypes::HAMMER: return commandRunner().runCommand<CommandTypes::USE_HAMMER>(cell, onEnd);
    case InGameBoosterTypes::DICE: return commandRunner().runCommand<CommandTypes::USE_DICE>(onEnd);
    case InGameBoosterTypes::TRAIN: return commandRunner().runCommand<CommandTypes::USE_TRAIN>(cell, onEnd);
    case InGameBoosterTypes::FIREWORKS: return commandRunner().runCommand<CommandTypes::USE_FIREWORK>(cell, onEnd);
    }
}

void LevelController::onInGameBoosterCommandEnded(const InGameBoosterCommandReturnValue& result) {
    // Only a successful use counts as a first move and is booked as a used booster.
    if (result.isSucess) {
        checkPlayersFirstMove();
        service<IPlayerPersistenceManager>().player()->inGameBoosters.boosterWasUsed(result.boosterType);
        checkInGameBoosterTutorialStep(result.boosterType);
    }
    // It may have completed the last target, or followed the last move: nobody plays on then.
    if (currentStatus == SessionStatus::PLAY && history.countOfMoves() > 0) clickHandler.changeClickBlockingState(false);
    // Runs after a failed use too, to close what inGameBoosterUsing opened.
    commandFlowController().inGameBoosterUsed();
}

void LevelController::onInGameBoosterBuyed(int price) { howFillTheFieldDecisionMaker().onInGameBoosterBuyed(price); }

// The end of the moves

void LevelController::movesEnded() {
    // A win on the last move is already marked by startPreWinFlow, so no offer follows it.
    if (currentStatus == SessionStatus::WIN) return;
    // At 5 the offer still appears, and buying raises the counter to 6; the next time the moves
    // end the level fails without an offer.
    if (board.failCounter > MOST_PURCHASES_OF_MOVES) return onFail();
    clickHandler.changeClickBlockingState(true);
    onShowPopup(PopupNames::PRE_FAIL_POPUP);
}

void LevelController::onAddMoves() {
    // Price, moves and bonuses are all looked up with the counter before it's raised below;
    // raising it sooner would give the next purchase's values.
    howFillTheFieldDecisionMaker().onMovesBuyed(session().getEndGameBoosterPrice(board.failCounter));
    history.addMoreMoves(session().getEndGameBoosterMoves(board.failCounter));
    commandRunner().runCommand<CommandTypes::END_GAME_BOOSTS>(PlayerEndGameBoosters::getEndGameBonuses(board.failCounter));
    ++board.failCounter;
    session().InvokeTrackingEvent(Tracking::MOVES_BOOSTER, 1);
    currentStatus = SessionStatus::PLAY;
    // Lifted explicitly, because addMoreMoves ran before the status was set, and
    // onChangeCountOfMoves unblocks only under PLAY.
    clickHandler.changeClickBlockingState(false);
    history.matchesInARow = 0;                    // the cascade of the last move is long over
    commandFlowController().inGameBoosterUsing(); // as after a booster, a move is searched once the board has settled
}

void LevelController::onFail() {
    if (hasPlayerLeft()) return;
    clickHandler.changeClickBlockingState(true);
    session().InvokeTrackingEvent(Tracking::LEVEL_FAIL, exitData());
    currentStatus = SessionStatus::FAIL;
    session().uploadUserData();
    onShowPopup(PopupNames::FAIL_POPUP);
}

void LevelController::levelLost() {
    session().lostLive();
    howFillTheFieldDecisionMaker().rtba_Manager.onLevelLost();
}

LevelExitTrackingData LevelController::exitData() const {
    // Reads the refill of the current attempt, so it has to be called before that attempt ends.
    return {currentAttempt().refill.getLevelAndPlayeRTBAData(), history.countOfMoves()};
}

// A level won

void LevelController::onLevelTargetsComplete() {
    if (hasPlayerLeft()) return;
    checkPlayersFirstMove(); // a train may win alone, and is told of only when it has passed
    // Comes ahead of rewards and tracking, so that the status is WIN and input is blocked by then;
    // movesEnded does nothing from here on.
    startPreWinFlow();
    board.onLevelTargetsComplete.remove(this, &LevelController::onLevelTargetsComplete); // once is enough
    service<ILevelProgression>().gotoNextLevel();
    session().AddFreeCoins(service<IConfigProvider>().getConfig<EconomyConfig>()->levelComplete.levelReward);
    session().InvokeTrackingEvent(Tracking::LEVEL_COMPLETE, exitData());
    session().addStarAfterWin(); // now, like the coins: the feast may be cut short
    rememberChests();
    howFillTheFieldDecisionMaker().rtba_Manager.onLevelTargetsComplete();
}

void LevelController::startPreWinFlow() {
    onWinFlowStarted();
    isLevelCompleted = true;
    currentStatus = SessionStatus::WIN;
    service<ISpecialOfferAvailabilityChecker>().check();
    clickHandler.changeClickBlockingState(true);
    session().InvokeTrackingEvent(Tracking::WINFLOW_STARTED);
    // The coins are those before the reward: with 500 and a reward of 50 it passes 500 and 50, and
    // onLevelTargetsComplete adds the 50 afterwards.
    onLevelComplete(session().GetCoins(), service<IConfigProvider>().getConfig<EconomyConfig>()->levelComplete.levelReward);
}

void LevelController::onStartWinFlow() {
    board.onMoreMoves.clear(); // the feast uses up the moves that are left, and frees none
    commandFlowController().startWinFlow();
}

// Called at the win and again after the feast, so the number is kept if the feast is cut short and
// brought up to date if not.
void LevelController::rememberChests() { service<IPlayerPersistenceManager>().player()->setChestsToOpen(history.chestCounter); }

void LevelController::onWinFlowEnded() {
    rememberChests();
    session().sendFreeCoinsGainEvent();
    session().InvokeTrackingEvent(Tracking::WINFLOW_COMPLETE);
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
    // This needs the refill of the attempt that is ending, so it goes before end().
    howFillTheFieldDecisionMaker().rtba_Manager.removeOneMorePlayerTry();
    session().InvokeTrackingEvent(Tracking::LEVEL_RETRY);
    // Both attempts use the same board, history and lockers, so the old one must have cleared them
    // before the new one loads.
    attempt->end();
    beginAttempt();
    // onFail leaves input blocked, and the new attempt must not begin that way.
    clickHandler.changeClickBlockingState(false);
}

void LevelController::disabled() {
    IServiceLocator* locator = GameSession::getServiceLocator();
    // The locator may be null, and after a failed load the service has already been taken out, so
    // both are checked.
    if (locator && locator->hasService<ILevelController>()) locator->unregisterService<ILevelController>(this);
}
