// What a match does to the board: whom it hits, what it turns into and where, and what it opens.
#include "board/matching/combination_multiplier.h"
#include "board/matching/wave_damage_dealer.h"
#include "board/refill/predictors.h"
#include "board_game.h"

namespace {

void runStep(BoardGame& game, int times = 1) { game.run<CommandTypes::P_CONVERT_AND_EXPLODE>(times); }

std::string bonuses(const BoardGame& game) { // every special piece with its place
    std::string text;
    for (const Cell* cell : game.model().getAllCells())
        if (isContainBonus(cell))
            text += std::string(text.empty() ? "" : " ") + " VHGBR"[cell->entity->subtype] +
                    std::to_string(cell->positionInModel.x) + "," + std::to_string(cell->positionInModel.y);
    return text;
}

} // namespace

TEST(MatchHits, NeighboursOfDestroyedGemsOnceAndNeverThroughWalls) {
    auto game = play(R"(
        g m  .    y m
        . r  r    r c2
        m y  b'i1 g y

        -  -   W2 - -
        w1 -/L q2 - -
        -  -   -  - -
    )");
    runStep(*game);
    EXPECT_BOARD(*game, R"(
        g m .    y m
        . . .    . c1
        m y b'i1 g y

        -  -   W1 - -
        w1 -/L q1 - -
        -  -   -  - -
    )");
}

TEST(MatchHits, ABoxBesideTwoGemsOfAMatchLosesOne) {
    auto game = play(R"(
        r r r m
        r . y b
        r g b y

        - -  - -
        - W3 - -
        - -  - -
    )");
    runStep(*game);
    EXPECT_EQ(getModifierHitPoints(game->cell({1, 1}), CellModifierTypes::WOOD_BOX), 2);
}

TEST(MatchHits, ACoverTakesTheHitForItsGemAndThoseBesideIt) {
    auto game = play(R"(
        y   m    g
        r   r'i2 r
        y   c2   g
    )");
    runStep(*game);
    EXPECT_BOARD(*game, R"(
        y m    g
        . r'i1 .
        y c2   g
    )");
}

TEST(MatchHits, CarryTheColourOfTheirFirstRealGem) {
    auto game = play(R"(
        *   r   r
        .   .   .

        -   -   -
        Br1 Bb1 Cr2
    )");
    runStep(*game);
    EXPECT_BOARD(*game, R"(
        .   .   .
        .   .   .

        -   -   -
        -   Bb1 Cr1
    )");
}

TEST(MatchHits, ClearedCellsStayLockedForAMoment) {
    auto game = play(R"(
        r r r
        y b y
    )");
    runStep(*game);
    EXPECT_TRUE(getBlockStatus(game->cell({0, 0}), BlockPurpose::ALL));
    game->frames(11); // 0.183 s
    EXPECT_TRUE(getBlockStatus(game->cell({0, 0}), BlockPurpose::FALLING));
    game->frames(2);
    EXPECT_FALSE(getBlockStatus(game->cell({0, 0}), BlockPurpose::FALLING));
}

TEST(SpecialPieces, ComeWhereTheSwapEndedElseWhereThePatternSays) {
    struct Case {
        const char* board;
        GridPosition from, to; // the swap, already done on this board; equal: none
        const char* expected;
    };
    const Case CASES[] = {
        {"r r r r \n y b y b", {}, {}, "V1,0"},
        {"r r r r \n y b y b", {2, 1}, {2, 0}, "V2,0"},
        {"r r r r \n y b y b", {3, 0}, {3, 1}, "V3,0"}, // the piece that moved away made it
        {"r y \n r b \n r y \n r b", {1, 2}, {0, 2}, "H0,2"},
        {"r r r r r \n y b y b y", {4, 1}, {4, 0}, "R4,0"},
        {"r r y \n r r b", {2, 1}, {1, 1}, "G1,1"},
    };
    for (const Case& one : CASES) {
        auto game = play(one.board);
        if (one.from != one.to)
            game->controller->levelHistory().switchHistory.addSwitchPair(&game->cell(one.from), &game->cell(one.to));
        runStep(*game);
        EXPECT_EQ(bonuses(*game), one.expected) << one.board;
        EXPECT_TRUE(game->controller->levelHistory().switchHistory.getSwitchPairs().empty()) << "the swap is used up";
    }
}

TEST(SpecialPieces, StandWhereTheMovedPiecesLanded) {
    const std::pair<const char*, const char*> CASES[] = {
        // 2,0 and 2,1 change places
        {"y b r g \n r r b r", "V2,1"},
        {"y y r y \n r r y r", "V2,0 V2,1"},
        {"m b r g \n r r g b \n r r b m", "G2,1"},
    };
    for (const auto& [board, expected] : CASES) {
        auto game = play(board);
        game->frames(1);
        game->swap({2, 0}, {2, 1});
        game->frames(24); // the swap takes 0.245 s, and the next step makes the pieces
        EXPECT_EQ(bonuses(*game), expected) << board;
        game->settle();
    }
}

TEST(SpecialPieces, InACascadeComeWhereSomethingHasJustChanged) {
    auto game = play(R"(
        r r y r
        y b r b
    )");
    runStep(*game);
    std::swap(game->cell({2, 0}).entity, game->cell({2, 1}).entity);
    runStep(*game);
    EXPECT_EQ(bonuses(*game), "V2,0");
}

TEST(SpecialPieces, SurviveTheBlastThatMadeThem) {
    auto game = play("r r r r");
    runStep(*game);
    EXPECT_TRUE(game->cell({1, 0}).entity->behaveComponent.isImmuneForDamage);
    game->frames(97); // 1.62 s
    EXPECT_FALSE(game->cell({1, 0}).entity->behaveComponent.isImmuneForDamage);
}

TEST(SpecialPieces, ComeInNumbersFromWhollyCoveredMatches) {
    const auto match = [](std::string_view board, int times) {
        auto game = play(board);
        for (; times > 0; times--) {
            runStep(*game);
            game->frames(20); // until the cells are free again
            game->model().setCellsReadyForDamage();
        }
        return bonuses(*game);
    };
    EXPECT_EQ(match("r'i1 r'i1 r'i1 r'i1", 1), "V0,0 V1,0");
    EXPECT_EQ(match("r'i2 r'i2 r'i2 r'i2", 1), "");
    EXPECT_EQ(match("r'i2 r'i2 r'i2 r'i2", 2), "V0,0 V1,0 V2,0");
    EXPECT_EQ(match("r r'i2 r r", 1), "V0,0"); // the cell that the pattern names stays covered
}

TEST(SpecialPieces, OfACoveredMatchAreGivenOnce) {
    auto game = play("r'i1 r'i1 r'i1 r'i1");
    Combination match;
    match.cellsForConvertation = game->model().getAllCells();
    match.cellForConvertationInType = &game->cell({1, 0});
    CombinationMultiplier multiplier;
    const auto numberOf = [&](Combination combination) {
        multiplier.tryToApplyMultiplierToCombination(combination);
        return combination.multiplier;
    };
    multiplier.checkMultiplierIncrementation(match);
    EXPECT_EQ(numberOf(match), 2);

    Combination converted = match;
    converted.cellForConvertationInType = &game->cell({2, 0}); // in a cascade it moves to where a piece has landed
    for (Cell* cell : match.cellsForConvertation) cell->entity->modifiers.clear();
    multiplier.checkAndRemoveCombinationFromMap(converted);
    EXPECT_EQ(numberOf(match), 1);
}

TEST(Keys, OpenTheChestBelowThem) {
    struct Case {
        const char* board;
        int chests;
    };
    const Case CASES[] = {
        {"k \n . \n\n - \n K1", 1},    {"k \n r \n\n - \n K1", 1},    {"k \n . \n\n -/D \n K1", 0},
        {"k'c1 \n . \n\n - \n K1", 0}, {"k \n r'c1 \n\n - \n K1", 0}, {"r \n . \n\n - \n K1", 0},
    };
    for (const Case& one : CASES) {
        auto game = play(one.board);
        runStep(*game);
        EXPECT_EQ(game->controller->levelHistory().chestCounter, one.chests) << one.board;
        EXPECT_EQ(isContainModifier(game->cell({0, 1}), CellModifierTypes::CHEST), !one.chests) << one.board;
        EXPECT_EQ(game->cell({0, 0}).entity == nullptr, one.chests > 0) << one.board;
    }
}

TEST(Statues, ComeToLightWhenNothingCoversThem) {
    auto game = play(R"(
        r r r
        y b y

        S21+q1 q1 -
        -      -  -
    )");
    runStep(*game);
    EXPECT_FALSE(isContainModifier(game->cell({0, 0}), CellModifierTypes::HIDDEN_STATUE));
    EXPECT_TRUE(game->model().hiddenStatuesOriginCellsPosition.empty());
}

TEST(Refill, ForeseesWhatOneMoreHitWillEmpty) {
    auto game = play(R"(
        r  r'i1 r'i2 r'i1c1 t'w1 t'w2 1
        c1 c2   .    .      .    .    b

        -  -    -    -      -    -    -
        -  -    W1   W2     s    H    -
    )");
    GFF_SimplePredictor::predict(game->model().getAllCells());
    std::string marked;
    for (int row = 0; row < 2; row++, marked += " ")
        for (int column = 0; column < 7; column++) marked += game->cell({column, row}).isUseByAlgorithm ? 'x' : '.';
    EXPECT_EQ(marked, "xx..x.. x.x...x ");
}

TEST(Refill, HearsOnceAStepOfWhatWasDestroyed) {
    auto game = play("r r r y b b b y");
    int heard = 0;
    game->model().weHaveDestroyedGems.add([&] { heard++; });
    runStep(*game);
    EXPECT_EQ(heard, 1);
    runStep(*game);
    EXPECT_EQ(heard, 1);
}

TEST(DamageWaves, SpreadWithDistanceAndEndOnce) {
    auto game = play("r y b g m \n y b g m r");
    WaveDamageDealer dealer(game->controller->currentAttempt());
    std::vector<GridPosition> hit;
    int ended = 0, other = 0;
    dealer.onDamageApplied.add([&](Cell& cell) { hit.push_back(cell.positionInModel); });
    const auto far = std::to_array({&game->cell({3, 0}), &game->cell({1, 1})});
    dealer.applyDamage({0, 0}, far, [&] { ended++; });
    dealer.applyDamage({0, 0}, {}, [&] { other++; });

    game->frames(10); // 0.167 s
    EXPECT_TRUE(hit.empty());
    EXPECT_EQ(std::pair(ended, other), std::pair(0, 1));
    game->frames(8); // 0.3 s: the diagonal neighbour after 0.291 s
    EXPECT_EQ(hit, (std::vector<GridPosition>{{1, 1}}));
    game->frames(8); // 0.433 s
    EXPECT_EQ(hit.size(), 1);
    game->frames(3); // 0.483 s: three cells away after 0.45 s
    EXPECT_EQ(hit.size(), 2);
    EXPECT_EQ(std::pair(ended, other), std::pair(1, 1));
}
