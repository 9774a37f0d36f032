/*
 * Connects the events of the board with effects and sounds. initialize makes the effects pool and
 * listens for new special pieces; watch then subscribes to each cell for broken walls and, through
 * its view, for lost hit points and blasted gems. Gem sounds are thinned out and spaced by
 * soundDestroyedGem, whose state runs across all cells, so that a large blast is heard as a short
 * run of pops.
 */
#include "board/view/effect_creation_helper.h"

#include "board/model/level_model.h"
#include "board/view/animation_parameters.h"
#include "board/view/cell_view.h"
#include "board/view/entity_view.h"
#include "board/view/entity_views.h"
#include "board/view/game_field_effect.h"
#include "board/view/sound_helper.h"
#include "engine/services.h"
#include "engine/text.h"

#include <algorithm>

namespace {

constexpr float COOKIE_EFFECT_LIFETIME = 1.5f, WALL_EFFECT_LIFETIME = 2; // seconds
constexpr int MOST_POPS = 6;
constexpr double TIME_BETWEEN_POPS = 0.03, PAUSE_BETWEEN_RUNS = 0.3; // seconds
constexpr double ONE_BY_ONE = 0.1;                                   // apart, as a train strikes, each is heard

void playAppearEffect(const Cell& cell, BonusTypes type) { // it stays with the piece, which may fall on
    const char* name = type == BonusTypes::RAINBOW ? "rainbow_appear_effect" : "bonus_appear_effect";
    Object* effect = playGameFieldEffect(cell, name, AnimationParameters::APPEAR_EFFECT_LIFETIME);
    if (!effect) return;
    // Keeping the world transform preserves the effect's apparent size and turn under its new
    // parent; only its position is then reset, to the middle of the piece. The piece must have a
    // view.
    effect->setParent(&cell.entity->viewComponent->object(), Keep::WORLD);
    effect->setLocalPosition({});
}

void playWallDestroyEffect(const Cell& cell, Directions side) {
    const bool isVertical = side == Directions::LEFT || side == Directions::RIGHT;
    Object* effect =
        playGameFieldEffect(cell, isVertical ? "wall_vert_destroy_eff" : "wall_horiz_destroy_eff", WALL_EFFECT_LIFETIME);
    if (!effect) return;
    // The effect starts in the middle of the cell and is moved half a cell to the edge where the
    // wall stood.
    effect->setPosition(effect->position() + toWorld(step(side)) * (getViewSize(cell) / 2));
}

}

void EffectCreationHelper::initialize(EntityViews& pieces) {
    effectsPool = &object().add<EffectsPool>();
    effectsPool->initDefaultCachsedEffects();
    pieces.bonusAppears.add(this, playAppearEffect);
}

// The views must exist by now: a cell without one is heard only for its walls.
void EffectCreationHelper::watch(LevelModel& board) {
    for (Cell* cell : board.getAllCells()) {
        // The event tells only the side, so the listener keeps the cell's pointer itself.
        cell->onDestroyedWall.add(this, [cell](Directions side) { playWallDestroyEffect(*cell, side); });
        if (!cell->view) continue;
        viewOf(*cell)->entityLostHitPoint.add(this, &EffectCreationHelper::createAndPlayEntityDestroyEffect);
        viewOf(*cell)->gemWasBlasted.add(this, &EffectCreationHelper::soundDestroyedGem);
    }
}

// Gems burst by the particles that each cell has of its own; rockets, bombs and gliders go off in their own ways.
void EffectCreationHelper::createAndPlayEntityDestroyEffect(Cell& cell) const {
    if (!cell.entity) return;
    // Chosen by the hit points left after the hit: a cookie with 2 left plays
    // cookie_destroy_effect_2.
    if (isCookie(*cell.entity))
        playGameFieldEffect(cell, concat("CookieDestroyEffects/cookie_destroy_effect_", cell.entity->hp()),
                            COOKIE_EFFECT_LIFETIME);
    if (isCurrentBonus(*cell.entity, BonusTypes::RAINBOW)) {
        cell.entity->changeAnimatorState(EntityAnimationTypes::DESTROY);
        if (EntityView* view = viewOf(*cell.entity)) { // above its own beams
            view->setRendererLayer(Layer::MIDDLE);
            view->setRendererSortLayer(AnimationParameters::RAINBOW_EFFECT_ENTITY_SO);
        }
        // Two rainbows swapped together get a larger effect, with a lifetime to match.
        const bool areTwo = cell.entity->doubleBonusType == DoubleBonusTypes::RAINBOW_RAINBOW;
        playGameFieldEffect(cell, areTwo ? "rainbow_rainbow_destroy_effect" : "rainbow_destroy_effect",
                            areTwo ? AnimationParameters::RAINBOW_RAINBOW_DESTROY_EFFECT_LIFETIME
                                   : AnimationParameters::RAINBOW_DESTROY_EFFECT_LIFETIME);
    }
}

// Six gems blasted at time 10 after a pause get pops 0 to 5 at 10, 10.03 and so on up to 10.15; a
// seventh at that moment is dropped.
void EffectCreationHelper::soundDestroyedGem() {
    const double now = engine().clock.time;
    // lastPop may lie ahead of now, as it is the time of the last pop planned. The pause is
    // counted from there: after 10.15 a new run begins once 10.45 has passed.
    if (now > lastPop + PAUSE_BETWEEN_RUNS) pops = 0;
    if (pops == MOST_POPS) {
        if (now < lastPop + ONE_BY_ONE) return; // the rest of a large blast is as good as heard
        // Repeats the highest pop instead of passing it: at 10.3 the count goes back from 6 to 5,
        // pop 5 sounds at once, and the count is 6 again.
        --pops;
    }
    // Never earlier than now, and at least 0.03 s after the pop before, so that gems destroyed in
    // one frame don't sound as one.
    lastPop = std::max(now, lastPop + TIME_BETWEEN_POPS);
    start(pop(pops++, static_cast<float>(lastPop - now)));
}

Routine EffectCreationHelper::pop(int number, float delay) {
    if (delay > 0) co_await seconds(delay);
    SoundHelper::playPop(number);
}
