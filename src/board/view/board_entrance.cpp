/*
 * Animates a board's arrival from one clock: begin gathers the Fade of each piece that has a view,
 * update advances the time, and show works out size, drop and alpha afresh from it. begin enables
 * the component, and update disables it after 0.4 s, once the final state has been shown.
 */
#include "board/view/board_entrance.h"

#include "board/model/level_model.h"
#include "board/view/entity_view.h"
#include "engine/drawing.h"
#include "engine/tween.h"

#include <algorithm>

namespace {

constexpr float WHOLE_TIME = 0.4f, BETWEEN_COLUMNS = 0.03f; // seconds
constexpr float SMALL = 0.92f, LARGE = 1.02f, TIME_TO_GROW = 0.18f, TIME_TO_SHRINK = 0.12f;
constexpr float DROP_HEIGHT = 1.6f; // cells
constexpr float PIECE_TO_BE_SEEN = 0.04f;

float share(float time, float whole) { return std::clamp(time / whole, 0.f, 1.f); }

// Grows from 0.92 to 1.02 by 0.18 s and settles at 1 by 0.30 s; share's clamp holds it there
// afterwards.
float frameSize(float time) {
    if (time < TIME_TO_GROW) return SMALL + (LARGE - SMALL) * eased(Easing::OUT_SINE, share(time, TIME_TO_GROW));
    return LARGE + (1 - LARGE) * eased(Easing::IN_OUT_SINE, share(time - TIME_TO_GROW, TIME_TO_SHRINK));
}

}

void BoardEntrance::begin(const LevelModel& board) {
    time = 0;
    // What the last column's late start leaves over: with 9 columns it begins at 0.24 s, so each
    // piece drops for 0.16 s and all are down by 0.4 s.
    dropTime = WHOLE_TIME - BETWEEN_COLUMNS * static_cast<float>(board.levelSize.x - 1);
    drops.clear();
    for (const Cell* cell : board.getAllCells())
        if (cell->entity && cell->entity->viewComponent)
            drops.push_back({cell->entity->viewComponent->object().get<Fade>(),
                             BETWEEN_COLUMNS * static_cast<float>(cell->positionInModel.x)});
    setEnabled(true);
    // Shown at once, or the pieces would be seen in their places before the first update.
    show();
}

void BoardEntrance::update(float dt) {
    time += dt;
    show();
    if (time >= WHOLE_TIME) setEnabled(false);
}

void BoardEntrance::show() {
    get<Fade>()->size = frameSize(time); // never half clear: statues under their tiles would shine through
    for (const auto& [piece, begin] : drops) {
        if (!piece) continue;
        // Negative until the piece's column has its turn; the clamp makes that 0, so the piece
        // waits at full height and fully clear.
        const float fallen = share(time - begin, dropTime);
        piece->shift.y = DROP_HEIGHT * (1 - eased(Easing::OUT_BACK, fallen));
        piece->alpha = share(time - begin, PIECE_TO_BE_SEEN);
    }
}
