#include "board_game.h"

#include "board/view/cell_view.h"
#include "board/view/entity_view.h"

#include <array>
#include <random>

namespace {

// Swaps and blasts anywhere at any moment, on boards with everything that stands in a fall's way.
constexpr const char* BOARDS[] = {R"(
    . . . . . . . .
    . . . . . . . .
    . . . . . . . .
    . . . . . . . .
    . . . . . . . .
    . . . . . . . .
    . . . . . . . .
    . . . . . . . .
)",
                                  R"(
    . . .      . . . _ .
    . . r'c1   . . . . .
    . _ .      . . . . .
    . . .      . k . . .
    . . y'i2   . . . . .
    . . .      _ _ . . .
    . . b'w1   . . . . .
    . . .      . . . . .

    - - - -   - -  -  -
    - - - -   - Ia -  -
    - - - s   - -  -  -
    - - - W2  - -  -  -
    - - - -/D - -  -  -
    - - - -   - Oa -  -
    - - - -/L - -  q1 -
    - - - -   - -  q1 -
)",
                                  R"(
    .    1    .   . . k  .  .
    .    r'i1 .   . . .  .  .
    .    .    .   . . .  .  .
    .    t'w1 c3  . . .  .  .
    .    .    .   . . +5 .  .
    .    .    .   . . .  *  .
    .    .    .   . . .  .  .
    .    .    2   . . .  .  .

    D    D    D   D D D  D  D
    -    -    -   - - -  -  -
    -    Br2  -   - H -  -  By1
    -    -    -   w1 - -  -  -
    -    Cy2  -   - - K1 Ia -
    P4   -    A8  a - -  -  -
    -    -    a   a t1 -  -  S12+q1
    -    E    -   -/U - q2 Oa q2
)"};

class WildPlay : public testing::TestWithParam<std::tuple<int, int>> {};

TEST_P(WildPlay, ComesToRestWithEveryPieceInItsPlace) {
    const auto [board, seed] = GetParam();
    LevelVO level = readLevelText(BOARDS[board]);
    level.countOfMoves = 10'000;
    BoardGame game(level, {.seed = static_cast<std::uint64_t>(seed), .reshuffles = true});
    std::mt19937 random(seed);
    const auto any = [&](int end) { return static_cast<int>(random() % end); };
    for (int touches = 0; touches < 150; ++touches) {
        const GridPosition from{any(8), any(8)};
        if (game.model().getCell(from)) game.swap(from, from + step(static_cast<Directions>(any(4))));
        const GridPosition hit{any(8), any(8)};
        if (Cell* cell = game.model().getCell(hit); cell && any(3) == 0) // as a blast does
            cell->tryToDamage(static_cast<GemColors>(any(8)), static_cast<EntityExplosionTypes>(any(22)), any(2));
        game.frames(any(25), std::array{1 / 60.f, 1 / 30.f, 1 / 20.f}[any(3)]);
        if (any(40) == 0) game.controller->restartLevelHandler();
    }
    game.settle();
    game.frames(60); // landings end after the turn
    for (const Cell* cell : game.model().getAllCells()) {
        if (!cell->entity) continue;
        EXPECT_TRUE(cell->entity->subtype || isCookie(*cell->entity)) << game.board();
        const EntityView* view = viewOf(*cell->entity);
        ASSERT_TRUE(view);
        EXPECT_EQ(&cell->view->object(), view->object().parent());
        EXPECT_NEAR(0, std::abs(view->object().localPosition().x) + std::abs(view->object().localPosition().y), 1e-4);
        EXPECT_EQ(Vec3(1, 1, 1), view->object().localScale());
        EXPECT_EQ(Vec3(), view->object().localAngles());
        EXPECT_EQ(EntityView::SORTING_ORDER, view->getViewTransform().find<Sprite>()->order);
        EXPECT_EQ(1, view->get<Fade>()->alpha);
        EXPECT_FALSE(view->isInAnimatorState("Initial State")) << "a piece can't be seen";
    }
}

INSTANTIATE_TEST_SUITE_P(Seeds, WildPlay, testing::Combine(testing::Range(0, 3), testing::Range(1, 9)));

}
