// Levels from all of the game, played by program to their end again and again, also as others might have made them.
#include "app/played_level.h"
#include "board/model/board_text.h"
#include "board/model/level_file.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <fstream>
#include <random>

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

constexpr int LEVELS = 360, EACH = 24, SEEDS = 50, SEEDS_AT_ONCE = 25;

class Soak : public testing::TestWithParam<std::tuple<int, int>> {}; // level, first seed

TEST_P(Soak, LevelsCanBePlayedToTheirEnd) {
    const auto [number, firstSeed] = GetParam();
    const LevelChoice choice = readLevelChoice(std::to_string(number));
    for (int seed = firstSeed; seed < firstSeed + SEEDS_AT_ONCE && !HasFailure(); ++seed) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        PlayedLevel level(choice, seed);
        play(level);
    }
}
INSTANTIATE_TEST_SUITE_P(Levels, Soak,
                         testing::Combine(testing::Range(1, LEVELS + 1, EACH), testing::Range(1, SEEDS + 1, SEEDS_AT_ONCE)));

// New pieces come in round corners, under shut columns and beside portals there, and a rocket lies under a basket.
class Corners : public testing::TestWithParam<std::pair<const char*, int>> {}; // level, seed

TEST_P(Corners, DontKeepABoardFromRest) {
    PlayedLevel level(readLevelChoice(std::string("tests/levels/") + GetParam().first + ".json"), GetParam().second);
    play(level);
}
INSTANTIATE_TEST_SUITE_P(Levels, Corners,
                         testing::Values(std::pair{"boxes", 19}, std::pair{"glass_corners", 14}, std::pair{"portal_row", 1},
                                         std::pair{"silent_rocket", 2}));

// Built-in levels with other obstacles, portals, walls and holes.
class LevelChanger {
public:
    explicit LevelChanger(int seed) : random(seed) {}

    LevelVO change(LevelVO level) {
        for (int changes = any(6) + 1; changes > 0; --changes) changeOnce(level);
        return level;
    }

private:
    int any(int end) { return static_cast<int>(random() % end); }
    LevelCell& anyCell(LevelVO& level) { return (*level.gameField)[any(static_cast<int>(level.gameField->size()))]; }

    void changeOnce(LevelVO& level) {
        LevelCell& cell = anyCell(level);
        switch (any(6)) {
        case 0: cell.modifiers.emplace_back(CellModifierTypes::WOOD_BOX, any(3) + 1); break;
        case 1: cell.modifiers.clear(); break;
        case 2: cell.walls.set(static_cast<Directions>(any(4)), any(4) > 0); break;
        case 3: cell.entity = LevelEntity{1, any(3) + 1, {Modifier(EntityModifierTypes::CHAIN)}}; break;
        case 4:
            std::erase_if(*level.gameField, [at = cell.position](const LevelCell& other) { return other.position == at; });
            break;
        case 5: addPortal(cell, anyCell(level)); break;
        }
    }

    static void addPortal(LevelCell& entrance, LevelCell& exit) {
        for (auto [cell, other, isInType] : {std::tuple{&entrance, &exit, true}, {&exit, &entrance, false}}) {
            Modifier& portal = cell->modifiers.emplace_back(CellModifierTypes::PORTAL);
            portal.portalData.emplace();
            portal.portalData->isInType = isInType;
            portal.portalData->supporterPosition = {other->x(), other->y()};
        }
    }

    std::mt19937 random;
};

std::string textOf(const std::string& path) {
    std::ifstream file(path);
    return {std::istreambuf_iterator<char>(file), {}};
}

class ChangedLevels : public testing::TestWithParam<int> {}; // first seed

TEST_P(ChangedLevels, ComeToRestIfTheCheckAcceptsThem) {
    constexpr int LEVELS_EACH = 5;
    int played = 0;
    for (int seed = GetParam(); played < LEVELS_EACH && !HasFailure(); ++seed) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        LevelContainerVO container;
        ASSERT_FALSE(readJson(textOf("levels/" + std::to_string(seed % LEVELS + 1) + ".json"), container));
        const LevelVO level = LevelChanger(seed).change(*container.data());
        if (!checkLevel(level).empty()) continue;
        ++played;
        PlayedLevel changed({.number = 1, .document = writeJson(level)}, seed);
        play(changed);
    }
}
INSTANTIATE_TEST_SUITE_P(Seeds, ChangedLevels, testing::Range(0, 8000, 1000));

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
    // A pool may still grow by an effect or two; what is left behind comes with every attempt.
    int growths = 0;
    for (std::size_t i = counts.size() / 2; i < counts.size(); ++i) growths += counts[i] > counts[i - 1];
    EXPECT_LT(growths, 4) << testing::PrintToString(counts);
}
INSTANTIATE_TEST_SUITE_P(Levels, Retries, testing::Range(1, LEVELS + 1, EACH));

}
