/*
 * Carries a modifier's state over to its view. Most changes come through
 * updateModifierAnimatorState, which lets a follower component adapt, sets the hit points on the
 * animator and, for a hit, triggers the breaking clip. The remaining functions hang the view under
 * a parent, detach it, remove it after a delay or play the portal clips. Views without an animator
 * are left out of the clips.
 */
#include "board/view/modifier_view.h"

#include "board/view/gem_colours.h"
#include "board/view/obstacle_views.h"
#include "engine/animator.h"
#include "engine/drawing.h"
#include "engine/names.h"
#include "engine/resources.h"
#include "engine/routine.h"
#include "engine/services.h"
#include "engine/text.h"

namespace {

void updatePaintColorContainer(const Modifier& modifier) {
    // An unknown colour is logged but doesn't end the function: "paint" sprites take the red that
    // GemHues holds by default, and "mark" sprites keep their picture.
    const bool isKnown = modifier.color > GemColors::NONE && modifier.color < GemColors::MULTICOLOR;
    if (!isKnown) engine().log.error("Unknown mod color");
    for (Sprite* sprite : modifier.modifierView->object().findAll<Sprite>()) {
        const std::string& name = sprite->object().name();
        if (name == "paint") sprite->colour = huesOf(modifier.color).paint;
        if (name == "mark" && isKnown) // for who can't tell the colours apart
            sprite->picture =
                resources::picture(concat("View/Textures/GameField/Cells/Modifiers/mark_1", static_cast<int>(modifier.color)));
    }
}

// A hit while the last one is still being shown: that clip is dropped, and plays anew.
Routine destroyAgain(Ref<Animator> animator) {
    animator->setTrigger("dropDestroy");
    // The frame in between lets the animator act on the drop before it is told to destroy again.
    // The view may be gone by then, hence the check after it.
    co_await endOfFrame();
    if (animator) animator->setTrigger("destroy");
}

}

// The modifier must have its view already. Without a parent the view stays where it hangs, but its
// local position and scale are reset all the same.
void placeModifierView(Modifier& modifier, Object* parent) {
    Object& view = modifier.modifierView->object();
    if (auto* group = view.get<SortingGroup>()) group->order = modifier.sortingOrder;
    if (parent) view.setParent(parent, Keep::LOCAL);
    view.setLocalPosition({});
    view.setLocalScale({1, 1, 1});
    updateModifierAnimatorState(modifier, false);
    const bool isPainted = modifier.color != GemColors::NONE && modifier.color != GemColors::MULTICOLOR;
    if (modifier.cellModifierType() == CellModifierTypes::BOTTLE && isPainted) updatePaintColorContainer(modifier);
}

void updateModifierAnimatorState(const Modifier& modifier, bool isNeedShowDestroyState) {
    if (!modifier.modifierView) return;
    // The follower goes before the hit points, since ColoredBoxComponent changes the animator's
    // controller there. It is also asked when the view has no animator.
    if (auto* follower = modifier.modifierView->get<ModifierFollower>()) follower->follow(modifier);
    auto* animator = modifier.modifierView->get<Animator>();
    if (!animator) return;
    animator->set("hp", modifier.hp);
    if (!isNeedShowDestroyState) return;
    // The name of the playing clip tells whether an earlier hit is still being shown; it may be
    // written with either case.
    const std::string_view clip = animator->clip(0);
    if (clip.find("destroy") != clip.npos || clip.find("Destroy") != clip.npos)
        animator->start(destroyAgain(animator));
    else
        animator->setTrigger("destroy");
}

void updateAllModifiersAnimatorStates(const ModifiersPool& modifiers) {
    for (const Modifier& modifier : modifiers.all()) updateModifierAnimatorState(modifier, false);
}

void ModifierView::showHit(const Modifier& modifier) { updateModifierAnimatorState(modifier, true); }

void ModifierView::stayBehind() {
    Object* piece = object().parent();
    // The view moves up to the parent of its piece and keeps its place in the world, so it no
    // longer goes when the piece is destroyed or moved.
    if (piece && piece->parent()) object().setParent(piece->parent(), Keep::WORLD);
}

void ModifierView::leave(bool isAtOnce) {
    constexpr float BASE_MODIFIER_DESTROY_TIME = 2; // seconds
    // The two seconds leave the breaking clip time to be seen.
    object().destroy(isAtOnce ? 0 : BASE_MODIFIER_DESTROY_TIME);
}

void changeModifiersViewForPortal(const ModifiersPool& modifiers, bool isPortalIn) {
    for (const Modifier& modifier : modifiers.all())
        if (auto* animator = modifier.modifierView ? modifier.modifierView->get<Animator>() : nullptr)
            animator->setTrigger(isPortalIn ? "portal_in" : "portal_out");
}
