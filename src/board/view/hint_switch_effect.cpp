#include "board/view/hint_switch_effect.h"

#include "board/model/cell.h"
#include "board/model/entity_view.h"

#include <cmath>

void HintSwitchEffect::showHint(const Cell& switchCell, const Cell& targetCell) {
    constexpr float FAR = 0.12f, NEAR = 0.06f, MOVE_TIME = 0.3f, DELAY_BETWEEN_PERIODS = 1.1f;
    constexpr int CYCLES = 1000;
    if (rocking.isRunning() || !switchCell.entity || !switchCell.entity->viewComponent) return;

    Object& piece = switchCell.entity->viewComponent->object();
    const Vec3 home = getViewPosition(switchCell), way = getViewPosition(targetCell) - home;
    const Vec3 towards = way * (1 / std::hypot(way.x, way.y));
    std::vector<Tween> steps;
    for (const float shift : {FAR, NEAR, FAR, 0.0f})
        steps.push_back(moveTo(piece, home + towards * shift, MOVE_TIME).ease(Easing::IN_OUT_SINE));
    steps.push_back(pauseFor(DELAY_BETWEEN_PERIODS));
    rocking = sequence(piece, std::move(steps)).ease(Easing::LINEAR).loops(CYCLES);
}

void HintSwitchEffect::hideHint() { rocking.complete(); }
