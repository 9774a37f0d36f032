/*
 * Remembers one piece together with its cell from take until letGo, and moves the piece by the
 * finger's way in between. Before lean or letGo moves it, isStillHeld checks that the piece still
 * belongs to that cell and that no tween runs on its object.
 */
#include "board/view/held_piece.h"

#include "board/model/cell.h"
#include "board/view/cell_view.h"
#include "board/view/entity_view.h"
#include "engine/tween.h"

#include <algorithm>

namespace {
constexpr float HELD_SCALE = 1.08f, FARTHEST = 0.3f;    // of a cell
constexpr float GROW_TIME = 0.05f, RETURN_TIME = 0.18f; // seconds
}

void HeldPiece::take(Cell& under) {
    letGo();
    if (!under.view || !under.entity || !under.entity->viewComponent) return;
    cell = &under;
    piece = viewOf(*under.entity);
    // This has to be set before rocking stops, since the end handler in HintSwitchEffect::rock
    // reads it to decide whether the hint goes on.
    piece->isHeld = true;
    piece->rocking.stop();
    scaleTo(piece->getViewTransform(), HELD_SCALE, GROW_TIME);
}

bool HeldPiece::isStillHeld() const {
    return cell && piece && cell->entity && viewOf(*cell->entity) == piece.get() && !piece->object().hasTweens();
}

void HeldPiece::lean(Vec3 way) {
    if (!isStillHeld()) return letGo();
    const float farthest = FARTHEST * getViewSize(*cell);
    Vec3 shift;
    // Only the longer axis counts, and equal ones go to y. In a cell of size 1 a way of (0.5, 0.2)
    // becomes a shift of (0.3, 0).
    if (std::abs(way.x) > std::abs(way.y))
        shift.x = std::clamp(way.x, -farthest, farthest);
    else
        shift.y = std::clamp(way.y, -farthest, farthest);
    piece->object().setPosition(getViewPosition(*cell) + shift);
    piece->setRaised(true);
}

void HeldPiece::letGo() {
    if (piece) {
        EntityView& view = *piece;
        view.isHeld = false;
        scaleTo(view.getViewTransform(), 1, RETURN_TIME).ease(Easing::OUT_BACK);
        // A piece that is being switched stays raised here unless it springs home; other pieces
        // are lowered at once or when they arrive.
        const bool isSwapped = cell && getBlockStatus(*cell, BlockPurpose::SWITCHING);
        if (isStillHeld() && view.object().localPosition() != Vec3{})
            moveLocalTo(view.object(), {}, RETURN_TIME).ease(Easing::OUT_BACK).onEnd([&view] { view.setRaised(false); });
        else if (!isSwapped)
            view.setRaised(false);
    }
    cell = nullptr;
    piece = nullptr;
}
