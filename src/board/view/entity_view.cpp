/*
 * Draws one piece and passes its states on to an animator. show() comes first: it builds the
 * objects once, links entity and view, and dresses the view anew, so that one view can serve many
 * pieces in turn. Triggers reach the animator through routines that wait until it runs; while the
 * object is inactive the state is put aside, and enabled() sends it. The picture's order goes
 * through setOrder, which keeps a carried picture in front of its piece.
 */
#include "board/view/entity_view.h"

#include "board/model/pictures.h"
#include "board/view/animation_parameters.h"
#include "board/view/modifier_view.h"
#include "engine/animator.h"
#include "engine/names.h"
#include "engine/resources.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/text.h"
#include "engine/tween.h"

#include <algorithm>
#include <limits>
#include <numbers>
#include <string>

namespace {

constexpr std::string_view TRANSFORMATION_LAYER = "Transformation Layer", HIDDEN = "Initial State";
constexpr int TRANSFORMATION_LAYER_INDEX = 1;
constexpr float EVERYTHING = std::numeric_limits<float>::infinity(); // is below that

std::string triggerOf(EntityAnimationTypes state) { return lowerCase(std::string(nameOf(state))); }

float swipeAngle(Directions direction) { // radians
    constexpr auto PI = std::numbers::pi_v<float>;
    switch (direction) {
    case Directions::LEFT: return 0;
    case Directions::RIGHT: return PI;
    case Directions::DOWN: return PI / 2;
    case Directions::UP: return PI * 3 / 2;
    }
    return 0;
}

}

void EntityView::build() {
    if (view) return;
    view = &Object::create("EntityView", &object());
    sprite = &Object::create("picture", view).add<Sprite>();
    animator = &view->add<Animator>();
    fade = &object().add<Fade>();
}

// Also called for a view that has served another piece, or whose own piece has changed. It
// therefore undoes what may be left over: being held or raised, streaks, gloss, a carried picture,
// a cut by comeOut.
void EntityView::show(Entity& shown) {
    build();
    entity = &shown;
    shown.viewComponent = this;
    isHeld = false;
    // Lowered before the order is set, since setRendererSortLayer adds one for a raised piece.
    setRaised(false);
    setRendererSortLayer(SORTING_ORDER);
    setRendererLayer(Layer::DEFAULT);
    setRendererSprite(pictureOfPiece(shown.type, shown.is(EntityTypes::COOKIE) ? shown.hp() : shown.subtype));
    updateAnimatorController();
    changeStateOfSwipeEffect(false);
    shine(0);
    if (carried) carried->object().destroy();
    fade->shift = {};
    fade->alpha = 1;
    cutAbove(EVERYTHING);
}

void EntityView::updateAnimatorController() {
    // Compared before and after the swap: a piece that was in sight and finds its new controller
    // in the hidden state is sent RESET_TIP, while one that was hidden anyway is left waiting for
    // APPEAR.
    const bool isSeen = isAnimatorRunning() && !isInAnimatorState(HIDDEN);
    const std::string_view key = isBonus(*entity) ? nameOf(entity->bonusType()) : isCookie(*entity) ? "COOKIE" : "ORIGIN";
    if (!animator->setController("View/Animation/Controllers/Entities/" + std::string(key)))
        engine().log.warning("[Entity] Runtime animation controller not founded by name - " + std::string(key));
    if (isAnimatorRunning()) animator->set("hp", entity->hp());
    if (isSeen && isInAnimatorState(HIDDEN)) changeAnimatorState(EntityAnimationTypes::RESET_TIP); // another animator, no birth
}

bool EntityView::isAnimatorRunning() const { return animator && animator->isActive(); }

void EntityView::setEntityParent(Object& parent) {
    object().setParent(&parent, Keep::WORLD);
    resetScale();
}

void EntityView::resetScale() { object().setLocalScale({1, 1, 1}); }

// The edge stands still while the piece falls past it, so the cut is worked out anew in each frame
// of the fall. If the routine is stopped halfway, the cut stays until show() lifts it.
void EntityView::comeOut(float edge) {
    start([this, edge]() -> Routine {
        const double whole = engine().clock.time + AnimationParameters::FALLING_TIME;
        while (engine().clock.time < whole) {
            co_await endOfFrame(); // it may also grow
            cutAbove(edge);
        }
        cutAbove(EVERYTHING);
    });
}

void EntityView::cutAbove(float edge) {
    const auto cut = [edge](Sprite& part) {
        const Bounds all = part.bounds();
        part.filledFrom = Sprite::From::BELOW;
        // The share of the picture that lies below the edge. With its centre at 2, a height of 1
        // and the edge at 2.25 this is .25 + .5 = .75, so the lower three quarters are drawn. An
        // infinite edge gives 1.
        part.filled = std::clamp((edge - all.centre.y) / all.size.y + 0.5f, 0.0f, 1.0f);
    };
    cut(*sprite);
    // Covers hang beside the view, not in it, and would stick out above the edge if they weren't
    // cut as well.
    for (const Object* cover : object().children())
        if (cover != view)
            for (Sprite* part : cover->findAll<Sprite>()) cut(*part);
}

// The pause runs on the view, which is still when the piece falls: that stops the piece's own tweens.
void EntityView::hideFor(float seconds) {
    object().setActive(false);
    sequence(*view, {pauseFor(seconds)}).onEnd([this] { object().setActive(true); });
}

void EntityView::stopMotion() {
    object().stopTweens();
    object().setLocalAngles({});
    resetScale();
    setRaised(false);
    changeStateOfSwipeEffect(false);
}

void EntityView::shine(float share) {
    // A share of 0 doesn't build the gloss, so the call in show() costs a piece that has never
    // shone nothing.
    if (!gloss) {
        if (share <= 0) return;
        gloss = &sprite->object().add<Sprite>();
        gloss->additive = true;
    }
    gloss->setEnabled(share > 0);
    // Copied at each call, as the piece may have changed its picture, layer or order since the
    // last one.
    gloss->picture = sprite->picture;
    gloss->layer = sprite->layer;
    gloss->order = sprite->order;
    gloss->colour.a = share;
}

void EntityView::carry(const Picture* otherOne) {
    constexpr float SIZE = .62f, TIME_TO_GROW = .15f;
    constexpr Vec3 PLACE{.24f, -.22f}; // of a cell
    Object& corner = Object::create("carried", &sprite->object());
    corner.setLocalPosition(PLACE);
    corner.setLocalScale({});
    scaleTo(corner, SIZE, TIME_TO_GROW).ease(Easing::OUT_BACK);
    carried = &corner.add<Sprite>();
    carried->picture = otherOne;
    carried->layer = sprite->layer;
    // Leaves the piece's own order as it is; the call is for the new corner, which gets one more.
    setOrder(sprite->order);
}

void EntityView::setRendererSprite(const Picture* shown) { sprite->picture = shown; }
void EntityView::setRendererSortLayer(int order) { setOrder(order + isRaised); }
void EntityView::setRendererLayer(Layer layer) {
    sprite->layer = layer;
    if (carried) carried->layer = layer;
}
// Adds the new state and takes off the old one, so repeated calls don't pile up. From order 3,
// raising gives 3 + 1 - 0 = 4, raising again 4 + 1 - 1 = 4, and lowering 4 + 0 - 1 = 3.
void EntityView::setRaised(bool raised) { setOrder(sprite->order + raised - std::exchange(isRaised, raised)); }
void EntityView::setOrder(int order) {
    sprite->order = order;
    if (carried) carried->order = order + 1;
}

void EntityView::changeAnimatorState(EntityAnimationTypes state) {
    // There is room for one state: a later one told to an inactive piece replaces the earlier.
    if (isActive())
        start(scheduleAnimatorState(state));
    else
        deferred = state;
}

void EntityView::enabled() {
    if (entity) updateAllModifiersAnimatorStates(entity->modifiers);
    // Emptied as it is read, or the same state would play again the next time the piece is
    // switched on.
    if (deferred) start(scheduleAnimatorState(*std::exchange(deferred, std::nullopt)));
}

// Until then the piece may become another one, and its new animator would forget what it was told.
Routine EntityView::scheduleAnimatorState(EntityAnimationTypes state) {
    co_await until([this] { return isAnimatorRunning(); });
    animator->setTrigger(triggerOf(state));
    const bool isPortalIn = state == EntityAnimationTypes::PORTAL_IN;
    // The covers go through the portal with their piece, so they are told at the same moment as
    // the animator.
    if (entity && (isPortalIn || state == EntityAnimationTypes::PORTAL_OUT))
        changeModifiersViewForPortal(entity->modifiers, isPortalIn);
}

void EntityView::changeAnimatorState(int hp) {
    // Nothing is lost by leaving here: updateAnimatorController hands over the entity's hp when it
    // next finds the animator running.
    if (!isAnimatorRunning()) return;
    start([this, hp]() -> Routine {
        co_await endOfFrame();
        animator->set("hp", hp);
    });
}

void EntityView::resetAllAnimationStates() {
    // Before the triggers are reset, or a state still waiting in a routine would set one again
    // afterwards. This also ends a comeOut and an hp change under way.
    stopRoutines();
    deferred.reset();
    if (!isAnimatorRunning()) return;
    for (const EntityAnimationTypes state : VALUES<EntityAnimationTypes>) animator->resetTrigger(triggerOf(state));
}

void EntityView::entityWillAppear() {
    // The controller goes first: the piece may have become a bonus, and APPEAR is meant for the
    // new kind's animator.
    updateAnimatorController();
    changeAnimatorState(EntityAnimationTypes::APPEAR);
}

bool EntityView::isInAnimatorState(std::string_view state) const {
    return isAnimatorRunning() && animator->state(TRANSFORMATION_LAYER) == state;
}

bool EntityView::isPlayingTip() const { return isAnimatorRunning() && animator->clip(TRANSFORMATION_LAYER_INDEX) == "SimpleTip"; }

void EntityView::changeStateOfSwipeEffect(bool isShown, Directions direction) {
    // The old streaks go in either case, so a change of direction doesn't leave two of them on the
    // piece.
    if (swipe) swipe->destroy();
    swipe = isShown ? instantiate("Prefabs/Effects/gem_swipe_effect", view) : nullptr;
    if (auto* streaks = swipe ? swipe->find<Particles>() : nullptr) streaks->startAngle = swipeAngle(direction);
}
