// Every obstacle on a small board of its own, hit by a real move; and what the three that act by themselves do.
#include "board_game.h"
#include "engine/text.h"

namespace {

int count(const BoardGame& game, BonusTypes type) {
    const auto holds = [type](const Cell* cell) { return cell->entity && isCurrentBonus(*cell->entity, type); };
    return static_cast<int>(std::ranges::count_if(game.model().getAllCells(), holds));
}

}

TEST(Obstacles, GiveWayToAMatch) {
    const struct {
        std::string_view pieces, cells, piecesAfter, cellsAfter; // three reds meet in the row's first cells
    } cases[] = {
        {"r r b .", "- - - W2", "? ? ? .", "- - - W1"},
        {"r r b .", "- - - W1", "? ? ? ?", "- - - -"},
        {"r r b .", "- - - w2", "? ? ? .", "- - - w1"},
        {"r r b .", "- - - Cr2", "? ? ? .", "- - - Cr1"},
        {"r r b .", "- - - Cy2", "? ? ? .", "- - - Cy2"},
        {"r r b .", "- - - Br2", "? ? ? .", "- - - Br1"},
        {"r r b .", "- - - Bb2", "? ? ? .", "- - - Bb2"},
        {"r r b .", "- - - B*2", "? ? ? .", "- - - B*1"},
        {"r r b .", "- - - P5", "? ? ? .", "- - - P4"},
        {"r r b .", "- - - K1", "? ? ? .", "- - - K1"},
        {"r r b y", "- - - s", "? ? ? y", "- - - s"},
        {"r r b y", "q2 t1 - q2", "? ? ? y", "q1 - - q2"},
        {"r r b y", "-/L -/R - -", "? ? ? y", "-/L -/R - -"},
        {"r r b c3", "- - - -", "? ? ? c2", "- - - -"},
        {"r'i2 r'c1 b y'i1", "- - - -", "r'i1 r ? y'i1", "- - - -"},
        {"r r b t'w1", "- - - -", "? ? ? ?", "- - - -"},
        {"r r b k", "- - - -", "? ? ? k", "- - - -"},
    };
    for (const auto& one : cases) {
        auto game = play(concat(one.pieces, "\ny b r g\n\n", one.cells, "\n- - - -"));
        game->swap({2, 0}, {2, 1});
        game->frames(36);
        EXPECT_BOARD(*game, concat(one.piecesAfter, "\n? ? ? ?\n\n", one.cellsAfter, "\n- - - -"));
    }
}

// Wallpaper

TEST(Wallpaper, GrowsOverTheGemsAroundIt) {
    const auto cover = [](std::string_view first, std::uint64_t seed) {
        auto game = play(concat(". ", first, " . b\ny b g r\n\nw1 - w1 -\n- - - -"), {.seed = seed});
        game->controller->levelHistory().nextMoveStarted();
        game->run<CommandTypes::P_ADD_WALLPAPER>();
        GridPosition covered;
        for (const Cell* cell : game->model().getAllCells())
            if (isContainModifier(*cell, CellModifierTypes::WALLPAPER) &&
                cell->positionInModel.y + cell->positionInModel.x % 2 > 0) {
                covered = cell->positionInModel;
                EXPECT_FALSE(cell->entity);
            }
        return covered;
    };
    std::map<GridPosition, int> gems, rockets;
    for (std::uint64_t seed = 0; seed < 30; ++seed) ++gems[cover("r", seed)], ++rockets[cover("H", seed)];
    EXPECT_EQ(gems.size(), 4);
    EXPECT_GT(gems[(GridPosition{1, 0})], 9) << "between two of them twice as likely";
    EXPECT_EQ(rockets.size(), 3);
    EXPECT_FALSE(rockets.contains({1, 0}));
}

TEST(Wallpaper, GrowsAfterEachMoveThatLeavesItAlone) {
    constexpr int REMOVE = 2, WALLPAPERS = 7;
    LevelVO level = readLevelText(R"(
        r r b y .
        y b r g b
        g y g b y

        - - - - w1
        - - - - -
        - - - - -)");
    level.levelTargets = {{REMOVE, WALLPAPERS, 1}};
    BoardGame game(level);
    game.empty({{4, 0}});
    int shown = 0;
    game.controller->changeLevelTargetBySomeEvent.add([&](int, Target& target) { shown = target.limitCount; });
    const auto papered = [&] {
        return std::ranges::count_if(game.model().getAllCells(),
                                     [](const Cell* cell) { return isContainModifier(*cell, CellModifierTypes::WALLPAPER); });
    };
    game.controller->levelHistory().nextMoveStarted();
    game.run<CommandTypes::P_ADD_WALLPAPER>(2);
    EXPECT_EQ(papered(), 3);
    EXPECT_EQ(shown, 3);
    game.cell({4, 0}).tryToDamage(GemColors::RED, EntityExplosionTypes::BOMB, false);
    game.run<CommandTypes::P_ADD_WALLPAPER>();
    EXPECT_EQ(papered(), 2);
}

// Bottles

namespace {
std::unique_ptr<BoardGame> withBottle(std::string_view text) { // it holds a rocket and a bomb
    LevelVO level = readLevelText(text);
    for (LevelCell& cell : *level.gameField)
        for (Modifier& modifier : cell.modifiers)
            if (modifier.cellModifierType() == CellModifierTypes::BOTTLE)
                modifier.bottleDrops = {{0, BonusTypes::ROCKET_V, {}}, {1, BonusTypes::BOMB, {}}};
    auto game = std::make_unique<BoardGame>(level);
    for (const LevelCell& cell : *level.gameField)
        if (!cell.entity) game->empty({cell.position});
    return game;
}
}

TEST(Bottle, SendsItsDropsToPlainPieces) {
    auto game = withBottle(R"(
        r y .  k
        b c2 1 t
        y r g'i1 +5

        - - Br1 -
        - - -   -
        - - -   -)");
    game->flow().stop();
    game->cell({2, 0}).tryToDamage(GemColors::RED, EntityExplosionTypes::COMBINATION, true);
    game->run<CommandTypes::ADD_BOTTLE_BONUSES>();
    EXPECT_FALSE(game->model().checkGameFieldIsReadyToFill()) << "drops on their way hold the turn";
    EXPECT_EQ(count(*game, BonusTypes::BOMB), 0);
    game->frames(60);
    EXPECT_EQ(count(*game, BonusTypes::BOMB), 1);
    EXPECT_EQ(count(*game, BonusTypes::ROCKET_V), 1);
    EXPECT_BOARD(*game, R"(
        ? ? ? k
        ? c2 1 t
        ? ? g'i1 +5)");
    for (const Cell* cell : game->model().getAllCells())
        if (isContainBonus(cell)) EXPECT_TRUE(cell->entity->behaveComponent.isImmuneForDamage);
}

TEST(Bottle, KeepsItsDropsUntilAPieceIsFree) {
    auto game = withBottle("r'i1 . y'i1\n\n- Br1 -");
    game->flow().stop();
    game->cell({1, 0}).tryToDamageByHammer(HammerDamageType::MIDDLE_LAYER_MODIFIER);
    game->run<CommandTypes::ADD_BOTTLE_BONUSES>(3);
    game->frames(60);
    EXPECT_BOARD(*game, "r'i1 . y'i1");
    game->cell({0, 0}).tryToDamageByHammer(HammerDamageType::ENTITY_MODIFIER);
    game->run<CommandTypes::ADD_BOTTLE_BONUSES>(3);
    game->frames(60);
    EXPECT_BOARD(*game, "V . y'i1");
    EXPECT_EQ(game->controller->levelHistory().bottleDropsHistory.size(), 1);
}

TEST(Bottle, ARetryOvertakesItsDrops) {
    auto game = withBottle("r . y\n\n- Br1 -");
    game->cell({1, 0}).tryToDamage(GemColors::RED, EntityExplosionTypes::COMBINATION, true);
    game->run<CommandTypes::ADD_BOTTLE_BONUSES>();
    game->controller->restartLevelHandler();
    game->frames(120);
    EXPECT_EQ(count(*game, BonusTypes::BOMB) + count(*game, BonusTypes::ROCKET_V), 0);
}

TEST(Bottle, HoldsTheTurnUntilItsDropsHaveLanded) {
    auto game = withBottle(R"(
        r'c1 . y'c1
        b    . g
        m    y p

        - W2  -
        - Br1 -
        - -   -)");
    game->settle();
    int landed = 0;
    game->replace<CommandTypes::SEARCH_MATCHES>([&](bool, auto done) {
        landed = count(*game, BonusTypes::BOMB) + count(*game, BonusTypes::ROCKET_V);
        done(SearchMatchesReturnObject{.isSucess = true, .searchResult = {}});
    });
    game->cell({1, 1}).tryToDamageByHammer(HammerDamageType::MIDDLE_LAYER_MODIFIER);
    game->flow().inGameBoosterUsed();
    game->settle();
    EXPECT_EQ(landed, 2);
}

// Statues

TEST(Statue, IsFoundOnTheLastMoveWhateverUncoversIt) {
    LevelVO level = readLevelText(R"(
        g b p g r y m
        r y m b p g r
        y p r y m b g
        B m b . g p r
        p g y r b m y
        m r p g y b p
        b y m r p g b

        - - - - - - -
        - - - - - - -
        - - - - - - -
        - - - S21+w1 - - -
        - - - - - - -
        - - - - - - -
        - - - - - - -)");
    level.countOfMoves = 1;
    level.levelTargets = {{2, static_cast<int>(Target::RemoveTypes::HIDDEN_STATUE), 1}};
    BoardGame game(level, {.seed = 2});
    game.empty({{3, 3}});
    game.frames(2);
    game.activateBonus({0, 3});
    game.settle();
    EXPECT_EQ(game.controller->currentStatus, SessionStatus::WIN) << game.board();
    EXPECT_TRUE(game.popups.empty());
}

// Pies

TEST(Pie, StrikesTheWholeBoardWhenItIsEaten) {
    auto game = play(R"(
        r y b m r y b m H
        b m r y b m r y b
        . . b m r y b m r
        . . r y b m r y b
        r y b m . y b m r
        b m r y b m r y b
        r y b m r y b m r
        b m r y b m r y b
        . V'c1 y'i2 b r y b . .

        - - - - - - - - -
        - - - - - - - - -
        A8 a - - - - - - -
        a a - - - - - - -
        - - - - P1 - - - -
        - - - - - - - - -
        - - - -/LRUD - - - - -
        - - - - - - - - -
        W2 - - q2 - - - Cr3 Bb2)");
    game->flow().stop();
    Cell& pie = game->cell({4, 4});
    pie.modifiers.find(CellModifierTypes::PIE)->cutPie(1);

    std::map<GridPosition, float> hits;
    const double begin = engine().clock.time;
    for (const GridPosition position : {GridPosition{5, 4}, {8, 4}, {0, 0}})
        game->cell(position).entityWasDamaged.add(
            [&, position](Entity&) { hits[position] = static_cast<float>(engine().clock.time - begin); });

    pie.tryToDamage(GemColors::RED, EntityExplosionTypes::COMBINATION, true);
    EXPECT_TRUE(std::ranges::none_of(game->model().getAllCells(), &Cell::isUseByAlgorithm)) << "nothing is destroyed yet";
    game->frames(60);
    EXPECT_EQ(game->model().activeBonusCounter, 1) << "the turn waits for the last hit";
    game->frames(4);
    EXPECT_EQ(game->model().activeBonusCounter, 0);
    EXPECT_TRUE(game->cell({8, 0}).entity->isBonusActive()) << "the wave sets off the rocket";
    EXPECT_NEAR((hits[{5, 4}]), .55f, .03f);
    EXPECT_NEAR((hits[{8, 4}]), .85f, .03f);
    EXPECT_NEAR((hits[{0, 0}]), 1.02f, .03f);
    EXPECT_BOARD(*game, R"(
        ? ? ? ? ? ? ? ? ?
        ? ? ? ? ? ? ? ? ?
        . . ? ? ? ? ? ? ?
        . . ? ? ? ? ? ? ?
        ? ? ? ? ? ? ? ? ?
        ? ? ? ? ? ? ? ? ?
        ? ? ? ? ? ? ? ? ?
        ? ? ? ? ? ? ? ? ?
        . V y'i1 ? ? ? ? . .

        - - - - - - - - -
        - - - - - - - - -
        A7 a - - - - - - -
        a a - - - - - - -
        - - - - - - - - -
        - - - - - - - - -
        - - - - - - - - -
        - - - - - - - - -
        W1 - - q1 - - - Cr2 Bb1)");
}
