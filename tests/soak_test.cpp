// Every level, played by program to its end again and again.
#include "app/played_level.h"
#include "board/model/board_text.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

int objectsBelow(const std::vector<Object*>& objects) {
    int count = 0;
    for (const Object* object : objects) count += 1 + objectsBelow(object->children());
    return count;
}

void expectWholePieces(const PlayedLevel& level) {
    for (const Cell* cell : level.board().getAllCells())
        if (cell->entity && !isContainBonus(cell) && !isCookie(*cell->entity))
            ASSERT_NE(0, cell->entity->subtype) << "A piece without a colour:\n" << printBoard(level.board());
}

void play(PlayedLevel& level) {
    while (level.end() == PlayedLevel::End::NONE) {
        if (level.isSettled()) ASSERT_TRUE(level.playBestMove()) << "No move on\n" << printBoard(level.board());
        ASSERT_TRUE(level.settle()) << "The board never comes to rest:\n" << printBoard(level.board());
        expectWholePieces(level);
        if (testing::Test::HasFailure()) return;
    }
}

constexpr int LEVELS = 12, SEEDS = 200, SEEDS_AT_ONCE = 25;

class Soak : public testing::TestWithParam<std::tuple<int, int>> {}; // level, first seed

TEST_P(Soak, EveryLevelCanBePlayedToItsEnd) {
    const auto [number, firstSeed] = GetParam();
    const LevelChoice choice = readLevelChoice(std::to_string(number));
    for (int seed = firstSeed; seed < firstSeed + SEEDS_AT_ONCE && !HasFailure(); ++seed) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        PlayedLevel level(choice, seed);
        play(level);
    }
}
INSTANTIATE_TEST_SUITE_P(Levels, Soak,
                         testing::Combine(testing::Range(1, LEVELS + 1), testing::Range(1, SEEDS + 1, SEEDS_AT_ONCE)));

class Retries : public testing::TestWithParam<int> {};

TEST_P(Retries, LeaveNothingBehind) {
    constexpr int ATTEMPTS = 40;
    PlayedLevel level(readLevelChoice(std::to_string(GetParam())));
    std::vector<int> counts;
    for (int attempt = 0; attempt < ATTEMPTS; ++attempt) {
        for (int turn = 0; turn < 3 && level.end() == PlayedLevel::End::NONE; ++turn) {
            level.playBestMove();
            ASSERT_TRUE(level.settle());
        }
        if (level.end() != PlayedLevel::End::NONE) break; // another level follows
        level.retry();
        counts.push_back(objectsBelow(scene::tops()));
    }
    EXPECT_LT(counts.back() - counts[counts.size() / 2], 10) << testing::PrintToString(counts); // pools may still grow a little
}
INSTANTIATE_TEST_SUITE_P(Levels, Retries, testing::Range(1, LEVELS + 1));

}
