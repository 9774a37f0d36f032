// Drives a level step by step: resolves a move until the board has settled, ends the turn, waits for the next move.
#pragma once

#include "board/command.h"
#include "engine/event.h"
#include "engine/ref.h"

class Cell;
class IHintManager;
class Object;

class ICommandFlowController {
public:
    virtual ~ICommandFlowController() = default;

    Event<void()> movesEnded, turnEnded; // the board has come to rest: no move is left, or some are
    Event<void()> flowStopOnFail;        // not even a reshuffle found a move
    Event<void()> flowStopOnWin;         // the win sequence has ended
    Event<void(Cell* selectedCell, Cell* destinationCell)> onSwitchEntities; // every swap that starts, good or bad

    virtual IHintManager* hintManager() const = 0; // none in a scene without one
    virtual int stepCounter() const = 0;

    // The level controller steps it while it works; a step may also be asked for directly.
    virtual void start() = 0;
    virtual void stop() = 0;
    virtual bool isWorking() const = 0;
    virtual void setStepTime(float stepTime) = 0; // seconds
    virtual float getStepTime() const = 0;
    virtual void nextStep() = 0;

    // Moves. They start also while an earlier one is still being resolved.
    virtual void switchEntities(Cell& selectedCell, Cell* destinationCell) = 0; // no destination: a tap on a special piece
    virtual void activateBonus(Cell& cell) = 0;
    virtual bool isWaitingUserInput() const = 0;
    virtual void hideHintsOnField() = 0;

    virtual void inGameBoosterUsing() = 0; // a booster was aimed at a cell
    virtual void inGameBoosterUsed() = 0;  // and its command has ended
    virtual void activateBonusByInGameBooster(Cell& cell) = 0;

    virtual void needToStartAlgorithm() = 0;                                                 // plans the next new pieces at once
    virtual void onSearchMatchesCommandComplete(const SearchMatchesReturnObject& found) = 0; // reshuffles a board without a move
    virtual void startWinFlow() = 0;
};

class CommandFlowController final : public ICommandFlowController {
public:
    explicit CommandFlowController(Attempt& attempt);

    IHintManager* hintManager() const override;
    int stepCounter() const override { return steps; }
    void start() override { working = true; }
    void stop() override { working = false; }
    bool isWorking() const override { return working; }
    void setStepTime(float stepTime) override { this->stepTime = stepTime; }
    float getStepTime() const override { return stepTime; }
    void nextStep() override;
    void switchEntities(Cell& selectedCell, Cell* destinationCell) override;
    void activateBonus(Cell& cell) override;
    bool isWaitingUserInput() const override { return waitingUserInput; }
    void hideHintsOnField() override;
    void inGameBoosterUsing() override;
    void inGameBoosterUsed() override;
    void activateBonusByInGameBooster(Cell& cell) override;
    void needToStartAlgorithm() override;
    void onSearchMatchesCommandComplete(const SearchMatchesReturnObject& found) override;
    void startWinFlow() override;

private:
    void runLoop();
    void checkEndOfTurn();
    void endOfTurn();
    void searchForPossibleMoves();
    void onShuffleEntitiesCommandComplete(bool hasMove);
    void checkHints();
    bool isReadyToShowHint();

    Attempt& attempt;
    mutable Ref<Object> hints; // their manager's object, once it was asked for: it is searched for in the whole scene
    float stepTime = 0, showHintTimer = 0;
    int steps = 0;
    bool working = false;
    bool waitingUserInput = true;
    bool useWinCommandLoop = false;
    bool becameStable = true; // this settled period has been dealt with
    bool afterInGameBooster = false, afterReshuffle = false;
};
