#include "app/level_doubts.h"
#include "app/level_start.h"
#include "board.h"
#include "core/reward_configs.h"
#include "engine/binary.h"

#include <filesystem>
#include <fstream>
#include <functional>
#include <iterator>
#include <limits>
#include <set>

namespace {

LevelVO read(std::string_view text) {
    LevelVO level;
    const auto fault = readJson(text, level);
    EXPECT_FALSE(fault) << fault->text;
    return level;
}
Modifier readModifier(std::string_view members) {
    Modifier modifier;
    EXPECT_FALSE(readJson("{" + std::string(members) + "}", modifier));
    return modifier;
}
std::string fileText(const char* path) {
    std::ifstream file(path);
    return {std::istreambuf_iterator<char>(file), {}};
}

TEST(LevelFile, WhatADocumentDoesntSayKeepsItsDefault) {
    const LevelVO level =
        read(R"({"levelSize":[2,3],"levelTargets":[],"gameField":[null,{"position":[1,2]}],"rtba":{"extraB":20}})");
    EXPECT_EQ(level.levelSize, (GridPosition{2, 3}));
    EXPECT_EQ(level.countOfMoves, 30);
    EXPECT_EQ(level.colorLimit, 5);
    EXPECT_EQ(level.countIce, 0);
    EXPECT_EQ(level.rtba, (LevelRtbaConfig{6, 1, 20}));
    ASSERT_EQ(level.gameField->size(), 1);
    EXPECT_EQ(level.gameField->at(0).position, (GridPosition{1, 2}));
    EXPECT_EQ(read(R"({"rtba":null})").rtba, LevelRtbaConfig{});
    EXPECT_EQ(readModifier(R"("size":null,"hp":2)").size, SimpleVectorInt{});
    const auto portal = readModifier(R"("portalData":{"supporterPosition":null,"myPosition":{"x":4}})").portalData;
    EXPECT_EQ(portal->supporterPosition, (SimpleVectorInt{-1, -1}));
    EXPECT_EQ(portal->myPosition, (SimpleVectorInt{4, -1}));
}

TEST(LevelFile, NumbersAndFlagsAreReadInAllTheirForms) {
    for (const auto& [text, number] : {std::pair{"2.0", 2},
                                       {R"("3.7")", 3},
                                       {"-2.5", -2},
                                       {R"("abc")", 0},
                                       {"null", 0},
                                       {R"("1e30")", 0},
                                       {R"("NaN")", 0},
                                       {"-1e30", 0},
                                       {R"(" 4 ")", 4}})
        EXPECT_EQ(readModifier(R"("size":{"x":)" + std::string(text) + "}").size.x, number) << text;
    for (const auto& [text, flag] : {std::pair{"1", true},
                                     {R"("1")", true},
                                     {"true", true},
                                     {R"("True")", true},
                                     {"0", false},
                                     {"2", false},
                                     {R"("true")", false},
                                     {"null", false},
                                     {"false", false}})
        EXPECT_EQ(readModifier(R"("portalData":{"isInType":)" + std::string(text) + "}").portalData->isInType, flag) << text;
    for (const auto& [text, walls] : {std::pair{R"("cellWalls":{"LEFT":true,"UP":true})", 10},
                                      {R"("cellWalls":{"LEFT":true,"UP":true},"walls":1)", 1},
                                      {R"("walls":1,"cellWalls":{"LEFT":true,"UP":true})", 11},
                                      {R"("walls":15,"cellWalls":{"LEFT":false})", 7}}) {
        LevelCell cell;
        EXPECT_FALSE(readJson("{" + std::string(text) + "}", cell));
        EXPECT_EQ(cell.walls.value(), walls) << text;
    }
}

TEST(LevelFile, AWrittenDocumentReadsAsTheSameOne) {
    LevelContainerVO container;
    const std::string text = fileText("tests/levels/every_obstacle.json");
    ASSERT_FALSE(readJson(text, container));
    const std::string before = container.rawData.text;
    EXPECT_NE(text.find(before), std::string::npos); // kept to the letter
    const auto level = container.data();
    ASSERT_TRUE(level);
    EXPECT_NE(level, container.data());

    container.setData(*level);
    EXPECT_EQ(writeJson(*container.data()), container.rawData.text);
    EXPECT_EQ(container.rawData.text.find("cellWalls"), std::string::npos);
    EXPECT_NE(container.rawData.text.find(R"("dropIndex":1,"bonusType":3,"gemColor":0,"bonusTypeProp":3)"), std::string::npos);
    EXPECT_NE(container.rawData.text.find(R"({"position":[0,3],"walls":0})"), std::string::npos);
    EXPECT_NE(container.rawData.text.find(R"("isInType":0,"supporterPosition":{"x":6,"y":2})"), std::string::npos);

    container.rawData.text = R"({"colorLimit":9})";
    EXPECT_EQ(container.data()->colorLimit, 6);

    container.rawData.text = R"({"levelSize":"big"})";
    HeadlessApp app;
    EXPECT_FALSE(container.data());
    EXPECT_TRUE(app.log.has("Level 1 can't be read"));
}

TEST(LevelFile, ALevelOfEveryObstacleStandsOnTheBoard) {
    LevelContainerVO container;
    ASSERT_FALSE(readJson(fileText("tests/levels/every_obstacle.json"), container));
    EXPECT_EQ(checkLevel(*container.data()), std::vector<std::string>{});
    Board board(*container.data());
    EXPECT_BOARD(board, R"(
        .    .    . . . . .  _
        r'c1 y'i2 . 1 . k .  .
        .    .    . . . . .  .
        .    .    . . . . _  .
        c3   t'w2 . . . . .  .
        .    .    . . . . +5 .
        .    .    . . . . H  .
        .    .    * . . . .  .

        D    D D      D D   D  D  _
        -    - -      - -   -  -  D
        H    - -      - -   -  Ia -
        -    - W2     - Cy2 -  _  -
        -    - -      - -   K1 Oa P4
        -/R  - S12+q2 - Bb2 -  -  -
        A8   a q1     - -   -  -  s
        a    a -      E X   -/L t1 w1
    )");
}

TEST(LevelCheck, FindsNothingInTheLevelsOfTheGame) {
    HeadlessApp app;
    int levels = 0;
    for (const auto& file : std::filesystem::directory_iterator("levels")) {
        if (file.path().extension() != ".json") continue;
        LevelContainerVO container;
        ASSERT_FALSE(readJson(fileText(file.path().c_str()), container)) << file.path();
        const auto level = container.data();
        ASSERT_TRUE(level) << file.path();
        for (const std::string& sentence : checkLevel(*level, LevelCheckFor::MAKERS))
            ADD_FAILURE() << file.path() << ": " << sentence;
        ++levels;
    }
    EXPECT_GT(levels, 0);
}

// Who has downloaded a level keeps playing that copy until a higher version comes.
TEST(LevelCheck, EveryChangeOfALevelRaisesItsVersion) {
    std::ifstream list("levels/made.tsv"); // a row: level, newest version, digest of its document, who made it
    std::set<std::string> files;
    int version = 0;
    std::string digest, by;
    for (int level; list >> level >> version >> digest >> by; files.insert(std::to_string(level) + ".json")) {
        LevelContainerVO container;
        ASSERT_FALSE(readJson(fileText(("levels/" + std::to_string(level) + ".json").c_str()), container)) << level;
        EXPECT_TRUE(container.version == version && hex(md5(container.rawData.text)) == digest)
            << "level " << level << " isn't version " << version << " as it was: build/level-maker " << level << " raises it";
        EXPECT_GT(container.timestamp, 0) << level;
    }
    for (const auto& file : std::filesystem::directory_iterator("levels"))
        EXPECT_TRUE(file.path().extension() != ".json" || files.contains(file.path().filename()))
            << file.path() << " has no version: build/level-maker gives it one";

    LevelsConfig offered;
    ASSERT_FALSE(readJson(fileText("resources/Data/Configs/levels.json"), offered));
    EXPECT_EQ(offered.maxLevel, std::ssize(files)) << "resources/Data/Configs/levels.json decides how far players come";
}

TEST(LevelCheck, NamesWhatWouldBreakPlay) {
    const auto cell = [](std::string_view text, auto change) {
        LevelVO level = readLevelText(text);
        change(level);
        std::string all;
        for (const std::string& sentence : checkLevel(level)) all += sentence + "\n";
        return all;
    };
    const auto same = [](LevelVO&) {};
    const auto modifier = [](LevelVO& level) -> Modifier& { return level.gameField->at(0).modifiers[0]; };
    EXPECT_EQ(cell("r o'i1", same), "");
    EXPECT_EQ(cell("r . r\n\ns P4 q1", [&](LevelVO& l) { modifier(l).hp = l.gameField->at(1).modifiers[0].hp = 0; }), "");
    EXPECT_EQ(cell(". .\n. .\n. .\n\nIa -\n- Oa\n- -", same), "");
    struct Case {
        std::string faults, expected;
    };
    for (const auto& [faults, expected] : {
             Case{cell("r", [](LevelVO& l) { l.levelSize.reset(); }), "levelSize: is missing"},
             Case{cell("r", [](LevelVO& l) { l.levelTargets.reset(); }), "levelTargets: there is no goal"},
             Case{cell("r", [](LevelVO& l) { l.gameField.reset(); }), "gameField: there are no cells"},
             Case{cell("r", [](LevelVO& l) { l.levelSize = {12, 9}; }), "levelSize: must lie between 1,1 and 11,9, not 12,9"},
             Case{cell("r y", [](LevelVO& l) { l.gameField->at(1).position = {2, 0}; }), "cell 2,0: lies outside the board"},
             Case{cell("r y", [](LevelVO& l) { l.gameField->at(1).position = {0, 0}; }), "cell 0,0: has two records"},
             Case{cell(". .\n. _\n\nA8 a\na _", same), "cell 0,0: the basket needs a cell at 1,1"},
             Case{cell(".\n.\n\nS12\n-", [](LevelVO& l) { l.gameField->at(0).compositeItem.reset(); }), "has no compositeItem"},
             Case{cell(".\n\nS12", same), "the hidden statue doesn't lie on the board"},
             Case{cell(". .\n\nIa Oa", [&](LevelVO& l) { modifier(l).portalData.reset(); }),
                  "cell 0,0: the portal has no portalData"},
             Case{cell(". .\n\nIa Oa", [](LevelVO& l) { l.gameField->pop_back(); }), "cell 0,0: the portal needs an exit at 1,0"},
             Case{cell(". .\n\nIa Oa",
                       [&](LevelVO& l) { modifier(l).portalData->supporterPosition = {-1, -1}, l.gameField->pop_back(); }),
                  "cell 0,0: the portal needs an exit"},
             Case{cell(". .\n. .\n. .\n\nIa+E -\n- Oa\n- -", same), "cell 0,0: no ingredient is ever collected on a portal"},
             Case{cell(".\n.\n.\n\nOa\n-\nIa", same), "pieces go round and round through its portals"},
             Case{cell(".\n.\n.\n\nOa\nW1\nIa", same), "pieces go round"},
             Case{cell(". .\n. _\n_ .\n\nOa -\n- _\n_ Ia", same), "pieces go round"},
             Case{cell(".\n\nW1", [&](LevelVO& l) { modifier(l).type = 99; }), "cell 0,0: there is no obstacle of type 99"},
             Case{cell(".\n\nW0", same), "cell 0,0: WOOD_BOX has no hit points"},
             Case{cell(".\n\nW1+w1", same), "cell 0,0: only one obstacle can fill it"},
             Case{cell(". . . .\n. . . .\n\nA8 a A8 a\na a a a",
                       [&](LevelVO& l) {
                           modifier(l).hp = std::numeric_limits<int>::max();
                           l.levelTargets->at(0) = {1, 16, 9, 0};
                       }),
                  "cell 0,0: no figure is as large"},
             Case{cell("r", [](LevelVO& l) { l.gameField->at(0).entity->type = 9; }), "there is no piece of type 9, 1"},
             Case{cell("r .\n\nq1 q1+H", [](LevelVO& l) { l.levelTargets->at(0) = {2, 9, 1, 0}; }),
                  "target 0: PARQUET at 1,0 is never removed under HAT"},
             Case{cell("1", [](LevelVO& l) { l.levelTargets->at(0) = {1, 8, 2, 0}; }), "never brings in enough"},
             Case{cell("r", [](LevelVO& l) { l.levelTargets->at(0).limit = 2147483647; }), "no figure is as large"},
             Case{cell("c1 c2", [](LevelVO& l) { l.levelTargets->at(0) = {1, 10, 3, 0}; }), "never brings in enough"},
             Case{cell(". .\n. .\n\nA8 a\na a", [](LevelVO& l) { l.levelTargets->at(0) = {1, 16, 9, 0}; }), "never brings in"},
             Case{cell("r", [](LevelVO& l) { l.levelTargets->at(0) = {1, 17, 1, 0}; }), "never brings in enough"},
             Case{cell("* r", [](LevelVO& l) { l.levelTargets->at(0) = {1, 7, 2, 0}, l.countMultyColor = 5; }),
                  "never brings in"},
             Case{cell("c3 c9", same), "cell 1,0: there is no picture of COOKIE 9"},
             Case{cell("r", [](LevelVO& l) { l.countCookies = l.cookieStartLives = 7; }), "there is no picture of COOKIE 7"},
             Case{cell(". . . .\n\nS41 - - -", same), "cell 0,0: there is no picture of a hidden statue of 4,1"},
         })
        EXPECT_NE(faults.find(expected), std::string::npos) << "missing: " << expected << "\ntold:\n" << faults;
}

// A server's level that is refused ends the game for who comes to it.
TEST(LevelCheck, LetsPassWhatIsOnlyWrittenOddly) {
    const auto repeat = [](LevelCell& cell) { cell.modifiers.push_back(cell.modifiers[0]); };
    const struct {
        const char* board;
        std::function<void(LevelCell&)> change;
        const char* oddity;
    } CASES[] = {
        {".\n\nq1", repeat, "has two of PARQUET"},
        {".\n\nW1", repeat, "has two of WOOD_BOX"},
        {".\n.\n\nS12\n-", [](LevelCell& cell) { cell.compositeItem->size = {1, 1}; }, "differ in size"},
        {".\n\nCp1", [](LevelCell&) {}, "the colour of the box"},
        {".\n\nBb1", [](LevelCell& cell) { cell.modifiers[0].color = GemColors::NONE; }, "the colour of the bottle"},
        {". .\n. .\n. .\n\nIa -\n- Oa\n- -", [](LevelCell& cell) { cell.modifiers[0].portalData->supporterPosition = {-1, -1}; },
         "doesn't say where it leads"},
    };
    for (const auto& [board, change, oddity] : CASES) {
        LevelVO level = readLevelText(board);
        change(level.gameField->at(0));
        EXPECT_EQ(checkLevel(level), std::vector<std::string>{});
        const auto told = checkLevel(level, LevelCheckFor::MAKERS);
        ASSERT_EQ(told.size(), 1u) << oddity;
        EXPECT_NE(told[0].find(oddity), std::string::npos) << told[0];
    }
    LevelVO level = readLevelText("r");
    level.levelTargets->push_back({1, 2, 0, 0}); // asks for no gems
    level.levelTargets->push_back({2, 9, 5, 0}); // and this for parquet, where there is none
    level.levelTargets->push_back({2, 1, 5, 0}); // nobody counts chains
    EXPECT_EQ(checkLevel(level), std::vector<std::string>{});
    EXPECT_EQ(checkLevel(level, LevelCheckFor::MAKERS).size(), 3u);
}

TEST(LevelCheck, LetsPassASecondObstacleOfATypeWhichNobodyReads) {
    LevelVO level = readLevelText(". . .\n. . .\n. . .\n. . .\n\nA8 a Ia\na a -\nS12 - Oa\n- - -");
    for (LevelCell& cell : *level.gameField) {
        if (cell.modifiers.empty()) continue;
        Modifier& second = cell.modifiers.emplace_back(cell.modifiers[0]);
        second.size = {1'000'000'000, 1};
        second.portalData = PortalAdditionalData{.supporterPosition = second.size};
    }
    EXPECT_EQ(checkLevel(level), std::vector<std::string>{});
    Board board(level);
    EXPECT_EQ(board.at(0, 0).connectedCellsCoord[CellModifierTypes::BASKET].size(), 4u) << "a hit takes one candle";
    EXPECT_EQ(board.model().hiddenStatuesOriginCellsPosition.front().second, (GridPosition{1, 2}));
}

TEST(LevelCheck, LetsPassDropsAndWaysThatNobodyReads) { // only those of bottles and portals are checked
    LevelVO level = readLevelText(".\n\nq1");
    Modifier& parquet = level.gameField->at(0).modifiers[0];
    parquet.bottleDrops = {{.bonusType = BonusTypes::MAX}};
    parquet.portalData.emplace();
    EXPECT_EQ(checkLevel(level), std::vector<std::string>{});
    Board board(level);
    EXPECT_FALSE(board.at(0, 0).bottleAdditionalData);
    EXPECT_FALSE(board.at(0, 0).portalAdditionalData);
    EXPECT_FALSE(board.at(0, 0).modifiers.find(CellModifierTypes::PARQUET)->portalData) << "it looks like a portal";
}

TEST(LevelCheck, TellsMakersWhatTheyHardlyWant) {
    const auto doubts = [](std::string_view text, int goals) {
        LevelVO level = readLevelText(text);
        level.levelTargets->resize(goals, {1, 1, 10});
        return doubtsAbout({.number = 1, .document = writeJson(level)});
    };
    constexpr std::string_view GOOD = "r r b r\ny b y b\nb y b y", MATCH = "r r r b\ny b y r\nb y b y", DEAD = "r'c1 y'c1 b'c1";
    EXPECT_EQ(doubts(GOOD, 2), std::vector<std::string>{});
    EXPECT_EQ(doubts(GOOD, 3), std::vector<std::string>{"levelTargets: the panel shows only two"});
    EXPECT_EQ(doubts(MATCH, 1), std::vector<std::string>{"gameField: a match stands already as the level begins"});
    EXPECT_EQ(doubts(DEAD, 1), std::vector<std::string>{"gameField: no move can be dealt, and the level is lost as it begins"});
}

}
