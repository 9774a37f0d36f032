#include "board/view/effect_creation_helper.h"

#include "board/model/level_model.h"
#include "board/view/animation_parameters.h"
#include "board/view/cell_view.h"
#include "board/view/entity_view.h"
#include "board/view/entity_views.h"
#include "board/view/game_field_effect.h"
#include "core/sound_manager.h"
#include "engine/text.h"

namespace {

constexpr float COOKIE_EFFECT_LIFETIME = 1.5f, WALL_EFFECT_LIFETIME = 2; // seconds
constexpr int MOST_POPS = 6;
constexpr float TIME_BETWEEN_POPS = 0.03f, PAUSE_AFTER_POPS = 0.25f;

void playAppearEffect(const Cell& cell, BonusTypes type) { // it stays with the piece, which may fall on
    const char* name = type == BonusTypes::RAINBOW ? "rainbow_appear_effect" : "bonus_appear_effect";
    Object* effect = playGameFieldEffect(cell, name, AnimationParameters::APPEAR_EFFECT_LIFETIME);
    if (!effect) return;
    effect->setParent(&cell.entity->viewComponent->object(), Keep::WORLD);
    effect->setLocalPosition({});
}

void playWallDestroyEffect(const Cell& cell, Directions side) {
    const bool isVertical = side == Directions::LEFT || side == Directions::RIGHT;
    Object* effect =
        playGameFieldEffect(cell, isVertical ? "wall_vert_destroy_eff" : "wall_horiz_destroy_eff", WALL_EFFECT_LIFETIME);
    if (!effect) return;
    const auto [right, down] = step(side);
    effect->setPosition(effect->position() +
                        Vec3(static_cast<float>(right), static_cast<float>(-down)) * (getViewSize(cell) / 2));
}

}

void EffectCreationHelper::initialize(EntityViews& pieces) {
    effectsPool = &object().add<EffectsPool>();
    effectsPool->initDefaultCachsedEffects();
    pieces.bonusAppears.add(this, playAppearEffect);
}

void EffectCreationHelper::watch(LevelModel& board) {
    for (Cell* cell : board.getAllCells()) {
        cell->onDestroyedWall.add(this, [cell](Directions side) { playWallDestroyEffect(*cell, side); });
        if (!cell->view) continue;
        cell->view->entityLostHitPoint.add(this, &EffectCreationHelper::createAndPlayEntityDestroyEffect);
        cell->view->gemWasBlasted.add(this, &EffectCreationHelper::soundDestroyedGem);
    }
}

// Gems burst by the particles that each cell has of its own; rockets, bombs and gliders go off in their own ways.
void EffectCreationHelper::createAndPlayEntityDestroyEffect(Cell& cell) const {
    if (!cell.entity) return;
    if (isCookie(*cell.entity))
        playGameFieldEffect(cell, concat("CookieDestroyEffects/cookie_destroy_effect_", cell.entity->hp()),
                            COOKIE_EFFECT_LIFETIME);
    if (isCurrentBonus(*cell.entity, BonusTypes::RAINBOW)) {
        cell.entity->changeAnimatorState(EntityAnimationTypes::DESTROY);
        if (const auto& view = cell.entity->viewComponent) { // above its own beams
            view->setRendererLayer(Layer::MIDDLE);
            view->setRendererSortLayer(AnimationParameters::RAINBOW_EFFECT_ENTITY_SO);
        }
        const bool areTwo = cell.entity->doubleBonusType == DoubleBonusTypes::RAINBOW_RAINBOW;
        playGameFieldEffect(cell, areTwo ? "rainbow_rainbow_destroy_effect" : "rainbow_destroy_effect",
                            AnimationParameters::RAINBOW_DESTROY_EFFECT_LIFETIME);
    }
}

void EffectCreationHelper::soundDestroyedGem() {
    silentGems++;
    if (!isPopping) start(popInTurn());
}

Routine EffectCreationHelper::popInTurn() {
    isPopping = true;
    for (int pop = 0; pop < MOST_POPS && silentGems > 0; ++pop, --silentGems) {
        SoundManager::play(static_cast<TouchSoundKeys>(static_cast<int>(TouchSoundKeys::BLAST_POP_1) + pop));
        co_await seconds(TIME_BETWEEN_POPS);
    }
    co_await seconds(PAUSE_AFTER_POPS); // the rest of a large blast is as good as heard
    silentGems = 0;
    isPopping = false;
}
