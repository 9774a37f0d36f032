/*
 * Runs a chain of tween sequences, in which each round starts the next through goOn for as long as
 * isHintShown is set.
 */
#include "board/view/hint_switch_effect.h"

#include "board/model/cell.h"
#include "board/view/entity_view.h"

#include <cmath>

void HintSwitchEffect::showHint(const Cell& switchCell, const Cell& targetCell) {
    if (rocking.isRunning() || !switchCell.entity || !switchCell.entity->viewComponent) return;
    isHintShown = true;
    const Vec3 home = getViewPosition(switchCell), way = getViewPosition(targetCell) - home;
    // The way is cut to a length of 1, so the shifts in rock are world units whatever the distance
    // of the cells.
    rock(*viewOf(*switchCell.entity), home, way * (1 / std::hypot(way.x, way.y)));
}

// Each time anew: a nudge that pushes the piece aside takes over for the rest of one time only. A finger may hold it longer.
void HintSwitchEffect::rock(EntityView& piece, Vec3 home, Vec3 towards) {
    constexpr float FAR = 0.12f, NEAR = 0.06f, MOVE_TIME = 0.3f, DELAY_BETWEEN_PERIODS = 1.1f;
    const auto goOn = [hint = Ref(this), &piece, home, towards] {
        if (hint && hint->isHintShown) hint->rock(piece, home, towards);
    };
    // The wait runs on the view transform, because a tween on the piece's object would make
    // HeldPiece::isStillHeld give the piece up.
    if (piece.isHeld) {
        rocking = sequence(piece.getViewTransform(), {pauseFor(DELAY_BETWEEN_PERIODS)}).onComplete(goOn);
        return;
    }

    std::vector<Tween> steps;
    // Shifts count from home and not from the present place, so rounds don't add up to a drift.
    for (const float shift : {FAR, NEAR, FAR, 0.0f})
        steps.push_back(moveTo(piece.object(), home + towards * shift, MOVE_TIME).ease(Easing::IN_OUT_SINE));
    steps.push_back(pauseFor(DELAY_BETWEEN_PERIODS));
    rocking = sequence(piece.object(), std::move(steps)).ease(Easing::LINEAR).onComplete(goOn).onEnd([&piece, goOn] {
        if (piece.isHeld) goOn();
    });
    // HeldPiece::take stops the rocking through this handle.
    piece.rocking = rocking;
}

void HintSwitchEffect::hideHint() {
    // This goes first, or completing the tween would start another round through goOn.
    isHintShown = false;
    rocking.complete();
}
