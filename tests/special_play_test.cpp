#include "blasts.h"

#include "board/view/cell_view.h"
#include "board/view/entity_view.h"

#include <random>

namespace {

constexpr int SIZE = 8;

constexpr std::string_view OBSTACLES = R"(
    ? 1    ? ? ? k ? ?
    ? r'i1 ? ? ? ? ? ?
    ? .    ? ? ? . ? .
    ? t'w1 ? . ? ? ? ?
    ? .    ? ? ? . ? ?
    . ?    . . ? ? ? ?
    ? ?    . . ? ? ? ?
    ? ?    2 ? ? ? ? ?

    D    D    D   D D D  D  D
    -    -    -   - - -  -  -
    -    Br2  -   - H -  -  By1
    -    -    -   w1 - -  -  -
    -    Cy2  -   - - K1 Ia -
    P4   -    A8  a - -  -  -
    -    -    a   a t1 -  -  S12+q1
    -    E    -   -/U - q2 Oa q2
)";

// Half of the board special pieces, between obstacles, covers, walls and holes.
class WildBoard {
public:
    explicit WildBoard(int seed) : random(seed) { any(4) ? fillByChance() : fillBetweenObstacles(); }
    int any(int end) { return static_cast<int>(random() % end); }

    std::string text;

private:
    void fillBetweenObstacles() {
        for (const char c : OBSTACLES) c == '?' ? text += any(2) ? "." : oneOf({"V", "H", "G", "B", "R"}) : text += c;
    }
    void fillByChance() {
        std::string pieces, cells;
        for (int row = 0; row < SIZE; ++row) {
            for (int column = 0; column < SIZE; ++column) {
                const std::string cell =
                    any(6) ? "-" : oneOf({"s", "W1", "W2", "w2", "t2", "q2", "q1+w1", "Br1", "By2", "Cy1", "K1"});
                const bool isFilled = !std::strchr("sWwBCK", cell[0]);
                pieces += !any(30) ? "_ " : (isFilled ? piece() : ".") + " ";
                cells += (pieces[pieces.size() - 2] == '_' ? "_" : cell + wall()) + " ";
            }
            pieces += "\n", cells += "\n";
        }
        text = pieces + "\n" + cells;
    }
    std::string oneOf(std::initializer_list<std::string> some) { return some.begin()[any(static_cast<int>(some.size()))]; }
    std::string piece() {
        const std::string one = any(2)    ? oneOf({"V", "H", "G", "B", "R"})
                                : any(10) ? "."
                                          : oneOf({"c1", "c3", "+5", "1", "k", "r", "*"});
        return one == "." || any(8) ? one : one + oneOf({"'i1", "'c1", "'w1", "'i2", "'i1c1"});
    }
    std::string wall() { return any(8) ? "" : "/" + oneOf({"L", "R", "U", "D", "LU", "RD"}); }

    std::mt19937 random;
};

// Each piece is seen once, whole and on its cell, and no other is.
void expectSeenAsItIs(const BoardGame& game) {
    constexpr float NEAR = 0.01f, HOP = 0.25f; // a resting piece may hop
    for (const Cell* cell : game.model().getAllCells()) {
        SCOPED_TRACE(cell->view->object().name());
        std::vector<Object*> seen;
        for (Object* child : cell->view->object().children())
            if (child->get<EntityView>()) seen.push_back(child);
        ASSERT_EQ(seen.size(), cell->entity ? 1 : 0);
        if (seen.empty()) continue;
        const Sprite& picture = *seen[0]->find<Sprite>();
        EXPECT_EQ(cell->entity->viewComponent, seen[0]->get<EntityView>());
        EXPECT_LT(std::hypot(seen[0]->localPosition().x, seen[0]->localPosition().y), NEAR);
        EXPECT_NEAR(seen[0]->get<EntityView>()->getViewTransform().localScale().x, 1, HOP);
        EXPECT_EQ(picture.colour.a, 1);
        EXPECT_EQ(picture.filled, 1);
        EXPECT_EQ(picture.order, EntityView::SORTING_ORDER);
        EXPECT_EQ(picture.layer, Layer::DEFAULT);
    }
}

class SpecialPlay : public testing::TestWithParam<int> {};

// --gtest_random_seed=N plays other boards.
TEST_P(SpecialPlay, ComesToRestWithNothingLeftArmed) {
    const int seed = GetParam() + 1000 * GTEST_FLAG_GET(random_seed);
    WildBoard board(seed);
    SCOPED_TRACE("seed " + std::to_string(seed) + "\n" + board.text);
    LevelVO level = readLevelText(board.text);
    level.countOfMoves = 10'000;
    BoardGame game(level, {.seed = static_cast<std::uint64_t>(seed), .reshuffles = true});
    game.frames(1);
    for (int touches = 0; touches < 40; ++touches) {
        const GridPosition at{board.any(SIZE), board.any(SIZE)};
        if (game.model().getCell(at)) {
            if (board.any(3) == 0)
                game.tap(at), game.tap(at);
            else
                game.swap(at, at + step(static_cast<Directions>(board.any(4))));
        }
        if (Cell* struck = game.model().getCell(board.any(SIZE), board.any(SIZE)); struck && board.any(10) == 0) { // by a booster
            struck->tryToDamage(GemColors::NONE, EntityExplosionTypes::BOMB, false);
            game.flow().inGameBoosterUsed();
        }
        if (board.any(5))
            game.frames(board.any(20), board.any(2) ? 1 / 30.f : 1 / 60.f);
        else
            game.settle(board.any(10) ? 1 / 30.f : 0.3f);
        if (board.any(100) == 0) game.controller->restartLevelHandler();
    }
    game.settle(1 / 30.f);
    game.frames(30);
    expectAtRest(game);
    expectSeenAsItIs(game);
    for (const Cell* cell : game.model().getAllCells())
        EXPECT_TRUE(!cell->entity || (cell->entity->type && cell->entity->doubleBonusType == DoubleBonusTypes::NONE))
            << game.board();
}

INSTANTIATE_TEST_SUITE_P(Boards, SpecialPlay, testing::Range(0, 100));

}
