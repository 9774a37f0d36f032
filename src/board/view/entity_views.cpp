/*
 * Gives entities their views and takes them back for reuse. attach() finds or prepares the view
 * and hangs it in the cell; detach() cuts the link, clears what the piece has left on the view and
 * parks it under an inactive holder. The entity's viewComponent is the link, and these methods
 * look at it to see whether there is anything to do. Covers aren't reused: they are built for a
 * modifier and destroyed on detach.
 */
#include "board/view/entity_views.h"

#include "board/model/level_model.h"
#include "board/view/cell_view.h"
#include "board/view/entity_view.h"
#include "board/view/modifier_view.h"
#include "engine/names.h"
#include "engine/templates.h"
#include "engine/text.h"

EntityViews::EntityViews() {
    Object& holder = Object::create("Entities Pool");
    holder.setLocalPosition({100, 100, 0});
    holder.setActive(false);
    entitiesParentObj = &holder;
}

EntityViews::~EntityViews() {
    if (entitiesParentObj) entitiesParentObj->destroy();
}

EntityView& EntityViews::take() {
    while (!free.empty()) {
        const Ref<EntityView> last = free.back();
        free.pop_back();
        if (last && !last->object().isDoomed()) return *last; // it may have gone with an earlier board
    }
    return Object::create("Entity", entitiesParentObj.get()).add<EntityView>();
}

EntityView& EntityViews::viewFor(Entity& entity) {
    if (EntityView* known = viewOf(entity)) return *known;
    EntityView& view = take();
    view.show(entity);
    // The view still hangs in the inactive holder, so this is put aside and plays once attach()
    // has moved it into an active cell.
    view.changeAnimatorState(EntityAnimationTypes::APPEAR);
    // After show(), which sets the viewComponent that addModifierView asks for.
    for (Modifier& modifier : entity.modifiers.all()) addModifierView(entity, modifier);
    return view;
}

void EntityViews::attach(Entity& entity, Cell& cell) {
    if (!cell.view) return;
    EntityView& view = viewFor(entity);
    view.setEntityParent(cell.view->object());
    view.object().setLocalPosition({});
}

void EntityViews::refresh(Entity& entity) {
    if (EntityView* view = viewOf(entity)) view->show(entity);
}

void EntityViews::addModifierView(Entity& entity, Modifier& modifier) {
    // A modifier that has its view already is left alone, so asking twice doesn't build two
    // covers.
    if (!entity.viewComponent || modifier.modifierView) return;
    const std::string name = lowerCase(std::string(nameOf(modifier.entityModifierType())));
    Object* view = instantiate("Prefabs/GameScene/Entities/Modifiers/" + name);
    if (!view) return;
    modifier.modifierView = &view->add<ModifierView>();
    placeModifierView(modifier, &entity.viewComponent->object());
}

void EntityViews::detach(Entity& entity) {
    if (!entity.viewComponent) return;
    // Fetched before the link is cut, as viewOf reads that link.
    EntityView& view = *viewOf(entity);
    entity.viewComponent = nullptr;
    view.getViewTransform().stopTweens(); // it is hidden no longer
    view.getViewTransform().setLocalScale({1, 1, 1});
    view.getViewTransform().setLocalPosition({});
    view.resetAllAnimationStates();
    view.stopMotion();
    // Walks over a copy, so the list of children may change while they are destroyed.
    for (Object* left : std::vector(view.object().children())) // covers, and whatever else still hangs on it
        if (left != &view.getViewTransform()) left->destroy();
    // Only after the resets: below the inactive holder the animator doesn't run, and
    // resetAllAnimationStates would leave its triggers set.
    view.object().setParent(entitiesParentObj.get(), Keep::WORLD);
    view.object().setLocalPosition({});
    free.push_back(&view);
}

void EntityViews::showBonusAppearEffect(Cell& cell, float delay) {
    if (!cell.entity->viewComponent) return;
    if (delay > 0) viewOf(*cell.entity)->hideFor(delay);
    // With a delay the piece is inactive by now, so its APPEAR waits until the pause is over.
    cell.entity->viewComponent->entityWillAppear();
    const bool isRainbow = isCurrentBonus(*cell.entity, BonusTypes::RAINBOW);
    bonusAppears(cell, isRainbow ? BonusTypes::RAINBOW : BonusTypes::NONE);
}
