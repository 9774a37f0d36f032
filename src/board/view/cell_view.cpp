/*
 * Turns the state and events of one cell into pictures, particles and sounds. show ties view and
 * cell to each other and builds walls, obstacles and border; after that the model calls in through
 * ICellView, and hits are passed on by entityLostHitPoint and gemWasBlasted. The burst of a piece
 * is shared between several methods: showDamageEntityEffect starts it and notes the time, and
 * drawTogether or leaveWhole may delay or cancel it if they come later at that same clock time.
 */
#include "board/view/cell_view.h"

#include "board/model/pictures.h"
#include "board/view/entity_view.h"
#include "board/view/game_field_effect.h"
#include "board/view/gem_colours.h"
#include "board/view/modifier_view.h"
#include "board/view/sound_helper.h"
#include "core/sound_manager.h"
#include "engine/animator.h"
#include "engine/names.h"
#include "engine/resources.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/text.h"
#include "engine/tween.h"

#include <string>

namespace {

const std::string CELLS = "View/Textures/GameField/Cells/", CONTROLLERS = "View/Animation/Controllers/";
constexpr float LIGHT_BACK_ALPHA = 0.6666667f;
constexpr float DAMAGE_EFFECT_TIME = 1, UNROLL_TIME = .35f, KEY_LIFETIME = .5f; // seconds
constexpr float LEANING = 0.14f;                                                // share of the way to the middle of a match
constexpr float TINT_ALPHA = .61f, TINT_TIME = .15f;
constexpr Tones COOKIE_TONES{{0.84f, 0.56f, 0.28f}, {0.95f, 0.74f, 0.46f}}, PAPER_TONES{{0.96f, 0.89f, 0.75f}, {1, 0.96f, 0.89f}};

const Picture* lightBack() {
    for (const Picture* picture : resources::sheet(CELLS + "CellSprites"))
        if (picture->name == "cell_back_light") return picture;
    return nullptr;
}

// Some obstacles have no look of their own.
Object* makeModifierView(const Modifier& modifier) {
    // The name of the type, in lower case, is the name of the template; portals are told apart by
    // their direction instead.
    std::string name = lowerCase(std::string(nameOf(modifier.cellModifierType())));
    if (modifier.portalData) name = modifier.portalData->isInType ? "portal_in" : "portal_out";
    return instantiate("Prefabs/GameScene/Cells/Modifiers/" + name);
}

}

void CellView::describe(Description<CellView>& description) {
    description.needs<Animator>();
    description.fields<&CellView::destroyEffectParent, &CellView::particelEffect, &CellView::lightCrumbs,
                       &CellView::gemDestroySprite, &CellView::gemOfMatch, &CellView::gliderGoal, &CellView::inGameBoosterTint>();
}

void CellView::show(Cell& shown) {
    cell = &shown;
    // Both links must stand before the rest is built, since the helpers below read the cell.
    shown.view = this;
    addWalls();
    for (Modifier& modifier : shown.modifiers.all()) addModifierView(modifier);
    touchBorder = &addPicture("SelectionBorder", resources::picture(CELLS + "selector"), Layer::DEFAULT, BORDER_SORTING_ORDER);
    setSelected(false);
    // A chequered floor: (0, 1) gets the lighter square, (1, 1) does not.
    if ((shown.positionInModel.x + shown.positionInModel.y) % 2 != 0)
        addPicture("LightBack", lightBack(), Layer::FLOOR, LIGHT_BACK_SORTING_ORDER).colour.a = LIGHT_BACK_ALPHA;
}

Sprite& CellView::addPicture(std::string name, const Picture* picture, Layer layer, int order) {
    auto& sprite = Object::create(std::move(name), &object()).add<Sprite>();
    sprite.picture = picture;
    sprite.layer = layer;
    sprite.order = order;
    return sprite;
}

void CellView::addWalls() {
    for (const Directions side : WALL_ORDER) {
        if (!cell->getCellWalls(side)) continue;
        const std::string name = "wall_" + std::string(nameOf(side));
        // Kept by direction so that showWallDestroyed can find it; a side without a wall keeps an
        // empty reference.
        walls[static_cast<int>(side)] =
            &addPicture(name, resources::picture(CELLS + "Modifiers/" + name), Layer::DEFAULT, WALL_SORTING_ORDER);
    }
}

// Leaves modifierView untouched when another cell shows the obstacle or when it has no template,
// so callers must check it.
void CellView::addModifierView(Modifier& modifier) {
    const CellModifierTypes type = modifier.cellModifierType();
    // An obstacle over several cells has one root position for its type, and only the cell there
    // makes a view. A type without an entry is shown by its own cell.
    const auto root = cell->compositeRootItemCoord.find(type);
    if (root != cell->compositeRootItemCoord.end() && root->second != cell->positionInModel) return; // its first cell shows it

    Object* view = makeModifierView(modifier);
    if (!view) return;
    modifier.modifierView = &view->add<ModifierView>();
    if (modifier.portalData && !modifier.portalData->isInType) view->setLocalAngles({0, 0, 180});
    if (!modifier.bottleDrops.empty())
        if (auto* animator = view->get<Animator>())
            animator->setController(CONTROLLERS + "Cells/Modifiers/PaintBucket_" + std::string(nameOf(modifier.color)));
    placeModifierView(modifier, &object());
}

void CellView::showAddedModifier(Modifier& modifier, GridPosition side, const Entity* covered) {
    addModifierView(modifier);
    if (!modifier.modifierView) return;
    Object& view = modifier.modifierView->object();
    // Starts half way towards the side it grew from, squeezed flat along that axis: side (1, 0)
    // gives scale (0, 1, 1). Moving to the middle while widening makes it seem to unroll from that
    // edge.
    view.setLocalPosition(toWorld(side) * .5f);
    view.setLocalScale({side.x ? 0.f : 1.f, side.y ? 0.f : 1.f, 1});
    moveLocalTo(view, {}, UNROLL_TIME).ease(Easing::IN_OUT_SINE);
    scaleTo(view, 1, UNROLL_TIME).ease(Easing::IN_OUT_SINE);
    // The board has lost the piece already, so a picture stands in for it at the same sorting
    // order until the obstacle has unrolled over it.
    if (covered)
        addPicture("Covered", pictureOfPiece(covered->type, covered->subtype), Layer::DEFAULT, EntityView::SORTING_ORDER)
            .object()
            .destroy(UNROLL_TIME);
}

void CellView::enabled() { updateModifierPoolAnimatorStates(); }

void CellView::updateModifierPoolAnimatorStates() {
    // enabled can run before show has given this view its cell.
    if (cell) updateAllModifiersAnimatorStates(cell->modifiers);
}

float CellView::size() const { return get<Sprite>()->bounds().size.x; }

void CellView::setSelected(bool isSelected) { touchBorder->object().setActive(isSelected); }
void CellView::tintView(bool isTinted) {
    Object& tint = *inGameBoosterTint;
    if (isTinted == isTintShown) return;
    // Set before the fade starts, because the callback reads this field and not the argument: if
    // the tint is wanted again while it fades out, the end of the old fade leaves the object
    // active.
    isTintShown = isTinted;
    Sprite& dark = *tint.get<Sprite>();
    if (isTinted) {
        tint.setActive(true);
        dark.colour.a = 0;
    }
    fadeTo(dark, isTinted ? TINT_ALPHA : 0, TINT_TIME).onComplete([this, &tint] { tint.setActive(isTintShown); });
}
void CellView::showGliderTargetEffect() { gliderGoal->setActive(true); }
void CellView::hideGliderTargetEffect() { gliderGoal->setActive(false); }

void CellView::highlight() {
    // The trigger is set only while the idle clip plays, so a highlight asked for during another
    // clip is dropped rather than kept for later.
    if (auto* animator = get<Animator>(); animator->clip(0) == "cell_idle") animator->setTrigger("Highlight");
}

// Needs the cell's entity still in place, even if destroyed, since its type and subtype choose the
// picture. Without a view of the piece the remains keep their last position.
void CellView::showInPlaceOfPiece(Object& remains) {
    const Entity& piece = *cell->entity;
    remains.setActive(false);
    for (Particles* part : remains.findAll<Particles>()) part->picture = pictureOfPiece(piece.type, piece.subtype);
    if (piece.viewComponent) remains.setPosition(piece.viewComponent->object().position());
    remains.setActive(true);
}

void CellView::setDestroyEffectGem() {
    if (isContainGem(cell.get()) && ::isDestroyed(cell->entity)) showInPlaceOfPiece(*gemDestroySprite);
}

void CellView::drawTogether(Vec3 middle) {
    if (!isContainGem(cell.get()) || !::isDestroyed(cell->entity)) return;
    Object& gem = *gemOfMatch;
    showInPlaceOfPiece(gem);
    // A gem 1 unit from the middle moves 0.14 units towards it.
    moveTo(gem, gem.position() + (middle - gem.position()) * LEANING, TIME_TO_DRAW_TOGETHER).ease(Easing::IN_OUT_SINE);
    // Equal only if showDamageEntityEffect started a burst at this very clock reading, so that
    // must be called first. The burst, its colours already set, is then switched off and comes
    // back after 0.12 s; otherwise there is none to delay.
    if (burstBegan != engine().clock.time) return;
    destroyEffectParent->setActive(false);
    start([this]() -> Routine {
        co_await seconds(TIME_TO_DRAW_TOGETHER);
        destroyEffectParent->setActive(true);
    });
}

void CellView::leaveWhole() {
    // Cancels only a burst begun at this same clock time; an older one belongs to an earlier piece
    // and plays on.
    if (burstBegan == engine().clock.time) destroyEffectParent->setActive(false);
}

void CellView::showDamageEntityEffect() {
    // Special pieces have effects of their own, and a burst that is still active is not started
    // over.
    if (isContainBonus(cell.get()) || destroyEffectParent->isActiveItself()) return;
    const Entity& piece = *cell->entity;
    const Tones tones = isCookie(piece)                 ? COOKIE_TONES
                        : isAdditionalMovesBonus(piece) ? PAPER_TONES
                                                        : huesOf(static_cast<GemColors>(piece.subtype)).crumbs;
    // The lighter tone is written second, so it holds even for particles found under both objects.
    for (Particles* particles : particelEffect->findAll<Particles>()) particles->colour = tones.base;
    for (Particles* particles : lightCrumbs->findAll<Particles>()) particles->colour = tones.light;
    destroyEffectParent->setActive(true);
    burstBegan = engine().clock.time;
    start([this]() -> Routine {
        co_await seconds(DAMAGE_EFFECT_TIME);
        destroyEffectParent->setActive(false);
    });
}

// Expects the hit points to be lowered already: the picture is chosen by what is left. The event
// comes last, so listeners find the piece with its new look and can still read its entity.
void CellView::changeCellsEntityHP() {
    const Entity& entity = *cell->entity;
    const Picture* left = pictureOfPiece(entity.type, entity.hp()); // none for the last bite: it bursts as it was
    if (EntityView* view = viewOf(entity); left && view) view->setRendererSprite(left);
    SoundHelper::playDestroyEntitySound(entity.entityType());
    entityLostHitPoint(*cell);
}

void CellView::showWallDestroyed(Directions side) {
    // Empty where no wall ever stood: then there is neither sound nor change.
    const Ref<Sprite> wall = walls[static_cast<int>(side)];
    if (!wall) return;
    SoundManager::play(SoundKeys::WALL_DESTROY);
    wall->object().setActive(false);
}

void CellView::showObstacleHit(CellModifierTypes type, bool isBroken) {
    isBroken ? SoundHelper::playDestroySound(type) : SoundHelper::playRemoveHPSound(type);
}
void CellView::showCoverHit(EntityModifierTypes type) { SoundHelper::playDestroySound(type); }
// Must be called while the cell still holds the entity, whose type chooses the sound.
void CellView::hearEntityDestroyed() { SoundHelper::playDestroyEntitySound(cell->entity->entityType()); }
void CellView::showKeyTurning() { playGameFieldEffect(*cell, "key_turns", KEY_LIFETIME); }
