// Where the board stands on the screen, and its outline.
#include "board.h"

#include "app/registration.h"
#include "board/level_guests.h"
#include "board/view/cell_view.h"
#include "board/view/level_view.h"
#include "engine/drawing.h"
#include "engine/screen.h"

#include <map>

namespace {

struct Panel : Component, ISidePanel {
    bool isOnLeft = false;
    bool isLeft() const override { return isOnLeft; }
    // The width set by a case reaches sizeInPixels only through this call, so a panel has to be
    // asked before it is measured.
    void setPanelAnchPositionAndView() override { sizeInPixels = width; }
    float width = 0;
};

// The first emptyColumns and emptyRows become holes, the rest are cells without a piece:
// withHoles(3, 2, 1, 0) gives two rows of "_ . . ".
std::string withHoles(int columns, int rows, int emptyColumns, int emptyRows) {
    std::string board;
    for (int y = 0; y < rows; ++y, board += '\n')
        for (int x = 0; x < columns; ++x) board += x < emptyColumns || y < emptyRows ? "_ " : ". ";
    return board;
}

TEST(BoardFitting, StandsBetweenThePanels) {
    // Up to its limit of 1.05 the scale is the width between the panels over the screen's height:
    // (2048 - 400 - 300) / 1536 = 0.8776. There, x is half the difference of the panels, with ten
    // units to that height: 50 / 1536 * 10 = 0.3255. An empty top row lifts the board by half a
    // cell, 0.5 * 0.8125 = 0.40625.
    const struct {
        const char* what;
        Vec2 screen;
        float left, right;
        int emptyColumns, emptyRows;
        float scale;
        Vec2 position;
    } cases[] = {
        {"shrinks to fit", {2048, 1536}, 400, 300, 0, 0, 0.8776f, {0.3255f, 0}},
        {"leans to the wider panel on a wide screen", {1920, 1080}, 400, 300, 0, 0, 1.05f, {0.2277f, 0}},
        {"centres the columns that exist", {2048, 1536}, 400, 400, 2, 0, 0.8125f, {-1, 0}},
        {"centres the rows that exist", {2048, 1536}, 400, 400, 0, 1, 0.8125f, {0, 0.40625f}},
        {"one panel without a width", {1920, 1080}, 300, 0, 0, 0, 1.05f, {1.1276f, 0}},
        {"no room at all", {1000, 1000}, 4000, 4000, 0, 0, 1.05f, {0, 0}},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        Board board(withHoles(9, 9, one.emptyColumns, one.emptyRows));
        registerGame();
        engine().device.screen = one.screen;
        Object& ui = Object::create("UI");
        for (const bool isLeft : {false, true}) {
            Object& place = Object::create("Panel", &ui);
            place.setActive(false); // as before the level begins
            auto& panel = place.add<Panel>();
            panel.isOnLeft = isLeft;
            panel.width = isLeft ? one.left : one.right;
        }
        // Scale and place are read without a frame in between, so the screen and the panels must
        // be set up before the view is made.
        const LevelView view(board.model());
        EXPECT_NEAR(one.scale, view.getView().localScale().x, 1e-4);
        EXPECT_NEAR(one.position.x, view.getView().position().x, 1e-4);
        EXPECT_NEAR(one.position.y, view.getView().position().y, 1e-4);
    }
}

TEST(BoardFitting, FollowsTheWindow) {
    Board board(withHoles(9, 9, 0, 0));
    registerGame();
    Camera& camera = Object::create("Main Camera").add<Camera>();
    engine().device.screen = {2048, 1536};
    const LevelView view(board.model());
    take({Input::Kind::SIZE, 0, {900, 1200}}); // which is used up to a square
    const auto column = [&](int x) { return camera.toScreen(getViewPosition(*board.model().getCell({x, 4}))).x; };
    // Column 4 is the middle one of nine and stands at 900 / 2 = 450.
    EXPECT_NEAR(450, column(4), 1e-2);
    EXPECT_NEAR(90, column(5) - column(4), 1e-2); // room for ten columns
}

TEST(BoardFitting, OutlinesEveryOpenSideAndCorner) {
    // Each open side has one line and two end pieces, so flat, outer and inner together make twice
    // the lines. The full board has 4 * 9 = 36 sides; its four corners take 8 of the 72 ends and
    // leave 64 flat.
    const struct {
        std::string board;
        int lines, flat, outer, inner;
    } cases[] = {
        {"_ _ _\n_ . _\n_ _ _", 4, 0, 8, 0},
        {withHoles(9, 9, 0, 0), 36, 64, 8, 0},
        {". . . _ .\n. . _ _ .\n. . . . .\n_ _ . . _\n. _ . . .", 32, 24, 28, 12},
    };
    for (const auto& one : cases) {
        Board board(one.board);
        registerGame();
        const LevelView view(board.model());
        std::map<std::string, int> pieces;
        for (const Sprite* sprite : view.getView().findAll<Sprite>())
            if (sprite->picture) ++pieces[sprite->picture->name];
        EXPECT_EQ(one.lines, pieces["line"]) << one.board;
        EXPECT_EQ(one.flat, pieces["flat"]) << one.board;
        EXPECT_EQ(one.outer, pieces["outer"]) << one.board;
        EXPECT_EQ(one.inner, pieces["inner"]) << one.board;
    }
}

TEST(BoardFitting, LeavesTheArrowsOfExitsOnTheScreen) {
    Board board(withHoles(9, 9, 0, 0));
    registerGame();
    engine().device.screen = {2400, 1080}; // as large as a board gets
    LevelView view(board.model());
    view.changeGameRootState(true);
    view.placeIngredientArrow({4, 8});
    // The arrow is the newest child, so it has to be taken right after it was placed.
    const Sprite* arrow = view.getView().children().back()->find<Sprite>();
    for (int frame = 0; frame < 50; ++frame) { // one beckoning
        board.app.step(1 / 30.f);
        // Its lower edge is checked against the screen's, 5 units below the middle of a view ten
        // units high.
        EXPECT_GT(arrow->bounds().centre.y - arrow->bounds().size.y / 2, -5);
    }
}

}
