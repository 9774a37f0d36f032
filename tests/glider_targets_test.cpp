// Where gliders fly.
#include "board.h"
#include "board/specials/glider_helper.h"

#include <algorithm>
#include <set>

namespace {

using Collect = Target::CollectTypes;
using Remove = Target::RemoveTypes;

struct Goal {
    Goal(Collect collect, bool isDone = false) : type(1), subtype(static_cast<int>(collect)), isDone(isDone) {}
    Goal(Remove remove, bool isDone = false) : type(2), subtype(static_cast<int>(remove)), isDone(isDone) {}
    int type, subtype;
    bool isDone;
};

class Airfield { // a board with one glider on it
public:
    Airfield(std::string_view text, const std::vector<Goal>& goals) : board(text) {
        board.model().targets = {};
        for (const Goal& goal : goals) {
            const int key = static_cast<int>(board.model().targets.levelTargets.size());
            board.model().targets.createTargetByType(goal.type, goal.subtype);
            board.model().targets.levelTargets[key].limitCount = 5;
            board.model().targets.levelTargets[key].currentCount = goal.isDone ? 5 : 0;
        }
        const auto& cells = board.model().getAllCells();
        glider = *std::ranges::find_if(
            cells, [](Cell* cell) { return cell->entity && isCurrentBonus(*cell->entity, BonusTypes::GLIDER); });
    }

    Cell* request(int selectedGoal = 0) {
        const auto found =
            helper.getGliderTargets(*glider, board.model().getNeighborCells(glider->positionInModel), selectedGoal);
        return found.empty() ? nullptr : found.front();
    }
    std::string everyChoice(int selectedGoal = 0) { // as "column,row column,row"
        std::set<GridPosition> choices;
        for (int i = 0; i < 200; ++i)
            if (Cell* target = request(selectedGoal)) {
                choices.insert(target->positionInModel);
                helper.clearReservedCell(*target);
            }
        std::string text;
        for (const auto [x, y] : choices) text += (text.empty() ? "" : " ") + std::to_string(x) + "," + std::to_string(y);
        return text;
    }

    Board board;
    GliderHelper helper{board.model()};
    Cell* glider;
};

}

TEST(GliderTargets, TheGoalDecides) {
    const struct {
        const char* board;
        std::vector<Goal> goals;
        const char* expected;
    } CASES[] = {
        // Gems: the covered ones first, of those the ones with most layers. What the launch strikes is left out.
        {"G r b b r \n r b b r b", {Collect::RED_GEM}, "3,1 4,0"},
        {"G r b b r \n r b b r'c1 b", {Collect::RED_GEM}, "3,1"},
        {"G r b r'i1 r \n r b b r'i2 b", {Collect::RED_GEM}, "3,1"},
        {"G r b r r \n r b b r b \n\n - - - q2 - \n - - - - -", {Collect::RED_GEM}, "3,0"},
        // Special pieces
        {"G r H r V \n r V b B r", {Collect::ROCKET}, "1,1 2,0 4,0"},
        {"G r H r V'i1 \n r V b B r", {Collect::ROCKET}, "2,0 4,0"}, // judged by direction
        {"G r H r V'i1 \n r V b B r", {Collect::BONUS}, "4,0"},
        {"G r H r V \n r V b B r", {Collect::BOMB}, "3,1"},
        // Obstacles with most hit points
        {"G r r . r \n r b r . b \n\n - - - W1 - \n - - - W2 -", {Remove::WOOD_BOX}, "3,1"},
        {"G r r r'i1 r \n r b r b'i2 b", {Remove::ICE}, "3,1"},
        {"G r r r b \n r b r t b", {Remove::TULIP}, "3,1"},
        {"G r r c1 b \n r b r c3 b", {Collect::COOCKIE}, "3,1"},
        {"G r r . . \n r b r . . \n\n - - - A8 a \n - - - a a", {Collect::CANDLE}, "3,0 3,1 4,0 4,1"},
        {"G r r b b \n r b r b b \n\n - - - S12+q1 - \n - - - q2 -", {Remove::HIDDEN_STATUE}, "3,1"},
        // Ingredients move when what is below them goes; one that is held is freed; one on the ground waits for its portal.
        {"G r r 1 b \n r b r b b \n b r r b b", {Collect::INGREDIENT_1}, "3,1"},
        {"G r r 1'c1 1 \n r b r b b", {Collect::INGREDIENT_1}, "3,0"},
        {"G r b b g \n r b r 1 b \n\n - - - - Oa \n - - - Ia -", {Collect::INGREDIENT_1}, "4,0"},
        // The selected goal first, the other one when that has nothing to offer, a third one never
        {"G r b b p \n r b b r g", {Collect::PINK_GEM, Collect::GREEN_GEM}, "4,0"},
        {"G r b b y \n r b b r g", {Collect::PINK_GEM, Collect::GREEN_GEM}, "4,1"},
        {"G r b b p \n r b b r g", {{Collect::PINK_GEM, true}, Collect::GREEN_GEM}, "4,1"},
        {"G r b b'c1 p \n r b b r b", {{Collect::GREEN_GEM}, {Collect::GREEN_GEM}, {Collect::PINK_GEM}}, "3,0"},
        {"G r b b'c1 p \n r b . r b \n\n - - - - - \n - - P4 - -", {Remove::PIE}, "3,0"}, // pies are for matches
    };
    for (const auto& [board, goals, expected] : CASES) EXPECT_EQ(Airfield(board, goals).everyChoice(), expected) << board;
    EXPECT_EQ(Airfield("G r b b p \n r b b r g", {Collect::PINK_GEM, Collect::GREEN_GEM}).everyChoice(1), "4,1");
}

// Without a goal to serve: each flight takes what is worth most, until only plain pieces are left.
TEST(GliderTargets, ObstaclesComeInTheirOrder) {
    Airfield field(R"(
        G r r r r'i1 b'w1 b'c1
        r r r r b   c2    H
        b . . . . .   r
        b . . b . .   1

        - - - -  -  -   -
        - - - -  -  -   -
        - - - s  W1 Cr1 -
        w1 - - - -  -   -
    )",
                   {});
    std::string order;
    for (int i = 0; i < 9; ++i) {
        const Cell* target = field.request();
        ASSERT_TRUE(target);
        order += std::to_string(target->positionInModel.x) + "," + std::to_string(target->positionInModel.y) + " ";
    }
    EXPECT_EQ(order, "0,3 6,0 5,0 4,0 4,2 5,2 5,1 6,1 3,3 ");
}

TEST(GliderTargets, WhatTheLaunchShakesIsNoTarget) { // two steps away, wallpaper and windows only
    EXPECT_EQ(Airfield("G b r'w1 b r'w1", {Collect::RED_GEM}).everyChoice(), "4,0");
    EXPECT_EQ(Airfield("G b r'c1 b r", {Collect::RED_GEM}).everyChoice(), "2,0");
    EXPECT_EQ(Airfield("G b . \n\n - - -", {Collect::RED_GEM}).everyChoice(), "");
}
