#include "board_game.h"

#include "board/refill/fall_down_calculator.h"
#include "board/view/entity_view.h"

#include <random>

namespace {

constexpr CommandTypes FALL = CommandTypes::P_FALL_DOWN;

TEST(Fall, SlidesFeedACoveredColumn) {
    auto game = play(R"(
        r r'c1 r
        y .    y
        b .    b
        g .    g
    )");
    game->next(0, "p p");
    game->next(2, "p");

    game->run<FALL>();
    EXPECT_BOARD(*game, R"(
        p r'c1 p
        r .    r
        y y    b
        g b    g
    )");
    game->run<FALL>();
    EXPECT_BOARD(*game, R"(
        p r'c1 p
        r p    r
        y y    b
        g b    g
    )");
    const std::string full = game->board();
    game->run<FALL>();
    EXPECT_EQ(full, game->board());
}

struct Case {
    const char* name;
    const char* before; // gaps are dots
    const char* after;  // one step
};
void PrintTo(const Case& c, std::ostream* out) { *out << c.name; }

class OneStep : public testing::TestWithParam<Case> {};

TEST_P(OneStep, Moves) {
    auto game = play(GetParam().before);
    for (int column = 0; column < game->model().levelSize.x; ++column) game->next(column, "p p p");
    game->run<FALL>();
    EXPECT_BOARD(*game, GetParam().after);
}

INSTANTIATE_TEST_SUITE_P(
    Fall, OneStep,
    testing::Values(Case{"a stack moves by one and lets one in", "r\ny\n.", "p\nr\ny"},
                    Case{"down before sideways", "r y\n. .", "p p\nr y"},
                    Case{"left before right", "_ r _\n. k .\n\n_ D _\n- - -", "_ p _\nr k .\n\n_ D _\n- - -"},
                    Case{"a key never slides", "_ k _\n. b .\n\n_ D _\n- - -", "_ k _\n. b .\n\n_ D _\n- - -"},
                    Case{"ice falls, a chain stays", "r'i1 y'c1\n. .", "p y'c1\nr'i1 ."},
                    Case{"a wall below", "r\n.\n\n-/D\n-", "r\n.\n\n-/D\n-"},
                    Case{"a wall above an entry keeps new pieces out", ".\nr\n\n-/U\n-", ".\nr\n\n-/U\n-"},
                    Case{"fall doors are the only entries", ". .\nr y\n\nD -\n- -", "p .\nr y\n\nD -\n- -"},
                    Case{"a portal takes what rests on its entrance", "r .\ny b\n\nIa Oa\n- -", "p r\ny b\n\nIa Oa\n- -"},
                    Case{"an exit is filled through its portal only", "r _\n. y'c1\n\n- _\nOa Ia", "r _\n. y'c1\n\n- _\nOa Ia"}),
    [](auto& info) {
        std::string name = info.param.name;
        std::ranges::replace_if(name, [](char c) { return !std::isalnum(c); }, '_');
        return name;
    });

// What the refill foresees is what will happen.
TEST(Fall, AWholeFallEndsWhereItsStepsLead) {
    constexpr const char* BOARDS[] = {R"(
        r y b m g r
        y r m b y g
        b m y r g b
        g g m y b r
        r b y m r y
    )",
                                      R"(
        r y    b  m _ r
        y r    m  _ y g
        b m'c1 y  r g b
        g _    m  y b k
        r b    y  m r y
        m b    r  g y b

        - -    -  - _ -
        - -/D  -  _ - -
        - -    W1 - - -
        - _    -  - - -
        - -/L  -  - - s
        - -    -  - - -
    )"};
    std::mt19937 random(7);
    for (const char* board : BOARDS)
        for (int round = 0; round < 100; ++round) {
            auto game = play(board);
            LevelModel& model = game->model();
            game->flow().stop();
            for (const Cell* cell : model.getAllCells())
                if (cell->entity && random() % 3 == 0) game->empty({cell->positionInModel});
            const std::string start = game->board();

            std::vector<Entity*> pieces;
            for (const Cell* cell : model.getAllCells()) pieces.push_back(cell->entity);
            const auto places = [&] { // of the old pieces; new ones are alike
                std::vector<Entity*> there;
                for (const Cell* cell : model.getAllCells()) {
                    const bool isOld = std::ranges::find(pieces, cell->entity) != pieces.end();
                    there.push_back(isOld ? cell->entity : nullptr);
                }
                return there;
            };

            FullFallDownCalculatorComponent calculator(model);
            const FallGameFieldVO fall = calculator.executeFallCalculation();
            const std::vector<Entity*> foreseen = places();
            for (std::size_t i = 0; i < pieces.size(); ++i) model.getAllCells()[i]->entity = pieces[i];

            int newPieces = 0;
            game->replace<CommandTypes::P_PROCESS_ALGORITHM>([&](auto) { ++newPieces; });
            for (std::string before; before != game->board();) {
                before = game->board();
                game->run<CommandTypes::P_FALL_DOWN>();
            }
            EXPECT_EQ(foreseen, places()) << start << "\nbecame\n" << game->board();
            EXPECT_EQ(std::ranges::count_if(fall.entityFallPositionData, [](auto& record) { return record.isEntityNew; }),
                      newPieces);
            if (HasFailure()) return;
        }
}

// Nobody collects it where no goal asks for it, or while it is covered.
TEST(Fall, ACaughtIngredientIsForeseenWhereItStays) {
    auto game = play("1\n.\n.\n\n-\nE\n-");
    game->next(0, "r");
    game->run<FALL>(2);
    game->frames(20); // until it has landed
    game->run<FALL>();
    EXPECT_BOARD(*game, "r\n1\n.\n\n-\nE\n-");
    FullFallDownCalculatorComponent(game->model()).executeFallCalculation();
    EXPECT_BOARD(*game, "r\n1\n.\n\n-\nE\n-");

    std::swap(game->cell({0, 0}).entity, game->cell({0, 1}).entity); // the player takes it away
    game->run<FALL>();
    EXPECT_BOARD(*game, "?\n1\nr\n\n-\nE\n-");
}

TEST(Fall, NothingMatchesWhileItWaitsToGoThroughAPortal) {
    auto game = play(R"(
        r y y _
        b g m g
        m b r g
        y m g b

        Ia - - _
        -  - - Oa
        -  - - -
        -  - - -
    )");
    game->settle();
    game->next(0, "y b m");
    game->swap({2, 3}, {3, 3});
    game->settle();
    EXPECT_BOARD(*game, R"(
        m y y _
        b g m b
        m b r y
        y m b r

        Ia - - _
        -  - - Oa
        -  - - -
        -  - - -
    )");
}

TEST(Fall, PortalsThatFeedEachOtherLetANewPieceIn) {
    auto game = play("r\ng\ny\nb");
    game->settle();
    game->cell({0, 0}).portalAdditionalData = {false, {0, 3}, {}};
    game->cell({0, 3}).portalAdditionalData = {true, {0, 0}, {}};
    game->empty({{0, 1}});
    game->next(0, "m");
    game->flow().inGameBoosterUsed();
    game->settle();
    EXPECT_BOARD(*game, "m\nr\ny\nb"); // the gap went round once
}

TEST(Fall, NothingEntersALockedGapAndTheStackAboveCountsAsFalling) {
    auto game = play(R"(
        r
        y
        .
        b
    )");
    game->flow().stop();
    CellBlockInitiatorInfo holder;
    blockCellForAWhile(game->cell({0, 2}), holder, BlockPurpose::ALL, 0.2f);
    const std::string before = game->board();
    game->run<CommandTypes::P_FALL_DOWN>(3);
    EXPECT_EQ(before, game->board());
    EXPECT_TRUE(game->cell({0, 0}).entity->behaveComponent.isFalling());
    EXPECT_TRUE(game->cell({0, 1}).entity->behaveComponent.isFalling());
    EXPECT_FALSE(game->model().isGameFieldReadyToFill);
    game->frames(13);
    game->run<CommandTypes::P_FALL_DOWN>();
    EXPECT_BOARD(*game, "?\nr\ny\nb");
}

TEST(Fall, PiecesNeverSlowDownOnTheirWay) {
    for (const float dt : {1 / 30.f, 1 / 60.f}) {
        auto game = play("r\n.\n.\n.\n.");
        game->frames(1, dt);
        game->flow().inGameBoosterUsed();
        std::map<const Entity*, std::pair<float, float>> falling; // height and the way of the last frame
        for (int frame = 0; frame < 12; ++frame) {
            for (const Cell* cell : game->model().getAllCells()) {
                if (!cell->entity) continue;
                const float height = cell->entity->viewComponent->object().position().y;
                const auto [known, isNew] = falling.try_emplace(cell->entity, height, 0.f);
                auto& [before, way] = known->second;
                if (!isNew && height > getViewPosition(*cell).y) EXPECT_GE(before - height, way * 0.9f) << frame << " " << dt;
                way = std::exchange(before, height) - height;
            }
            game->frames(1, dt);
        }
        EXPECT_GE(falling.size(), 3u);
    }
}

// Also when the next fall begins before it is through.
TEST(Fall, APieceSinksIntoAPortalAndComesOutOverItsExit) {
    constexpr float INDENT = 0.5f, TOLERANCE = 1e-3f;
    for (const char* below : {"g", "."}) {
        auto game = play("y'i1 .\nb " + std::string(below) + "\n\nIa Oa\n- -");
        game->flow().stop();
        const Vec3 entrance = getViewPosition(game->cell({0, 0})), exit = getViewPosition(game->cell({1, 0}));
        const Object& piece = game->cell({0, 0}).entity->viewComponent->object();
        game->run<FALL>();
        bool isThrough = false;
        float height = entrance.y;
        for (int frame = 0; frame < 12; ++frame) {
            if (frame == 5) game->run<FALL>();
            game->frames(1);
            const Vec3 place = piece.position();
            if (!isThrough && std::abs(place.x - exit.x) < TOLERANCE) {
                isThrough = true;
                height = exit.y + INDENT;
            }
            EXPECT_NEAR(place.x, isThrough ? exit.x : entrance.x, TOLERANCE) << frame;
            EXPECT_LE(place.y, height + TOLERANCE) << frame;
            EXPECT_GE(place.y, isThrough ? exit.y - 1.5f : entrance.y - INDENT - TOLERANCE) << frame;
            height = place.y;
            const auto parts = piece.findAll<Sprite>();
            ASSERT_EQ(parts.size(), 2u);
            EXPECT_NEAR(parts[0]->colour.a, parts[1]->colour.a, .2f) << "the gem and its ice, frame " << frame;
        }
        EXPECT_TRUE(isThrough);
        game->frames(60);
        const Vec3 home = getViewPosition(game->cell({1, *below == '.'}));
        EXPECT_NEAR(home.x, piece.position().x, TOLERANCE);
        EXPECT_NEAR(home.y, piece.position().y, TOLERANCE);
    }
}

// The end of a won level takes every cover off, while other pieces go off below.
TEST(Fall, ACoverThatIsTakenOffStaysWithItsPiece) {
    auto game = play(R"(
        V'i3 t'w1
        r    y
        b    g
    )");
    game->flow().stop();
    const float ice =
        game->controller->entityPool().setEntityModifierHpToZeroAndDestroyEntity(game->cell({0, 0}), EntityModifierTypes::ICE);
    game->controller->entityPool().setEntityModifierHpToZeroAndDestroyEntity(game->cell({1, 0}), EntityModifierTypes::WINDOW);
    game->frames(2);
    game->empty({{0, 2}, {1, 2}});
    game->next(0, "m");
    game->next(1, "p");
    game->run<FALL>();
    EXPECT_BOARD(*game, "m p\nV'i2 t\nr y");
    game->frames(static_cast<int>(ice / BoardGame::FRAME));
    EXPECT_BOARD(*game, "m p\nV .\nr y");
}

}
