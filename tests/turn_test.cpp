#include "board_game.h"

#include "board/view/entity_view.h"

namespace {

constexpr auto THREE_IN_A_ROW = R"(
    r y b g
    y r r b
    r g y y
    g b g b
)"; // 0,0 and 0,1 change places

constexpr auto TWO_SWAPS = R"(
    r y b g y p
    y r r b p y
    r g y y p g
    g b g b y p
)"; // 0,0 and 0,1; 4,0 and 5,0

constexpr auto EIGHT_BY_EIGHT = R"(
    . . . . . . . .
    . . . . . . . .
    . . . . . . . .
    . . . . . . . .
    . . . . . . . .
    . . . . . . . .
    . . . . . . . .
    . . . . . . . .
)"; // dealt by chance

TEST(Turn, StepsKeepTheirPaceAtAnyFrameRate) {
    for (const auto& [dt, stepping] : {std::pair{1 / 30.f, std::vector{1, 4, 7, 10}}, {1 / 60.f, std::vector{1, 6, 11, 16}}}) {
        auto game = play(THREE_IN_A_ROW);
        std::vector<int> frames;
        for (int frame = 1, steps = 0; frame <= stepping.back(); ++frame) {
            game->frames(1, dt);
            if (std::exchange(steps, game->flow().stepCounter()) != game->flow().stepCounter()) frames.push_back(frame);
        }
        EXPECT_EQ(stepping, frames);
        const int steps = game->flow().stepCounter();
        game->frames(1, 0.2f);
        EXPECT_LE(game->flow().stepCounter(), steps + 1);
    }
}

TEST(Turn, ASwapIsSpentWhenItsMotionEnds) {
    auto game = play(THREE_IN_A_ROW);
    game->frames(1);
    const int moves = game->moves();
    Cell &upper = game->cell({0, 0}), &lower = game->cell({0, 1});
    game->swap({0, 0}, {0, 1});
    game->frames(6);
    EXPECT_EQ(GemColors::YELLOW, upper.entity->gemColor());
    EXPECT_EQ(GemColors::RED, lower.entity->gemColor());
    EXPECT_TRUE(getBlockStatus(upper, BlockPurpose::SWITCHING) && getBlockStatus(lower, BlockPurpose::SWITCHING));
    EXPECT_EQ(moves, game->moves());
    game->frames(10);
    EXPECT_EQ(moves - 1, game->moves());
    EXPECT_FALSE(getBlockStatus(upper, BlockPurpose::SWITCHING));
    game->settle();
    for (const Cell* cell : game->model().getAllCells()) EXPECT_TRUE(cell->entity);
}

TEST(Turn, ASwapWithoutAMatchIsUndone) {
    auto game = play(THREE_IN_A_ROW);
    game->frames(1);
    const std::string before = game->board();
    const int moves = game->moves();
    int swaps = 0;
    game->flow().onSwitchEntities.add([&](Cell*, Cell*) { ++swaps; });
    game->swap({3, 0}, {3, 1});
    game->frames(10);
    game->swap({3, 0}, {3, 1}); // not while it is shown
    game->frames(14);
    EXPECT_TRUE(getBlockStatus(game->cell({3, 0}), BlockPurpose::ALL));
    EXPECT_TRUE(getBlockStatus(game->cell({3, 1}), BlockPurpose::ALL));
    game->frames(7);
    EXPECT_FALSE(getBlockStatus(game->cell({3, 0}), BlockPurpose::SWITCHING));
    EXPECT_EQ(1, swaps);
    EXPECT_EQ(before, game->board());
    EXPECT_EQ(moves, game->moves());
    EXPECT_TRUE(game->controller->levelHistory().switchHistory.getSwitchPairs().empty());
}

TEST(Turn, ARefusedFirstSwapLeavesABoardWithGapsAtRest) {
    auto game = play(R"(
        . y r r
        r r b y
        y b y b
    )");
    game->settle();
    game->swap({1, 2}, {2, 2});
    game->settle();
    EXPECT_FALSE(game->cell({0, 0}).entity);
    game->swap({1, 0}, {1, 1});
    game->settle();
    EXPECT_TRUE(game->cell({0, 0}).entity);
}

TEST(Turn, SpecialPiecesNeedNoMatchButARainbowNeedsAColour) {
    for (const auto& [row, isMove] : {std::pair{"V r", true},
                                      {"R r", true},
                                      {"V B", true},
                                      {"G .", true},
                                      {"1 B", true},
                                      {"V r \n\n -/R -", false}, // nothing passes a wall
                                      {"r .", false},
                                      {"c2 . * *", false}, // only gems match, also beside those of every colour
                                      {"R .", false},
                                      {"c2 R", false},
                                      {"R 1", false},
                                      {"R +5", false}}) {
        auto game = play(row);
        game->flow().stop();
        const int moves = game->moves();
        game->swap({0, 0}, {1, 0});
        game->frames(20);
        EXPECT_EQ(moves - isMove, game->moves()) << row;
    }
}

TEST(Turn, TheStrongerOfTwoSpecialPiecesCoversTheOther) {
    for (const auto& [row, isMovingOnTop] : {std::pair{"B V", false},
                                             {"V B", true},
                                             {"V H", true},
                                             {"G G", false},
                                             {"G B", true},
                                             {"B G", false},
                                             {"R V", true},
                                             {"G R", false}}) {
        auto game = play(row);
        game->frames(1);
        const EntityView &moving = *viewOf(*game->cell({0, 0}).entity), &resting = *viewOf(*game->cell({1, 0}).entity);
        game->swap({0, 0}, {1, 0});
        game->frames(9);
        EXPECT_EQ(isMovingOnTop, moving.object().localScale().x > 1.5f) << row;
        EXPECT_EQ(isMovingOnTop, resting.object().localScale().x < 0.5f) << row;
        game->frames(12);
        EXPECT_FALSE(moving.isInAnimatorState("Initial State")) << row; // seen until it fires, whatever it has become
    }
}

TEST(Turn, ASpecialPieceThatWasSetOffCostsNoSecondMove) {
    for (const char* row : {"V r y", "V B y"}) {
        auto game = play(row);
        game->frames(1);
        const int moves = game->moves();
        game->swap({0, 0}, {1, 0});
        game->frames(18);
        ASSERT_TRUE(game->cell({1, 0}).entity->isBonusActive());
        game->activateBonus({1, 0});
        game->frames(30);
        EXPECT_EQ(moves - 1, game->moves()) << row;
    }
}

TEST(Turn, LocksAreHeldByTheirHolders) {
    auto game = play(THREE_IN_A_ROW);
    game->flow().stop();
    Cell& cell = game->cell({1, 1});
    const auto isLocked = [&](BlockPurpose purpose) { return getBlockStatus(cell, purpose); };

    CellBlockInitiatorInfo first, second;
    blockCellForAWhile(cell, first, BlockPurpose::ALL, 0.5f);
    blockCellForAWhile(cell, first, BlockPurpose::ALL, 0.2f);
    game->frames(11);
    EXPECT_TRUE(isLocked(BlockPurpose::ALL));
    game->frames(4); // the shorter one lets go of both
    EXPECT_FALSE(isLocked(BlockPurpose::FALLING));

    const CellBlockInfo& ofFirst = cell.cellBlockController->getCellBlockInfo(cell, first);
    blockCell(cell, first, BlockPurpose::FALLING);
    blockCell(cell, second, BlockPurpose::SWITCHING | BlockPurpose::MATCHING);
    EXPECT_TRUE(isLocked(BlockPurpose::FALLING) && isLocked(BlockPurpose::SWITCHING) && isLocked(BlockPurpose::MATCHING));
    EXPECT_FALSE(isLocked(BlockPurpose::ALL));
    EXPECT_TRUE(ofFirst.getBlockStatus(BlockPurpose::FALLING) && !ofFirst.getBlockStatus(BlockPurpose::SWITCHING));
    unblockCell(cell, first, BlockPurpose::ALL);
    EXPECT_FALSE(isLocked(BlockPurpose::FALLING));
    EXPECT_TRUE(isLocked(BlockPurpose::SWITCHING));
}

TEST(Turn, OtherSwapsAreTakenWhileTheBoardResolves) {
    auto game = play(TWO_SWAPS);
    game->frames(1);
    const int moves = game->moves();
    game->swap({0, 0}, {0, 1});
    game->swap({4, 0}, {5, 0});
    game->frames(20);
    EXPECT_EQ(moves - 2, game->moves());
    game->settle();
    for (const Cell* cell : game->model().getAllCells()) EXPECT_TRUE(cell->entity);
}

TEST(Turn, FramesDontChangeTheResult) {
    LevelVO level = readLevelText(EIGHT_BY_EIGHT);
    level.countOfMoves = 100;
    const auto playOn = [&](float dt) { // the hinted move, twenty times; blasts alone go by seconds, not by steps
        BoardGame game(level, {.seed = 5, .reshuffles = true});
        game.replace<CommandTypes::P_BONUS_ACTIVATION>([](Cell&, Cell*, auto done) { done(); });
        game.frames(1, dt);
        std::vector<std::string> boards;
        for (int turn = 0; turn < 20; ++turn) {
            const Combination& hint = game.controller->hintCombination;
            if (!hint.targetCell || !hint.cellToSwitch) break; // special pieces only
            game.swap(hint.targetCell->positionInModel, hint.cellToSwitch->positionInModel);
            game.settle(dt);
            boards.push_back(game.board());
        }
        EXPECT_GT(boards.size(), 5u);
        return boards;
    };
    EXPECT_EQ(playOn(1 / 30.f), playOn(1 / 60.f));
}

TEST(Turn, AHintComesAfterFortyIdleSteps) {
    auto game = play(THREE_IN_A_ROW);
    int hints = 0;
    game->replace<CommandTypes::SHOW_HINTS_COMMAND>([&](auto) { ++hints; });
    const auto steps = [&](int count) {
        while (count-- > 0) game->flow().nextStep();
    };
    game->flow().stop();
    steps(39);
    EXPECT_EQ(0, hints);
    steps(1);
    EXPECT_EQ(1, hints);
    steps(39);
    game->swap({3, 0}, {3, 1}); // a disturbance
    steps(1);
    game->frames(40);
    steps(39);
    EXPECT_EQ(1, hints);
}

TEST(Turn, WallpaperSpreadsOnceATurnAndNotAfterAReshuffle) {
    auto game = play(THREE_IN_A_ROW);
    std::vector<std::string> ran;
    bool hasMove = true;
    game->replace<CommandTypes::P_ADD_WALLPAPER>([&](auto) { ran.push_back("wallpaper"); });
    game->replace<CommandTypes::SEARCH_MATCHES>([&](bool, auto done) {
        ran.push_back("search");
        done(SearchMatchesReturnObject{.isSucess = hasMove, .searchResult = {}});
    });
    game->replace<CommandTypes::SHUFFLE_ENTITIES>([&](auto done) {
        ran.push_back("reshuffle");
        hasMove = true;
        done(true);
    });
    game->frames(30);
    EXPECT_EQ(std::vector<std::string>{}, ran); // nothing ends before the first move

    hasMove = false;
    game->swap({0, 0}, {0, 1});
    game->settle();
    game->frames(30);
    EXPECT_EQ((std::vector<std::string>{"wallpaper", "search", "reshuffle", "search"}), ran);

    ran.clear();
    game->flow().inGameBoosterUsing();
    game->frames(30);
    EXPECT_EQ((std::vector<std::string>{"search"}), ran);
}

TEST(Turn, ACascadeIsPraisedOnce) {
    auto game = play(THREE_IN_A_ROW);
    game->services.configs.economy.endLevelBoosters["booster1"].moves = 5;
    std::vector<int> praised;
    game->controller->showComboMessage.add([&](int matches, float) { praised.push_back(matches); });
    bool hasMove = false;
    game->replace<CommandTypes::SEARCH_MATCHES>(
        [&](bool, auto done) { done(SearchMatchesReturnObject{.isSucess = hasMove, .searchResult = {}}); });
    game->replace<CommandTypes::SHUFFLE_ENTITIES>([&](auto done) { done(hasMove = true); });
    game->frames(1);
    game->swap({0, 0}, {0, 1});
    game->frames(20);
    game->controller->levelHistory().matchesInARow = 5;
    game->settle();
    game->frames(30);
    EXPECT_EQ((std::vector{5, 0}), praised); // again after the reshuffle, with nothing to praise

    game->controller->levelHistory().matchesInARow = 5;
    game->controller->levelHistory().setMovesCount(0);
    game->controller->onAddMoves();
    game->frames(30);
    EXPECT_EQ((std::vector{5, 0, 0}), praised);
}

// An attempt

LevelVO levelWithRedGoal(int gems, int moves) {
    LevelVO level = readLevelText(THREE_IN_A_ROW);
    level.levelTargets->front().limit = gems;
    level.countOfMoves = moves;
    return level;
}

TEST(Attempt, TheLastGoalWinsIt) {
    BoardGame game(levelWithRedGoal(3, 1));
    std::vector<std::string> told;
    game.controller->onWinFlowStarted.add([&] { told.push_back("started"); });
    game.controller->onLevelComplete.add([&](int, int) {
        told.push_back("complete");
        game.controller->onStartWinFlow();
    });
    game.controller->winFlowEnded.add([&] { told.push_back("ended"); });
    game.frames(1);
    game.swap({0, 0}, {0, 1});
    game.frames(600);
    EXPECT_EQ((std::vector<std::string>{"started", "complete", "ended"}), told);
    EXPECT_EQ(SessionStatus::WIN, game.controller->currentStatus);
    EXPECT_EQ(2, game.services.progression.current.id);
    EXPECT_TRUE(game.popups.empty()); // out of moves, but won
}

TEST(Attempt, NobodyPlaysOnWhenABoosterHasWonIt) {
    BoardGame game(levelWithRedGoal(1, 5));
    game.replace<CommandTypes::USE_HAMMER>([](Cell& target, auto done) {
        target.tryToDamageByHammer(HammerDamageType::GEM);
        done(InGameBoosterCommandReturnValue{true, InGameBoosterTypes::HAMMER});
    });
    game.frames(1);
    Cell& target = game.cell({0, 0});
    target.sendForInGameBoosterUseCommnand(InGameBoosterTypes::HAMMER, target);
    EXPECT_EQ(SessionStatus::WIN, game.controller->currentStatus);
    EXPECT_TRUE(game.controller->fieldClicklHandler().getClickBlockingState());
    EXPECT_EQ(1, game.services.tracking.count(Tracking::LEVEL_START)); // the booster was the first move
}

TEST(Attempt, TwoSwapsOnTheLastMoveLeaveNone) {
    auto game = play(TWO_SWAPS);
    game->frames(1);
    game->controller->setSingleTurn_TEST_ONLY();
    game->swap({0, 0}, {0, 1});
    game->swap({4, 0}, {5, 0});
    game->frames(20);
    EXPECT_EQ(1, game->controller->levelHistory().currentMoveIndex()); // both were made
    EXPECT_EQ(0, game->moves());
    game->settle();
    EXPECT_EQ(std::vector<std::string>{"PreFailPopup"}, game->popups);
}

TEST(Attempt, MovesRunOutSixTimesAndThenForGood) {
    BoardGame game(levelWithRedGoal(1000, 30));
    game.services.configs.economy.endLevelBoosters["booster1"].moves = 5;
    game.frames(1);
    for (int purchases = 0; purchases < 6; ++purchases) {
        game.controller->setSingleTurn_TEST_ONLY();
        game.controller->levelHistory().nextMoveStarted();
        game.flow().movesEnded();
        EXPECT_TRUE(game.controller->fieldClicklHandler().getClickBlockingState());
        game.controller->onAddMoves();
        EXPECT_FALSE(game.controller->fieldClicklHandler().getClickBlockingState());
    }
    EXPECT_EQ(std::vector<std::string>(6, "PreFailPopup"), game.popups);
    game.flow().movesEnded();
    EXPECT_EQ("FailPopup", game.popups.back());
    EXPECT_EQ(SessionStatus::FAIL, game.controller->currentStatus);
}

TEST(Attempt, ARetryInTheMiddleOfAMoveLeavesNothingBehind) {
    for (const int frames : {0, 3, 10, 15, 18, 25, 40}) {
        BoardGame game(levelWithRedGoal(1000, 7));
        game.frames(1);
        game.tap({2, 2});
        game.swap({0, 0}, {0, 1});
        game.frames(frames);
        game.controller->restartLevelHandler();
        EXPECT_EQ(7, game.moves());
        EXPECT_EQ(0, game.controller->levelHistory().matchesInARow); // or they would be praised with the next ones
        EXPECT_BOARD(game, THREE_IN_A_ROW);
        game.frames(60);
        EXPECT_EQ(7, game.moves()); // the swap of the last attempt isn't spent in this one
        game.swap({0, 0}, {0, 1});
        game.settle();
        EXPECT_EQ(6, game.moves());
    }
}

TEST(Attempt, ARetryMayBeginInsideTheStepThatEndsTheLast) {
    BoardGame game(levelWithRedGoal(1000, 1));
    game.controller->onShowPopup.add([&](std::string) { game.controller->restartLevelHandler(); });
    game.frames(1);
    for (int attempt = 1; attempt <= 3; ++attempt) {
        game.swap({0, 0}, {0, 1});
        game.frames(400);
        EXPECT_EQ(attempt, static_cast<int>(game.popups.size()));
        EXPECT_EQ(1, game.moves());
    }
    // One without a move: the reshuffle fails, and its command is gone when it has said so.
    game.replace<CommandTypes::SEARCH_MATCHES>([](bool, auto done) { done({}); });
    game.replace<CommandTypes::SHUFFLE_ENTITIES>([](auto done) { done(false); });
    game.controller->levelHistory().setMovesCount(5);
    game.swap({0, 0}, {0, 1});
    game.frames(400);
    EXPECT_EQ("FailPopup", game.popups.back());
    EXPECT_TRUE(game.flow().isWorking());
    EXPECT_EQ(SessionStatus::PLAY, game.controller->currentStatus);
}

TEST(Attempt, OneAfterAFailedReshuffleSpreadsItsWallpaper) {
    BoardGame game(levelWithRedGoal(1000, 5));
    game.replace<CommandTypes::SEARCH_MATCHES>([](bool, auto done) { done({}); });
    game.replace<CommandTypes::SHUFFLE_ENTITIES>([](auto done) { done(false); });
    game.frames(1);
    game.swap({0, 0}, {0, 1});
    game.settle();
    EXPECT_EQ(std::vector<std::string>{"FailPopup"}, game.popups);

    game.controller->restartLevelHandler();
    int spreads = 0;
    game.replace<CommandTypes::P_ADD_WALLPAPER>([&](auto) { ++spreads; });
    game.frames(1);
    game.swap({0, 0}, {0, 1});
    game.settle();
    EXPECT_EQ(1, spreads);
}

TEST(Attempt, ABoosterAfterTheLastMoveBringsNoFreeOne) {
    BoardGame game(levelWithRedGoal(1000, 5));
    game.replace<CommandTypes::USE_HAMMER>(
        [](Cell&, auto done) { done(InGameBoosterCommandReturnValue{true, InGameBoosterTypes::HAMMER}); });
    game.frames(1);
    Cell& target = game.cell({0, 0});
    for (const int moves : {1, 0}) {
        game.controller->levelHistory().setMovesCount(moves);
        game.controller->fieldClicklHandler().changeClickBlockingState(true); // while the booster works
        target.sendForInGameBoosterUseCommnand(InGameBoosterTypes::HAMMER, target);
        EXPECT_EQ(moves == 0, game.controller->fieldClicklHandler().getClickBlockingState());
    }
}

TEST(Attempt, ALevelCanBeLeftAtAnyMoment) {
    for (const int frames : {0, 3, 10, 16, 20, 40}) {
        auto game = play(THREE_IN_A_ROW);
        game->frames(1);
        game->swap({0, 0}, {0, 1});
        game->frames(frames);
        game->controller->object().destroy();
        game->frames(60);
    }
}

TEST(Attempt, ABadDocumentLeadsBackToTheMap) {
    LevelVO level = readLevelText(THREE_IN_A_ROW);
    level.gameField->front().position = {40, 2};
    BoardGame game(level);
    game.frames(5);
    EXPECT_EQ(std::vector{Scenes::TransitionScene}, game.services.scenes.asked);
    EXPECT_TRUE(game.app.log.has("Level 1 can't be played"));
    EXPECT_FALSE(serviceIfAny<ILevelController>()) << "nobody asks it for parts that it hasn't";
    EXPECT_EQ(5, game.services.lives.lives);
}

}
