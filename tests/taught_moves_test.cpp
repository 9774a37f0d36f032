// The first levels teach by fixed moves: their boards hold what those need, whatever falls in from above.
#include "app/played_level.h"
#include "board/model/board_text.h"
#include "board/model/level_model.h"

#include <gtest/gtest.h>

namespace {

struct Move {
    GridPosition from, to; // the same: a tap
    BonusTypes made = BonusTypes::NONE;
    GridPosition comesToRest{}; // where the new piece lies when the board has settled
};
struct Lesson {
    int level;
    std::vector<Move> moves;
};

const Lesson LESSONS[] = {
    {1, {{{5, 1}, {5, 2}}, {{4, 4}, {5, 4}}}},
    {3,
     {{{7, 2}, {8, 2}, BonusTypes::ROCKET_H, {8, 3}},
      {{8, 3}, {7, 3}},
      {{4, 7}, {4, 6}, BonusTypes::ROCKET_V, {4, 6}},
      {{4, 6}, {4, 6}}}},
    {4, {{{5, 2}, {5, 3}, BonusTypes::BOMB, {5, 5}}, {{5, 5}, {5, 5}}}},
    {5,
     {{{8, 1}, {9, 1}, BonusTypes::GLIDER, {9, 1}},
      {{9, 1}, {9, 1}},
      {{9, 3}, {9, 4}, BonusTypes::GLIDER, {9, 5}},
      {{9, 5}, {9, 4}}}},
    {6, {{{5, 2}, {5, 3}, BonusTypes::RAINBOW, {5, 3}}, {{5, 3}, {5, 4}}}},
    {7, {{{5, 1}, {5, 0}}}},
    {9, {{{3, 3}, {2, 3}, BonusTypes::ROCKET_H, {2, 4}}}},
    {10, {{{5, 2}, {5, 3}}}},
    {11, {{{4, 6}, {5, 6}}}},
};

class TaughtMoves : public testing::TestWithParam<Lesson> {};

TEST_P(TaughtMoves, WorkOnEveryBoardOfTheLevel) {
    const LevelChoice choice = readLevelChoice(std::to_string(GetParam().level));
    for (int seed = 1; seed <= 60; ++seed) {
        PlayedLevel level(choice, seed);
        for (const Move& move : GetParam().moves) {
            SCOPED_TRACE("seed " + std::to_string(seed) + ", from " + testing::PrintToString(move.from) + "\n" +
                         printBoard(level.board()));
            const int moves = level.moves();
            if (move.from == move.to) {
                level.tap(move.from);
                level.tap(move.from);
            } else
                level.swap(move.from, move.to);
            ASSERT_TRUE(level.settle());
            if (level.end() == PlayedLevel::End::WIN) break; // what fell in has reached the goals
            ASSERT_EQ(moves - 1, level.moves());
            if (move.made == BonusTypes::NONE) continue;
            const Cell* cell = level.board().getCell(move.comesToRest);
            ASSERT_TRUE(isContainBonus(cell)) << printBoard(level.board());
            ASSERT_EQ(move.made, cell->entity->bonusType());
        }
    }
}
INSTANTIATE_TEST_SUITE_P(Levels, TaughtMoves, testing::ValuesIn(LESSONS),
                         [](const auto& lesson) { return "Level" + std::to_string(lesson.param.level); });

}
