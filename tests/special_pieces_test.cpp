// Rockets, bombs and rainbows: which cells they reach, when, and what stands beside.
#include "blasts.h"

#include "board/specials/bonus_behaviour.h"
#include "board/view/effects_pool.h"

#include <set>

namespace {

struct Put {
    GridPosition at;
    std::string piece, cell = "-";
};

// Nine by nine gems without a match. New pieces could only come in at the lower right corner.
std::unique_ptr<BoardGame> among(const std::vector<Put>& changes) {
    std::string pieces, cells;
    for (int y = 0; y < 9; ++y) {
        for (int x = 0; x < 9; ++x) {
            Put put{{x, y}, {"rybmg"[(x + 2 * y) % 5]}, x == 8 && y == 8 ? "D" : "-"};
            for (const Put& change : changes)
                if (change.at == put.at) put = change;
            pieces += put.piece + " ";
            cells += (put.piece == "_" ? "_" : put.cell) + " ";
        }
        pieces += "\n", cells += "\n";
    }
    auto game = play(pieces + "\n" + cells);
    game->frames(1);
    return game;
}

std::string rows(const BoardGame& game) { // o: a piece, .: none, _: a hole
    std::string text = "\n";
    for (int y = 0; y < 9; ++y, text += "\n")
        for (int x = 0; x < 9; ++x) {
            const Cell* cell = game.model().getCell(x, y);
            text += !cell ? '_' : cell->entity ? 'o' : '.';
        }
    return text;
}

bool isOver(const BoardGame& game) { return game.model().activeBonusCounter == 0; }
float untilFired(BoardGame& game, GridPosition at) {
    return until(game, [&] { return !game.cell(at).entity || game.cell(at).entity->behaveComponent.isBonusActivated; });
}
// From the touch to the last hit, while everything is still held in its place.
void fire(BoardGame& game, GridPosition from, GridPosition to) {
    from == to ? game.activateBonus(from) : game.swap(from, to);
    untilFired(game, to);
    until(game, [&] { return isOver(game); });
}

TEST(SpecialPieces, ReachTheirCells) {
    const struct {
        std::vector<Put> pieces;
        GridPosition from, to;
        std::string left;
    } CASES[] = {
        {{{{4, 4}, "B"}}, {4, 4}, {4, 4}, R"(
ooooooooo
ooooooooo
ooo...ooo
oo.....oo
oo.....oo
oo.....oo
ooo...ooo
ooooooooo
ooooooooo
)"},
        {{{{0, 0}, "B"}}, {0, 0}, {0, 0}, R"(
...oooooo
...oooooo
..ooooooo
ooooooooo
ooooooooo
ooooooooo
ooooooooo
ooooooooo
ooooooooo
)"},
        {{{{1, 4}, "H"}, {{3, 4}, "_"}, {{5, 4}, "c2'i1"}, {{7, 4}, "c2"}}, {1, 4}, {1, 4}, R"(
ooooooooo
ooooooooo
ooooooooo
ooooooooo
..._.o.oo
ooooooooo
ooooooooo
ooooooooo
ooooooooo
)"},
        {{{{4, 4}, "V"}, {{4, 1}, "+5"}}, {4, 4}, {4, 4}, R"(
ooooooooo
oooo.oooo
oooo.oooo
oooo.oooo
oooo.oooo
oooo.oooo
oooo.oooo
oooo.oooo
oooo.oooo
)"},
        {{{{3, 4}, "V"}, {{4, 4}, "V"}}, {3, 4}, {4, 4}, R"(
oooo.oooo
oooo.oooo
oooo.oooo
oooo.oooo
.........
oooo.oooo
oooo.oooo
oooo.oooo
oooo.oooo
)"},
        {{{{3, 4}, "B"}, {{4, 4}, "H"}, {{5, 3}, "c2"}}, {3, 4}, {4, 4}, R"(
ooo..oooo
ooo..oooo
ooo..oooo
.....oooo
.........
.........
ooo...ooo
ooo...ooo
ooo...ooo
)"},
        {{{{1, 0}, "V"}, {{0, 0}, "B"}}, {1, 0}, {0, 0}, R"(
.........
.........
..ooooooo
..ooooooo
..ooooooo
..ooooooo
..ooooooo
..ooooooo
..ooooooo
)"},
        {{{{4, 3}, "B"}, {{4, 4}, "B"}}, {4, 3}, {4, 4}, R"(
ooooooooo
ooo...ooo
oo.....oo
o.......o
o.......o
o.......o
oo.....oo
ooo...ooo
ooooooooo
)"},
        {{{{3, 4}, "B"}, {{4, 4}, "B"}, {{5, 4}, "_"}}, {3, 4}, {4, 4}, R"(
ooooooooo
ooo...ooo
oo.....oo
o......oo
o...._.oo
o......oo
oo.....oo
ooo...ooo
ooooooooo
)"},
        {{{{3, 4}, "R"}, {{4, 4}, "R"}}, {3, 4}, {4, 4}, R"(
.........
.........
.........
.........
.........
.........
.........
.........
.........
)"},
    };
    for (const auto& [pieces, from, to, left] : CASES) {
        auto game = among(pieces);
        fire(*game, from, to);
        EXPECT_EQ(left, rows(*game));
        expectAtRest(*game);
    }
}

TEST(SpecialPieces, ARocketWithABombHitsItsOwnCellOnce) {
    auto game = play(R"(
        r y b m g r
        b m g r y b
        g r B H m g
        y b m g r y
        m g r y b m
        r y b m g r

        - - - -  - -
        - - - -  - -
        - - - q2 - -
        - - - -  - -
        - - - -  - -
        - - - -  - D
    )");
    game->frames(1);
    fire(*game, {2, 2}, {3, 2});
    EXPECT_BOARD(*game, R"(
        r y . . . r
        . . . . . .
        . . . . . .
        . . . . . .
        m g . . . m
        r y . . . r

        - - - -  - -
        - - - -  - -
        - - - q1 - -
        - - - -  - -
        - - - -  - -
        - - - -  - D
    )");
}

// Not even a portal takes them away meanwhile.
TEST(SpecialPieces, TwoRainbowsFireOnceAndWhereTheyWereMerged) {
    auto game = play("y R R m \n g b m y \n\n - - Ia - \n - - - Oa/D");
    game->frames(1);
    game->swap({1, 0}, {2, 0});
    game->empty({{3, 1}});
    untilFired(*game, {2, 0});
    EXPECT_TRUE(isContainBonus(&game->cell({2, 0})));
    EXPECT_EQ(1, game->model().activeBonusCounter);
    expectAtRest(*game);
}

TEST(SpecialPieces, ABombGoesAtOnceAndItsSurroundingsTogether) {
    auto game = among({{{4, 4}, "B"}, {{4, 1}, "b'w2"}, {{7, 4}, "b'w2", "-/L"}});
    const int moves = game->moves();
    game->activateBonus({4, 4});
    untilEmpty(*game, {4, 4});
    EXPECT_EQ(1, game->model().activeBonusCounter);
    const auto left = [&] {
        return std::ranges::count_if(game->model().getAllCells(), [](const Cell* cell) { return cell->entity != nullptr; });
    };
    EXPECT_NEAR(0.25f, until(*game, [&] { return left() != 80; }), 0.04f);
    EXPECT_EQ(60, left());
    EXPECT_NEAR(0.4f, until(*game, [&] { return windowOf(*game, {4, 1}) == 1; }), 0.04f);
    expectAtRest(*game);
    EXPECT_EQ(2, windowOf(*game, {7, 4})); // behind its wall
    EXPECT_EQ(moves - 1, game->moves());
}

TEST(SpecialPieces, ARocketTakesItsTime) {
    auto game = among({{{0, 4}, "H"}});
    game->activateBonus({0, 4});
    untilFired(*game, {0, 4});
    EXPECT_NEAR(0.15f, untilEmpty(*game, {0, 4}), 0.04f);
    EXPECT_NEAR(0.2f, untilEmpty(*game, {8, 4}), 0.02f);
    expectAtRest(*game);
}

// Those that are seen; the damage doesn't wait for them.
TEST(SpecialPieces, SendRocketsToTheFirstObstacleOrFarAway) {
    const struct {
        std::vector<Put> pieces;
        GridPosition from;
        int rockets;
        std::set<GridPosition> ends; // on the board
    } CASES[] = {
        {{{{4, 4}, "H"}, {{6, 4}, "c2"}, {{2, 4}, "c2'i1"}, {{1, 4}, "_"}}, {4, 4}, 2, {{6, 4}}},
        {{{{4, 4}, "V"}, {{4, 1}, "+5"}}, {4, 4}, 2, {{4, 1}}},
        {{{{4, 4}, "V"}, {{3, 4}, "V"}, {{4, 7}, "c1"}, {{7, 4}, "c1"}}, {3, 4}, 4, {{4, 7}, {7, 4}}},
        {{{{4, 0}, "H"}, {{3, 0}, "B"}, {{5, 3}, "c1"}, {{0, 1}, "c1"}}, {3, 0}, 12, {{5, 3}, {0, 1}}},
    };
    for (const auto& [pieces, from, rockets, ends] : CASES) {
        auto game = among(pieces);
        const GridPosition to = pieces[0].at;
        from == to ? game->activateBonus(from) : game->swap(from, to);
        untilFired(*game, to);
        const auto seen = [](std::string_view name) {
            std::vector<Vec3> places;
            for (const Object* effect : scene::find("Effects Holder")->children())
                if (effect->name() == name && effect->isActive()) places.push_back(effect->position());
            return places;
        };
        EXPECT_EQ(rockets, std::ssize(seen(EffectNames::ROCKET_TO_LAUNCH_NAME)));
        std::set<GridPosition> reached;
        for (int i = 0; i < 30; ++i, game->frames(1))
            for (const Vec3 place : seen(EffectNames::ROCKET_MEET_OBSTACLE_NAME))
                for (const Cell* cell : game->model().getAllCells())
                    if (getViewPosition(*cell) == place) reached.insert(cell->positionInModel);
        EXPECT_EQ(ends, reached);
        game->frames(100);
        EXPECT_TRUE(seen(EffectNames::ROCKET_TO_LAUNCH_NAME).empty());
    }
}

// What is left of a window with two hit points.
TEST(SpecialPieces, AreFeltBesideTheirCells) {
    const struct {
        const char* what;
        std::vector<Put> pieces;
        GridPosition window;
        int left;
    } CASES[] = {
        {"beside a gem of the line", {{{4, 4}, "H"}, {{6, 3}, "r'w2"}}, {6, 3}, 1},
        {"behind a wall", {{{4, 4}, "H"}, {{6, 3}, "r'w2", "-/D"}}, {6, 3}, 2},
        {"beside a covered gem", {{{4, 4}, "H"}, {{6, 4}, "r'i2"}, {{6, 3}, "r'w2"}}, {6, 3}, 2},
        {"at the flank of the rocket, even behind a wall", {{{4, 4}, "H"}, {{4, 3}, "r'w2", "-/D"}}, {4, 3}, 1},
        {"ahead of an upright rocket", {{{4, 4}, "V"}, {{5, 4}, "r'w2"}}, {5, 4}, 1},
        {"in the line", {{{4, 4}, "H"}, {{6, 4}, "r'w2"}}, {6, 4}, 1},
        {"within a bomb's reach", {{{4, 4}, "B"}, {{6, 4}, "r'w2"}}, {6, 4}, 1},
        {"at the corner of a bomb's reach", {{{4, 4}, "B"}, {{6, 6}, "r'w2"}}, {6, 6}, 1},
        {"far away", {{{4, 4}, "B"}, {{7, 7}, "r'w2"}}, {7, 7}, 2},
    };
    for (const auto& [what, pieces, window, left] : CASES) {
        auto game = among(pieces);
        fire(*game, {4, 4}, {4, 4});
        game->frames(30); // a bomb's push arrives later
        EXPECT_EQ(left, windowOf(*game, window)) << what;
    }
}

TEST(SpecialPieces, BreakWalls) {
    const struct {
        const char* what;
        std::vector<Put> pieces;
        GridPosition from, cell;
        int left; // the walls of that cell, all four of which stood
    } CASES[] = {
        {"in a row", {{{4, 4}, "H"}}, {4, 4}, {6, 4}, 3},
        {"in a column", {{{4, 4}, "V"}}, {4, 4}, {4, 6}, 12},
        {"a cookie keeps the one behind it", {{{4, 4}, "H"}, {{6, 4}, "c2"}}, {4, 4}, {6, 4}, 7},
        {"within a bomb's reach", {{{4, 4}, "B"}}, {4, 4}, {4, 5}, 0},
        {"at the edge of a bomb's reach", {{{4, 4}, "B"}}, {4, 4}, {4, 6}, 1},
        {"beside a rocket with a bomb", {{{4, 4}, "H"}, {{3, 4}, "B"}}, {3, 4}, {5, 5}, 0},
        {"farther away from them", {{{4, 4}, "H"}, {{3, 4}, "B"}}, {3, 4}, {6, 5}, 3},
        {"where two rainbows were", {{{4, 4}, "R"}, {{3, 4}, "R"}}, {3, 4}, {0, 8}, 0},
    };
    for (const auto& [what, pieces, from, cell, left] : CASES) {
        auto game = among(pieces);
        game->cell(cell).walls = Walls(15);
        fire(*game, from, {4, 4});
        EXPECT_EQ(left, game->cell(cell).walls.value()) << what;
    }
}

// A tap fires in the next step, a swap five steps later, a blast on the second step after it.
TEST(SpecialPieces, CountDown) {
    const auto stepsUntilFired = [](BoardGame& game, GridPosition at) {
        until(game, [&] { return game.cell(at).entity->isBonusActive(); });
        const int begin = game.flow().stepCounter();
        untilFired(game, at);
        return game.flow().stepCounter() - begin;
    };
    {
        auto tapped = among({{{4, 4}, "H"}});
        tapped->activateBonus({4, 4});
        EXPECT_EQ(1, stepsUntilFired(*tapped, {4, 4}));
    }
    {
        auto swapped = among({{{4, 4}, "H"}});
        swapped->swap({4, 4}, {5, 4});
        EXPECT_EQ(6, stepsUntilFired(*swapped, {5, 4}));
    }
    {
        auto falling = among({{{4, 4}, "B"}}); // its blast would miss it
        falling->cell({4, 4}).entity->behaveComponent.isTweenFalling.begin(0.3f);
        falling->activateBonus({4, 4});
        EXPECT_NEAR(0.35f, untilEmpty(*falling, {4, 4}), 0.06f);
    }
    auto chained = among({{{4, 4}, "H"}, {{6, 4}, "V"}});
    chained->activateBonus({4, 4});
    EXPECT_EQ(2, stepsUntilFired(*chained, {6, 4}));
    expectAtRest(*chained);
}

TEST(SpecialPieces, SetEachOtherOffUnlessCoveredOrNew) {
    auto game = among({{{0, 4}, "H"}, {{2, 4}, "V"}, {{5, 4}, "B'c1"}, {{7, 4}, "B"}});
    const Entity &covered = *game->cell({5, 4}).entity, &fresh = *game->cell({7, 4}).entity;
    game->cell({7, 4}).entity->behaveComponent.isImmuneForDamage.begin(1.6f);
    game->activateBonus({0, 4});
    untilEmpty(*game, {2, 0}); // the upright one has fired
    expectAtRest(*game);
    EXPECT_TRUE(isCurrentBonus(covered, BonusTypes::BOMB) && !isHaveAnyModifier(covered));
    EXPECT_TRUE(isCurrentBonus(fresh, BonusTypes::BOMB));
}

// Which piece stays, which one counts as used at once, and what is told of the player.
TEST(SpecialPieces, Merge) {
    using enum BonusTypes;
    using Pair = DoubleBonusTypes;
    using Goal = Target::CollectTypes;
    using Data = PlayerFieldBehaviourData;
    const struct {
        const char *moved, *other;
        BonusTypes stays;
        Pair pair;
        Goal used;
        int Data::* counter;
    } CASES[] = {
        {"B", "V", ROCKET_V, Pair::ROCKET_BOMB, Goal::BOMB, &Data::explodedRocketBomb},
        {"H", "B", ROCKET_H, Pair::ROCKET_BOMB, Goal::BOMB, &Data::explodedRocketBomb},
        {"V", "V", ROCKET_H, Pair::ROCKET_ROCKET, Goal::ROCKET, &Data::explodedRocketRocket},
        {"B", "B", BOMB, Pair::BOMB_BOMB, Goal::BOMB, &Data::explodedBombBomb},
        {"G", "G", GLIDER, Pair::JET_JET, Goal::JET, &Data::explodedGliderGlider},
        {"G", "B", GLIDER, Pair::JET_BOMB, Goal::BOMB, &Data::explodedGliderBomb},
        {"V", "G", GLIDER, Pair::JET_ROCKET_V, Goal::ROCKET, &Data::explodedRocketGlider},
        {"G", "H", GLIDER, Pair::JET_ROCKET_H, Goal::ROCKET, &Data::explodedRocketGlider},
        {"R", "H", RAINBOW, Pair::RAINBOW_ROCKET, Goal::ROCKET, &Data::explodedRocketRainbow},
        {"B", "R", RAINBOW, Pair::RAINBOW_BOMB, Goal::BOMB, &Data::explodedBombRainbow},
        {"R", "G", RAINBOW, Pair::RAINBOW_JET, Goal::JET, &Data::explodedGliderRainbow},
        {"R", "R", RAINBOW, Pair::RAINBOW_RAINBOW, Goal::RAINBOW, &Data::explodedRainbowRainbow},
    };
    for (const auto& [moved, other, stays, pair, used, counter] : CASES) {
        SCOPED_TRACE(std::string(moved) + other);
        auto game = among({{{3, 4}, moved}, {{4, 4}, other}});
        Target& goal = game->model().targets.levelTargets[1];
        goal.type = Target::Types::COLLECT;
        goal.collectGoal = used;
        goal.limitCount = 99;
        game->swap({3, 4}, {4, 4});
        until(*game, [&] { return game->cell({4, 4}).entity->isBonusActive(); });
        const Entity& merged = *game->cell({4, 4}).entity;
        EXPECT_EQ(stays, merged.bonusType());
        EXPECT_EQ(pair, merged.doubleBonusType);
        EXPECT_TRUE(game->cell({3, 4}).entity->is(EntityTypes::NONE));
        EXPECT_EQ(1, goal.currentCount);
        expectAtRest(*game);
        EXPECT_EQ(1, (*game->services.behaviour.collectedData()).*counter);
    }
}

TEST(SpecialPieces, ARainbowTakesTheColourItWasSwappedWith) {
    auto game = among({{{4, 4}, "R"},
                       {{0, 1}, "b'i2"},
                       {{2, 0}, "b'w1"},
                       {{1, 3}, "b"},
                       {{0, 3}, "c3"},
                       {{2, 3}, "c3", "-/L"},
                       {{1, 1}, "c3"},
                       {{5, 4}, "b"}});
    game->swap({4, 4}, {5, 4});
    untilFired(*game, {5, 4});
    EXPECT_NEAR(2.35f, untilEmpty(*game, {4, 4}), 0.04f);
    std::string left;
    for (const Cell* cell : game->model().getAllCells())
        if (cell->entity && isCurrentColor(*cell->entity, GemColors::BLUE))
            left += std::to_string(cell->positionInModel.x) + "," + std::to_string(cell->positionInModel.y) + " ";
    EXPECT_EQ("0,1 2,0 ", left);
    EXPECT_EQ(1, getModifierHitPoints(*game->cell({0, 1}).entity, EntityModifierTypes::ICE));
    EXPECT_EQ(1, windowOf(*game, {2, 0}));
    EXPECT_EQ(2, game->cell({0, 3}).entity->hp());
    EXPECT_EQ(3, game->cell({2, 3}).entity->hp()); // behind its wall
    EXPECT_EQ(3, game->cell({1, 1}).entity->hp()); // beside the one under ice
    game->frames(19);                              // 0.32 s
    for (const Cell* cell : game->model().getAllCells()) EXPECT_FALSE(getBlockStatus(*cell, BlockPurpose::SWITCHING));
    expectAtRest(*game);
}

TEST(SpecialPieces, ARainbowTakesThatColourAlsoWhereItsGemMatches) {
    auto game = among({{{4, 4}, "R"},
                       {{5, 4}, "b"},
                       {{4, 5}, "b"},
                       {{4, 6}, "b"},
                       {{0, 1}, "r"}, // the most frequent ones
                       {{5, 1}, "r"},
                       {{3, 2}, "r"},
                       {{8, 2}, "r"}});
    game->swap({4, 4}, {5, 4});
    untilFired(*game, {5, 4});
    untilEmpty(*game, {5, 4});
    EXPECT_TRUE(game->model().getAllCellsWithColor(GemColors::BLUE).empty()) << game->board();
}

TEST(SpecialPieces, ARainbowMadeByASwapForgetsItWhenABlastSetsItOff) {
    auto game = among({{{2, 3}, "m"}, {{3, 3}, "m"}, {{4, 3}, "y"}, {{4, 2}, "m"}, {{5, 3}, "m"}, {{6, 3}, "m"}});
    game->swap({4, 2}, {4, 3});
    game->settle();
    const auto rainbow = std::ranges::find_if(game->model().getAllCells(), isContainBonus);
    ASSERT_NE(rainbow, game->model().getAllCells().end());
    ASSERT_EQ((*rainbow)->entity->bonusType(), BonusTypes::RAINBOW);
    EXPECT_TRUE(game->controller->levelHistory().switchHistory.getSwitchPairs().empty());
}

TEST(SpecialPieces, ARainbowTurnsTheMostFrequentGemsIntoItsPartner) {
    const struct {
        const char* partner;
        std::vector<BonusTypes> kinds;
    } CASES[] = {{"B", {BonusTypes::BOMB}}, {"G", {BonusTypes::GLIDER}}, {"V", {BonusTypes::ROCKET_H, BonusTypes::ROCKET_V}}};
    for (const auto& [partner, kinds] : CASES) {
        auto game = among({{{3, 4}, partner}, {{4, 4}, "R"}, {{0, 1}, "g"}, {{8, 0}, "g"}, {{2, 0}, "g'c1"}});
        const auto greens = std::ranges::count_if(game->model().getAllCells(), [](const Cell* cell) {
            return isFreeGem(*cell) && cell->entity->gemColor() == GemColors::GREEN;
        });
        fire(*game, {3, 4}, {4, 4});
        int made = 0;
        for (const Cell* cell : game->model().getAllCells())
            if (isContainBonus(cell)) {
                ++made;
                EXPECT_TRUE(std::ranges::count(kinds, cell->entity->bonusType()));
                EXPECT_TRUE(cell->entity->isBonusActive());
                EXPECT_TRUE(cell->entity->stepsToActivate >= 2 && cell->entity->stepsToActivate <= 5);
            }
        EXPECT_EQ(greens, made);
        EXPECT_FALSE(isHaveAnyModifier(*game->cell({2, 0}).entity)); // its chain took the blow
        expectAtRest(*game);
    }
}

}
