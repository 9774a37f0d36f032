// A level as the rest of the game sees it: what it is made of, how it stands, and what it tells its screens.
#pragma once

#include "board/model/combination.h"
#include "board/model/types.h"
#include "engine/event.h"
#include "engine/object.h"

#include <string>
#include <vector>

class CommandRunner;
class FieldClickHandler;
class FlyTargetsView;
class GFF_DecisionMaker;
class ICommandFlowController;
class IGamefieldLocker;
class ILevelHistory;
class ITutorialStep;
class LevelModel;
class LevelTargets;
class LevelView;
class Target;
struct LevelExitTrackingData;

enum class SessionStatus { PLAY, WIN, FAIL };

struct InGameBoosterCommandReturnValue { // what the commands of in-level boosters complete with
    bool isSucess = false;
    InGameBoosterTypes boosterType = InGameBoosterTypes::HAMMER;
};

struct PopupNames { // by which the level asks its screen for popups
    static constexpr const char *PRE_FAIL_POPUP = "PreFailPopup", *FAIL_POPUP = "FailPopup",
                                *NO_MORE_LIVES_POPUP = "MoreLivesPopup";
};

class ILevelController {
public:
    virtual ~ILevelController() = default;

    // The level's parts
    virtual LevelModel& levelModel() = 0;
    virtual ILevelHistory& levelHistory() = 0;
    virtual FieldClickHandler& fieldClicklHandler() = 0;
    virtual IGamefieldLocker& gamefieldLocker() = 0;   // cells locked against the player
    virtual IGamefieldLocker& doubleClickLocker() = 0; // cells locked against a second tap

    // and those of the current attempt
    virtual LevelView& levelView() = 0;
    virtual CommandRunner& commandRunner() = 0;
    virtual ICommandFlowController& commandFlowController() = 0;
    virtual GFF_DecisionMaker& howFillTheFieldDecisionMaker() = 0;

    Combination hintCombination; // the move that a hint would show

    // How the attempt stands.
    SessionStatus currentStatus = SessionStatus::PLAY;
    bool isNeedToShowTargetsPopup = false;
    bool isLevelCompleted = false, isFullyGenerated = false, isPlayerDidFirstMove = false;

    // For the screens.
    Event<void(FlyTargetsView&)> flyTargetViewAdded;
    Event<void(int count, float x)> showComboMessage;
    Event<void(int value, std::string gemName)> targetFlyEnded;
    Event<void(std::string name, int value)> onValuesChange;
    Event<void(LevelTargets&)> setLevelTargetChange;
    Event<void(std::string popupName)> onShowPopup;
    Event<void(int currentCoins, int levelReward)> onLevelComplete;
    Event<void(bool blocked)> fieldBlockerFlagChanged;
    Event<void(int targetIndex, Target&)> changeLevelTargetBySomeEvent;
    Event<void(InGameBoosterTypes)> checkInGameBoosterTutorialStep;
    Event<void()> needToShowTargetsPopup, gameFieldFullyGenerated;
    Event<void(ITutorialStep&)> tutorialStepStarted, tutorialStepEnded;
    Event<Object*(int targetIndex)> getGoalTarget; // the goal's place on the screen
    Event<void()> onWinFlowStarted, winFlowEnded;
    Event<Vec3()> getLeftPanelMovesPosition;

    virtual void initialize() = 0;
    // A tap has the direction 0,0; a swipe points at a neighbour.
    virtual void cellTouchHandler(Cell& cell, GridPosition direction) = 0;
    virtual void restartLevelHandler() = 0;
    virtual void onShowTargetsPopupHidden() = 0;
    virtual void onStartWinFlow() = 0;
    virtual void onAddMoves() = 0;
    virtual void levelLost() = 0;
    virtual LevelExitTrackingData exitData() const = 0; // how the attempt stands, for the event that ends it
    virtual void onInGameBoosterBuyed(int price) = 0;
    virtual void win_TEST_ONLY() = 0;
    virtual void setSingleTurn_TEST_ONLY() = 0;
};
