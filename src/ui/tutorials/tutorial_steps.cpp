/*
 * Carries out the steps of a tutorial, each of which waits for one thing from the player. start()
 * subscribes to the awaited event and, where the board matters, locks cells; show() comes later
 * and adds the dark, the hand and the lights. The handler that ends a step unsubscribes, clears
 * the marks, lifts its locks and fires onComplete last, so that nothing a listener sets up for the
 * next step is undone by this one. All steps work on the same tools, while each holds its own
 * tint.
 */
#include "ui/tutorials/tutorial_steps.h"

#include "board/boosters/use_hammer_command.h"
#include "board/engine/command_flow_controller.h"
#include "board/engine/gamefield_locker.h"
#include "board/engine/swap_rules.h"
#include "board/i_level_controller.h"
#include "board/model/level_model.h"
#include "board/view/tint_tiles.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "engine/drawing.h"
#include "engine/tween.h"
#include "ui/tutorials/tutorial_marks.h"

#include <algorithm>

namespace {
constexpr float TIME_TO_DARKEN = .2f;
}

// A step dropped midway still fades its tint out. After a normal end the tint is already empty and
// nothing happens.
BaseTutorialStep::~BaseTutorialStep() { disableHighlight(); }

void BaseTutorialStep::highlight(std::span<Cell* const> cells) {
    tint = showTintAround(cells, tools.level.levelModel());
    // No tint may come back. The member then stays empty, which disableHighlight() accepts.
    if (!tint) return;
    Fade& dark = tint->add<Fade>();
    dark.alpha = 0;
    fadeTo(dark, 1, TIME_TO_DARKEN);
}

// The next step may darken the board at once: then it doesn't light up between the two.
void BaseTutorialStep::disableHighlight() {
    // The member is emptied before the fade, so a second call, such as the destructor's after
    // complete(), finds nothing to do.
    const Ref<Object> gone = std::exchange(tint, {});
    if (!gone) return;
    fadeTo(*gone->get<Fade>(), 0, TIME_TO_DARKEN);
    // The delay equals the fade's length. Destroyed at once, the tint would vanish with a jump.
    gone->destroy(TIME_TO_DARKEN);
}

// A swap, or a tap

SwitchEntitiesStep::SwitchEntitiesStep(TutorialTools& tools, Cell* start, Cell* destination, std::vector<Cell*> cellsToHighlight)
    : BaseTutorialStep(tools), startCell(start), destinationCell(destination), cellsToHighlight(std::move(cellsToHighlight)) {}

// What falls in can carry the taught piece away. Nobody could end such a step, so it is left out.
bool SwitchEntitiesStep::isPossible() const {
    if (!startCell) return false;
    if (destinationCell) return whyNotSwap(*startCell, destinationCell) == SwapRefusal::NONE;
    // A double tap needs a special piece that nothing holds. isContainBonus() has to come first,
    // because the tests after it read the entity.
    return isContainBonus(startCell) && startCell->entity->bonusType() != BonusTypes::RAINBOW &&
           !isBlockByCellModifier(*startCell) && !isHaveAnyModifier(*startCell->entity);
}

void SwitchEntitiesStep::start() {
    tools.level.commandFlowController().onSwitchEntities.add(this, &SwitchEntitiesStep::onSwitchEntities);
    const std::array cells{startCell, destinationCell};
    // For a tap the second place is null, so the span is cut to one and the locker gets no null
    // cell.
    const std::span taught(cells.data(), destinationCell ? 2 : 1);
    tools.gamefieldLocker.lockAllCellsExcept(taught);
    if (destinationCell) tools.level.doubleClickLocker().lockCells(taught); // a special piece there is to be swapped
}

void SwitchEntitiesStep::show() {
    if (tools.palm) tools.palm->show(startCell, destinationCell);
    if (destinationCell) hintSwitchEffect.showHint(*startCell, *destinationCell);
    highlight(cellsToHighlight);
}

void SwitchEntitiesStep::onSwitchEntities(Cell* start, Cell* destination) {
    // Either direction counts: with 52 and 53 taught, a swap from 53 to 52 passes too. For a tap
    // the taught destination is null, so only an event with a null on one side fits.
    const bool isTaught =
        (start == startCell && destination == destinationCell) || (start == destinationCell && destination == startCell);
    if (!isTaught) return;
    hintSwitchEffect.hideHint();
    // A value in the optional starts the clock in update(). The step doesn't end here, because the
    // pieces are still on their way.
    timeSinceSwap = 0;
}

void SwitchEntitiesStep::update(float dt) {
    constexpr float DELAY_BEFORE_COMPLETE = 0.24499999f; // the pieces are about to arrive
    // The time is added first and then compared: with updates of 0.1 the sum goes 0.1, 0.2, 0.3,
    // and the third one completes the step.
    if (timeSinceSwap && (*timeSinceSwap += dt) > DELAY_BEFORE_COMPLETE) complete();
}

void SwitchEntitiesStep::complete() {
    // With the clock empty, later updates can't complete the step again.
    timeSinceSwap.reset();
    tools.level.commandFlowController().onSwitchEntities.remove(this, &SwitchEntitiesStep::onSwitchEntities);
    if (tools.palm) tools.palm->hide();
    disableHighlight();
    tools.gamefieldLocker.unlockAllCells();
    tools.level.doubleClickLocker().unlockAllCells();
    onComplete();
}

// Something to look at

void HighlightCellsStep::start() {
    tools.popupClicked.add(this, &HighlightCellsStep::onClick);
    tools.gamefieldLocker.lockAllCells();
}

void HighlightCellsStep::onClick() {
    // Removed first, so that one click ends one step: the next may wait for the same event.
    tools.popupClicked.remove(this, &HighlightCellsStep::onClick);
    disableHighlight();
    tools.gamefieldLocker.unlockAllCells();
    onComplete();
}

// No cells are locked here, so onUIClick() has none to unlock.
void HighlightUIStep::start() { tools.popupClicked.add(this, &HighlightUIStep::onUIClick); }

void HighlightUIStep::show() {
    highlight({}); // all but the lit thing lies in the dark
    // Without panels the board still darkens, and a click still ends the step.
    if (!tools.panels) return;
    if (uielementToHighlight == UI::TARGETS)
        tools.panels->highlightTargets();
    else
        tools.panels->highlightMoveCounter();
}

const Object* HighlightUIStep::thingBesideBoard() const {
    if (!tools.panels) return nullptr;
    return (uielementToHighlight == UI::TARGETS ? tools.panels->targetsHighlighter : tools.panels->movesCounterHighlighter).get();
}

void HighlightUIStep::onUIClick() {
    tools.popupClicked.remove(this, &HighlightUIStep::onUIClick);
    disableHighlight();
    if (tools.panels) tools.panels->hideAll();
    onComplete();
}

// Boosters

void InGameBoosterSelectTutorialStep::start() {
    PlayerInGameBoosters& owned = service<IPlayerPersistenceManager>().player()->inGameBoosters;
    // The step waits for this booster to be selected, which takes at least one. A player with none
    // gets one; a player with three keeps three.
    if (owned.getOverallCountByType(type) == 0) owned.addBoostersByType(type, 1, true);
    inGameBoosterChangeState.add(this, &InGameBoosterSelectTutorialStep::onSelectInGameBooster);
}

void InGameBoosterSelectTutorialStep::show() {
    if (tools.boosters) tools.boosters->highlightBooster(type);
    highlight({});
    // Added here and not in start(), so that only a swap made after the lesson is shown counts as
    // playing on.
    tools.level.commandFlowController().onSwitchEntities.add(this, &InGameBoosterSelectTutorialStep::onPlayedOn);
}

const Object* InGameBoosterSelectTutorialStep::thingBesideBoard() const {
    return tools.boosters ? tools.boosters->button(type) : nullptr;
}

// The board is seen again. The button stays lit.
void InGameBoosterSelectTutorialStep::onPlayedOn(Cell*, Cell*) {
    // One swap is enough. The listener for the booster's selection stays, so the step can still be
    // completed later.
    tools.level.commandFlowController().onSwitchEntities.remove(this, &InGameBoosterSelectTutorialStep::onPlayedOn);
    disableHighlight();
    if (tools.boosters) tools.boosters->sink(type);
    onPassedOver();
}

void InGameBoosterSelectTutorialStep::onSelectInGameBooster(InGameBoosterTypes selected, bool state) {
    // The event also tells of other boosters and of deselection. Neither ends the step.
    if (!state || selected != type) return;
    inGameBoosterChangeState.remove(this, &InGameBoosterSelectTutorialStep::onSelectInGameBooster);
    // onPlayedOn() may have removed itself already, or show() may not have added it yet, so this
    // has to work without a listener there.
    tools.level.commandFlowController().onSwitchEntities.remove(this, &InGameBoosterSelectTutorialStep::onPlayedOn);
    disableHighlight();
    if (tools.boosters) tools.boosters->hideAll();
    onComplete();
}

bool InGameBoosterUseTutorialStep::isPossible() const {
    // One usable cell is enough. Null cells don't count, an empty list gives false, and only the
    // hammer is also asked whether it would hit something.
    return std::ranges::any_of(cellsToHighlight, [this](const Cell* cell) {
        return cell && (type != InGameBoosterTypes::HAMMER || hammerHit(*cell)); // it would do nothing, and come back
    });
}

void InGameBoosterUseTutorialStep::start() {
    tools.gamefieldLocker.lockAllCellsExcept(cellsToHighlight);
    tools.level.checkInGameBoosterTutorialStep.add(this, &InGameBoosterUseTutorialStep::onUseBooster);
    inGameBoosterChangeState.add(this, &InGameBoosterUseTutorialStep::onBoosterChangesState);
}

void InGameBoosterUseTutorialStep::show() {
    // The hand can point at one cell only. With a longer list, as for the dice, there is none.
    if (tools.palm && cellsToHighlight.size() == 1) tools.palm->showTap(*cellsToHighlight.front());
    highlight(cellsToHighlight);
}

// It is aimed: nothing lies in the dark, or below words, while it works.
void InGameBoosterUseTutorialStep::onBoosterChangesState(InGameBoosterTypes, bool isSelected) {
    // Deselection alone doesn't end the step: its locks and both listeners stay until
    // onUseBooster() hears of the taught type.
    if (isSelected) return;
    if (tools.palm) tools.palm->hide();
    disableHighlight();
    onFollowed();
}

bool InGameBoosterUseTutorialStep::isTapOnHighlightedCell(const Cell& cell) const {
    // Positions are compared, not addresses, so the given cell needn't be the same object as the
    // taught one.
    return std::ranges::any_of(cellsToHighlight,
                               [&](const Cell* taught) { return taught && taught->positionInModel == cell.positionInModel; });
}

void InGameBoosterUseTutorialStep::onUseBooster(InGameBoosterTypes used) {
    if (used != type) return;
    tools.level.checkInGameBoosterTutorialStep.remove(this, &InGameBoosterUseTutorialStep::onUseBooster);
    inGameBoosterChangeState.remove(this, &InGameBoosterUseTutorialStep::onBoosterChangesState);
    // Set before onComplete fires, so that a listener already gets false from isBoosterToUse().
    isCompleted = true;
    if (tools.palm) tools.palm->hide();
    tools.gamefieldLocker.unlockAllCells();
    disableHighlight();
    onComplete();
}
