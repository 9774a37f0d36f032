#include "board_game.h"

#include "board/matching/combination_comparer.h"
#include "board/matching/field_combination_searcher.h"
#include "board/matching/match_searcher.h"
#include "board/refill/algorithm_log.h"
#include "board/refill/color_choose_helper.h"
#include "board/refill/decision_maker.h"
#include "board/refill/ingredients_generator.h"
#include "board/refill/refill_makers.h"
#include "board/view/cell_view.h"
#include "board/view/entity_view.h"

#include <filesystem>
#include <fstream>

namespace {

LevelVO emptyLevel(int columns, int rows) {
    std::string text;
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) text += ". ";
        text += '\n';
    }
    return readLevelText(text);
}

std::vector<Combination> findMoves(BoardGame& game) {
    MatchSearcher searcher(game.model());
    return searcher.findAllPossiblesCombinationsOnField(false);
}

bool hasMatch(BoardGame& game) {
    FieldCombinationSearcher searcher(game.model());
    CombinationComparer comparer(game.model());
    return std::ranges::any_of(searcher.findAllRawCombinations(),
                               [&](const RawCombination& region) { return comparer.isMatch(region); });
}

const GFF_BaseMoveData& lastRefill(BoardGame& game) { return game.controller->levelHistory().getCurrentTurnFieldFillData(); }

// What would enter that column, as the plan has it.
std::vector<GFF_NewEntityData> takePlanned(BoardGame& game, int column, int count) {
    std::vector<GFF_NewEntityData> planned(count);
    for (GFF_NewEntityData& piece : planned)
        piece = game.controller->howFillTheFieldDecisionMaker().getGemFallingAtColumn(column);
    return planned;
}

void planAfterClearing(BoardGame& game, std::initializer_list<GridPosition> cells) {
    for (const GridPosition cell : cells) game.cell(cell).isUseByAlgorithm = true;
    game.run<CommandTypes::P_PROCESS_ALGORITHM>();
}

}

// The first board

TEST(Refill, TheFirstBoardIsWorthItsBudget) {
    const LevelVO level = emptyLevel(6, 5);
    for (std::uint64_t seed = 1; seed <= 50; ++seed) {
        BoardGame game(level, {.seed = seed});
        const GFF_BaseMoveData& record = lastRefill(game);
        EXPECT_EQ(record.fullFieldWorth, 9);
        EXPECT_EQ(record.startMoveWorthOfField, 0);
        EXPECT_EQ(record.endMoveWorthOfField, 9);
        EXPECT_EQ(record.combinationsByMove.size(), 3);
        const std::vector<Combination> moves = findMoves(game);
        EXPECT_TRUE(moves.size() == 2 || moves.size() == 3) << game.board();
        for (const Combination& move : moves) EXPECT_EQ(move.type, BonusTypes::SIMPLE) << game.board();
        const std::string before = game.board();
        game.frames(60);
        EXPECT_EQ(game.board(), before);
    }
}

TEST(Refill, EveryLevelStartsWithAMoveAndWithoutAMatch) {
    for (const auto& file : std::filesystem::directory_iterator("levels")) {
        if (file.path().extension() != ".json") continue;
        std::ifstream text(file.path());
        LevelContainerVO container;
        ASSERT_FALSE(readJson(std::string(std::istreambuf_iterator<char>(text), {}), container)) << file.path();
        const LevelVO level = *container.data();
        constexpr int EMPTY = static_cast<int>(CellModifierTypes::INITIAL_GENERATION_BLOCKER);
        const auto startsEmpty = [&](const Cell& cell) {
            const auto record = std::ranges::find(*level.gameField, cell.positionInModel, &LevelCell::position);
            return std::ranges::count(record->modifiers, EMPTY, &Modifier::type) > 0;
        };
        BoardGame game(level);
        SCOPED_TRACE(file.path().string() + "\n" + game.board());
        EXPECT_FALSE(hasMatch(game));
        EXPECT_FALSE(findMoves(game).empty());
        for (const Cell* cell : game.model().getAllCells()) {
            const bool isFilled = cell->entity && cell->entity->type != 0 && cell->entity->subtype + cell->entity->hp() != 0;
            EXPECT_TRUE(isFilled || isBlockByCellModifier(*cell) || startsEmpty(*cell));
        }
    }
}

TEST(Refill, CellsThatStartEmptyFillInTheFirstTurn) {
    BoardGame game(readLevelText(R"(
        r    y b .
        o'i2 y r b
        r    g y y

        -    - - X
        -    - - -
        -    - - -
    )"));
    EXPECT_FALSE(isGemGenerationBlocker(game.cell({3, 0})));
    EXPECT_TRUE(isContainGem(&game.cell({0, 1}))); // under its ice
    EXPECT_EQ(game.cell({0, 1}).entity->modifiers.count(), 1);
    game.settle();
    EXPECT_FALSE(game.cell({3, 0}).entity) << game.board();
    game.swap({1, 2}, {2, 2});
    game.settle();
    EXPECT_TRUE(isContainGem(&game.cell({3, 0}))) << game.board();
}

TEST(Refill, ObstaclesAreCountedForTheGoals) {
    LevelVO level = readLevelText(R"(
        r'i1 r'i1 r'i2 t'w1 t'w1
        y    b    y    b    y
        b    y    b    y    b

        -    -    -    -    -
        w1   w1   w1   w2   -
        W3   W3   -    -    -
    )");
    const auto remove = [](Target::RemoveTypes goal) {
        return RawTarget{.type = 2, .subtype = static_cast<int>(goal), .limit = goal == Target::RemoveTypes::TULIP ? 0 : 99};
    };
    using enum Target::RemoveTypes;
    level.levelTargets = {remove(WALLPAPER), remove(ICE), remove(WOOD_BOX), remove(TULIP)};
    const BoardGame game(level);
    std::vector<int> limits, shown;
    for (const auto& [key, target] : game.model().targets.levelTargets) {
        limits.push_back(target.limitCount);
        shown.push_back(target.countOnStart);
    }
    EXPECT_EQ(limits, (std::vector{5, 3, 2, 2}));
    EXPECT_EQ(shown, limits);
}

// The plan

TEST(Refill, PlanningLeavesTheBoardAsItWas) {
    auto game = play(R"(
        r      y    b    m   *   V
        b'i2   m    2    r   y   b
        g      *    y'c1 _   m   g
        y      c2   m    .   r   t'w1
        m      g    r    y   b   m

        D      -    -    D   -   D
        -      q1   E    Ia  -   -
        -      -    -    -   W2  -
        -      -    -    -   -   -
        t1/U   -    w2   Oa  -   -
    )");
    std::vector<Entity*> pieces;
    for (const Cell* cell : game->model().getAllCells()) pieces.push_back(cell->entity);
    const std::string before = game->board();
    game->flow().stop();
    for (int run = 0; run < 60; ++run) {
        int number = 0;
        for (Cell* cell : game->model().getAllCells()) cell->isUseByAlgorithm = (number++ * 7 + run) % 5 == 0;
        game->run<CommandTypes::P_PROCESS_ALGORITHM>();
        ASSERT_EQ(game->board(), before);
    }
    auto piece = pieces.begin();
    for (const Cell* cell : game->model().getAllCells()) {
        EXPECT_EQ(cell->entity, *piece++);
        EXPECT_FALSE(cell->isUseByAlgorithm);
        if (cell->entity) EXPECT_FALSE(cell->entity->behaveComponent.isFalling());
    }
}

TEST(Refill, ThePlannedMovesAreThereWhenAllHasLanded) {
    for (std::uint64_t seed = 1; seed <= 30; ++seed) {
        BoardGame game(emptyLevel(7, 7), {.seed = seed});
        game.settle();
        for (int turn = 0; turn < 5; ++turn) {
            const Combination move = findMoves(game).front();
            game.swap(move.targetCell->positionInModel, move.cellToSwitch->positionInModel);
            game.settle();
            EXPECT_FALSE(hasMatch(game)) << game.board();
            ASSERT_FALSE(findMoves(game).empty()) << game.board();
            for (const GFF_CombinationData& planned : lastRefill(game).combinationsByMove)
                for (const GridPosition cell : planned.cells) {
                    const GemColors color = game.cell(cell).entity->gemColor();
                    EXPECT_TRUE(color == planned.color || color == GemColors::MULTICOLOR) << game.board();
                }
        }
    }
}

// Each match in the first column draws the next three gems round the bend and into its place.
TEST(Refill, ABendInTheWayDownNeverMatchesForEver) {
    for (std::uint64_t seed = 1; seed <= 20; ++seed) {
        auto game = play(R"(
            _ r _ _
            _ r y _
            r g y b
            m b b m
            m r y g
            b m m _

            _   - _ _
            _   - - _
            -/U - - -
            -   - - -
            -   - - -
            -   - - _
        )",
                         {.seed = seed});
        game->settle();
        game->swap({0, 5}, {1, 5});
        EXPECT_LT(game->settle(), 10) << game->board();
        EXPECT_LE(game->controller->levelHistory().matchesInARow, 2) << "what has come in matched by itself";
    }
}

// The same two matches could be made in turn for ever, and each would cost a move.
TEST(Refill, NoBoardComesBackToThosePlayingAtTheTop) {
    LevelVO level = emptyLevel(7, 7);
    level.colorLimit = 4;
    int turns = 0, repeats = 0;
    for (std::uint64_t seed = 1; seed <= 30; ++seed) {
        BoardGame game(level, {.seed = seed});
        game.settle();
        std::set<std::string> boards;
        for (int turn = 0; turn < 20; ++turn, ++turns) {
            repeats += !boards.insert(game.board()).second;
            const std::vector<Combination> moves = findMoves(game);
            ASSERT_FALSE(moves.empty()) << game.board();
            const Combination& move =
                *std::ranges::min_element(moves, {}, [](const auto& each) { return each.cellToSwitch->positionInModel.y; });
            game.swap(move.targetCell->positionInModel, move.cellToSwitch->positionInModel);
            game.settle();
        }
    }
    EXPECT_EQ(repeats, 0) << "of " << turns;
}

TEST(Refill, PiecesEnterInTheOrderOfThePlan) {
    auto game = play(R"(
        r y
        b m
        g r
        b m
    )");
    const auto gem = [](GemColors color) { return GFF_NewEntityData{.subtype = static_cast<int>(color)}; };
    GFF_DecisionMaker& decisionMaker = game->controller->howFillTheFieldDecisionMaker();
    decisionMaker.setFutureFallingGems({{0, {gem(GemColors::YELLOW), gem(GemColors::BLUE), gem(GemColors::YELLOW)}}});
    int plans = 0;
    decisionMaker.weHaveNoEntitiesToFall.add([&] { ++plans; });

    game->empty({{0, 0}, {0, 1}, {0, 2}});
    game->run<CommandTypes::P_FALL_DOWN>(3);
    EXPECT_BOARD(*game, R"(
        y y
        b m
        y r
        b m
    )");
    EXPECT_EQ(plans, 0);
    game->empty({{0, 0}});
    game->run<CommandTypes::P_FALL_DOWN>();
    EXPECT_EQ(plans, 1);
    EXPECT_TRUE(isContainGem(&game->cell({0, 0})));
    EXPECT_EQ(
        std::ranges::count_if(game->app.log.lines,
                              [](const auto& line) { return line.text.find("We have no color for column") != line.text.npos; }),
        1);
}

TEST(Refill, SpecialPiecesEnterOnceWhenTheBoardIsFarBelowItsBudget) {
    int specials = 0;
    for (std::uint64_t seed = 1; seed <= 20; ++seed) {
        BoardGame game(emptyLevel(8, 8), {.seed = seed});
        game.controller->levelHistory().setMovesCount(10); // the goal is as far as ever
        GFF_DecisionMaker& decisionMaker = game.controller->howFillTheFieldDecisionMaker();
        GFF_BaseMoveData poor;
        poor.fullFieldWorth = 100;
        poor.endMoveWorthOfFieldWithBonuses = 50;
        decisionMaker.makeDecisionForMove(SessionStatus::PLAY, poor);

        std::vector<std::vector<BonusTypes>> rows;
        planAfterClearing(game, {{0, 7}, {1, 7}, {2, 7}, {3, 7}, {4, 7}, {5, 7}, {6, 7}, {7, 7}});
        EXPECT_EQ(lastRefill(game).moveDecision, GFF_DECISION_TYPES::FULL_BUDGET_AUTOFILL);
        EXPECT_EQ(lastRefill(game).endMoveWorthOfField, lastRefill(game).startMoveWorthOfField);
        EXPECT_EQ(decisionMaker.getDecisionForMove(), GFF_DECISION_TYPES::STANDART);
        poor.moveDecision = GFF_DECISION_TYPES::FULL_BUDGET_AUTOFILL;
        decisionMaker.makeDecisionForMove(SessionStatus::PLAY, poor);
        EXPECT_EQ(decisionMaker.getDecisionForMove(), GFF_DECISION_TYPES::STANDART) << "never twice in a row";
        bool wasSpecial = false;
        for (int column = 0; column < 8; ++column) {
            const bool isSpecial = takePlanned(game, column, 1)[0].type == EntityTypes::BONUS;
            EXPECT_FALSE(isSpecial && wasSpecial);
            specials += isSpecial;
            wasSpecial = isSpecial;
        }
    }
    EXPECT_GE(specials, 20); // 57.6 are to be filled, and the cheapest is worth 26
}

TEST(Refill, SpecialPiecesTakeNobodysPlace) {
    LevelVO level = emptyLevel(8, 8);
    level.countCookies = 1; // every new piece is one
    BoardGame game(level);
    game.controller->levelHistory().setMovesCount(10);
    game.controller->howFillTheFieldDecisionMaker().makeDecisionForMove(SessionStatus::PLAY, {});
    planAfterClearing(game, {{0, 7}, {2, 7}, {4, 7}, {6, 7}});
    EXPECT_EQ(lastRefill(game).moveDecision, GFF_DECISION_TYPES::FULL_BUDGET_AUTOFILL);
    for (const int column : {0, 2, 4, 6}) EXPECT_EQ(takePlanned(game, column, 1)[0].type, EntityTypes::COOKIE);
}

TEST(Refill, AnyColorWillDoWhereAllMatch) {
    auto game = play(R"(
        r r . y y
        _ _ b _ _
        _ _ b _ _
    )");
    game->model().colorLimit = 3;
    planAfterClearing(*game, {});
    const GFF_NewEntityData piece = takePlanned(*game, 2, 1)[0];
    EXPECT_TRUE(piece.type == EntityTypes::GEM && piece.subtype >= 1 && piece.subtype <= 3) << piece.subtype;
}

// What a level brings in

TEST(Refill, CookiesComeAtTheirInterval) {
    for (const auto& [interval, cookies] : {std::pair{0, 0}, {1, 3}, {2, 1}, {3, 1}, {4, 0}}) {
        LevelVO level = emptyLevel(5, 5);
        level.countCookies = interval;
        level.cookieStartLives = 2;
        BoardGame game(level);
        planAfterClearing(game, {{0, 0}, {0, 1}, {0, 2}});
        const std::vector<GFF_NewEntityData> planned = takePlanned(game, 0, 3);
        EXPECT_EQ(std::ranges::count(planned, EntityTypes::COOKIE, &GFF_NewEntityData::type), cookies) << interval;
        if (interval == 3) EXPECT_EQ(planned[2].hp, 2); // the last to enter stays on top
    }
}

TEST(Refill, IceIsCountedThroughTheWholeAttempt) {
    LevelVO level = emptyLevel(5, 5);
    level.countIce = 2;
    level.countDoubleIce = 3;
    BoardGame game(level);
    std::vector<int> ice;
    for (int refill = 0; refill < 2; ++refill) {
        planAfterClearing(game, {{0, 0}, {0, 1}, {0, 2}});
        for (const GFF_NewEntityData& piece : takePlanned(game, 0, 3)) ice.push_back(piece.iceHP);
    }
    EXPECT_EQ(ice, (std::vector{0, 1, 2, 1, 0, 2}));
}

TEST(Refill, IngredientsComeAsTheGoalNeedsThem) {
    LevelVO level = emptyLevel(5, 6);
    level.levelTargets = {{RawTarget{.type = 1, .subtype = 8, .limit = 5, .posibleLevelCount = 2}}};
    BoardGame game(level);
    const Target& goal = game.model().targets.levelTargets.at(0);
    for (int turn = 0; !goal.isCompleted(); ++turn) {
        ASSERT_LT(turn, 50) << goal.currentCount << "\n" << game.board();
        planAfterClearing(game, {{0, 5}, {1, 5}, {2, 5}, {3, 5}, {4, 5}});
        game.empty({{0, 5}, {1, 5}, {2, 5}, {3, 5}, {4, 5}});
        game.run<CommandTypes::P_FALL_DOWN>(2);
        game.frames(20); // an exit stays closed for a moment
        const auto onBoard = std::ranges::count_if(game.model().getAllCells(), isContainIngredient);
        EXPECT_LE(onBoard, std::min({turn, 2, 5 - goal.currentCount})) << game.board(); // none in the first refill
        for (int column = 0; column < 5; ++column)
            EXPECT_LE(std::ranges::count_if(game.model().getColumn(column), isContainIngredient), 1) << game.board();
    }
}

// Colours

TEST(Refill, AColorIsChosenThatCompletesNothing) {
    struct Case {
        const char *what, *board, *allowed; // for the middle
    };
    for (const auto& [what, text, allowed] : std::initializer_list<Case>{
             {"alone", "_ _ _\n_ . _\n_ _ _", "rybmg"},
             {"between two", "_ _ _\nr . r\n_ _ _", "ybmg"},
             {"beside two", ". . . . .\nr r . . .\n. . . . .", "ybmg"},
             {"beside one and any", ". . . . .\nr * . . .\n. . . . .", "ybmg"},
             {"a cell away from two", ". . . . . . .\nr r _ . . . .\n. . . . . . .", "ybmg"},
             {"two corners", "r . r\n. . .\n. . .", "ybmg"},
             {"an open square", ". . .\nr . .\nr . .", "ybmg"},
             {"a square with a cookie", "m b y\nr . g\nr c1 m", "rybmg"},
             {"the same without the cookie", "m b y\nr . g\nr . m", "ybmg"},
             {"moves in all colours but no match", "r r m g r\nr m m y b\ny y . b g\ng m g r g\nb g m r m", "rbg"},
             {"moves in all colours, a square in one", "g r m g y\nm g r m b\nm y . b y\nb g b b g\ng r y r g", "rymg"},
         }) {
        Board board(text);
        board.model().colorLimit = 5;
        const GridPosition middle{board.model().levelSize.x / 2, board.model().levelSize.y / 2};
        std::set<char> chosen;
        for (int i = 0; i < 200; ++i)
            chosen.insert(" rybmgp*"[static_cast<int>(ColorChooseHelper::choose(board.model(), middle).color)]);
        std::string all(chosen.begin(), chosen.end()), expected(allowed);
        std::ranges::sort(expected);
        EXPECT_EQ(all, expected) << what;
    }
}

// Help

TEST(Help, FollowsThePlayersRecord) {
    struct Case {
        const char *record, *what; // w: won, l: lost, m: moves bought, p: pack bought, d: a day passes
        float help;
        int level = 30;
    };
    for (const auto& [record, what, help, level] : std::initializer_list<Case>{
             {"", "a new player", 0},
             {"l", "a loss", 6},
             {"lll", "losses beyond the level's threshold", 28},
             {"ww", "wins", -6},
             {"wwwwwww", "later wins weigh less", -17},
             {"wwl", "a loss only ends the wins", 0},
             {"wwll", "the next one counts", 6},
             {"llw", "a win only ends the losses", 0},
             {"mm", "moves bought in this attempt", 8},
             {"mml", "those of an earlier one are forgotten", 6},
             {"d", "a day away is not enough", 0},
             {"dd", "two days away", 20},
             {"ddddddd", "away for long", 30},
             {"wwpwwl", "who buys is spared", 0},
             {"wwpwww", "for some attempts", 0},
             {"wwpwwwww", "then all wins count", -17},
             {"lllmdd", "beginners are neither helped nor held back", 0, 10},
         }) {
        HeadlessApp app;
        LevelServices services(nullptr);
        services.profile.data.settings.rtba = true;
        services.progression.current.id = level;
        std::unique_ptr<RTBA_Manager> attempt;
        std::int64_t day = 700'000;
        const auto begin = [&] { // as after a new start of the game: only the file remembers
            attempt.reset();
            app.setCalendar(day * 864'000'000'000);
            attempt = std::make_unique<RTBA_Manager>(services.progression.current.id, LevelRtbaConfig{});
            attempt->eventsRecorder.onStartLevel(services.progression.current.id);
        };
        begin();
        for (const char event : std::string_view(record)) {
            if (event == 'm') attempt->eventsRecorder.onMovesBuyed(900);
            if (event == 'p') RTBA_Manager::onInAppPurchase();
            if (event == 'd') ++day;
            if (event == 'w') ++services.progression.current.id, attempt->onLevelTargetsComplete();
            if (event == 'l') attempt->onLevelLost(), attempt->removeOneMorePlayerTry();
            if (event == 'w' || event == 'l') begin();
        }
        if (std::string_view(record).ends_with('d')) begin();
        attempt->countCellWorthBonuses();
        EXPECT_FLOAT_EQ(attempt->getBonusData().fullBonus, help) << what;
    }
}

TEST(Help, ManyBoostersLowerItUnlessSomeAreUsed) {
    HeadlessApp app;
    LevelServices services(nullptr);
    PlayerData& player = services.profile.data;
    services.configs.economy = JsonDocument(*resources::text("Data/Configs/economy")).root().as<EconomyConfig>();
    services.progression.current.id = 30;
    const auto help = [&] {
        RTBA_Manager attempt(30, LevelRtbaConfig{});
        attempt.countCellWorthBonuses();
        return attempt.getBonusData().fullBonus;
    };
    player.settings.rtba = true;
    EXPECT_EQ(help(), 0);
    for (const auto type : VALUES<PreGameBoosterTypes>) player.preGameBoosters.setCount(type, 40);
    EXPECT_EQ(help(), -10);
    player.preGameBoosters.changeBoosterState(PreGameBoosterTypes::BOMB, true);
    EXPECT_EQ(help(), 0);
    player.preGameBoosters.changeBoosterState(PreGameBoosterTypes::BOMB, false);
    player.settings.rtba = false;
    EXPECT_EQ(help(), 0);
}

TEST(Help, SetsTheWorthOfACell) {
    HeadlessApp app;
    LevelServices services(nullptr);
    struct Case {
        int movesLeft, collected;
        float worth;
    };
    for (const auto& [movesLeft, collected, worth] : std::initializer_list<Case>{
             {20, 0, 0.3f}, {10, 0, 0.9f}, {10, 8, 0.9f}, {18, 9, 0.38888889f}, {25, 5, 0.3f}, {10, -2, 0.9f}}) {
        Target target;
        target.limitCount = 10;
        GFF_DecisionMaker decisionMaker(1, 20, {{0, target}}, {});
        target.currentCount = collected; // below 0: wallpaper has spread
        decisionMaker.countMovesAndTargetsResults(movesLeft, {{0, target}});
        EXPECT_FLOAT_EQ(decisionMaker.getTargetsPerMoveData().currentCellWorthClamped, worth) << movesLeft << ", " << collected;
    }
}

// Boards without a move

TEST(Reshuffle, DealsTheGemsAnewInAFixedWay) {
    auto game = play(R"(
        r y b m g
        b m g r y
        g r y b m
        y b m g r
    )",
                     {.reshuffles = true});
    EXPECT_TRUE(getBlockStatus(game->cell({0, 0}), BlockPurpose::SWITCHING));
    game->settle();
    EXPECT_BOARD(*game, R"(
        r b r m m
        m r m y y
        y r b g g
        g y g b b
    )");
    for (const Cell* cell : game->model().getAllCells()) {
        EXPECT_FALSE(getBlockStatus(*cell, BlockPurpose::ALL));
        EXPECT_EQ(&cell->view->object(), cell->entity->viewComponent->object().parent());
    }
    EXPECT_EQ(game->moves(), 30);
    EXPECT_EQ(game->services.lives.lives, 5);

    game->frames(150);
    const Combination& hint = game->controller->hintCombination;
    std::vector<GridPosition> marked;
    for (const Cell* cell : hint.cellsForConvertation) marked.push_back(cell->positionInModel);
    EXPECT_EQ(marked, (std::vector<GridPosition>{{2, 2}, {3, 3}, {4, 3}}));
    EXPECT_EQ(hint.cellToSwitch->positionInModel, (GridPosition{2, 3}));
}

TEST(Reshuffle, ASquareWillDoWhereNoMoveFits) {
    // Red comes first, but three gems are too few.
    auto game = play(R"(
        r y _ y _ r
        y r _ y _ _
    )",
                     {.reshuffles = true});
    game->frames(60 * 5);
    EXPECT_EQ(std::ranges::count_if(game->model().getAllCells(), isContainBonus), 1) << game->board();
}

TEST(Reshuffle, TheLevelIsLostWhenNothingHelps) {
    auto game = play(R"(
        r'i1 y 
        b    r'c1
    )",
                     {.reshuffles = true});
    game->frames(60 * 3);
    EXPECT_TRUE(game->popups.empty());
    game->frames(60 * 3);
    EXPECT_EQ(game->popups, std::vector<std::string>{"FailPopup"});
    EXPECT_EQ(game->services.tracking.count(Tracking::NO_MOVES_LEFT), 1);
}

TEST(Reshuffle, MayBeLeftAtAnyMoment) {
    for (const int frames : {1, 40, 80, 100, 130}) {
        auto game = play(R"(
            r y b m g
            b m g r y
            g r y b m
            y b m g r
        )",
                         {.reshuffles = true});
        game->frames(frames);
        game->controller->restartLevelHandler();
        game->settle();
        EXPECT_FALSE(findMoves(*game).empty());
        EXPECT_FALSE(getBlockStatus(game->cell({2, 2}), BlockPurpose::ALL));
        game->frames(60); // no gem flies on to where it was sent
        for (const Cell* cell : game->model().getAllCells()) {
            const Object& gem = cell->entity->viewComponent->object();
            EXPECT_EQ(&cell->view->object(), gem.parent());
            EXPECT_EQ(gem.localPosition(), Vec3{}) << frames;
        }
    }
}

// For developers

TEST(Refill, TellsDevelopersWhatItDoes) {
    GFF_Loger::logsState = true;
    const BoardGame game(emptyLevel(6, 5));
    GFF_Loger::logsState = false;
    for (const char* line : {
             "<b><color=red>[Algorithm]</color></b>   <b><color=brown>Algorithm will work on decision</color></b> STANDART  "
             "<b><color=brown>Current move is</color></b> -1",
             "field worth</color></b> 9\n<b><color=brown>it counts as Free Cell worth</color></b> 0.3   ",
             "  Full field worth 9     free worth 0   curr field worth 9\ncurr field worth with bonuses 9    if curr field worth "
             "less than 4.5  autofill must start\nM3 <b><color=brown>count is</color></b> 3   x   <b><color=brown>pattern "
             "Worth</color></b> 3   =   9\n",
         })
        EXPECT_TRUE(game.app.log.has(line)) << line;
}
