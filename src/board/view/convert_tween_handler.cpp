/*
 * Flies copies of the matched gems to one cell, so that the real pieces can be destroyed
 * meanwhile. startConvertFlying takes a hidden copy for each cell, dresses it as the piece, shows
 * it and starts its glow, stretch and movement together. A copy is free exactly when its object is
 * inactive, so showing it reserves it and hiding it on arrival returns it.
 */
#include "board/view/convert_tween_handler.h"

#include "board/model/cell.h"
#include "board/model/pictures.h"
#include "board/view/cell_view.h"
#include "board/view/entity_view.h"
#include "engine/tween.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float SCALE_ITEMS_TWEEN_TIME = ConvertTweenHandler::FLIGHT_TIME,
                NORMALIZE_TIME = 0.076f; // all of the stretching, and its last part
constexpr float DELAY_BEFORE_MOVE = 0.1f, COMBINE_ITEMS_TIME = 0.3f;
constexpr float GLOW = 0.8f; // when they meet
constexpr float ALONG = 1.2f, ACROSS = 0.6f;
constexpr int FAKE_GEM_SORTING_ORDER = 10;

// Long the way it flies and thin across; as it is on a diagonal.
Vec3 stretchFor(Vec3 way) {
    // The way must not be zero, as it is divided by its length. Flying sideways, (1, 0) gives a
    // scale of 1.2 by 0.6, and upwards, (0, 1) gives 0.6 by 1.2.
    const float length = std::hypot(way.x, way.y), x = way.x / length, y = way.y / length;
    if (std::abs(std::abs(x) - std::abs(y)) < 0.001f) return {1, 1, 1};
    return {std::max(ACROSS, std::abs(ALONG * x + ACROSS * y)), std::max(ACROSS, std::abs(ACROSS * x - ALONG * y)), 1};
}

}

void ConvertTweenHandler::startConvertFlying(const Cell& cellAsTarget, std::span<Cell* const> cellsForConvertation) {
    if (!cellAsTarget.view) return;
    // Made on the first flight, beside the cells under the board's own object, so that the copies
    // go with the board.
    if (fakeGemPool.empty()) createFakeGems(*cellAsTarget.view->object().parent());
    const Vec3 target = getViewPosition(cellAsTarget);
    // Each cell must still hold its piece, with a view, as picture, place and angles are read from
    // them here.
    for (const Cell* cell : cellsForConvertation) {
        const Entity& piece = *cell->entity;
        // Pieces that are not gems fly as the gem of subtype 0.
        const Picture* picture = pictureOfPiece(static_cast<int>(EntityTypes::GEM), isGem(piece) ? piece.subtype : 0);
        const FakeGem* fake = picture ? takeFakeGem() : nullptr;
        // Without a picture or a free copy this cell is left out, and the others still fly.
        if (!fake) continue;
        fake->picture->picture = fake->light->picture = picture;
        Object& gem = fake->picture->object();
        const Vec3 start = piece.viewComponent->object().position();
        gem.setPosition(start);
        gem.setLocalAngles(piece.viewComponent->object().localAngles());
        gem.setActive(true);
        fake->light->colour.a = 0;
        fadeTo(*fake->light, GLOW, SCALE_ITEMS_TWEEN_TIME).ease(Easing::LINEAR);

        // The target's own copy only glows: it has no way to go, and stretchFor can't take a zero
        // one. The others stretch for 0.304 s and return to 1 in the last 0.076 s, which also
        // leaves the copy unscaled for its next use.
        if (cell != &cellAsTarget)
            sequence(gem, {scaleTo(gem, stretchFor(target - start), SCALE_ITEMS_TWEEN_TIME - NORMALIZE_TIME),
                           scaleTo(gem, 1, NORMALIZE_TIME)})
                .ease(Easing::LINEAR);
        // Arrives after 0.1 + 0.3 = 0.4 s, just past FLIGHT_TIME, so the copies still cover the
        // spot when the special piece takes over. The callback refers to the pooled object, which
        // outlasts this loop.
        moveTo(gem, target, COMBINE_ITEMS_TIME).delay(DELAY_BEFORE_MOVE).ease(Easing::IN_SINE).onComplete([&gem] {
            gem.setActive(false);
        });
    }
}

void ConvertTweenHandler::createFakeGems(Object& board) {
    Object& holder = Object::create("FakeGemHolder", &board);
    for (int i = 0; i < MAX_FAKE_GEM_AMOUNT; ++i) {
        Object& gem = Object::create("fakeGem", &holder);
        gem.setActive(false);
        // Both sprites sit on one object, so a single tween moves and scales picture and glow
        // together.
        FakeGem& fake = fakeGemPool.emplace_back(&gem.add<Sprite>(), &gem.add<Sprite>());
        fake.picture->order = fake.light->order = FAKE_GEM_SORTING_ORDER;
        fake.light->additive = true;
    }
}

// The pointer leads into the vector, which is filled once and does not grow afterwards.
const ConvertTweenHandler::FakeGem* ConvertTweenHandler::takeFakeGem() const {
    const auto idle = std::ranges::find_if(fakeGemPool, [](const auto& gem) { return !gem.picture->object().isActiveItself(); });
    return idle == fakeGemPool.end() ? nullptr : &*idle;
}
