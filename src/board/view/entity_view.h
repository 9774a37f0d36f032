// A piece as it is seen. Its object falls and flies; below it the view shakes and squashes, and holds the picture that the
// animator's clips move.
#pragma once

#include "board/model/entity.h"
#include "engine/drawing.h"
#include "engine/tween.h"

#include <optional>

class Animator;
template <class T> class Description;

class EntityView final : public IEntityView {
public:
    static constexpr int SORTING_ORDER = 3;

    void show(Entity& entity);            // a piece of any kind, as it is now
    void setEntityParent(Object& parent); // keeps its place in the world
    void resetScale() override;
    void comeOut(float edge);    // from behind it, a height in the world: what is above isn't seen yet
    void hideFor(float seconds); // with all that hangs on it; what it is told meanwhile waits
    void stopMotion();           // leaves it where it is, whole, upright and in its usual order
    Object& getViewTransform() const { return *view; }
    void shine(float share);             // 0: as usual
    void carry(const Picture* otherOne); // smaller, in a corner: two special pieces are one

    Tween rocking;       // by a hint, which stops for a finger
    bool isHeld = false; // by that finger

    void setRendererSprite(const Picture* sprite);
    void setRendererSortLayer(int order);
    void setRendererLayer(Layer layer);
    void setRaised(bool isRaised); // just in front of its neighbours

    void changeAnimatorState(EntityAnimationTypes state) override;
    void changeAnimatorState(int hp) override;
    void resetAllAnimationStates() override;
    void entityWillAppear() override;
    bool isInAnimatorState(std::string_view state) const;
    bool isPlayingTip() const;

    void changeStateOfSwipeEffect(bool isShown, Directions direction = Directions::DOWN);

protected:
    void enabled() override;

private:
    void build();
    void setOrder(int order);
    void updateAnimatorController();
    bool isAnimatorRunning() const;
    Routine scheduleAnimatorState(EntityAnimationTypes state);
    void cutAbove(float edge);

    Ref<Entity> entity;
    Object* view = nullptr;
    Sprite* sprite = nullptr;
    Sprite* gloss = nullptr; // the same picture once more, as light; none until it shines
    Ref<Sprite> carried;
    Animator* animator = nullptr;
    Fade* fade = nullptr;
    Ref<Object> swipe;
    bool isRaised = false;
    std::optional<EntityAnimationTypes> deferred;
};

inline EntityView* viewOf(const Entity& entity) { return static_cast<EntityView*>(entity.viewComponent.get()); } // may be none
