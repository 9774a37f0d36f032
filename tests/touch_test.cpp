#include "board_game.h"

namespace {

constexpr GridPosition TAP{}, LEFT{-1, 0}, RIGHT{1, 0}, UP{0, -1}, DOWN{0, 1};

std::unique_ptr<BoardGame> quietBoard() { // no move makes a match
    return play(R"(
        r y b m
        g r y b
        m g r y
        b m g r
    )");
}

struct Moves { // what the player's touches ask of the level
    explicit Moves(BoardGame& game) {
        game.frames(1);
        game.flow().onSwitchEntities.add([this](Cell* from, Cell* to) {
            asked.push_back({from->positionInModel, to ? to->positionInModel - from->positionInModel : TAP});
        });
    }
    std::vector<std::pair<GridPosition, GridPosition>> asked;
};
using Asked = decltype(Moves::asked);

TEST(Touch, AWayOfThirtyPixelsIsATapAndALongerOneASwipe) {
    struct Case {
        Vec2 way;
        GridPosition direction;
    };
    for (const auto& [way, direction] : std::vector<Case>{{{30, 0}, TAP},
                                                          {{31, 0}, RIGHT},
                                                          {{-31, 10}, LEFT},
                                                          {{0, 31}, UP},
                                                          {{3, -31}, DOWN},
                                                          {{25, 25}, UP},
                                                          {{-25, -25}, DOWN}}) {
        auto game = quietBoard();
        Moves moves(*game);
        game->press({1, 1}, way);
        EXPECT_EQ(direction == TAP ? Asked{} : Asked({{{1, 1}, direction}}), moves.asked) << way.x << " " << way.y;
    }
}

TEST(Touch, LeavingTheCellSwipesAtOnceAndAgain) {
    auto game = quietBoard();
    std::vector<GridPosition> swipes;
    game->controller->levelView().cellWasTouched.add([&](Cell& cell, GridPosition direction) {
        EXPECT_EQ(GridPosition(1, 1), cell.positionInModel);
        swipes.push_back(direction);
    });
    game->frames(1);
    const Vec2 inside = game->onScreen({1, 1}), outside = game->onScreen({2, 1});
    pointer::down(0, inside);
    game->frames(1);
    for (const Vec2 to : {outside, inside, outside}) {
        pointer::move(0, to);
        game->frames(1);
    }
    pointer::up(0, outside);
    game->frames(1);
    EXPECT_EQ((std::vector{RIGHT, RIGHT}), swipes);
}

TEST(Touch, APopupOverARestingFingerMovesNothing) {
    auto game = quietBoard();
    Moves moves(*game);
    pointer::down(0, game->onScreen({1, 1}));
    game->frames(2);
    Object& popup = Object::create("Popup"); // opened by another finger
    popup.add<Rect>();
    popup.add<Canvas>();
    popup.add<Sprite>().catchesTouches = true;
    pointer::move(0, game->onScreen({1, 1}) + Vec2{1, 0}); // no finger is quite still
    game->frames(2);
    pointer::up(0, game->onScreen({1, 1}));
    game->frames(2);
    EXPECT_EQ(Asked{}, moves.asked);
}

TEST(Touch, TwoTapsMakeAMove) {
    auto game = quietBoard();
    Moves moves(*game);
    game->tap({0, 0});
    game->tap({2, 2}); // too far: it is selected instead
    game->tap({2, 1});
    EXPECT_EQ((Asked{{{2, 2}, UP}}), moves.asked);
}

TEST(Touch, TheSecondTapFiresASpecialPieceButNoRainbow) {
    auto game = play(R"(
        V y B m
        g R y G
    )");
    Moves moves(*game);
    const std::vector<Cell*> held{&game->cell({2, 0})};
    game->controller->doubleClickLocker().lockCells(held);
    for (const GridPosition cell : {GridPosition{0, 0}, {1, 1}, {2, 0}, {3, 1}}) {
        game->tap(cell);
        game->tap(cell);
    }
    EXPECT_EQ((Asked{{{0, 0}, TAP}, {{3, 1}, TAP}}), moves.asked);
}

TEST(Touch, NothingIsSeenSelectedOnceTheLevelIsWon) {
    auto game = quietBoard();
    game->frames(1);
    game->tap({0, 0});
    const auto isSelected = [&] {
        return std::ranges::any_of(game->cell({0, 0}).view->object().children(),
                                   [](const Object* part) { return part->name() == "SelectionBorder" && part->isActive(); });
    };
    EXPECT_TRUE(isSelected());
    game->controller->win_TEST_ONLY();
    EXPECT_FALSE(isSelected());
}

TEST(Touch, WhatCantMoveIsRefused) {
    auto game = play(R"(
        r'i1 y b _ m
        g    . . y b
        k    m y p g

        -  - - _ -
        -  - - - -/L
        W1 - - - -
    )");
    Moves moves(*game);
    game->flow().stop();
    const std::vector<Cell*> tutorial{&game->cell({2, 2})};
    game->controller->gamefieldLocker().lockCells(tutorial);
    game->swap({0, 0}, {1, 0}); // under ice
    game->swap({1, 0}, {0, 0}); // onto ice
    game->swap({2, 0}, {3, 0}); // onto a hole
    game->swap({4, 1}, {3, 1}); // through a wall
    game->swap({1, 2}, {0, 2}); // onto a box
    game->swap({1, 1}, {2, 1}); // nothing for nothing
    game->swap({2, 2}, {1, 2}); // kept for a tutorial
    game->swap({1, 2}, {2, 2});
    game->controller->fieldClicklHandler().changeClickBlockingState(true);
    game->swap({1, 2}, {1, 1});
    EXPECT_EQ(Asked{}, moves.asked);
    game->controller->fieldClicklHandler().changeClickBlockingState(false);
    game->swap({1, 2}, {1, 1}); // a gap is free
    EXPECT_EQ((Asked{{{1, 2}, UP}}), moves.asked);
}

TEST(Touch, AKeyIsNeverMovedByThePlayer) {
    constexpr const char* BOARD = R"(
        r r k y
        b g r m
        m y b g
    )";
    auto game = play(BOARD);
    game->frames(1);
    game->swap({2, 1}, {2, 0});
    game->swap({2, 0}, {2, 1});
    game->tap({2, 1});
    game->tap({2, 0});
    game->tap({2, 0});
    game->tap({2, 1});
    game->settle();
    EXPECT_BOARD(*game, BOARD);
}

}
