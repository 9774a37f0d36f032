/*
 * Checks the board's model alone, without a level that runs it: how a board is read, printed and
 * rebuilt, what covers and pieces allow, how the model judges its own state, and how goals count
 * hits. Boards come from text and are compared as text or through the model's queries. Since no
 * command flow is there, the tests that hit more than once play each round themselves: hit the
 * cells, remove destroyed pieces, then make the cells ready for damage. Time passes only where a
 * test runs the app, as for the shield.
 */
#include "board.h"

#include "board/model/common_use_methods.h"

namespace {

// The blank line parts the pieces from what lies on or around their cells. Both halves are 8 by 4
// and belong together place by place, so the hole at column 4 of the third row is written in both.
constexpr std::string_view EVERYTHING = R"(
    r    y'i2   b'c1   m'w1i1  g    p  *  V
    H    G      B      R       1    2  c3 t
    k    +5     .      .       _    .  .  .
    .    .      .      .       .    .  .  .

    s    t1     q2     w1      W2   Cy2 Bb2   B*1
    D    E      X      -/LRUD  Ia   -   -     q2/L
    H    P4     K1     -       _    -   A8    a
    Ob   Ib     S12+q2 q1      Oa   -   a     a
)";

TEST(BoardText, APrintedBoardReadsAsTheSameBoard) {
    Board board(EVERYTHING);
    const std::string printed = printBoard(board.model());
    EXPECT_BOARD(board, printed);
    readBoardText(board.model(), printed);
    EXPECT_EQ(printBoard(board.model()), printed);
    EXPECT_NE(compareBoard(board.model(), "r"), "");
}

TEST(BoardText, PrintsAColourThatNoGemHas) {
    Board board(".\n\nBb1");
    // 99 is no colour of a gem; the printer puts ? for the letter and keeps the count, so Bb1
    // becomes B?1.
    board.at(0, 0).modifiers.find(CellModifierTypes::BOTTLE)->color = static_cast<GemColors>(99);
    EXPECT_EQ(printBoard(board.model()), ".\n\nB?1\n");
}

TEST(BoardModel, ABoardLoadedAgainAfterDamageIsTheFirstOne) {
    const LevelVO level = readLevelText(EVERYTHING);
    // Written before the first build, so that the last check shows that neither building nor
    // damage has changed the level.
    const std::string document = writeJson(level);
    Board board(level);
    const std::string first = printBoard(board.model());
    for (int i = 0; i < 3; ++i) {
        for (Cell* cell : board.model().getAllCells()) {
            cell->tryToDamage(GemColors::RED, EntityExplosionTypes::BOMB, false);
            cell->removeCellWall(ALL_WALLS);
        }
        board.model().removeDestroyedEnities();
        board.model().setCellsReadyForDamage();
    }
    // Had the damage changed nothing, the board after the reload would prove nothing.
    EXPECT_NE(printBoard(board.model()), first);

    board.model().failCounter = 2;
    board.model().destroyModel();
    buildBoard(board.model(), level);
    EXPECT_EQ(printBoard(board.model()), first);
    EXPECT_EQ(board.model().failCounter, 0);
    EXPECT_EQ(writeJson(level), document);
}

TEST(BoardModel, WhatLiesOnTopIsHitFirst) {
    ModifiersPool cell(ModifiersPool::Of::CELL), piece(ModifiersPool::Of::ENTITY);
    const auto order = [](ModifiersPool& pool, auto type) { return pool.add(Modifier(type)).sortingOrder; };
    EXPECT_EQ(order(cell, CellModifierTypes::PARQUET), 3);
    EXPECT_EQ(order(cell, CellModifierTypes::TILES), 4);
    EXPECT_EQ(order(cell, CellModifierTypes::PORTAL), 4);
    // Tiles and portal share order 4; the one added first stays the highest until the wallpaper
    // with 5 comes.
    EXPECT_EQ(cell.getHigestModifier()->cellModifierType(), CellModifierTypes::TILES);
    EXPECT_EQ(order(cell, CellModifierTypes::WALLPAPER), 5);
    EXPECT_EQ(cell.getHigestModifier()->cellModifierType(), CellModifierTypes::WALLPAPER);
    order(piece, EntityModifierTypes::ICE);
    order(piece, EntityModifierTypes::CHAIN);
    EXPECT_EQ(piece.getHigestModifier()->entityModifierType(), EntityModifierTypes::CHAIN);
}

TEST(BoardModel, FilledMeansThatNoEntryWaitsForAPiece) {
    struct Case {
        std::string_view board;
        bool isFilled;
    };
    // An empty cell of the top row waits for a piece, unless it has W1 or a wall on its upper
    // side; below a hole the next cell is the entry. Empty cells further down don't matter. With a
    // door, only its cell counts. The empty cell at Oa waits if the piece at Ia can pass: y can,
    // but not with a chain or with a wall below it.
    for (const auto& [text, isFilled] : {
             Case{"r y\n. .", true},
             Case{". y\n. .", false},
             Case{". y\n. .\n\nW1 -\n- -", true},
             Case{". y\n. .\n\n-/U -\n- -", true},
             Case{"_ y\n. r", false},
             Case{". .\n. y\n\n- -\n- D", true}, // only the door counts
             Case{". .\nr .\n\n- -\n- D", false},
             Case{". r\n. y\n\nOa -\n- Ia", false}, // what stands in the entry comes out here
             Case{". r\n. .\n\nOa -\n- Ia", true},
             Case{". r\n. y'c1\n\nOa -\n- Ia", true},
             Case{". r\n. y\n\nOa -\n- Ia/D", true},
         }) {
        SCOPED_TRACE(text);
        Board board(text);
        // With false the flag becomes true whatever the board holds. So a case that expects false
        // shows that the second call has looked at the cells.
        board.model().checkGameFieldOnFilled(false);
        EXPECT_TRUE(board.model().isGameFieldFilled);
        board.model().checkGameFieldOnFilled(true);
        EXPECT_EQ(board.model().isGameFieldFilled, isFilled);
    }
}

TEST(BoardModel, ABoardIsReadyWhenNothingMovesOrFires) {
    Board board("r V y");
    EXPECT_TRUE(board.model().checkGameFieldIsReadyToFill());
    board.piece(0, 0).behaveComponent.isTweenFalling = true;
    EXPECT_FALSE(board.model().checkGameFieldIsReadyToFill());
    board.piece(0, 0).behaveComponent.isTweenFalling = false;
    board.piece(1, 0).setBonusActive(true);
    EXPECT_FALSE(board.model().checkGameFieldIsReadyToFill());
    board.piece(1, 0).setBonusActive(false);
    board.model().activeBonusCounter = 1;
    EXPECT_FALSE(board.model().checkGameFieldIsReadyToFill());
}

TEST(BoardModel, TheMostFrequentColourIsTheFirstMetAmongEquals) {
    const auto colours = [](std::string_view text) {
        Board board(text);
        std::string found;
        for (const Cell* cell : board.model().getPrevalentColorOnField())
            found += std::to_string(cell->positionInModel.x) + std::to_string(cell->positionInModel.y) + " ";
        return found;
    };
    // Two of each: blue is met first at (0, 0), before the red ones at (0, 1) and (1, 0).
    EXPECT_EQ(colours("b r\nr b"), "00 11 "); // column by column
    // The red gem under w1 is not counted, so blue wins by two to one; otherwise red would have
    // been met first.
    EXPECT_EQ(colours("r b\nr'w1 b"), "10 11 ");
    EXPECT_EQ(colours("V ."), "");
}

TEST(BoardModel, NeighboursComeInTheirOrder) {
    Board board("r . y\n_ b g\n. p m");
    std::string found;
    for (const Cell* cell : board.model().getNeighborCells({1, 1}, ALL_NEIGHBOURS))
        found += std::to_string(cell->positionInModel.x) + std::to_string(cell->positionInModel.y) + " ";
    EXPECT_EQ(found, "21 10 12 02 00 22 20 ");
    const auto around = board.model().getAllNeighbourCells(board.at(0, 0));
    // Here the places are kept and a missing cell is a nullptr, so a NeigbourCellPosition can be
    // the index. Around this corner five places lie outside and one is the hole.
    EXPECT_EQ(std::ranges::count(around, nullptr), 6);
    EXPECT_EQ(around[static_cast<int>(NeigbourCellPosition::right_down)], &board.at(1, 1));
}

TEST(Pieces, ThePoolGivesBackTheLastOneAsNew) {
    Board board("V'c1");
    Entity& old = board.piece(0, 0);
    old.setDoubleBonusType(BonusTypes::ROCKET_V, BonusTypes::BOMB);
    setAsImmuneForDamageForAWhile(old, 1.6f);
    // Marked by hand, as no hit is made here; removeDestroyedEnities() then gives the piece back
    // to the pool.
    old.behaveComponent.isDestroyed = old.behaveComponent.isBonusActivated = true;
    board.model().removeDestroyedEnities();
    Entity& taken = board.pool.createEntity({EntityTypes::COOKIE, 2}, &board.at(0, 0));
    // Both references now name the same object, so the chain, the shield and the marks of the old
    // piece have to be gone.
    EXPECT_EQ(&taken, &old);
    EXPECT_BOARD(board, "c2");
    EXPECT_FALSE(taken.behaveComponent.isImmuneForDamage);
    EXPECT_FALSE(taken.behaveComponent.isBonusActivated);
    board.pool.modifyEntityToCookie(taken, 0);
    EXPECT_BOARD(board, "c1");
}

TEST(Pieces, AShieldEndsByItself) {
    Board board("V");
    ForAWhile& shield = board.piece(0, 0).behaveComponent.isImmuneForDamage;
    shield.begin(1.6f);
    board.app.run(1);
    EXPECT_TRUE(shield);
    // The shield runs out at 1.6 s, so it is over at 1 + 0.7 = 1.7; begun anew it would have
    // lasted until 2.6.
    shield.begin(1.6f); // the earlier one still ends it
    board.app.run(0.7f);
    EXPECT_FALSE(shield);
}

TEST(Pieces, ACoverDecidesWhatAPieceMayDo) {
    Board board("r r'i1 r'c1 r'w1 V 1 t k");
    const auto each = [&](auto predicate) {
        std::string answers;
        for (Cell* cell : board.model().getAllCells()) answers += predicate(*cell->entity) ? 'y' : 'n';
        return answers;
    };
    // One letter for each piece, left to right. Ice stops swapping, a chain also falling, and w1
    // matching as well; t and k fall and match without a cover but can't be swapped.
    EXPECT_EQ(each(isCanFall), "yynnyyyy");
    EXPECT_EQ(each(canBeMached), "yyynyyyy");
    EXPECT_EQ(each(canBeSwiched), "ynnnyynn");
    EXPECT_EQ(each(isCanShuffle), "ynnnnnnn");
    EXPECT_EQ(each(isImmuneToDamage), "nnnnnyny");
}

TEST(Pieces, TwoSpecialPiecesMakeOneEffectInEitherOrder) {
    using enum BonusTypes;
    const auto pair = Entity::getDoubleBonusTypeByBonusTypes;
    EXPECT_EQ(pair(ROCKET_H, GLIDER), DoubleBonusTypes::JET_ROCKET_H);
    EXPECT_EQ(pair(GLIDER, ROCKET_V), DoubleBonusTypes::JET_ROCKET_V);
    EXPECT_EQ(pair(ROCKET_V, ROCKET_H), DoubleBonusTypes::ROCKET_ROCKET);
    EXPECT_EQ(pair(RAINBOW, NONE), DoubleBonusTypes::NONE);
}

TEST(Targets, EachHitCountsWhereItBelongs) {
    struct Case {
        Target::Types type;
        int goal;
        std::string_view board;
        int hits, count;
    };
    constexpr auto COLLECT = Target::Types::COLLECT, REMOVE = Target::Types::REMOVE;
    using Collect = Target::CollectTypes;
    using Remove = Target::RemoveTypes;
    const auto collect = [](Collect goal) { return static_cast<int>(goal); };
    const auto remove = [](Remove goal) { return static_cast<int>(goal); };
    // Ice, boxes and cookies count when their last layer goes: r'i2 gives 0 after one hit and 1
    // after two. Parquet counts by the layer, q2 and q1 giving 3 in two hits, and H gives an apple
    // with each of three hits.
    for (const Case& c :
         {Case{COLLECT, collect(Collect::RED_GEM), "r r b *", 1, 2},
          Case{COLLECT, collect(Collect::MULTICOLOR_GEM), "r r b *", 1, 1},
          Case{COLLECT, collect(Collect::ROCKET), "V H B G", 1, 2}, Case{COLLECT, collect(Collect::BONUS), "V H B G", 1, 4},
          Case{COLLECT, collect(Collect::COOCKIE), "c2 c1", 1, 1}, Case{COLLECT, collect(Collect::APPLE), ".\n\nH", 3, 3},
          Case{REMOVE, remove(Remove::ICE), "r'i2 b'i1 t'i1", 1, 2}, Case{REMOVE, remove(Remove::ICE), "r'i2", 2, 1},
          Case{REMOVE, remove(Remove::PARQUET), ". .\n\nq2 q1", 2, 3},
          Case{REMOVE, remove(Remove::WOOD_BOX), ". .\n\nW2 W1", 1, 1}, Case{REMOVE, remove(Remove::CHAIN), "r'c1", 1, 0},
          Case{REMOVE, remove(Remove::TULIP), "t'w1", 1, 1}}) {
        SCOPED_TRACE(c.board);
        LevelVO level = readLevelText(c.board);
        level.levelTargets = {{.type = static_cast<int>(c.type), .subtype = c.goal, .limit = 99}};
        Board board(level);
        int flights = 0;
        board.model().onTargetCollect.add([&](GridPosition, Vec3, int key, Target&) { flights += key == 0; });
        for (int i = 0; i < c.hits; ++i) {
            for (Cell* cell : board.model().getAllCells()) cell->tryToDamage(GemColors::NONE, EntityExplosionTypes::BOMB, false);
            board.model().removeDestroyedEnities();
            board.model().setCellsReadyForDamage();
        }
        // This is the number counted so far, not what is missing: two red gems give 2, not 97.
        EXPECT_EQ(board.model().targets.getCountOfTargetsLeft(), c.count);
        EXPECT_EQ(flights, c.count);
    }
}

TEST(Targets, AGoalStopsAtItsLimitAndAWiderOneOpensItAgain) {
    LevelVO level = readLevelText(". . .\n\nw1 w1 w1");
    level.levelTargets = {{.type = 2, .subtype = static_cast<int>(Target::RemoveTypes::WALLPAPER), .limit = 2}};
    Board board(level);
    int completed = 0;
    board.model().onLevelTargetsComplete.add([&] { ++completed; });
    for (Cell* cell : board.model().getAllCells()) cell->tryToDamage(GemColors::NONE, EntityExplosionTypes::BOMB, false);
    Target& goal = board.model().targets.levelTargets.at(0);
    // Three wallpapers are hit, but the goal stops at its limit of 2.
    EXPECT_EQ(goal.currentCount, 2);
    EXPECT_EQ(goal.percentage(), 100);
    EXPECT_GT(completed, 0);
    board.model().targets.increaseTargetLimitCountByType(CellModifierTypes::WALLPAPER, 1);
    EXPECT_FALSE(board.model().targets.isAllTargetsCompleted());
    EXPECT_EQ(goal.getTypeName(), "REMOVE->WALLPAPER");
    EXPECT_EQ(board.model().targets.getTargetPercentage(5), 0);
    EXPECT_TRUE(board.app.log.has("Can't find target with index : 5"));
}

TEST(Targets, AnIngredientLeavesItsCellAndCounts) {
    LevelVO level = readLevelText("1 2");
    level.levelTargets = {
        {.type = 1, .subtype = static_cast<int>(Target::CollectTypes::INGREDIENT_1), .limit = 1, .posibleLevelCount = 3},
        {.type = 1, .subtype = static_cast<int>(Target::CollectTypes::INGREDIENT_1), .limit = 2, .posibleLevelCount = 1}};
    Board board(level);
    // Both goals ask for the same ingredient; the count stays at the first one's 3 and is not
    // added up to 4.
    EXPECT_EQ(board.model().possibleIngredientsCount, (std::map<IngredientTypes, int>{{IngredientTypes::INGREDIENT_1, 3}}));
    board.model().collectIngredient(board.at(0, 0));
    board.model().collectIngredient(board.at(1, 0));
    EXPECT_BOARD(board, ". .");
    EXPECT_EQ(board.model().targets.getCountOfTargetsLeft(), 2);
}

}
