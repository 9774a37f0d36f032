#include "board/view/effect_creation_helper.h"

#include "board/model/cell_view.h"
#include "board/model/entity_view.h"
#include "board/model/entity_views.h"
#include "board/model/level_model.h"
#include "engine/text.h"

using Types = GameFieldEffect::Types;

namespace {

class AppearEffect : public GameFieldEffect { // stays with its piece, which may fall on
public:
    AppearEffect(std::string effectName, Cell& cell) : GameFieldEffect(Types::APPEAR, std::move(effectName), &cell, 1) {}
    void simpleApplyEffect() override {
        createEffectInstance();
        if (!instance || !cellForEffect->entity->viewComponent) return;
        instance->setParent(&cellForEffect->entity->viewComponent->object(), Keep::WORLD);
        instance->setLocalPosition({});
    }
};

}

void EffectCreationHelper::initialize(EntityViews& pieces) {
    effectsPool = &object().add<EffectsPool>();
    effectsPool->initDefaultCachsedEffects();
    pieces.bonusAppears.add(this, [this](Cell& cell, BonusTypes type) { playAppearEffect(cell, type == BonusTypes::RAINBOW); });
}

void EffectCreationHelper::watch(LevelModel& board) {
    for (Cell* cell : board.getAllCells()) {
        cell->onDestroyedWall.add(this, [this, cell](Directions side) { playWallDestroyEffect(*cell, side); });
        if (cell->view) cell->view->entityLostHitPoint.add(this, &EffectCreationHelper::createAndPlayEntityDestroyEffect);
    }
}

std::unique_ptr<GameFieldEffect> EffectCreationHelper::createEffectByType(Cell& cell) const {
    if (!cell.entity) return nullptr;
    const auto make = [&cell](std::string name, float lifetime) {
        return std::make_unique<GameFieldEffect>(Types::DESTROY, std::move(name), &cell, lifetime);
    };
    const Entity& entity = *cell.entity;
    std::unique_ptr<GameFieldEffect> effect; // the times are the looks' own, but for the rainbow's: its blast waits for them
    switch (entity.entityType()) {
    case EntityTypes::BONUS:
        if (entity.bonusType() == BonusTypes::GLIDER) effect = make("glider_destroy_effect", 3);
        if (entity.bonusType() == BonusTypes::RAINBOW) {
            effect = make("rainbow_destroy_effect", 3.1f);
            effect->effectCallbackTime = 1.75f;
        }
        break;
    case EntityTypes::GEM:
    case EntityTypes::TULIP:
        effect = make(entity.is(EntityTypes::GEM) ? "gem_destroy_effect" : "tulip_destroy_effect", 1);
        effect->isEntityRelatedEffect = true;
        break;
    case EntityTypes::COOKIE: effect = make(concat("CookieDestroyEffects/cookie_destroy_effect_", entity.hp()), 1.5f); break;
    case EntityTypes::ADDITIONAL_MOVES:
        effect = make(concat("Add Moves Effects/addmoves_destroy_effect_", entity.subtype), 1.5f);
        break;
    default: break;
    }
    if (effect) effect->ignoreChangeAnimatorState = hasHP(entity) || isAdditionalMovesBonus(entity);
    return effect;
}

void EffectCreationHelper::createAndPlayEntityDestroyEffect(Cell& cell) const {
    if (const auto effect = createEffectByType(cell)) effect->simpleApplyEffect();
}

void EffectCreationHelper::playWallDestroyEffect(Cell& cell, Directions side) const {
    const bool isVertical = side == Directions::LEFT || side == Directions::RIGHT;
    GameFieldEffect effect(Types::BLAST, isVertical ? "wall_vert_destroy_eff" : "wall_horiz_destroy_eff", &cell, 2);
    effect.simpleApplyEffect();
}

void EffectCreationHelper::playAppearEffect(Cell& cell, bool isRainbow) const {
    AppearEffect(isRainbow ? "rainbow_appear_effect" : "bonus_appear_effect", cell).simpleApplyEffect();
}
