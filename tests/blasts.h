// What tests of special pieces ask of the board while it explodes.
#pragma once

#include "board_game.h"

#include <functional>

// An empty cell gives -1, so a test can tell a piece that is gone from one whose window has no hit
// points left.
inline int windowOf(const BoardGame& game, GridPosition position) { // what is left of it
    const Entity* entity = game.cell(position).entity;
    return entity ? getModifierHitPoints(*entity, EntityModifierTypes::WINDOW) : -1;
}

// The condition is asked before each frame, so one that already holds gives 0 seconds. It is asked
// once more at the end and must change nothing.
inline float until(BoardGame& game, const std::function<bool()>& condition) { // returns the seconds that took
    const double begin = engine().clock.time;
    // At 1/60 s a frame, 600 frames end the wait after ten seconds of game time.
    for (int i = 0; i < 600 && !condition(); ++i) game.frames(1);
    EXPECT_TRUE(condition());
    return static_cast<float>(engine().clock.time - begin);
}
inline float untilEmpty(BoardGame& game, GridPosition position) {
    return until(game, [&] { return !game.cell(position).entity; });
}

inline void expectAtRest(BoardGame& game) {
    game.settle();
    EXPECT_EQ(game.model().activeBonusCounter, 0);
    for (const Cell* cell : game.model().getAllCells()) {
        for (const BlockPurpose purpose : {BlockPurpose::FALLING, BlockPurpose::SWITCHING, BlockPurpose::MATCHING})
            EXPECT_FALSE(getBlockStatus(*cell, purpose)) << cell->positionInModel.x << ',' << cell->positionInModel.y;
        EXPECT_FALSE(cell->entity && (cell->entity->isBonusActive() || cell->entity->behaveComponent.isBonusActivated));
    }
}
