#include "board/model/board_text.h"
#include "board/model/level_storage.h"
#include "core/config_provider.h"
#include "core/reward_configs.h"
#include "core/serialised_text.h"
#include "engine/app.h"
#include "engine/scripted.h"

#include <gtest/gtest.h>

namespace {

constexpr const char* FOLDER = "/cache/Levels";

LevelContainerVO container(int level, int version, std::string document = R"({"countOfMoves":12})") {
    LevelContainerVO made;
    made.level = level, made.version = version, made.timestamp = 1000;
    made.rawData.text = std::move(document);
    return made;
}

struct Levels : testing::Test {
    ScriptedServices machine;
    App app{machine.services()};
    LevelPersistenceManager downloaded{FOLDER};
};

struct Known : ILevelPersistenceMetadata { // one source of levels as its newest versions
    std::map<int, int> versions;
    explicit Known(std::map<int, int> versions) : versions(std::move(versions)) {}
    LevelID getMaxLevel() const override {
        return versions.empty() ? LevelID{0, -1} : LevelID{versions.rbegin()->first, versions.rbegin()->second};
    }
    int getMaxLevelVersion(int level) const override { return versions.contains(level) ? versions.at(level) : 0; }
};

}

TEST_F(Levels, AreStoredByNumberAndVersion) {
    downloaded.setLevel(container(1, 2, R"({ "countOfMoves": 12, "fromTheFuture": 1.50 })"));
    ASSERT_TRUE(machine.files.contents.contains("/cache/Levels/1.2.bytes"));
    const auto level = downloaded.getLevel({1, 2});
    ASSERT_TRUE(level);
    EXPECT_EQ(level->rawData.text, R"({ "countOfMoves": 12, "fromTheFuture": 1.50 })") << "written back as it came";
    EXPECT_EQ(level->timestamp, 1000);
    EXPECT_EQ(level->data()->countOfMoves, 12);
    EXPECT_FALSE(downloaded.getLevel({1, 3}));

    for (const std::string& damaged : {std::string("rubbish"), wrapText(R"({"level":)"), wrapText("")}) {
        machine.files.contents["/cache/Levels/1.2.bytes"] = damaged;
        EXPECT_FALSE(downloaded.getLevel({1, 2}));
    }
    EXPECT_TRUE(machine.log.has("[LevelPersistenceManager] can't load [/cache/Levels/1.2.bytes]. Reason : "));
}

TEST_F(Levels, TheFolderIsTheOnlyIndex) {
    const LevelPersistenceMetadata metadata(FOLDER);
    EXPECT_EQ(metadata.getMaxLevel(), (LevelID{0, -1}));
    for (const char* name : {"9.3", "100.0", "100.2", "100.10", "9.4", "x.y", "101", "102.1.5"})
        machine.files.contents[std::string(FOLDER) + "/" + name + ".bytes"];
    EXPECT_EQ(metadata.getMaxLevel(), (LevelID{100, 10}));
    EXPECT_EQ(metadata.getMaxLevelVersion(9), 4);
    EXPECT_EQ(metadata.getMaxLevelVersion(50), 0);
}

TEST_F(Levels, TheNewestVersionCountsUpToTheLastLevelOffered) {
    struct Case {
        std::map<int, int> builtIn, downloaded;
        int maxLevel;
        LevelID last;
    };
    for (const auto& [builtIn, received, maxLevel, last] :
         {Case{{{100, 1}}, {{100, 2}}, 1000, {100, 2}}, Case{{{90, 1}, {100, 1}}, {{100, 2}}, 90, {90, 1}},
          Case{{{12, 1}}, {}, 1000, {12, 1}}, Case{{{12, 1}}, {{13, 0}}, 1000, {13, 0}}}) {
        ConfigProvider configs;
        auto levels = std::make_shared<LevelsConfig>();
        levels->name = "levels", levels->maxLevel = maxLevel;
        configs.setConfig(levels);
        const GameLevelsMetadata all(std::make_unique<Known>(builtIn), std::make_unique<Known>(received), configs);
        EXPECT_EQ(all.getMaxLevel(), last) << last.id;
    }
}

TEST_F(Levels, ADownloadIsPlayedBeforeTheBuiltInOne) {
    auto store = std::make_unique<LevelPersistenceManager>(FOLDER);
    EmbeddedLevelPersistenceManager levels("Data/Levels", std::move(store));
    CachedLevelLoader loader(levels);
    EXPECT_EQ(loader.load({4000, 1}), nullptr);
    const auto playable = [](int moves) {
        LevelVO level = readLevelText("r");
        level.countOfMoves = moves;
        return writeJson(level);
    };
    levels.setLevel(container(4000, 1, playable(12)));
    const auto first = loader.load({4000, 1});
    ASSERT_TRUE(first);
    EXPECT_EQ(loader.load({4000, 1}), first);
    levels.setLevel(container(4000, 1, playable(20)));
    EXPECT_EQ(loader.load({4000, 1})->countOfMoves, 20) << "the same version came again with other contents";
    EXPECT_EQ(first->countOfMoves, 12);

    levels.setLevel(container(4000, 3, R"({"countOfMoves":30})"));
    machine.files.contents[std::string(FOLDER) + "/4000.4.bytes"] = "damaged";
    EXPECT_EQ(loader.load({4000, 4})->countOfMoves, 20) << "newer ones can't be played";
    EXPECT_TRUE(machine.log.has("Version 3 of level 4000 is left out: levelSize: is missing"));
    EXPECT_EQ(LevelPersistenceMetadata(FOLDER).getMaxLevel(), (LevelID{4000, 1})) << "and the server may send them again";

    levels.setLevel(container(1, 0, playable(99)));
    EXPECT_NE(loader.load({1, 100})->countOfMoves, 99) << "the game has come with a newer one since";

    machine.files.contents[std::string(FOLDER) + "/4001.1.bytes"] = "damaged";
    EXPECT_FALSE(loader.load({4001, 1}));
}

TEST(LevelNames, AreNumberDotVersion) {
    using namespace LevelVersioningHelper;
    EXPECT_EQ(getFilenameByIdAndVersion(12, 0, true), "12.txt");
    EXPECT_EQ(getFilenameByIdAndVersion(12, 3, false), "12.3");
    for (const auto& [text, id] : {std::pair{"12", LevelID{12, 0}}, {"12.3", {12, 3}}, {"12.x", {12, 0}}, {"12.3.txt", {12, 3}}})
        EXPECT_EQ(parseLevelIDFromFileName(text), id) << text;
}
