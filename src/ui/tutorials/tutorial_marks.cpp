/*
 * Points the player at things in two ways. A single hand is made at first use, then moved from
 * cell to cell and driven by animator triggers. A light is switched together with a canvas on its
 * parent, which lifts both above the board's tint, so a light has to hang directly under the thing
 * that it lights.
 */
#include "ui/tutorials/tutorial_marks.h"

#include "board/view/cell_view.h"
#include "board/view/tint_tiles.h"
#include "engine/animator.h"
#include "engine/templates.h"
#include "engine/widgets.h"

namespace {

// The light and what it lies around shine above the dark.
void setLit(Object& light, bool isLit) {
    Object& thing = *light.parent();
    Canvas* canvas = thing.get<Canvas>();
    // Without a canvas the thing was never lit, so hideAll() adds none to it.
    if (!canvas && !isLit) return;
    if (!canvas) canvas = &thing.add<Canvas>();
    canvas->order = TINT_ORDER + 1;
    canvas->setEnabled(isLit);
    light.setActive(isLit);
}

}

void TutorialPalmController::show(Cell* selectedCell, Cell* destinationCell) {
    // Rows grow downwards: a destination whose y is one greater gives "Down". The sign of y is
    // looked at before that of x.
    const GridPosition way = destinationCell ? destinationCell->positionInModel - selectedCell->positionInModel : GridPosition{};
    place(*selectedCell, !destinationCell ? "Double" : way.y < 0 ? "Up" : way.y > 0 ? "Down" : way.x < 0 ? "Left" : "Right");
}

void TutorialPalmController::showTap(const Cell& cell) { place(cell, "Tap"); }

void TutorialPalmController::place(const Cell& cell, const char* gesture) {
    if (!cell.view) return;
    Object& place = cell.view->object();
    if (!palmInstance)
        palmInstance = instantiate("Prefabs/UI/Tutorials/Palm", &place);
    else {
        palmInstance->setParent(&place, Keep::LOCAL);
        // The kept local offset belonged to the old cell. Zero puts the hand on the new one's
        // origin.
        palmInstance->setLocalPosition({});
    }
    palmInstance->get<Animator>()->setTrigger(gesture);
}

void TutorialPalmController::hide() {
    if (palmInstance) palmInstance->get<Animator>()->setTrigger("Hide");
}

void TutorialUIHighlighter::describe(Description<TutorialUIHighlighter>& d) {
    d.fields<&TutorialUIHighlighter::movesCounterHighlighter, &TutorialUIHighlighter::targetsHighlighter>();
}

void TutorialUIHighlighter::highlightMoveCounter() { setLit(*movesCounterHighlighter, true); }
void TutorialUIHighlighter::highlightTargets() { setLit(*targetsHighlighter, true); }
void TutorialUIHighlighter::hideAll() {
    setLit(*movesCounterHighlighter, false);
    setLit(*targetsHighlighter, false);
}

void TutorialUIBoostersHighlighter::describe(Description<TutorialUIBoostersHighlighter>& d) {
    d.fields<&TutorialUIBoostersHighlighter::highlighters>();
}

void TutorialUIBoostersHighlighter::highlightBooster(InGameBoosterTypes type) {
    // The type's number is the index, so the list has to follow the enum's order; at() throws for
    // a type beyond its end.
    setLit(*highlighters.at(static_cast<std::size_t>(type)), true);
}
void TutorialUIBoostersHighlighter::sink(InGameBoosterTypes type) {
    // Only the canvas goes off and the light object stays active, unlike in setLit(). The parent
    // must have its canvas by now, which highlightBooster() sees to.
    highlighters.at(static_cast<std::size_t>(type))->parent()->get<Canvas>()->setEnabled(false);
}
const Object* TutorialUIBoostersHighlighter::button(InGameBoosterTypes type) const {
    return highlighters.at(static_cast<std::size_t>(type))->parent();
}
void TutorialUIBoostersHighlighter::hideAll() {
    for (const Ref<Object>& highlighter : highlighters) setLit(*highlighter, false);
}
