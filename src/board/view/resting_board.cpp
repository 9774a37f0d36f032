/*
 * Livens up an idle board with two timers that update() counts down: one starts a band of light
 * across the gems, the other makes a random gem hop. watch() has to come first, since update()
 * does nothing without a board. Whether the board rests is asked only when a timer has run out,
 * and a refusal just makes the next wait shorter. A gloss once begun goes on frame by frame, with
 * glossed as its position, until it has left the board.
 */
#include "board/view/resting_board.h"

#include "board/model/level_model.h"
#include "board/view/entity_view.h"
#include "engine/services.h"
#include "engine/tween.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float GLOSS_EVERY = 4, HOP_EVERY = 3, TRY_AGAIN = 0.8f; // seconds
constexpr float GLOSS_SPEED = 20, GLOSS_WIDTH = 3;                // cells, from the upper left to the lower right
constexpr float GLOSS_STRENGTH = 0.4f;

// isContainGem comes first because the later tests dereference cell.entity. Callers rely on a true
// result to use the entity and its view unchecked.
bool isPlainGem(const Cell& cell) {
    return isContainGem(&cell) && cell.entity->viewComponent && !isHaveAnyModifier(*cell.entity) && !isBlockByCellModifier(cell);
}

void hop(Object& picture) {
    struct Step {
        float height, time;
        Vec3 scale;
    };
    // It crouches by 0.02, leaps to 0.13, lands squashed and straightens up, in 0.47 s altogether.
    constexpr Step STEPS[] = {{-0.02f, 0.1f, {1.07f, 0.92f, 1}},
                              {0.13f, 0.13f, {0.96f, 1.06f, 1}},
                              {0, 0.12f, {1.06f, 0.94f, 1}},
                              {0, 0.12f, {1, 1, 1}}};
    std::vector<Tween> moves, scales;
    for (const auto& [height, time, scale] : STEPS) {
        moves.push_back(moveLocalTo(picture, {0, height}, time).ease(Easing::IN_OUT_SINE));
        scales.push_back(scaleTo(picture, scale, time).ease(Easing::IN_OUT_SINE));
    }
    sequence(picture, std::move(moves)).ease(Easing::LINEAR).onEnd([&picture] { picture.setLocalPosition({}); });
    sequence(picture, std::move(scales)).ease(Easing::LINEAR);
}

}

void RestingBoard::watch(LevelModel& watched) {
    board = &watched;
    timeToGloss = GLOSS_EVERY / 2, timeToHop = HOP_EVERY / 2;
}

void RestingBoard::update(float dt) {
    if (!board) return;
    if (glossed > 0) gloss(dt);
    timeToGloss -= dt;
    timeToHop -= dt;
    if (timeToGloss > 0 && timeToHop > 0) return;

    const bool rests = isAtRest();
    if (timeToGloss <= 0) {
        timeToGloss = rests ? GLOSS_EVERY : TRY_AGAIN;
        if (rests) gloss(dt);
    }
    if (timeToHop <= 0) {
        const bool hops = rests && !isTeaching();
        timeToHop = hops ? HOP_EVERY : TRY_AGAIN;
        if (hops) hopSomewhere();
    }
}

void RestingBoard::gloss(float dt) {
    glossed += GLOSS_SPEED * dt;
    const auto [columns, rows] = board->levelSize;
    const bool isOver = glossed > static_cast<float>(columns + rows) + GLOSS_WIDTH;
    if (isOver) glossed = 0;
    for (const Cell* cell : board->getAllCells()) {
        if (!cell->entity || !cell->entity->viewComponent) continue;
        // A cell with x + y = 5 lights up once glossed passes 5, is brightest at 6.5 with 0.4 and
        // is dark again at 8.
        const float behind = (glossed - static_cast<float>(cell->positionInModel.x + cell->positionInModel.y)) / GLOSS_WIDTH;
        const bool isLit = !isOver && behind > 0 && behind < 1 && isPlainGem(*cell);
        // Other pieces get 0 as well, and so does everything in the last pass: a gem that stops
        // being plain in mid-gloss doesn't stay lit.
        viewOf(*cell->entity)->shine(isLit ? GLOSS_STRENGTH * (1 - std::abs(2 * behind - 1)) : 0);
    }
}

void RestingBoard::hopSomewhere() const {
    std::vector<Object*> gems;
    for (const Cell* cell : board->getAllCells()) {
        if (!isPlainGem(*cell)) continue;
        Object& picture = viewOf(*cell->entity)->getViewTransform();
        if (picture.localScale() == Vec3{1, 1, 1}) gems.push_back(&picture); // one under a finger has grown
    }
    if (!gems.empty()) hop(*gems[engine().effectsRandom.whole(0, static_cast<int>(gems.size()))]);
}
