#include "board/view/shake_effect.h"

#include "board/model/level_model.h"
#include "board/view/entity_view.h"

#include <algorithm>
#include <vector>

namespace {

std::vector<Cell*> cellsAround(std::span<Cell* const> targets) {
    std::vector<Cell*> around;
    for (const Cell* target : targets)
        for (Cell* neighbour : target->model->getNeighborCells(target->positionInModel, true, true))
            if (std::ranges::find(around, neighbour) == around.end()) around.push_back(neighbour);
    return around;
}

}

void ShakeEffect::applyShakeEffectUsingParameters(const Cell& epicenter, std::span<Cell* const> targets,
                                                  const ShakeParameters& parameters, Way way) {
    const float tweenTime = parameters.tweenTime;
    for (const Cell* cell : cellsAround(targets)) {
        if (!cell->entity->viewComponent) continue;
        EntityView& view = *cell->entity->viewComponent;
        Object& piece = view.object();
        const Vec3 fromMiddle = piece.position() - getViewPosition(epicenter);
        const float distance = std::hypot(fromMiddle.x, fromMiddle.y);
        const float range = parameters.rangeCoef / (std::pow(distance, parameters.damping) + 1);
        const Vec3 push = distance > 0 ? fromMiddle * (range / distance) : Vec3();

        view.stopMotion();
        moveLocalTo(piece, way == Way::OUTWARDS ? push : push * -1, tweenTime)
            .delay(distance * parameters.delayCoef + parameters.delay)
            .onComplete([&piece, tweenTime] { moveLocalTo(piece, {}, tweenTime); });
    }
}
