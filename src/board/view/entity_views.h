// The pieces' views of one level, kept for reuse like the pieces themselves.
#pragma once

#include "board/model/entity_pool.h"
#include "engine/object.h"

class EntityView;

class EntityViews : public IEntityViews {
public:
    EntityViews();
    ~EntityViews() override;

    void attach(Entity& entity, Cell& cell) override; // nothing while the cell isn't seen
    void refresh(Entity& entity) override;
    void addModifierView(Entity& entity, Modifier& modifier) override;
    void detach(Entity& entity) override;
    void showBonusAppearEffect(Cell& cell, float delay) override;

    Event<void(Cell&, BonusTypes)> bonusAppears; // its effect: RAINBOW for a rainbow that is one already, else NONE

private:
    EntityView& take();
    EntityView& viewFor(Entity& entity); // a new one appears as soon as it stands somewhere

    Ref<Object> entitiesParentObj; // inactive, so that those who wait in it are too
    std::vector<Ref<EntityView>> free;
};
