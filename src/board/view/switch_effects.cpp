#include "board/view/switch_effects.h"

#include "board/model/entity_view.h"
#include "engine/tween.h"

namespace {
Object* pieceOn(const Cell& cell) {
    return cell.entity && cell.entity->viewComponent ? &cell.entity->viewComponent->object() : nullptr;
}
}

void SwitchEffect::show(Cell& startCell, Cell& destinationCell) {
    const Vec3 start = getViewPosition(startCell), destination = getViewPosition(destinationCell);
    if (Object* piece = pieceOn(startCell)) moveTo(*piece, destination, SWITCH_ANIM_TIME).ease(Easing::IN_OUT_CUBIC);
    if (Object* piece = pieceOn(destinationCell)) moveTo(*piece, start, SWITCH_ANIM_TIME).ease(Easing::IN_OUT_CUBIC);
}

void SwitchBackEffect::show(Cell& startCell, Cell& destinationCell) {
    const auto goAndReturn = [](Object& piece, Vec3 home, Vec3 away) {
        sequence(piece, {moveTo(piece, away, SwitchEffect::SWITCH_ANIM_TIME).ease(Easing::IN_OUT_CUBIC),
                         moveTo(piece, home, SwitchEffect::SWITCH_ANIM_TIME).ease(Easing::IN_OUT_CUBIC)})
            .ease(Easing::LINEAR);
    };
    const Vec3 start = getViewPosition(startCell), destination = getViewPosition(destinationCell);
    if (Object* piece = pieceOn(startCell)) goAndReturn(*piece, start, destination);
    if (Object* piece = pieceOn(destinationCell)) goAndReturn(*piece, destination, start);
}

void WrongSwitchEffect::show(Cell& cell, GridPosition direction) {
    constexpr float FORWARD = 0.1f, BACK = -0.04f, STEP_TIME = 0.2f;
    Object* piece = pieceOn(cell);
    if (!piece) return;
    const Vec3 home = getViewPosition(cell), towards(static_cast<float>(direction.x), static_cast<float>(-direction.y));
    cell.entity->viewComponent->stopMotion();
    std::vector<Tween> moves;
    for (const float shift : {FORWARD, BACK, 0.0f})
        moves.push_back(moveTo(*piece, home + towards * shift, STEP_TIME).ease(Easing::IN_OUT_SINE));
    sequence(*piece, std::move(moves)).ease(Easing::LINEAR);
}
