/*
 * Runs the steps of a level's tutorial one at a time, driven by update(). A step waits until the
 * board rests, is started, and is shown a moment later; its events then lead to the next step or
 * to the end. Between steps the cells are locked, and while a step runs the hints are off, so each
 * way out has to undo both. initialize() must come before runStepsForLevel(), which uses the tools
 * it sets up.
 */
#include "ui/tutorials/tutorial_manager.h"

#include "board/engine/command_flow_controller.h"
#include "board/engine/field_click_handler.h"
#include "board/engine/gamefield_locker.h"
#include "board/i_level_controller.h"
#include "board/model/level_model.h"
#include "board/obstacles/ingredients_fall_checker.h"
#include "board/view/level_view.h"
#include "engine/services.h"
#include "ui/level/game_ui_manager.h"
#include "ui/tutorials/tutorial_marks.h"

namespace {
constexpr float TIME_TO_DROP_IN = .4f, TIME_TO_BOUNCE = .2f; // for the eye alone, on a board that is at rest

bool isPlayerElsewhere() { // in the shop, say: it would lie below the dark, and still sell
    const auto* popups = scene::first<GameUI_Popups>();
    return popups && popups->isAnyOpen();
}
}

void TutorialManager::initialize(ILevelController& levelController, IGamefieldLocker& gamefieldLocker) {
    forget();
    const Object* screen = scene::find("Canvas_Gameplay");
    const Object* palm = scene::find("TutorialPalmController");
    tools.emplace(TutorialTools{levelController, gamefieldLocker, onTutorialPopupClick,
                                palm ? palm->find<TutorialPalmController>() : nullptr,
                                screen ? screen->find<TutorialUIHighlighter>() : nullptr,
                                screen ? screen->find<TutorialUIBoostersHighlighter>() : nullptr});
}

void TutorialManager::runStepsForLevel(int level) {
    if (!enableTutorial) return;
    taught = stepsForLevel(level);
    // steps and taught run in parallel: the same index gives a step and its words. The span
    // doesn't own its entries, so the table behind it has to outlive them.
    for (const TaughtStep& step : taught) steps.push_back(makeStep(step, *tools));
}

void TutorialManager::update(float dt) {
    BaseTutorialStep* step = getCurrentTutorialStep();
    if (!step) return;
    if (tools->level.isLevelCompleted) { // by what fell in after a taught move
        // forget() destroys the steps, so step must not be used after it; hence the return at
        // once.
        forget();
        return finish();
    }
    const bool isBoosterAtWork = tools->level.fieldClicklHandler().getClickBlockingState();
    const bool isAtRest = isSceneReadyForTutorial && tools->level.levelModel().isGameFieldStable() && !isBoosterAtWork;
    // Counts rest without a break, and any movement sets it back to 0. It also runs between steps:
    // after a step that left the board still, the next one can start and be shown in the same
    // update.
    restedFor = isAtRest ? restedFor + dt : 0;
    if (!isRunning() && isAtRest && !isPlayerElsewhere()) {
        if (step->isPossible())
            runCurrentStep();
        else
            goOn();
        // goOn() may have moved to another step or past the last one, so the pointer is fetched
        // again and may be null.
        step = getCurrentTutorialStep();
    }
    if (stage == Stage::STARTED && restedFor > (index == 0 ? TIME_TO_DROP_IN : TIME_TO_BOUNCE)) showCurrentStep();
    if (stage == Stage::SHOWN && shownOn != engine().device.screen) showPopup(taught[index], *step); // a phone was unfolded
    if (step) step->update(dt);
}

void TutorialManager::runCurrentStep() {
    BaseTutorialStep& step = *getCurrentTutorialStep();
    onStepStarted();
    tools->level.commandFlowController().hideHintsOnField(); // while they may still be hidden
    setHintsEnabled(false);
    tools->gamefieldLocker.unlockAllCells();
    stage = Stage::STARTED;
    step.onPassedOver.add(this, &TutorialManager::onCurrentStepPassedOver);
    step.onFollowed.add(this, &TutorialManager::hidePopup);
    step.onComplete.add(this, &TutorialManager::onCurrentStepComplete);
    // Comes last, so that a step that reports back from within start() finds the stage set and its
    // handlers in place.
    step.start();
}

void TutorialManager::showCurrentStep() {
    stage = Stage::SHOWN;
    BaseTutorialStep& step = *getCurrentTutorialStep();
    step.show();
    showPopup(taught[index], step);
}

// It may wait until the level ends. Nothing else shall wait with it.
void TutorialManager::onCurrentStepPassedOver() {
    // This stage still counts as running, so no other step starts until this one completes, though
    // hints are back and the popup is gone.
    stage = Stage::PASSED_OVER;
    onStepEnded();
    hidePopup();
    setHintsEnabled(true);
}

void TutorialManager::onCurrentStepComplete() {
    // A step that was passed over has already reported its end; this keeps it from being reported
    // twice.
    if (stage != Stage::PASSED_OVER) onStepEnded();
    hidePopup();
    goOn();
}

void TutorialManager::goOn() {
    stage = Stage::WAITS;
    // After the last of 2 steps, index becomes 2, getCurrentTutorialStep() returns null and
    // update() has nothing more to do.
    if (++index == steps.size()) return finish();
    tools->gamefieldLocker.lockAllCells(); // until the board is at rest
}

void TutorialManager::finish() {
    setHintsEnabled(true);
    tools->gamefieldLocker.unlockAllCells();
}

// What still waited for the player hears no more of him.
void TutorialManager::forget() {
    // Asked before the stage is reset below, since that is what tells whether anything is on the
    // screen to be hidden.
    if (isRunning()) {
        hidePopup();
        if (tools->palm) tools->palm->hide();
        if (tools->panels) tools->panels->hideAll();
        if (tools->boosters) tools->boosters->hideAll();
    }
    steps.clear();
    taught = {};
    index = 0;
    stage = Stage::WAITS;
    restedFor = 0;
}

void TutorialManager::setHintsEnabled(bool enabled) const {
    const Object* found = scene::find("HintManager");
    // A scene without a hint manager is accepted, and the call then does nothing.
    if (auto* hints = found ? found->get<IHintManager>() : nullptr) hints->setHintEnabled(enabled);
}

void TutorialManager::showPopup(const TaughtStep& words, const BaseTutorialStep& step) {
    // Remembered so that update() can lay the popup out again when the screen's size changes.
    shownOn = engine().device.screen;
    const LevelModel& board = tools->level.levelModel();
    std::vector<Bounds> talkedAbout;
    for (const Cell* cell : step.getHighlightedCells())
        talkedAbout.push_back({getViewPosition(*cell), Vec2{1, 1} * getViewSize(*cell)});
    for (const GridPosition exit : GameFieldCalculationsHelper::getPositionsWithIngredientArrows(board)) {
        const Cell& cell = *board.getCell(exit);
        const float size = getViewSize(cell);
        // The bounds cover the cell and one more below it: with a centre at y = 3 and size 1, the
        // new centre is 2.5 and the height 2, from 1.5 to 3.5.
        talkedAbout.push_back({getViewPosition(cell) - Vec3{0, size / 2}, {size, 2 * size}}); // the arrow lies below it
    }
    if (auto* screen = scene::first<GameUIManager>())
        screen->ShowTutorialPopup(
            std::string(words.text), words.layout, step.waitsForClick(), [this] { onTutorialPopupClick(); },
            tools->level.levelView().getGameFieldXCenter(), talkedAbout, step.thingBesideBoard());
}

void TutorialManager::hidePopup() {
    if (auto* screen = scene::first<GameUIManager>()) screen->HideTutorialPopup();
}
