/*
 * Animates a swap, the merging of two special pieces, a refused swap and a nudge, all with tweens
 * on the pieces' views. Each show() gets its views from pieceOn(), and the shared helpers lay a
 * bent path, a change of size and a trail on one piece at the same time. Raised pieces are lowered
 * by callbacks when their tweens complete. These callbacks hold on to the views and, for the way
 * back, to the cells, which must live that long.
 */
#include "board/view/switch_effects.h"

#include "board/view/entity_view.h"
#include "core/sound_manager.h"
#include "engine/tween.h"

#include <functional>

namespace {

constexpr float MOVE_TIME = AnimationParameters::SWITCH_ANIM_TIME;
constexpr float MAX_SCALE = 1.1f, MIN_SCALE = 0.9f;
constexpr float SHIFT_COEF = 0.05f; // how far aside pieces pass each other

EntityView* pieceOn(const Cell& cell) { return cell.entity ? viewOf(*cell.entity) : nullptr; }

// Whoever goes the other way bends to the other side.
Tween moveBeside(EntityView& piece, const Cell& from, const Cell& to) {
    const Vec3 start = piece.object().position(), end = getViewPosition(to);
    const GridPosition way = to.positionInModel - from.positionInModel;
    // Going right, the way is (1, 0) and aside is (0, -1), so the middle of the path lies 0.05
    // lower; the piece going left passes 0.05 higher.
    const Vec3 aside{static_cast<float>(way.y), static_cast<float>(-way.x)};
    return moveAlong(piece.object(), {.points = {start, (start + end) * 0.5f + aside * SHIFT_COEF, end}, .curved = true},
                     MOVE_TIME)
        .ease(Easing::IN_OUT_CUBIC);
}

// The scales share MOVE_TIME equally: two get half of it each, four a quarter. Callers end the
// list with 1, so that the piece is left at its normal size.
void pulse(EntityView& piece, std::initializer_list<float> scales, Easing easing) {
    std::vector<Tween> steps;
    for (const float scale : scales)
        steps.push_back(scaleTo(piece.object(), scale, MOVE_TIME / static_cast<float>(scales.size())));
    sequence(piece.object(), std::move(steps)).ease(easing);
}

void showTrail(EntityView& piece, const Cell& from, const Cell& to) {
    piece.changeStateOfSwipeEffect(true, chooseSwipeDirection(from, to));
}

void goThere(EntityView& piece, const Cell& from, const Cell& to) {
    showTrail(piece, from, to);
    moveBeside(piece, from, to).onComplete([&piece] {
        piece.changeStateOfSwipeEffect(false);
        piece.setRaised(false);
    });
}

// Ranks the pieces rainbow, glider, rocket, bomb. Between equals, a resting rainbow or glider
// stays in front, while a rocket or bomb lets the moving one cover it.
bool staysOnTop(const Entity& resting, const Entity& moving) {
    switch (resting.bonusType()) {
    case BonusTypes::RAINBOW: return true;
    case BonusTypes::GLIDER: return moving.bonusType() != BonusTypes::RAINBOW;
    case BonusTypes::ROCKET_V:
    case BonusTypes::ROCKET_H: return moving.bonusType() == BonusTypes::BOMB;
    default: return false;
    }
}

// In front of the other piece on one of the two ways.
void goThereAndBack(EntityView& piece, const Cell& from, const Cell& to, bool isFirstInFront) {
    showTrail(piece, from, to);
    piece.setRaised(isFirstInFront);
    moveBeside(piece, from, to).onComplete([&piece, &from, &to, isFirstInFront] {
        piece.changeStateOfSwipeEffect(false);
        piece.setRaised(!isFirstInFront);
        // Only one piece of the pair is first in front, so the refusal is heard once, at the turn.
        if (isFirstInFront) SoundManager::play(TouchSoundKeys::SWAP_REFUSED);
        // With the cells swapped the path bends to the other side, which closes the loop.
        moveBeside(piece, to, from).onComplete([&piece] { piece.setRaised(false); });
    });
}

}

// A difference in columns decides first; rows count only within the same column.
Directions chooseSwipeDirection(const Cell& initial, const Cell& target) {
    const GridPosition way = target.positionInModel - initial.positionInModel;
    if (way.x != 0) return way.x < 0 ? Directions::LEFT : Directions::RIGHT;
    return way.y < 0 ? Directions::DOWN : Directions::UP;
}

void SwitchEffect::show(Cell& startCell, Cell& destinationCell) {
    SoundManager::play(TouchSoundKeys::SWAP);
    if (EntityView* piece = pieceOn(startCell)) {
        piece->setRaised(true);
        goThere(*piece, startCell, destinationCell);
        pulse(*piece, {MAX_SCALE, 1}, Easing::LINEAR);
    }
    if (EntityView* piece = pieceOn(destinationCell)) {
        goThere(*piece, destinationCell, startCell);
        pulse(*piece, {MIN_SCALE, 1}, Easing::IN_OUT_QUAD);
    }
}

void CombineBonusesEffect::show(Cell& startCell, Cell& destinationCell) {
    constexpr float SWOLLEN = 1.9f, COVERED = 0.3f, HALF_TIME = MOVE_TIME / 2;
    EntityView *moving = pieceOn(startCell), *resting = pieceOn(destinationCell);
    if (!moving || !resting) return;
    SoundManager::play(TouchSoundKeys::SWAP);
    goThere(*moving, startCell, destinationCell);
    const bool isCovered = staysOnTop(*destinationCell.entity, *startCell.entity);
    scaleTo((isCovered ? moving : resting)->object(), COVERED, HALF_TIME);
    if (isCovered) {
        // goThere() lowers only the moving piece, so the resting one needs its own sequence for
        // that. It waits while the other shrinks to 0.3, then goes to scale 1 in the second half.
        resting->setRaised(true);
        sequence(resting->object(), {pauseFor(HALF_TIME), scaleTo(resting->object(), 1, HALF_TIME)}).onComplete([resting] {
            resting->setRaised(false);
        });
    } else {
        moving->setRaised(true);
        pulse(*moving, {SWOLLEN, 1}, Easing::LINEAR);
    }
}

void SwitchBackEffect::show(Cell& startCell, Cell& destinationCell) {
    if (EntityView* piece = pieceOn(startCell)) {
        goThereAndBack(*piece, startCell, destinationCell, true);
        pulse(*piece, {MAX_SCALE, 1, MIN_SCALE, 1}, Easing::LINEAR);
    }
    if (EntityView* piece = pieceOn(destinationCell)) {
        goThereAndBack(*piece, destinationCell, startCell, false);
        pulse(*piece, {MIN_SCALE, 1, MAX_SCALE, 1}, Easing::IN_OUT_QUAD);
    }
}

void WrongSwitchEffect::show(Cell& cell, GridPosition direction) {
    constexpr float FORWARD = 0.1f, BACK = -0.04f, STEP_TIME = 0.2f, TILT = 2.5f; // degrees
    constexpr float IN_PLACE = 0.00001f;
    EntityView* view = pieceOn(cell);
    if (!view) return;
    Object& piece = view->object();
    const Vec3 aside = piece.localPosition();
    // Without this, a nudge repeated in the middle of an earlier one would start again from
    // wherever the piece is.
    if (piece.hasTweens() && std::hypot(aside.x, aside.y) > IN_PLACE) { // on its way home: it only hurries
        moveLocalTo(piece, {}, STEP_TIME);
        return;
    }

    const Vec3 home = getViewPosition(cell), towards = toWorld(direction);
    std::vector<Tween> moves;
    // Counted from the cell's place, not from where the piece is: 0.1 forward, 0.04 to the other
    // side, then home, 0.6 s in all.
    for (const float shift : {FORWARD, BACK, 0.0f})
        moves.push_back(moveTo(piece, home + towards * shift, STEP_TIME).ease(Easing::IN_OUT_SINE));
    sequence(piece, std::move(moves)).ease(Easing::LINEAR);

    const Vec3 tilted{0, 0, direction.x > 0 ? TILT : -TILT};
    // Starts one step late, so the piece tilts while it swings back and straightens on the last
    // step. A vertical direction tilts it as the left one does.
    sequence(piece,
             {turnTo(piece, tilted, STEP_TIME).ease(Easing::IN_OUT_SINE), turnTo(piece, {}, STEP_TIME).ease(Easing::IN_OUT_SINE)})
        .ease(Easing::LINEAR)
        .delay(STEP_TIME);
}
