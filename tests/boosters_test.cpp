// What boosters do to the board, those taken along into a level and those of the right panel; and that none is lost, free or
// spent on nothing.
#include "board/view/cell_view.h"
#include "board_game.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "engine/text.h"
#include "finger.h"
#include "parts.h"
#include "shop/shop_popup.h"
#include "ui/level/in_game_booster_button.h"
#include "ui/level/side_panels.h"
#include "ui/popups/booster_sale_popup.h"

namespace {

using enum InGameBoosterTypes;

PlayerInGameBoosters& owned() { return service<IPlayerPersistenceManager>().player()->inGameBoosters; }
int left(InGameBoosterTypes type) { return owned().getOverallCountByType(type); }

void use(BoardGame& game, InGameBoosterTypes type, GridPosition at) {
    Cell& cell = game.cell(at);
    cell.sendForInGameBoosterUseCommnand(type, cell);
}

}

// Taken along

TEST(Boosters, ChosenOnesTakeThePlaceOfPlainGemsThatNoGoalWants) {
    using enum PreGameBoosterTypes;
    const struct {
        const char *what, *board;
        std::vector<PreGameBoosterTypes> chosen;
        std::map<BonusTypes, int> placed; // rockets of both kinds as ROCKET_H
    } cases[] = {
        {"all",
         ". . . . . y\n. . . . . b\n. . . . . y\n. . . . . b",
         {ROCKET, BOMB, TWO_GLIDERS, RAINBOW},
         {{BonusTypes::ROCKET_H, 1}, {BonusTypes::BOMB, 1}, {BonusTypes::GLIDER, 2}, {BonusTypes::RAINBOW, 1}}},
        {"there is room for one, beside a stone",
         "y b y b\nb . . y\ny b y b\n\n- - - -\n- - s -\n- - - -",
         {ROCKET, BOMB},
         {{BonusTypes::ROCKET_H, 1}}},
    };
    for (const auto& [what, board, chosen, placed] : cases) {
        SCOPED_TRACE(what);
        LevelVO level = readLevelText(board);
        level.levelTargets = {{1, static_cast<int>(GemColors::RED), 10}};
        BoardGame game(level);
        game.flow().stop();
        game.cell({1, 1}).entity->subtype = static_cast<int>(GemColors::GREEN);
        auto& taken = service<IPlayerPersistenceManager>().player()->preGameBoosters;
        for (const PreGameBoosterTypes type : chosen) taken.setCount(type, 1), taken.changeBoosterState(type, true);
        std::map<const Cell*, GemColors> before;
        for (const Cell* cell : game.model().getAllCells()) before[cell] = cell->entity->gemColor();

        bool isDone = false;
        game.controller->commandRunner().runCommand<CommandTypes::PRE_GAME_BOOSTS>([&] { isDone = true; });
        EXPECT_FALSE(isDone) << "they fall first";
        game.frames(120);
        EXPECT_TRUE(isDone);
        std::map<BonusTypes, int> found;
        for (const auto& [cell, colour] : before) {
            if (!isContainBonus(cell)) continue;
            EXPECT_NE(colour, GemColors::RED);
            const BonusTypes type = cell->entity->bonusType();
            ++found[type == BonusTypes::ROCKET_V ? BonusTypes::ROCKET_H : type];
        }
        EXPECT_EQ(found, placed) << game.board();
        for (const PreGameBoosterTypes type : chosen) {
            EXPECT_EQ(taken.getOverallCountByType(type), 0);
            EXPECT_FALSE(taken.isEnabled(type));
        }
    }
}

// What those of the panel do

TEST(Boosters, TheMittenTakesOneLayer) {
    const struct {
        const char *what, *before, *after;
        bool isUsed;
        GridPosition at{};
    } cases[] = {
        {"a gem and the floor beneath", "r _ y b\n\nq2 _ - -", "? _ y b\n\nq1 _ - -", true},
        {"a bite of a cookie", "c2 _ y b\n\nq1 _ - -", "c1 _ y b\n\nq1 _ - -", true},
        {"the last bite and the floor", "c1 _ y b\n\nq1 _ - -", "? _ y b\n\n- _ - -", true},
        {"ice before wallpaper", "r'i2 _ y b\n\nw1 _ - -", "r'i1 _ y b\n\nw1 _ - -", true},
        {"a chain", "r'c1 _ y b", "r _ y b", true},
        {"a box", ". _ y b\n\nW2 _ - -", ". _ y b\n\nW1 _ - -", true},
        {"a coloured box", ". _ y b\n\nCy3 _ - -", ". _ y b\n\nCy2 _ - -", true},
        {"the floor of an empty cell",
         ". _ y b\n. _ b y\n\nW2 _ - -\nt1 _ - -",
         ". _ y b\n. _ b y\n\nW2 _ - -\n- _ - -",
         true,
         {0, 1}},
        {"a pie's walls, and is kept", ". _ y b\n\nP5/LRUD _ - -", ". _ y b\n\nP5 _ - -", false},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        auto game = play(one.before);
        game->settle();
        owned().setCount(HAMMER, 2);
        const int moves = game->moves();
        use(*game, HAMMER, one.at);
        game->settle();
        EXPECT_BOARD(*game, one.after);
        EXPECT_EQ(one.isUsed ? 1 : 2, left(HAMMER));
        EXPECT_EQ(moves, game->moves());
        EXPECT_FALSE(game->controller->fieldClicklHandler().getClickBlockingState());
    }
}

TEST(Boosters, APieceComesInWhereTheMittenTookOffWallpaper) {
    auto game = play(". _ y b\n\nw1 _ - -");
    game->settle();
    use(*game, HAMMER, {0, 0});
    game->settle();
    EXPECT_TRUE(game->cell({0, 0}).entity);
}

TEST(Boosters, TheMittenTearsDownWallsAroundItsCell) {
    auto game = play("r y b\ny r g\nb g r\n\n-/D - -\n-/R -/LRUD -/L\n- -/U -");
    game->settle();
    use(*game, HAMMER, {1, 1});
    game->settle();
    for (const Cell* cell : game->model().getAllCells())
        if (cell->positionInModel != GridPosition{0, 0})
            for (const Directions side : WALL_ORDER) EXPECT_FALSE(cell->getCellWalls(side)) << cell->positionInModel.x;
    EXPECT_TRUE(game->cell({0, 0}).getCellWalls(Directions::DOWN));
}

TEST(Boosters, TheMittenSetsOffSpecialPieces) {
    auto game = play("r y b g\ny H g r\nb g r y\n\n- - - -\n- - q1 -\n- - - -");
    game->settle();
    use(*game, HAMMER, {1, 1});
    game->settle();
    EXPECT_FALSE(isContainModifier(game->cell({2, 1}), CellModifierTypes::PARQUET));
}

TEST(Boosters, TheMittenSetsOffNewPiecesButNoneThatGoesOffAnyway) {
    for (const bool goesOff : {false, true}) {
        auto game = play("r y b g\ny H g r\nb g r y\n\n- - - -\n- - q1 -\n- - - -");
        game->settle();
        owned().setCount(HAMMER, 2);
        Entity& rocket = *game->cell({1, 1}).entity;
        setAsImmuneForDamageForAWhile(rocket, 1.6f);
        rocket.setBonusActive(goesOff);
        use(*game, HAMMER, {1, 1});
        game->settle();
        EXPECT_FALSE(isContainModifier(game->cell({2, 1}), CellModifierTypes::PARQUET));
        EXPECT_EQ(goesOff ? 2 : 1, left(HAMMER));
    }
}

TEST(Boosters, DiceThatDealNothingAreKept) {
    auto game = play("r'i1 y'i1 b'i1");
    game->settle();
    owned().setCount(DICE, 1);
    use(*game, DICE, {0, 0});
    game->settle();
    EXPECT_EQ(1, left(DICE));
}

TEST(Boosters, TheDiceDealAMoveAndAnotherBoardEachTime) {
    auto game = play("r r y m b\nb m r y m\ny b m r y\nm y b b r\nr m y m b");
    game->settle();
    owned().setCount(DICE, 4);
    std::set<std::string> boards{game->board()};
    for (int count : {3, 2, 1}) {
        use(*game, DICE, {2, 2});
        game->frames(41);
        EXPECT_EQ(count + 1, left(DICE)) << "the pieces fly for 0.7 s";
        game->frames(3);
        EXPECT_EQ(count, left(DICE));
        if (count == 3) EXPECT_BOARD(*game, "r m r m b\ny r m y m\nm y y b y\nr b b m b\nb r r y m");
        EXPECT_TRUE(boards.insert(game->board()).second) << game->board();
        game->settle();
    }
}

TEST(Boosters, LeaveWallpaperAsItIs) {
    for (const InGameBoosterTypes type : VALUES<InGameBoosterTypes>) {
        SCOPED_TRACE(nameOf(type));
        auto game = play("r b y m .\nb y m r b\ny m r b y\nm r b y m\n\n- - - - w1\n- - - - -\n- - - - -\n- - - - -");
        game->settle();
        game->controller->levelHistory().nextMoveStarted(); // one that has done nothing to it
        use(*game, type, {0, 3});
        game->settle();
        EXPECT_BOARD(*game, "? ? ? ? .\n? ? ? ? ?\n? ? ? ? ?\n? ? ? ? ?\n\n- - - - w1\n- - - - -\n- - - - -\n- - - - -");
    }
}

namespace {

// A whole level with its screen. A finger picks a booster and aims it.
class Aiming : public testing::Test {
protected:
    static constexpr const char* BOARD = R"(
        r y b m r y b m r
        y b m r y b m r y
        b m r y b m r y b
        m r y b m r y b m
        r y b m r c3 b m r
        y b m r y b m r y
        b m r y b m r y b
        m r y b m r y b m
        1 y y b r y b m r

        - - - - - - - - -
        - - - - - - - - -
        - - - - - - - - -
        - - - - - - - - -
        - - - - w1 - - - -
        - - - - - - - - -
        - - - - - - - - -
        - - - - - - - - -
        - - - - - - - - -)";
    static LevelChoice choice() {
        LevelVO level = readLevelText(BOARD);
        level.countOfMoves = 20;
        level.levelTargets = {{1, 1, 200}};
        return {.number = 13, .document = R"({"level":13,"version":1,"data":)" + writeJson(level) + "}"};
    }
    Aiming() { begin(); }
    void begin() {
        level.settle();
        wait(1);
        for (const InGameBoosterTypes type : VALUES<InGameBoosterTypes>) owned().setCount(type, 2);
    }

    static InGameBoosterButton& button(InGameBoosterTypes type) {
        for (InGameBoosterButton* button : part<RightPanel>().object().findAll<InGameBoosterButton>())
            if (button->type == type) return *button;
        throw std::logic_error(concat("there is no button for ", nameOf(type)));
    }
    static bool isAnySelected() {
        return std::ranges::any_of(part<RightPanel>().object().findAll<InGameBoosterButton>(), &InGameBoosterButton::isSelected);
    }
    void pick(InGameBoosterTypes type, float seconds = 1 / 30.f) { tap(level.game(), button(type).object().position(), seconds); }
    void aim(GridPosition at) { level.tap(at); }
    void wait(float seconds) {
        for (const float end = level.now() + seconds; level.now() < end;) level.frame();
    }
    Cell& cell(int column, int row) { return *level.board().getCell(column, row); }

    PlayedLevel level{choice(), 1, 1 / 60.f, {2048, 1536}};
};

}

TEST_F(Aiming, EachBoosterIsPickedAimedAndCountedDown) {
    for (const InGameBoosterTypes type : VALUES<InGameBoosterTypes>) {
        SCOPED_TRACE(nameOf(type));
        const int moves = level.moves();
        pick(type);
        ASSERT_TRUE(button(type).isSelected());
        aim({2, 3});
        EXPECT_FALSE(isAnySelected());
        EXPECT_EQ(2, left(type)) << "not before it has worked";
        pick(HAMMER);
        EXPECT_FALSE(isAnySelected()) << "one at a time";
        wait(3);
        ASSERT_TRUE(level.settle());
        EXPECT_EQ(1, left(type));
        EXPECT_EQ("1", button(type).counter->text);
        EXPECT_EQ(moves, level.moves());
        for (const Cell* one : level.board().getAllCells()) EXPECT_FALSE(viewOf(*one)->isTinted());
    }
}

TEST_F(Aiming, TheWaveKeepsPaceWithTrainAndFireworks) {
    const struct {
        InGameBoosterTypes type;
        GridPosition first, last;
        float firstHit, lastHit;
    } cases[] = {{TRAIN, {8, 3}, {0, 3}, .51f, 1.47f}, {FIREWORKS, {3, 8}, {3, 0}, .31f, .95f}};
    float start = 0; // of its work
    level.controller().levelView().sendForInGameBoosterUseCommand.add([&](InGameBoosterTypes, Cell&) { start = level.now(); });
    for (const auto& one : cases) {
        SCOPED_TRACE(nameOf(one.type));
        pick(one.type);
        aim({3, 3});
        EXPECT_TRUE(viewOf(cell(4, 4))->isTinted());
        EXPECT_FALSE(viewOf(cell(3, 3))->isTinted() || viewOf(cell(one.first.x, one.first.y))->isTinted());
        float first = 0, last = 0;
        const auto isHit = [&](GridPosition at) { return getBlockStatus(cell(at.x, at.y), BlockPurpose::MATCHING); };
        while (!last && level.now() < 60) {
            level.frame();
            if (!first && isHit(one.first)) first = level.now() - start;
            if (!last && isHit(one.last)) {
                last = level.now() - start;
                level.frame();
            } else
                EXPECT_TRUE(viewOf(cell(4, 4))->isTinted());
        }
        EXPECT_NEAR(one.firstHit, first, .035f);
        EXPECT_NEAR(one.lastHit, last, .035f);
        EXPECT_FALSE(viewOf(cell(4, 4))->isTinted());
        level.settle();
    }
}

TEST_F(Aiming, ATouchThatHitsNothingCostsNothing) {
    pick(HAMMER);
    aim({0, 8}); // an ingredient, which a mitten can't harm
    wait(.3f);
    EXPECT_TRUE(button(HAMMER).isSelected());
    tap(level.game(), {0, 4.95f});
    EXPECT_TRUE(button(HAMMER).isSelected());
    wait(.2f);
    EXPECT_FALSE(isAnySelected()) << "let go";

    pick(TRAIN);
    pick(DICE);
    EXPECT_FALSE(button(DICE).isSelected());
    wait(.2f);
    EXPECT_FALSE(isAnySelected());
    pick(TRAIN);
    pick(TRAIN, .3f);
    EXPECT_FALSE(isAnySelected()) << "let go by a slow tap, not picked anew";
    aim({4, 4});
    level.settle();
    for (const InGameBoosterTypes type : VALUES<InGameBoosterTypes>) EXPECT_EQ(2, left(type));
}

// What has landed may match, and then the dice would mix pieces that fall.
TEST_F(Aiming, NobodyAimsInTheMiddleOfACascade) {
    for (int column = 0; column < 9; ++column) level.next(column, "g g g");
    ASSERT_TRUE(level.playBestMove());
    pick(DICE);
    const auto& flow = level.controller().commandFlowController();
    while (!level.board().isGameFieldStable() || flow.isWaitingUserInput()) level.frame();
    aim({2, 3});
    wait(.2f);
    EXPECT_FALSE(level.board().isGameFieldStable()) << "the next match";
    EXPECT_FALSE(isAnySelected());
    EXPECT_FALSE(level.controller().fieldClicklHandler().getClickBlockingState());
    level.settle();
    EXPECT_EQ(2, left(DICE));
}

TEST_F(Aiming, NobodyAimsInAWonLevelOrFromTheLastAttempt) {
    pick(HAMMER);
    level.retry();
    begin();
    EXPECT_FALSE(isAnySelected());
    pick(HAMMER);
    EXPECT_TRUE(button(HAMMER).isSelected());
    level.controller().win_TEST_ONLY();
    EXPECT_FALSE(isAnySelected());
    level.controller().fieldBlockerFlagChanged(false);
    pick(HAMMER);
    aim({2, 3});
    wait(1);
    EXPECT_FALSE(isAnySelected());
    EXPECT_EQ(2, left(HAMMER));
}

TEST_F(Aiming, WhatHasRunOutIsBought) {
    owned().setCount(TRAIN, 0);
    PlayerData& player = *service<IPlayerPersistenceManager>().player();
    const int price = owned().getPriceByType(TRAIN), pack = owned().getAddAmmountByType(TRAIN);
    ASSERT_GT(price, 0);
    auto& popup = part<BoosterSalePopup>();

    player.coins.setPaidCoins(0);
    player.coins.setFreeCoins(price - 1);
    EXPECT_TRUE(button(TRAIN).plus->isActive());
    pick(TRAIN);
    wait(.5f);
    ASSERT_TRUE(popup.isOpen());
    EXPECT_EQ("Train", popup.headerLabel->text);
    EXPECT_EQ(std::to_string(price), popup.priceLabel->text);
    popup.OnBuyClicked();
    wait(.5f);
    EXPECT_FALSE(popup.isOpen());
    EXPECT_EQ(0, left(TRAIN));
    ASSERT_TRUE(part<ShopPopup>().isOpen());

    player.coins.setFreeCoins(2 * price);
    part<ShopPopup>().onCloseClicked();
    wait(.5f);
    ASSERT_TRUE(popup.isOpen()) << "back from where coins are";
    popup.OnBuyClicked();
    popup.OnBuyClicked(); // a second tap while it leaves
    wait(.5f);
    EXPECT_FALSE(popup.isOpen() || isAnySelected());
    EXPECT_EQ(pack, left(TRAIN));
    EXPECT_EQ(price, GameSession::Instance()->GetCoins());
    EXPECT_EQ(std::to_string(pack), button(TRAIN).counter->text);
}

TEST_F(Aiming, AWinEndsTheSale) {
    owned().setCount(TRAIN, 0);
    pick(TRAIN);
    wait(.5f);
    ASSERT_TRUE(part<BoosterSalePopup>().isOpen());
    level.controller().win_TEST_ONLY();
    wait(.5f);
    EXPECT_FALSE(part<BoosterSalePopup>().isOpen());
}

TEST_F(Aiming, TheShopLeadsBackToNoSaleInAWonLevel) {
    owned().setCount(TRAIN, 0);
    GameSession::Instance()->AddFreeCoins(-GameSession::Instance()->GetCoins());
    pick(TRAIN);
    wait(.5f);
    part<BoosterSalePopup>().OnBuyClicked();
    ASSERT_TRUE(part<ShopPopup>().isOpen());
    level.controller().win_TEST_ONLY();
    part<ShopPopup>().onCloseClicked();
    wait(.5f);
    EXPECT_FALSE(part<BoosterSalePopup>().isOpen());
}
