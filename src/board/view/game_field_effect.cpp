#include "board/view/game_field_effect.h"

#include "board/model/cell.h"
#include "engine/drawing.h"
#include "engine/templates.h"
#include "engine/text.h"

Object* playGameFieldEffect(const Cell& cell, std::string_view name, float lifetime, std::optional<Colour> colour) {
    Object* effect = cell.view ? instantiate(concat("Prefabs/Effects/", name), getViewPosition(cell)) : nullptr;
    if (!effect) return nullptr;
    effect->setLocalScale(Vec3(1, 1, 1) * getViewSize(cell));
    if (colour)
        for (Particles* particles : effect->findAll<Particles>()) particles->colour = *colour;
    effect->destroy(lifetime);
    return effect;
}
