#include "board/engine/command_flow_controller.h"

#include "board/attempt.h"
#include "board/engine/swap_rules.h"
#include "board/level_guests.h"
#include "board/model/level_history.h"
#include "board/model/level_model.h"
#include "board/model/obstacles_helper.h"
#include "board/specials/bonus_activator.h"
#include "core/session.h"

namespace {
constexpr float TIME_TO_SHOW_HINT = 2; // seconds, counted in steps
}

CommandFlowController::CommandFlowController(Attempt& attempt) : attempt(attempt) {}

IHintManager* CommandFlowController::hintManager() const {
    if (!hints) hints = scene::find("HintManager");
    return hints ? hints->get<IHintManager>() : nullptr;
}

void CommandFlowController::nextStep() {
    if (!waitingUserInput) {
        becameStable = false;
        runLoop();
    }
    if (attempt.board.isGameFieldStable() && !useWinCommandLoop) {
        waitingUserInput = true;
        checkEndOfTurn();
    }
    attempt.commands.runCommand<CommandTypes::P_CHECK_GAMEFIELD_STABLE_AND_FILLED>();
    if (attempt.history.countOfMoves() > 0 && attempt.level.currentStatus == SessionStatus::PLAY) checkHints();
    ++steps;
}

void CommandFlowController::runLoop() {
    CommandRunner& runner = attempt.commands;
    if (useWinCommandLoop)
        runner.runCommand<CommandTypes::WIN_ANIMATION_COMMAND>([this] {
            working = false;
            flowStopOnWin();
        });
    runner.runCommand<CommandTypes::P_CONVERT_AND_EXPLODE>();
    if (!useWinCommandLoop) runner.runCommand<CommandTypes::ADD_BOTTLE_BONUSES>();
    runner.runCommand<CommandTypes::P_FALL_DOWN>();
}

// Once for each time the board has come to rest, and not before the first move.
void CommandFlowController::checkEndOfTurn() {
    if (becameStable) return;
    becameStable = true;
    attempt.board.reopenPortals();
    ObstaclesHelper::tryToRemoveHiddenStatue(attempt.board); // whatever took off the last cover
    if (attempt.history.countOfMoves() <= 0) return movesEnded();
    turnEnded();
    endOfTurn();
}

void CommandFlowController::endOfTurn() {
    const bool wasBooster = std::exchange(afterInGameBooster, false);
    if (attempt.level.currentStatus != SessionStatus::PLAY) return;
    // A booster is no turn, and the one that led to a reshuffle has already spread its wallpaper.
    if (!wasBooster && !std::exchange(afterReshuffle, false)) attempt.commands.runCommand<CommandTypes::P_ADD_WALLPAPER>();
    searchForPossibleMoves();
}

void CommandFlowController::searchForPossibleMoves() {
    attempt.commands.runCommand<CommandTypes::SEARCH_MATCHES>(
        false, [this](const SearchMatchesReturnObject& found) { onSearchMatchesCommandComplete(found); });
}

void CommandFlowController::onSearchMatchesCommandComplete(const SearchMatchesReturnObject& found) {
    if (found.isSucess) return;
    attempt.commands.runCommand<CommandTypes::SHUFFLE_ENTITIES>(
        [this](bool hasMove) { onShuffleEntitiesCommandComplete(hasMove); });
}

void CommandFlowController::onShuffleEntitiesCommandComplete(bool hasMove) {
    afterReshuffle = true;
    if (hasMove) {
        waitingUserInput = false;
        return;
    }
    working = false;
    if (flowStopOnFail.isEmpty()) return;
    GameSession::Instance()->InvokeTrackingEvent(Tracking::NO_MOVES_LEFT);
    flowStopOnFail();
}

void CommandFlowController::switchEntities(Cell& selectedCell, Cell* destinationCell) {
    if (whyNotSwap(selectedCell, destinationCell) == SwapRefusal::BUSY) return;
    hideHintsOnField();
    onSwitchEntities(&selectedCell, destinationCell);

    attempt.commands.runCommand<CommandTypes::P_SWITCH_ENTITIES>(
        selectedCell, destinationCell, [this, &selectedCell, destinationCell](bool isMade) {
            if (!isMade) return;
            attempt.commands.runCommand<CommandTypes::P_BONUS_ACTIVATION>(selectedCell, destinationCell);
            attempt.history.nextMoveStarted();
            waitingUserInput = false;
        });
}

void CommandFlowController::activateBonus(Cell& cell) {
    if (isContainBonus(&cell)) switchEntities(cell, nullptr);
}

void CommandFlowController::activateBonusByInGameBooster(Cell& cell) {
    BonusActivator::activateBonusByBonus(cell);
    attempt.commands.runCommand<CommandTypes::P_CHECK_GAMEFIELD_STABLE_AND_FILLED>();
}

void CommandFlowController::inGameBoosterUsing() {
    waitingUserInput = false;
    afterInGameBooster = true;
    attempt.board.isGameFieldReadyToFill = false; // the turn ends when it has come to rest again
}

void CommandFlowController::inGameBoosterUsed() {
    if (IHintManager* found = hintManager()) found->setHintEnabled(true);
    waitingUserInput = false;
}

void CommandFlowController::needToStartAlgorithm() { attempt.commands.runCommand<CommandTypes::P_PROCESS_ALGORITHM>(); }

void CommandFlowController::startWinFlow() {
    waitingUserInput = false;
    useWinCommandLoop = true;
}

void CommandFlowController::checkHints() {
    if (!isReadyToShowHint()) return;
    attempt.commands.runCommand<CommandTypes::SEARCH_MATCHES>(true);
    attempt.commands.runCommand<CommandTypes::SHOW_HINTS_COMMAND>();
}

bool CommandFlowController::isReadyToShowHint() {
    const bool isIdle = waitingUserInput && attempt.board.isGameFieldStable() && attempt.level.isFullyGenerated;
    showHintTimer = isIdle ? showHintTimer + stepTime : 0;
    if (showHintTimer <= TIME_TO_SHOW_HINT) return false;
    showHintTimer = 0;
    return true;
}

void CommandFlowController::hideHintsOnField() {
    IHintManager* shownBy = hints ? hintManager() : nullptr;
    if (!shownBy) return; // nobody has shown any yet
    const auto& pairs = attempt.history.switchHistory.getSwitchPairs();
    shownBy->hideHint(pairs.empty() ? SwitchPair{} : pairs.back());
}
