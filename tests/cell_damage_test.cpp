#include "board.h"

#include "engine/names.h"

#include <ostream>

namespace {

using enum EntityExplosionTypes;
using Colour = GemColors;

struct Hit {
    Colour colour;
    EntityExplosionTypes type;
    bool asNeighbour = false;
};
constexpr Hit MATCH{Colour::RED, GEM}, BESIDE_RED{Colour::RED, COMBINATION, true}, BESIDE_BLUE{Colour::BLUE, COMBINATION, true},
    BESIDE_ANY{Colour::MULTICOLOR, COMBINATION, true}, BLAST{Colour::NONE, BOMB}, BESIDE_BLAST{Colour::NONE, BOMB, true},
    KEY{Colour::NONE, KEY_CHEST};

std::string toText(const CellDamageData& damage) {
    std::string text(nameOf(damage.type));
    const auto add = [&](std::string_view name) {
        if (name != "NONE") text += " " + std::string(name);
    };
    add(nameOf(damage.entityModifier));
    add(nameOf(damage.cellModifier));
    add(nameOf(damage.bonusType));
    add(nameOf(damage.gemColor));
    return text;
}

// One cell, hit once a step. A piece that was destroyed has gone before the next step.
struct Case {
    std::string_view piece, under;
    std::vector<Hit> hits;
    std::string_view pieceAfter, underAfter, reports;
};
void PrintTo(const Case& c, std::ostream* out) { *out << c.piece << " on " << c.under; }

class Damage : public testing::TestWithParam<Case> {};

TEST_P(Damage, GoesLayerByLayer) {
    const Case& c = GetParam();
    Board board(std::string(c.piece) + "\n\n" + std::string(c.under));
    Cell& cell = board.at(0, 0);
    std::string reports;
    cell.tryCollectTarget.add(
        [&](Cell&, const CellDamageData& damage) { reports += (reports.empty() ? "" : ", ") + toText(damage); });
    for (const Hit& hit : c.hits) {
        cell.tryToDamage(hit.colour, hit.type, hit.asNeighbour);
        board.model().removeDestroyedEnities();
        board.model().setCellsReadyForDamage();
    }
    EXPECT_BOARD(board, std::string(c.pieceAfter) + "\n\n" + std::string(c.underAfter));
    EXPECT_EQ(reports, c.reports);
}

INSTANTIATE_TEST_SUITE_P(Pieces, Damage,
                         testing::Values(Case{"r", "-", {MATCH}, ".", "-", "GEM RED, NONE"},
                                         Case{"r", "-", {BESIDE_RED}, "r", "-", ""},
                                         Case{"r", "q2", {MATCH}, ".", "q1", "GEM RED, CELL_MODIFIER PARQUET"},
                                         Case{"r'c1", "q1", {BESIDE_RED, BLAST}, "r", "q1", "ENTITY_MODIFIER CHAIN, NONE"},
                                         Case{"r'w2", "-", {BESIDE_RED}, "r'w1", "-", "ENTITY_MODIFIER WINDOW, NONE"},
                                         Case{"r'w1c1", "-", {BESIDE_RED}, "r'w1c1", "-", ""},
                                         Case{"r'i2", "-", {MATCH, MATCH}, "r", "-", "NONE, NONE, ENTITY_MODIFIER ICE, NONE"},
                                         Case{"t'i1", "-", {BLAST}, ".", "-", "ENTITY_MODIFIER ICE, TULIP, NONE"},
                                         Case{"c3", "-", {BESIDE_RED, BLAST, BESIDE_BLAST, MATCH}, "c1", "-", "NONE, NONE"},
                                         Case{"c1", "-", {BESIDE_RED}, ".", "-", "COOKIE, NONE"},
                                         Case{"+5", "-", {BESIDE_BLAST}, "+5", "-", ""},
                                         Case{"k", "-", {BLAST, KEY}, ".", "-", "NONE, NONE"},
                                         Case{"1", "t1", {BLAST}, "1", "-", "CELL_MODIFIER TILES"}));

INSTANTIATE_TEST_SUITE_P(
    Obstacles, Damage,
    testing::Values(Case{".", "W2", {BESIDE_RED, BESIDE_BLAST, BESIDE_RED}, ".", "-", "NONE, CELL_MODIFIER WOOD_BOX"},
                    Case{".", "w1", {BESIDE_BLAST}, ".", "-", "CELL_MODIFIER WALLPAPER"},
                    Case{".", "Bb2", {BESIDE_RED, BESIDE_BLUE, BESIDE_ANY}, ".", "-", "NONE, CELL_MODIFIER BOTTLE"},
                    Case{".", "B*2", {BESIDE_RED}, ".", "B*1", "NONE"},
                    Case{".", "Cy2", {BESIDE_RED, BESIDE_ANY, BLAST}, ".", "Cy1", "NONE"},
                    Case{".", "H", {BESIDE_RED, BLAST}, ".", "H", "APPLE HAT, APPLE HAT"},
                    Case{"r'c1", "H", {BLAST}, "r", "H", "ENTITY_MODIFIER CHAIN, NONE"},
                    Case{".", "K1", {BLAST, BESIDE_RED, KEY}, ".", "-", "NONE"},
                    Case{".", "s", {BLAST, BESIDE_RED}, ".", "s", ""},
                    Case{"r", "q1+s", {MATCH, BLAST}, ".", "s", "GEM RED, CELL_MODIFIER PARQUET"},
                    Case{".", "w1+s", {BLAST, BLAST}, ".", "s", "CELL_MODIFIER WALLPAPER"},
                    Case{".", "P4", {BLAST, BESIDE_RED, BESIDE_RED, {Colour::RED, GEM, true}, BESIDE_BLUE}, ".", "P2", ""},
                    Case{"y", "P4", {BESIDE_RED, BLAST, BESIDE_BLUE}, ".", "P2", "GEM YELLOW, NONE"},
                    Case{".", "q1+W1", {BLAST, BLAST}, ".", "-", "CELL_MODIFIER WOOD_BOX, CELL_MODIFIER PARQUET"}));

TEST(CellDamage, ACellTakesOneHitAStepButAPieTakesEveryColour) {
    Board board(".  r\n\nP3 q1");
    board.at(1, 0).tryToDamage(Colour::RED, GEM, false);
    board.at(1, 0).tryToDamage(Colour::NONE, BOMB, false);
    board.at(0, 0).tryToDamage(Colour::RED, COMBINATION, true);
    board.at(0, 0).tryToDamage(Colour::YELLOW, RAINBOW_GEM, true);
    EXPECT_BOARD(board, ". r\n\nP1 -");
}

TEST(CellDamage, APieLosesItsSlicesWhateverHitThePieceOnIt) {
    Board board("c5\n\nP4");
    Cell& cell = board.at(0, 0);
    for (const auto& [colour, type, asNeighbour] : {BLAST, BESIDE_RED, BESIDE_RED, BESIDE_BLUE})
        cell.tryToDamage(colour, type, asNeighbour);
    EXPECT_BOARD(board, "c2\n\nP2");
}

TEST(CellDamage, TheLastSliceSetsThePieOffOnce) {
    Board board(".\n\nP1");
    Modifier& pie = *board.at(0, 0).modifiers.find(CellModifierTypes::PIE);
    pie.cutPie(2);
    int bursts = 0, counted = 0;
    board.model().onPieWasDestroyed.add([&](Cell&) { ++bursts; });
    board.at(0, 0).tryCollectTarget.add([&](Cell&, const CellDamageData& damage) {
        counted += damage.type == DamageType::CELL_MODIFIER && damage.cellModifier == CellModifierTypes::PIE;
    });
    for (const Colour colour : {Colour::GREEN, Colour::YELLOW, Colour::MULTICOLOR, Colour::RED, Colour::RED})
        board.at(0, 0).tryToDamage(colour, COMBINATION, true);
    EXPECT_BOARD(board, ".");
    EXPECT_EQ(bursts, 1);
    EXPECT_EQ(counted, 1);
}

TEST(CellDamage, TheFourCellsOfABasketShareItsCandles) {
    Board board(". .\n. .\n\nq1+A3 q1\n-     q1");
    int candles = 0;
    for (Cell* cell : board.model().getAllCells())
        cell->tryCollectTarget.add([&](Cell&, const CellDamageData& damage) { candles += damage.type == DamageType::CANDLE; });
    board.at(1, 1).tryToDamage(Colour::NONE, BOMB, false);
    board.at(1, 0).tryToDamage(Colour::NONE, BOMB, false);
    EXPECT_EQ(candles, 2);
    EXPECT_BOARD(board, ". .\n. .\n\nq1+A1 q1+a\na q1+a");
    board.at(1, 1).tryToDamage(Colour::NONE, BOMB, false);
    EXPECT_EQ(candles, 3);
    EXPECT_BOARD(board, ". .\n. .\n\nq1 q1\n- q1");
}

TEST(CellDamage, APieceUnderABasketDoesNotMakeACandleCountTwice) {
    Board board("r .\n. .\n\nA3 a\na  a");
    int candles = 0;
    board.at(0, 0).tryCollectTarget.add([&](Cell&, const CellDamageData& hit) { candles += hit.type == DamageType::CANDLE; });
    board.at(0, 0).tryToDamage(Colour::NONE, BOMB, false);
    EXPECT_EQ(candles, 1);
    EXPECT_BOARD(board, "r .\n. .\n\nA2 a\na  a");
}

TEST(CellDamage, TheHammerStrikesWhatItAimsAt) {
    Board board("r  c2 c1 H  R  +5 t'c1 .\n\nq2 q1 q1 q1 q1 -  -    q1+W2");
    int moves = 0;
    board.model().onMoreMoves.add([&](const Cell&, int count) { moves += count; });
    int column = 0;
    for (const HammerDamageType type : {HammerDamageType::GEM, HammerDamageType::COOKIE, HammerDamageType::COOKIE,
                                        HammerDamageType::BONUS, HammerDamageType::BONUS, HammerDamageType::ADDITIONAL_MOVES,
                                        HammerDamageType::ENTITY_MODIFIER, HammerDamageType::MIDDLE_LAYER_MODIFIER})
        board.at(column++, 0).tryToDamageByHammer(type);
    board.model().removeDestroyedEnities();
    EXPECT_BOARD(board, ". c1 . H R . . .\n\nq1 q1 - q1 - - - q1+W1");
    EXPECT_EQ(moves, 5);
}

TEST(CellDamage, ABrokenBottleGivesOneDropOfEachIndex) {
    LevelVO level = readLevelText(".\n\nBr1");
    using enum BonusTypes;
    level.gameField->at(0).modifiers[0].bottleDrops = {{2, BOMB, {}}, {0, ROCKET_H, {}}, {0, ROCKET_V, {}}, {0, GLIDER, {}}};
    Board board(level);
    std::vector<BottleDrop> drops;
    board.model().onColorBottleWasDestroyed.add([&](Cell& cell) { drops = cell.bottleAdditionalData->dropsToUse; });
    board.at(0, 0).tryToDamage(Colour::RED, COMBINATION, true);
    ASSERT_EQ(drops.size(), 2);
    EXPECT_EQ(drops[0].dropIndex, 0);
    EXPECT_EQ(drops[1].bonusType, BOMB);
    EXPECT_EQ(level.gameField->at(0).modifiers[0].bottleDrops.size(), 4);
}

}
