// Runs a level from its first attempt to its end: steps it, takes the player's moves, books what happens.
#pragma once

#include "board/attempt.h"
#include "board/engine/field_click_handler.h"
#include "board/engine/gamefield_locker.h"
#include "board/engine/level_exit_tracking_data.h"
#include "board/i_level_controller.h"
#include "board/model/level_history.h"
#include "board/view/entity_views.h"

// Keeps a level's state in two layers. The pool, board, history, click handler and lockers are
// members that outlast an attempt, while the view, command runner, flow and refill decisions are
// fetched from the current attempt at each call. Callers reach both through ILevelController and
// need not know which layer a part comes from.
class IWrongSwitchEffect;
class LevelAttempt;
struct LevelVO;

class LevelController final : public Component, public ILevelController {
public:
    // Constructor and destructor are only declared here because deleting through
    // unique_ptr<IWrongSwitchEffect> needs the complete type, and this header has just a forward
    // declaration of it.
    LevelController();
    ~LevelController() override;

    void initialize() override;
    Attempt& currentAttempt() const;
    EntityCreatorAndPool& entityPool() { return pool; }
    // Dereferences a pointer that starts as null, so it may be called only after effects has been
    // set.
    EffectCreationHelper& effectsCreator() { return *effects; }

    LevelModel& levelModel() override { return board; }
    ILevelHistory& levelHistory() override { return history; }
    FieldClickHandler& fieldClicklHandler() override { return clickHandler; }
    IGamefieldLocker& gamefieldLocker() override { return inputLocker; }
    IGamefieldLocker& doubleClickLocker() override { return doubleTapLocker; }
    // From here down to the refill decisions, the reference belongs to the attempt that is current
    // at the call. Ask again once a new attempt has begun instead of keeping it.
    LevelView& levelView() override { return currentAttempt().view; }
    CommandRunner& commandRunner() override { return currentAttempt().commands; }
    ICommandFlowController& commandFlowController() override { return currentAttempt().flow; }
    GFF_DecisionMaker& howFillTheFieldDecisionMaker() override { return currentAttempt().refill; }

    void onShowTargetsPopupHidden() override;

    void cellTouchHandler(Cell& cell, GridPosition direction) override;
    void onInGameBoosterBuyed(int price) override;

    void onAddMoves() override;
    void levelLost() override;
    LevelExitTrackingData exitData() const override;
    void onStartWinFlow() override;
    void restartLevelHandler() override;
    void win_TEST_ONLY() override;
    void setSingleTurn_TEST_ONLY() override;

protected:
    void update(float dt) override;
    void disabled() override;

private:
    void initLevelModel();
    void beginAttempt();
    void listenToView();
    void onRestart();

    // Moves
    void startSwitchingProcess(Cell& selected, GridPosition direction);
    void startSwitchingProcess(Cell& selected, Cell* target);
    void checkPlayersFirstMove();
    void onChangeCountOfMoves(std::string name, int value);
    void onWallpaperWasDamaged(Cell& cell);
    void tryToShowComboMessage();

    // In-level boosters
    void onSendForInGameBoosterUseCommand(InGameBoosterTypes type, Cell& cell);
    void onInGameBoosterCommandEnded(const InGameBoosterCommandReturnValue& result);

    // The end
    void movesEnded();
    void onLevelTargetsComplete();
    void startPreWinFlow();
    void rememberChests();
    void onWinFlowEnded();
    void onFail();

    // These live as long as the scene.
    EntityCreatorAndPool pool;
    EffectCreationHelper* effects = nullptr; // on this object
    std::unique_ptr<EntityViews> entityViews;
    LevelModel board;
    LevelHistory history;
    FieldClickHandler clickHandler;
    // Both are built from board, which must stay declared above them, since members are
    // initialised in order of declaration.
    GamefieldLocker inputLocker{board}, doubleTapLocker{board};
    std::unique_ptr<IWrongSwitchEffect> wrongSwitchEffect;
    float timeToNextStep = 0;

    // Declared last, so it is released first on destruction, while board, history and the other
    // members above still exist.
    Ref<LevelAttempt> attempt;
};
