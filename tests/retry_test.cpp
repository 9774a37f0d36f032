#include "board_game.h"

#include <random>

// Whatever is under way then: flights, waves, falls, a reshuffle.
TEST(Retry, InAnyFrameBeginsAWholeAttempt) {
    constexpr std::string_view BOARD = R"(
        V r G y B b R r
        r B y G b V r R
        y r R b H g y B
        b G r y r B g V
        R y b H g r V y
        g b B r y G r b
    )";
    for (unsigned seed = 1; seed <= 12; ++seed) {
        BoardGame game(readLevelText(BOARD), {.seed = seed, .reshuffles = true});
        std::mt19937 random(seed);
        for (int retry = 0; retry < 12; ++retry) {
            for (int frames = 5 + static_cast<int>(random() % 60); frames > 0; --frames) {
                const GridPosition at{static_cast<int>(random() % 7), static_cast<int>(random() % 5)};
                if (frames % 7 == 0) random() % 2 ? game.tap(at) : game.swap(at, at + step(Directions::RIGHT));
                game.frames(1, 1 / 30.f);
            }
            game.controller->restartLevelHandler();
            EXPECT_EQ(game.moves(), 30);
        }
        game.frames(60);
        game.settle();
        EXPECT_TRUE(game.model().isGameFieldStable());
    }
}

TEST(Retry, NothingFallsAnyMoreWhereAnIngredientWasCollected) {
    LevelVO level = readLevelText("1 . .\n. . .\n. . .");
    level.levelTargets = {{1, static_cast<int>(Target::CollectTypes::INGREDIENT_1), 2, 2}};
    BoardGame game(level);
    game.settle();
    game.empty({{0, 1}, {0, 2}});
    game.flow().inGameBoosterUsed();
    const Target& goal = game.model().targets.levelTargets.at(0);
    for (int frame = 0; frame < 600 && goal.currentCount == 0; ++frame) game.frames(1);
    ASSERT_EQ(goal.currentCount, 1);
    game.controller->restartLevelHandler(); // before its piece is used again
    game.settle();
}
