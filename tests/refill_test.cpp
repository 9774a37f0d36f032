#include "board_game.h"

#include "board/matching/match_searcher.h"
#include "board/refill/decision_maker.h"

namespace {

LevelVO emptyLevel(int columns, int rows, int colorLimit = 5) {
    std::string text;
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) text += ". ";
        text += '\n';
    }
    LevelVO level = readLevelText(text);
    level.colorLimit = colorLimit;
    return level;
}

}

TEST(Refill, TheFirstBoardIsWorthItsBudget) {
    const LevelVO level = emptyLevel(6, 5);
    for (std::uint64_t seed = 1; seed <= 50; ++seed) {
        BoardGame game(level, {.seed = seed});
        const GFF_BaseMoveData& record = game.controller->levelHistory->getCurrentTurnFieldFillData();
        EXPECT_EQ(record.fullFieldWorth, 9);
        EXPECT_EQ(record.startMoveWorthOfField, 0);
        EXPECT_EQ(record.endMoveWorthOfField, 9);
        EXPECT_EQ(record.combinationsByMove.size(), 3);
        MatchSearcher searcher;
        searcher.initialize(game.controller);
        const auto& moves = searcher.findAllPossiblesCombinationsOnField(false);
        EXPECT_TRUE(moves.size() == 2 || moves.size() == 3) << moves.size() << "\n" << game.board();
        for (const Combination& move : moves) EXPECT_EQ(move.type, BonusTypes::SIMPLE);
        const std::string before = game.board();
        game.frames(120);
        EXPECT_EQ(game.board(), before);
    }
}

TEST(Refill, ABoardWithoutAMoveIsDealtAnew) {
    auto game = play(R"(
        r y b m g
        b m g r y
        g r y b m
        y b m g r
    )",
                     {.reshuffles = true});
    game->settle();
    EXPECT_BOARD(*game, R"(
        r b r m m
        m r m y y
        y r b g g
        g y g b b
    )");
}
