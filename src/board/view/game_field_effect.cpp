#include "board/view/game_field_effect.h"

#include "board/model/cell.h"
#include "board/model/entity_view.h"
#include "engine/drawing.h"
#include "engine/templates.h"

GameFieldEffect::GameFieldEffect(Types type, std::string effectName, Cell* cell, float lifetime)
    : cellForEffect(cell), type(type), effectName(std::move(effectName)), globalEffectLifetime(lifetime) {}

void GameFieldEffect::createEffectInstance() {
    if (!cellForEffect || !cellForEffect->view) return;
    const Entity* entity = isEntityRelatedEffect ? cellForEffect->entity : nullptr;
    const bool isAtPiece = entity && entity->viewComponent;
    const Vec3 place = isAtPiece ? entity->viewComponent->object().position() : getViewPosition(*cellForEffect);
    instance = instantiate("Prefabs/Effects/" + effectName, place);
    if (!instance) return;
    if (const Colour& c = particleSystemColor; c.r + c.g + c.b + c.a > 0)
        for (Particles* particles : instance->findAll<Particles>()) particles->colour = {c.r, c.g, c.b, 1};
    instance->destroy(globalEffectLifetime);
}

// A glider's picture leaves the board for its flight: it has no animation of its own there.
void GameFieldEffect::changeAnimatorState() const {
    Entity* entity = cellForEffect ? cellForEffect->entity : nullptr;
    if (ignoreChangeAnimatorState || !entity || isCurrentBonus(*entity, BonusTypes::GLIDER)) return;
    if (type == Types::APPEAR) entity->changeAnimatorState(EntityAnimationTypes::APPEAR);
    if (type == Types::DESTROY) entity->changeAnimatorState(EntityAnimationTypes::DESTROY);
}

void GameFieldEffect::simpleApplyEffect() {
    changeAnimatorState();
    createEffectInstance();
}

Routine GameFieldEffect::applyEffect() {
    simpleApplyEffect();
    co_await seconds(delayForAdditionalEffects);
    for (const auto& effect : additionalEffects) effect->simpleApplyEffect();
    co_await seconds(effectCallbackTime);
}
