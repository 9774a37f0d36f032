// What a tutorial shows, and the one thing for which it waits. The manager makes a level's steps anew for each attempt and
// runs one after the other.
#pragma once

#include "board/level_guests.h"
#include "board/model/types.h"
#include "board/view/hint_switch_effect.h"
#include "engine/event.h"
#include "engine/object.h"

#include <optional>
#include <vector>

class TutorialPalmController;
class TutorialUIBoostersHighlighter;
class TutorialUIHighlighter;

struct TutorialTools { // of the attempt
    ILevelController& level;
    IGamefieldLocker& gamefieldLocker;
    Event<void()>& popupClicked;
    Ref<TutorialPalmController> palm;
    Ref<TutorialUIHighlighter> panels;
    Ref<TutorialUIBoostersHighlighter> boosters;
};

class BaseTutorialStep : public ITutorialStep, public Tracked {
public:
    explicit BaseTutorialStep(TutorialTools& tools) : tools(tools) {}
    ~BaseTutorialStep() override;

    Event<void()> onComplete;
    Event<void()> onPassedOver;                      // the player plays on without it: it may wait for ever
    Event<void()> onFollowed;                        // its words are needed no more
    virtual bool isPossible() const { return true; } // on the board as it lies by now
    virtual void start() = 0;                        // it locks the board and waits
    virtual void show() = 0;                         // once the pieces are seen at rest
    virtual void update(float) {}
    virtual std::vector<Cell*> getHighlightedCells() const { return {}; }
    virtual bool waitsForClick() const { return false; }               // on the words; else touches pass through them
    virtual const Object* thingBesideBoard() const { return nullptr; } // that it is about

protected:
    void highlight(std::span<Cell* const> cells);
    void disableHighlight();

    TutorialTools& tools;

private:
    Ref<Object> tint;
};

// A swap of two pieces, whatever comes of it, or without a destination a double tap.
class SwitchEntitiesStep : public BaseTutorialStep {
public:
    SwitchEntitiesStep(TutorialTools& tools, Cell* start, Cell* destination, std::vector<Cell*> cellsToHighlight);
    bool isPossible() const override;
    void start() override;
    void show() override;
    void update(float dt) override;
    std::vector<Cell*> getHighlightedCells() const override { return cellsToHighlight; }

private:
    void onSwitchEntities(Cell* start, Cell* destination);
    void complete();

    Cell *startCell, *destinationCell;
    std::vector<Cell*> cellsToHighlight;
    HintSwitchEffect hintSwitchEffect;
    std::optional<float> timeSinceSwap;
};

class HighlightCellsStep : public BaseTutorialStep {
public:
    HighlightCellsStep(TutorialTools& tools, std::vector<Cell*> cells)
        : BaseTutorialStep(tools), cellsToHighlight(std::move(cells)) {}
    void start() override;
    void show() override { highlight(cellsToHighlight); }
    std::vector<Cell*> getHighlightedCells() const override { return cellsToHighlight; }
    bool waitsForClick() const override { return true; }

private:
    void onClick();
    std::vector<Cell*> cellsToHighlight;
};

class HighlightUIStep : public BaseTutorialStep {
public:
    enum class UI { MOVE_COUNTER, TARGETS };
    HighlightUIStep(TutorialTools& tools, UI element) : BaseTutorialStep(tools), uielementToHighlight(element) {}
    void start() override;
    void show() override;
    bool waitsForClick() const override { return true; }
    const Object* thingBesideBoard() const override;

private:
    void onUIClick();
    UI uielementToHighlight;
};

class InGameBoosterSelectTutorialStep : public BaseTutorialStep {
public:
    InGameBoosterSelectTutorialStep(TutorialTools& tools, InGameBoosterTypes type) : BaseTutorialStep(tools), type(type) {}
    void start() override;
    void show() override;
    std::optional<InGameBoosterTypes> boosterToSelect() const override { return type; }
    const Object* thingBesideBoard() const override;

private:
    void onPlayedOn(Cell*, Cell*);
    void onSelectInGameBooster(InGameBoosterTypes selected, bool state);
    const InGameBoosterTypes type;
};

class InGameBoosterUseTutorialStep : public BaseTutorialStep {
public:
    InGameBoosterUseTutorialStep(TutorialTools& tools, std::vector<Cell*> cells, InGameBoosterTypes type)
        : BaseTutorialStep(tools), cellsToHighlight(std::move(cells)), type(type) {}
    bool isPossible() const override;
    void start() override;
    void show() override;
    std::optional<InGameBoosterTypes> boosterToSelect() const override { return type; } // again, if it did nothing
    bool isBoosterToUse() const override { return !isCompleted; }
    bool isTapOnHighlightedCell(const Cell& cell) const override;

private:
    void onBoosterChangesState(InGameBoosterTypes changed, bool isSelected);
    void onUseBooster(InGameBoosterTypes used);
    std::vector<Cell*> cellsToHighlight;
    const InGameBoosterTypes type;
    bool isCompleted = false;
};
