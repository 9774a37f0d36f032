/*
 * Pushes pieces aside for a moment: a small recoil beside a match, and a wave around an explosion.
 * The recoil moves the picture inside a piece, the wave moves the piece's own object, and both end
 * at local zero, which is home. For the wave, the neighbours of the targets are collected, each
 * push is worked out from the distance to the epicentre, and the board's edge limits it.
 */
#include "board/view/shake_effect.h"

#include "board/model/level_model.h"
#include "board/view/entity_view.h"

#include <algorithm>
#include <vector>

namespace {

// Each neighbour is listed once, however many targets it touches, so that it gets a single push.
std::vector<Cell*> cellsAround(std::span<Cell* const> targets) {
    std::vector<Cell*> around;
    for (const Cell* target : targets)
        for (Cell* neighbour : target->model->getNeighborCells(target->positionInModel, ALL_NEIGHBOURS))
            if (std::ranges::find(around, neighbour) == around.end()) around.push_back(neighbour);
    return around;
}

// The board's frame stops a piece.
Vec3 heldByFrame(Vec3 push, const Cell& cell) {
    constexpr float GIVE = 0.15f; // units
    const auto isFrame = [&](GridPosition way) { return !cell.model->isCellExist(cell.positionInModel + way); };
    if (isFrame({push.x < 0 ? -1 : 1, 0})) push.x = std::clamp(push.x, -GIVE, GIVE);
    // Rows count downwards while y points up, so a push with positive y looks at the row above. If
    // there is no cell, 0.4 is cut to 0.15.
    if (isFrame({0, push.y > 0 ? -1 : 1})) push.y = std::clamp(push.y, -GIVE, GIVE);
    return push;
}

}

// Below the piece's own object, where it gets in nobody's way.
void showRecoil(std::span<Cell* const> match, float delay) {
    constexpr float WAY = 0.04f, THERE = 0.05f, BACK = 0.16f; // units, seconds
    for (const Cell* cell : match)
        for (const Directions side : {Directions::LEFT, Directions::RIGHT, Directions::UP, Directions::DOWN}) {
            const GridPosition way = step(side);
            Cell* beside = cell->model->getCell(cell->positionInModel + way);
            if (!beside || std::ranges::find(match, beside) != match.end() || isBlockedForAction(beside->entity)) continue;
            if (!beside->entity->viewComponent || isHaveAnyModifier(*beside->entity)) continue;
            Object& picture = viewOf(*beside->entity)->getViewTransform();
            // The way leads from the matched cell to its neighbour, so the piece gives way
            // outwards and starts back only once it has arrived.
            moveLocalTo(picture, toWorld(way) * WAY, THERE).delay(delay).ease(Easing::OUT_SINE).onComplete([&picture] {
                moveLocalTo(picture, {}, BACK).ease(Easing::IN_OUT_SINE);
            });
        }
}

void ShakeEffect::applyShakeEffectUsingParameters(const Cell& epicenter, std::span<Cell* const> targets,
                                                  const ShakeParameters& parameters, Way way) {
    // Copied for the callbacks, which run after this call, when parameters may be gone.
    const float tweenTime = parameters.tweenTime;
    for (const Cell* cell : cellsAround(targets)) {
        if (!cell->entity || !cell->entity->viewComponent) continue;
        EntityView& view = *viewOf(*cell->entity);
        Object& piece = view.object();
        const Vec3 fromMiddle = piece.position() - getViewPosition(epicenter);
        const float distance = std::hypot(fromMiddle.x, fromMiddle.y);
        // With rangeCoef 0.4 and damping 2, a piece 1 unit away gets 0.4 / 2 = 0.2, one 3 units
        // away 0.4 / 10 = 0.04.
        const float range = parameters.rangeCoef / (std::pow(distance, parameters.damping) + 1);
        // Brings the vector to the length of range. A piece right on the epicentre has no
        // direction and gets no push.
        const float share = distance > 0 ? range / distance : 0;
        const Vec3 push = heldByFrame(fromMiddle * (way == Way::OUTWARDS ? share : -share), *cell);

        view.stopMotion();
        if (piece.localPosition() != Vec3()) moveLocalTo(piece, {}, tweenTime); // it awaits its push at home
        moveLocalTo(piece, push, tweenTime)
            .delay(distance * parameters.delayCoef + parameters.delay)
            .onComplete([&piece, tweenTime] { moveLocalTo(piece, {}, tweenTime); });
    }
}
