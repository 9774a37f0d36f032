#include "board/model/cell_view.h"

#include "board/model/cell.h"
#include "board/model/entity_view.h"
#include "board/model/level_model.h"
#include "board/model/modifier_view.h"
#include "board/model/sound_helper.h"
#include "core/sound_manager.h"
#include "engine/names.h"
#include "engine/resources.h"
#include "engine/templates.h"

#include <string>

namespace {

const std::string CELLS = "View/Textures/GameField/Cells/";
constexpr float DAMAGE_EFFECT_TIME = 1; // seconds

Colour gemColour(int subtype) { // of the crumbs; white for whatever is no gem
    switch (static_cast<GemColors>(subtype)) {
    case GemColors::RED: return {1, 0, 0};
    default: return {1, 1, 1};
    }
}

}

void CellView::describe(Description<CellView>& description) { description.needs<Animator>(); }

float CellView::size() const { return get<Sprite>()->bounds().size.x; }

void CellView::show(Cell& shown) {
    cell = &shown;
    shown.view = this;
}

void CellView::highlight() {
    if (auto* animator = get<Animator>(); animator && animator->clip(0) == "cell_idle") animator->setTrigger("Highlight");
}

void CellView::showWallDestroyed(Directions side) {
    const Ref<Sprite> wall = walls[static_cast<int>(side)];
    if (!wall) return;
    SoundManager::play(SoundKeys::WALL_DESTROY);
    wall->setEnabled(false);
}

void CellView::changeCellsEntityHP() {
    Entity& entity = *cell->entity;
    if (entity.viewComponent) entity.viewComponent->setRendererSprite(EntityView::getSpriteView(entity.type, entity.hp()));
    SoundHelper::playDestroyEntitySound(entity.entityType());
    entityLostHitPoint(*cell);
}

void CellView::showDamageEntityEffect() {
    if (!cell->entity || isContainBonus(cell.get()) || !destroyEffectParent || destroyEffectParent->isActiveItself()) return;
    if (particleEffect) particleEffect->colour = gemColour(cell->entity->subtype);
    destroyEffectParent->setActive(true);
    start([this]() -> Routine {
        co_await seconds(DAMAGE_EFFECT_TIME);
        destroyEffectParent->setActive(false);
    });
}
