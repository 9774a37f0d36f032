/*
 * Makes effects that remove themselves by a timer, and darkens the whole board through one overlay
 * that later calls share.
 */
#include "board/view/game_field_effect.h"

#include "board/model/cell.h"
#include "board/view/cell_view.h"
#include "engine/drawing.h"
#include "engine/templates.h"
#include "engine/text.h"
#include "engine/tween.h"

#include <algorithm>

// The result is null when the cell has no view or the template yields no object. Otherwise the
// pointer is good only until lifetime has run out.
Object* playGameFieldEffect(const Cell& cell, std::string_view name, float lifetime, std::optional<Colour> colour) {
    Object* effect = cell.view ? instantiate(concat("Prefabs/Effects/", name), getViewPosition(cell)) : nullptr;
    if (!effect) return nullptr;
    effect->setLocalScale(Vec3(1, 1, 1) * getViewSize(cell));
    if (colour)
        for (Particles* particles : effect->findAll<Particles>()) particles->colour = *colour;
    effect->destroy(lifetime);
    return effect;
}

void dimBoard(const Cell& cell, float time) {
    constexpr float DARKNESS = 0.45f, TIME_TO_DIM = 0.2f, TIME_TO_CLEAR = 0.3f;
    if (!cell.view) return;
    Object& board = *cell.view->object().parent();
    const auto known = std::ranges::find(board.children(), "Dimmer", &Object::name);
    Object* dimmer = known != board.children().end() ? *known : instantiate("Prefabs/Effects/board_dimmer", &board);
    if (!dimmer) return;
    // The next call finds the overlay by this name.
    dimmer->setName("Dimmer");
    // The delayed clearing of an earlier call would cut this one short. With a time of 1 the board
    // is dark after 0.2 s, begins to clear at 1 s and is clear at 1.3 s.
    dimmer->stopTweens();
    fadeTo(*dimmer->get<Sprite>(), DARKNESS, TIME_TO_DIM);
    fadeTo(*dimmer->get<Sprite>(), 0, TIME_TO_CLEAR).delay(time);
}
