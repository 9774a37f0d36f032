// What a level asks of those who may be absent from its scene, as hints and tutorials: each call is skipped without them.
// And what it tells the services that make special offers.
#pragma once

#include "board/model/switch_history.h"
#include "engine/event.h"

#include <cstdint>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

class IGamefieldLocker;
class ILevelController;

class ISidePanel { // below the scene's object "UI"; the board stands between the left and the right one
public:
    virtual ~ISidePanel() = default;
    float sizeInPixels = 0; // what it takes from its side of the screen, in canvas units
    virtual bool isLeft() const = 0;
    virtual void setPanelAnchPositionAndView() = 0; // at each fitting, before its size is read
};

class IHintManager { // on the scene's object "HintManager"
public:
    virtual ~IHintManager() = default;
    virtual void setHintEnabled(bool enabled) = 0;
    virtual void showHint(const Combination& hintCombination) = 0;
    virtual bool isHintShown() const = 0;
    virtual void hideHint(const SwitchPair& switchPair) = 0; // takes the marks off the shown hint's cells and the pair's
    virtual void hidePossiblePreviousHint(std::span<Cell* const> allCells) = 0; // the marks alone, also while switched off
};

// Told by the buttons of the boosters: one was chosen, or let go.
inline Event<void(InGameBoosterTypes type, bool isSelected)> inGameBoosterChangeState;

// The board lies in the dark, but for the line that a booster sweeps.
inline Event<void(InGameBoosterTypes type, bool isTinted)> tintFieldForBooster;

class ITutorialStep { // the one thing that a tutorial waits for; the buttons of the boosters ask what it leaves to them
public:
    virtual ~ITutorialStep() = default;
    virtual std::optional<InGameBoosterTypes> boosterToSelect() const { return std::nullopt; }
    virtual bool isBoosterToUse() const { return false; } // on its own cells only; false again when that is done
    virtual bool isTapOnHighlightedCell(const Cell&) const { return false; }
};

class ITutorialManager { // on the scene's object "TutorialManager"
public:
    virtual ~ITutorialManager() = default;
    Event<void()> onStepStarted, onStepEnded;
    bool isSceneReadyForTutorial = false;
    virtual void initialize(ILevelController& levelController, IGamefieldLocker& gamefieldLocker) = 0;
    virtual void runStepsForLevel(int levelId) = 0;
    virtual ITutorialStep* getCurrentTutorialStep() const = 0;
};
const ITutorialStep* currentTutorialStep(); // none: the scene has no tutorial, or it is done

class ISpecialOfferAvailabilityChecker {
public:
    virtual ~ISpecialOfferAvailabilityChecker() = default;
    virtual void check() = 0;
};

class IGameOfWhalesParametersMaker {
public:
    virtual ~IGameOfWhalesParametersMaker() = default;
    virtual std::map<std::string, std::int64_t> makeProfileParameters() const = 0;
};
