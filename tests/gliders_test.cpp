// What gliders do on the board, alone and with what they were swapped with. A fall door in the corner keeps new pieces out,
// and the only red gems are what the level wants.
#include "blasts.h"

#include "board/specials/bonus_activator.h"
#include "board/specials/glider_helper.h"

namespace {

constexpr GridPosition TARGET{4, 3}; // the red gem of the smaller boards

std::string emptyCells(const BoardGame& game) { // as "column,row column,row"
    std::string text;
    for (const Cell* cell : game.model().getAllCells())
        if (const auto [x, y] = cell->positionInModel; !cell->entity) text += std::to_string(x) + "," + std::to_string(y) + " ";
    return text;
}

}

TEST(Gliders, StrikeAroundThemselvesAndWhereTheyLand) {
    auto game = play(R"(
        b m    G b    m g
        m g'w2 y b'w2 g y
        g y    b y    b m
        y b    m b    m r
        b m    g y    b m'w2

        - - - - - -
        - - - - - -
        - - - - - -
        - - - - - D
        - - - - - -
    )");
    game->activateBonus({2, 0});
    game->frames(2);
    EXPECT_EQ(emptyCells(*game), "2,0 ");
    EXPECT_EQ(game->model().activeBonusCounter, 1);
    game->frames(14); // 0.27 s: the gems around it are felt, by each neighbour once
    EXPECT_EQ(windowOf(*game, {1, 1}), 1);
    EXPECT_EQ(windowOf(*game, {3, 1}), 1);
    EXPECT_EQ(emptyCells(*game), "2,0 ");
    game->frames(16); // 0.53 s
    EXPECT_EQ(emptyCells(*game), "1,0 2,0 2,1 3,0 ");

    // Half a circle of 4.24 cells' width at 7 units a second, after 0.7 s
    const float flight = 3.14159f / 2 * std::hypot(3.f, 3.f) * getViewSize(game->cell({0, 0})) / 7;
    EXPECT_NEAR(0.53f + untilEmpty(*game, {5, 3}), 0.7f + flight, 0.05f);
    EXPECT_EQ(game->model().activeBonusCounter, 0);
    game->frames(14);
    EXPECT_EQ(windowOf(*game, {5, 4}), 1);
    expectAtRest(*game);
}

TEST(Gliders, AreFeltBesideBareGemsOnly) {
    const struct {
        const char* board;
        int left;
    } CASES[] = {{"G b g'w2 y r", 1}, {"G b'c1 g'w2 y r", 2}, {"G H g'w2 y r", 2}, {"G b g'w2 y r \n\n - -/R - - -", 2}};
    for (const auto& [board, left] : CASES) {
        auto game = play(board);
        game->activateBonus({0, 0});
        game->frames(20);
        EXPECT_EQ(windowOf(*game, {2, 0}), left) << board;
    }
}

TEST(Gliders, FlyWhenOthersSetThemOff) {
    auto game = play(R"(
        H b m G y b
        m g y b m g
        g y b m g r

        - - - - - D
        - - - - - -
        - - - - - -
    )");
    game->activateBonus({0, 0});
    untilEmpty(*game, {3, 0});
    untilEmpty(*game, {5, 2});
    expectAtRest(*game);
}

TEST(Gliders, MayComeBackAsOtherPiecesWhileTheyFly) {
    auto game = play("G b m r y b \n\n - - - - - D");
    Cell& start = game->cell({0, 0});
    const Entity* glider = start.entity;
    game->activateBonus({0, 0});
    untilEmpty(*game, {0, 0});
    const Entity& rainbow = game->controller->entityPool().createEntity(BonusTypes::RAINBOW, &start);
    ASSERT_EQ(&rainbow, glider);
    BonusActivator::activateBonusByBonus(start);
    until(*game, [&] { return game->model().activeBonusCounter == 2; }); // both at once
    until(*game, [&] { return game->model().activeBonusCounter == 1; }); // one has landed
    EXPECT_TRUE(rainbow.behaveComponent.isBonusActivated);
    expectAtRest(*game);
}

TEST(Gliders, InAPairThreeOfThemFlyApart) {
    auto game = play(R"(
        b m g G m g y b
        m g y G b y b m
        g y b y m b m g
        y b m b g m g y
        b r g y r g y r

        - - - - - - - D
        - - - - - - - -
        - - - - - - - -
        - - - - - - - -
        - - - - - - - -
    )");
    game->swap({3, 0}, {3, 1});
    until(*game, [&] { return !isContainBonus(&game->cell({3, 1})); });
    game->frames(32); // 0.53 s
    EXPECT_EQ(emptyCells(*game), "2,0 2,1 2,2 3,0 3,1 3,2 4,0 4,1 4,2 ");
    int reds = 3;
    while (reds > 0) {
        EXPECT_EQ(game->model().activeBonusCounter, 1);
        until(*game, [&] { return static_cast<int>(game->model().getAllCellsWithColor(GemColors::RED).size()) < reds; });
        reds--;
    }
    expectAtRest(*game);
}

TEST(Gliders, BringABombOrARocket) {
    const auto inBomb = [](GridPosition way) {
        return std::abs(way.x) <= 2 && std::abs(way.y) <= 2 && std::abs(way.x * way.y) < 4;
    };
    const struct {
        std::string cargo;
        std::function<float(GridPosition way)> delay; // from the landing; below 0: it isn't hit
    } CASES[] = {
        {"B", [&](GridPosition way) { return inBomb(way) ? 0 : -1.f; }},
        {"H", [](GridPosition way) { return way.y == 0 ? 0.15f + 0.1f * std::abs(way.x) : -1; }},
        {"V", [](GridPosition way) { return way.x == 0 ? 0.15f + 0.1f * std::abs(way.y) : -1; }},
    };
    for (const auto& [cargo, delay] : CASES) {
        auto game = play("G " + cargo + R"( g y b m g y
            m g y b m g y b
            g y b m g y b m
            y b m g r b m g
            b m g y b m g y
            m g y b m g y b

            - - - - - - - D
            - - - - - - - -
            - - - - - - - -
            - - - - - - - -
            - - - - - - - -
            - - - - - - - -
        )");
        std::map<GridPosition, double> hits;
        for (Cell* cell : game->model().getAllCells())
            cell->entityWasDamaged.add([&hits, cell](Entity&) { hits.try_emplace(cell->positionInModel, engine().clock.time); });
        game->swap({0, 0}, {1, 0});
        until(*game, [&] { return !hits.empty(); });
        game->frames(36); // the launch is over
        hits.clear();
        until(*game, [&] { return hits.contains(TARGET); });
        const double landing = hits[TARGET] - delay({});
        game->frames(36); // the blast is over; what falls may match later
        for (const Cell* cell : game->model().getAllCells()) {
            const GridPosition at = cell->positionInModel;
            const float expected = delay(at - TARGET);
            const bool isHit = hits.contains(at);
            EXPECT_EQ(isHit, expected >= 0) << cargo << ' ' << at.x << ',' << at.y;
            if (isHit) EXPECT_NEAR(hits[at] - landing, expected, 0.04) << cargo << ' ' << at.x << ',' << at.y;
        }
        expectAtRest(*game);
    }
}

TEST(Gliders, BringBombsThatWaitForWhatIsFalling) { // around the place where it set off
    auto game = play(R"(
        g y b m g y b
        y b m g y b m
        b m g b r m g
        m g y b m g y
        g y G B g y b
        y b m g y b m

        D - - - - - -
        - - - - - - -
        - - - - - - -
        - - - - - - -
        - - - - - - -
        - - - - - - -
    )");
    constexpr GridPosition TARGET{4, 2};
    const Entity* red = game->cell(TARGET).entity;
    bool isStruck = false;
    for (Cell* cell : game->model().getAllCells())
        cell->entityWasDamaged.add([&](Entity& struck) { isStruck |= &struck == red; });
    game->swap({2, 4}, {3, 4});
    until(*game, [&] { return isStruck; });
    game->frames(1);
    for (const Cell* cell : game->model().getAllCells()) {
        const GridPosition way = cell->positionInModel - TARGET;
        if (std::abs(way.x) <= 2 && std::abs(way.y) <= 2 && std::abs(way.x * way.y) < 4)
            EXPECT_FALSE(cell->entity) << way.x << ',' << way.y;
    }
    expectAtRest(*game);
}

TEST(Gliders, BringBombsThatWaitForTheirMiddle) { // a new piece falls into it as they land, and would fall on
    for (int frames = 124; frames < 140; frames += 3) {
        auto game = play(R"(
            g y b m r y b
            y b m g y b m
            b m g b y m g
            m g y b m g y
            g y G B g y b
            y b m g y b m)");
        constexpr GridPosition TARGET{4, 0};
        game->swap({2, 4}, {3, 4});
        game->frames(frames);
        game->empty({TARGET, {4, 1}, {4, 2}});
        bool isStruck = false;
        game->cell({5, 1}).entityWasDamaged.add([&](Entity&) { isStruck = true; });
        until(*game, [&] { return isStruck; });
        game->frames(1);
        EXPECT_FALSE(game->cell(TARGET).entity) << frames;
    }
}

TEST(Gliders, BringRocketsThatWaitForTheirStart) { // close above the place where it set off
    auto game = play(R"(
        g y b m b y b
        y b m g y b m
        b m g r y m g
        m g y b m g y
        g y G V g y b
        y b m g y b m)");
    bool isStruck = false;
    game->cell({3, 2}).entityWasDamaged.add([&](Entity&) { isStruck = true; });
    game->swap({2, 4}, {3, 4});
    until(*game, [&] { return game->model().activeBonusCounter > 0; });
    until(*game, [&] { return game->model().activeBonusCounter == 0; });
    EXPECT_TRUE(isStruck);
}

TEST(Gliders, StrikeWhatIsFallingIntoTheirTarget) {
    int missed = 0;
    for (int frames = 40; frames < 70; ++frames) { // from its take-off until it lands
        auto game = play("G b b b y \n b y y y b \n y b b r b \n b y b b y \n y b y y b \n b y b y y");
        constexpr GridPosition TARGET{3, 2};
        bool isStruck = false;
        game->cell(TARGET).entityWasDamaged.add([&](Entity&) { isStruck = true; });
        game->activateBonus({0, 0});
        game->frames(frames);
        if (!isStruck) game->empty({{3, 5}, {3, 4}, {3, 3}});
        expectAtRest(*game);
        missed += !isStruck;
    }
    EXPECT_EQ(missed, 0);
}

TEST(Gliders, LandOnWhatTheyFind) {
    const auto turnInto = [](EntityTypes type, int subtype) {
        return [=](BoardGame& game) { game.controller->entityPool().modifyEntity(*game.cell(TARGET).entity, {type, subtype}); };
    };
    const struct {
        std::function<void(BoardGame&)> meanwhile;
        std::function<bool(const Cell& target)> isLeft;
    } CASES[] = {
        {turnInto(EntityTypes::BONUS, static_cast<int>(BonusTypes::BOMB)),
         [](auto& cell) { return cell.entity->isBonusActive(); }},
        {turnInto(EntityTypes::INGREDIENT, 1), [](auto& cell) { return isContainIngredient(&cell); }},
        {[](BoardGame& game) { game.empty({TARGET}); }, [](auto&) { return true; }},
        {[](BoardGame& game) { game.controller->restartLevelHandler(); }, [](auto&) { return true; }}, // ends with the attempt
    };
    for (const auto& [meanwhile, isLeft] : CASES) {
        auto game = play(R"(
            G b m g y b
            m g y b m g
            g y b m g y
            y b m g r b
            b m g y b m

            - - - - - D
            - - - - - -
            - - - - - -
            - - - - - -
            - - - - - -
        )");
        game->activateBonus({0, 0});
        game->frames(60);
        meanwhile(*game);
        until(*game, [&] { return game->model().activeBonusCounter == 0; });
        EXPECT_TRUE(isLeft(game->cell(TARGET)));
        game->frames(90);
        expectAtRest(*game);
    }
}

TEST(Gliders, ComeBackToWhatNeedsAnother) {
    auto game = play(R"(
        G b m g y    b
        m g y b m    g
        g y b m g    y
        y b m g r'i2 b
        G m g y b    m

        - - - - -    D
        - - - - -    -
        - - - - -    -
        - - - - -    -
        - - - - -    -
    )");
    for (const GridPosition glider : {GridPosition{0, 0}, {0, 4}}) {
        game->activateBonus(glider);
        game->frames(60);
        until(*game, [&] { return game->model().activeBonusCounter == 0; });
    }
    EXPECT_FALSE(isHaveAnyModifier(*game->cell(TARGET).entity)) << game->board();
}

TEST(Gliders, FlyEvenWithNowhereToGo) {
    auto game = play("G 1 _ \n\n - E D"); // at most to the cell that they start from
    game->activateBonus({0, 0});
    until(*game, [&] { return game->model().activeBonusCounter == 1; });
    until(*game, [&] { return game->model().activeBonusCounter == 0; });
}
