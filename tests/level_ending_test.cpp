// How a level ends: the feast on the board, the coins' way to the wallet, the offer of more moves, another try, leaving.
#include "app/level_start.h"
#include "app/registration.h"
#include "board/engine/level_controller.h"
#include "board/model/board_text.h"
#include "board/model/combination.h"
#include "board/model/entity_pool.h"
#include "board/model/level_history.h"
#include "board/model/level_model.h"
#include "board/view/coin_flights.h"
#include "board_game.h"
#include "core/config_provider.h"
#include "core/economy_config.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "engine/frame.h"
#include "engine/headless.h"
#include "finger.h"
#include "parts.h"
#include "played_server.h"
#include "shop/shop_popup.h"
#include "ui/level/buy_in_game_booster_popup.h"
#include "ui/level/game_ui_manager.h"
#include "ui/level/lost_level_popups.h"
#include "ui/level/settings_panel.h"
#include "ui/level/side_panels.h"
#include "ui/level/win_flow.h"
#include "ui/popups/show_rewards_popup.h"
#include "ui/popups/start_level_target.h"
#include "ui/tutorials/tutorial_manager.h"
#include "ui/wallet/more_lives_popup.h"
#include "ui/wallet/top_wallet_panel.h"

#include <gtest/gtest.h>

namespace {

constexpr float FRAME = 1 / 30.f;
constexpr int COLLECT = 1, RED_GEMS = 1, REMOVE = 2, HIDDEN_STATUES = 10;

// The swap of 0,0 and 0,1 matches three red gems.
constexpr std::string_view BOARD = R"(
    b r r g y b
    r y g b b g
    b g y y g m
    y b m b m b
    g m b g y g)";

class EndingTest : public testing::Test {
protected:
    void open(int redGems, int moves) { open(readLevelText(BOARD), {COLLECT, RED_GEMS, redGems}, moves); }
    void open(LevelVO level, const RawTarget& goal, int moves) {
        registerGame();
        TutorialManager::enableTutorial = false;
        GameSession::createInstance();
        level.levelTargets = {goal};
        level.countOfMoves = moves;
        startWithLevel({.number = 7, .document = writeJson(level)});
        scene::load("GameScene");
        wait(8);
        ASSERT_TRUE(service<ILevelController>().isFullyGenerated);
    }
    ~EndingTest() override { GameSession::destroyInstance(); }

    void wait(float seconds) { app.run(seconds, FRAME); }
    template <class Condition> float waitUntil(Condition isTrue) { // the seconds that it took
        const double begin = engine().clock.time;
        while (!isTrue() && engine().clock.time < begin + 120) app.step(FRAME);
        EXPECT_TRUE(isTrue());
        return static_cast<float>(engine().clock.time - begin);
    }
    static ILevelController& level() { return service<ILevelController>(); }
    static GameSession& session() { return *GameSession::Instance(); }
    static int lives() { return service<ILivesManager>().getLives(); }
    void swap() { level().cellTouchHandler(*level().levelModel().getCell(0, 0), {0, 1}); }
    void press(std::string_view button, int times = 1) {
        const Object* found = nullptr;
        for (const Object* top : scene::tops())
            for (const Button* each : top->findAll<Button>())
                if (each->isActive() && each->object().name() == button) found = &each->object();
        ASSERT_TRUE(found) << button;
        const Vec3 place = found->position();
        while (times-- > 0) tap(app, place);
    }
    void pressTwice(std::string_view button) { press(button, 2); }
    void pressExit() { // in the settings
        press("Gear");
        wait(.5f);
        pressTwice("Exit");
        wait(1);
    }
    void quitWithAMoveUnderWay() {
        objects::awaitPages(); // they take a while, and the board moves on
        const int before = lives();
        level().isPlayerDidFirstMove = true;
        pressExit();
        swap();
        press("Quit");
        ASSERT_TRUE(scene::isEnding());
        wait(5);
        EXPECT_EQ(lives(), before - 1);
    }
    void setCoins(int coins) {
        PlayerData& player = *service<IPlayerPersistenceManager>().player();
        session().AddFreeCoins(coins - session().GetCoins());
        ASSERT_EQ(session().GetCoins(), coins) << player.currentLevel;
    }

    HeadlessApp app;
};

}

TEST_F(EndingTest, AWonLevelPaysToTheCoin) {
    open(3, 4);
    setCoins(100);
    const int stars = service<IPlayerPersistenceManager>().player()->playerStarsManager.stars();
    const int reward = service<IConfigProvider>().getConfig<EconomyConfig>()->levelComplete.levelReward;
    std::vector<int> moves;
    level().onValuesChange.add([&](const std::string& name, int value) {
        if (name == EventTypes::CHANGE_COUNT_MOVES) moves.push_back(value);
    });
    swap();

    auto& counter = *part<GameUI_WinFlow>().coinsReciever;
    waitUntil([&] { return counter.isActive(); });
    EXPECT_EQ(counter.label->text, std::to_string(reward));
    auto& popup = part<WinPopup>();
    waitUntil([&] { return popup.isActive(); });
    EXPECT_EQ(moves, (std::vector{3, 2, 1, 0})) << "each one left became a special piece";
    const int won = session().GetCoins() - 100;
    EXPECT_GT(won, reward);
    EXPECT_EQ(popup.coinReciever->label->text, std::to_string(won));
    EXPECT_EQ(service<IPlayerPersistenceManager>().player()->playerStarsManager.stars(), stars + 1);

    wait(1);
    auto& wallet = part<TopWalletPanel>();
    pressTwice("Continue");
    EXPECT_EQ(wallet.coinsButton->textComponent->text, "100");
    std::string last;
    waitUntil([&] {
        if (scene::name() != "GameScene") return true;
        last = part<TopWalletPanel>().coinsButton->textComponent->text;
        EXPECT_TRUE(popup.isOpen()) << "the board isn't seen again";
        return false;
    });
    EXPECT_EQ(last, std::to_string(session().GetCoins())) << "the last coin lands before the scene goes";
    EXPECT_EQ(scene::name(), "TransitionScene");
    EXPECT_EQ(session().GetCoins(), 100 + won);
}

TEST_F(EndingTest, TheLastGoalIsTickedOffBeforeItsPlayerReadsOfTheWin) {
    open(readLevelText(std::string(BOARD) + R"(

        S21+q1 q1 - - - -
        -      -  - - - -
        -      -  - - - -
        -      -  - - - -
        -      -  - - - -)"),
         {REMOVE, HIDDEN_STATUES, 1}, 4);
    swap();
    const int stars = service<IPlayerPersistenceManager>().player()->playerStarsManager.stars();
    waitUntil([] { return level().isLevelCompleted; });
    EXPECT_EQ(service<IPlayerPersistenceManager>().player()->playerStarsManager.stars(), stars + 1) << "whatever happens now";

    const auto& goal = part<LeftPanelTarget>();
    EXPECT_EQ(goal.label->text, "1") << "the statue is still on its way";
    waitUntil([&] { return goal.completeCheckmark->isActive(); });
    const Object& words = *part<GameUI_WinFlow>().completePanel;
    EXPECT_TRUE(!words.isActive() || words.get<Fade>()->alpha == 0);
    EXPECT_LT(waitUntil([&] { return words.isActive() && words.get<Fade>()->alpha == 1; }), .5f);
    EXPECT_TRUE(goal.isActive());
}

// It was the first move, and goes on after the win.
TEST_F(EndingTest, WhoWinsWithATrainAloneLosesNoLife) {
    open(2, 9);
    Cell& cell = *level().levelModel().getCell(0, 0);
    cell.sendForInGameBoosterUseCommnand(InGameBoosterTypes::TRAIN, cell);
    waitUntil([] { return level().isLevelCompleted; });
    wait(2);
    EXPECT_FALSE(session().isLevelStarted()) << "or it would cost one to leave the app now";
}

TEST_F(EndingTest, AGreatFeastIsCountedWhole) {
    open(3, 40); // more coins than fly at a time
    setCoins(100);
    swap();
    auto& popup = part<WinPopup>();
    waitUntil([&] { return popup.isActive(); });
    EXPECT_EQ(popup.coinReciever->label->text, std::to_string(session().GetCoins() - 100));

    wait(1);
    pressTwice("Continue");
    std::string inPopup;
    waitUntil([&] {
        if (scene::name() != "GameScene") return true;
        if (popup.isOpen()) inPopup = popup.coinReciever->label->text;
        return false;
    });
    EXPECT_EQ(inPopup, "0");
}

TEST_F(EndingTest, EachOpenedChestBringsItsGiftOnceTheCoinsHaveLanded) {
    PlayedServer server(app.http);
    open(3, 2);
    level().levelHistory().chestCounter = 2;
    swap();
    waitUntil([] { return level().isLevelCompleted; });
    EXPECT_EQ(service<IPlayerPersistenceManager>().player()->chestsToOpen, 2) << "the feast may be cut short";
    waitUntil([&] { return part<WinPopup>().isActive(); });
    wait(1);
    pressTwice("Continue");
    waitUntil([] { return part<ShowRewardsPopup>().isActive(); });
    EXPECT_TRUE(part<GameUI_WinFlow>().areCoinsLanded());
    EXPECT_EQ(level().levelHistory().chestCounter, 1);
    for (int taps = 0; taps < 60 && scene::name() == "GameScene"; ++taps) {
        tap(app, {});
        wait(.5f);
    }
    EXPECT_EQ(scene::name(), "TransitionScene");
    PlayerData stored;
    readJson(server.world.accounts.of(app.device.id)->profile.text, stored);
    EXPECT_FALSE(stored.chestsToOpen) << "another device would find them closed";
}

TEST_F(EndingTest, TheOfferWaitsForWhatIsStillCounted) {
    open(30, 4);
    swap();
    waitUntil([] { return part<FlyTargetsView>().timeToLand() > 0; });
    level().commandFlowController().movesEnded();
    EXPECT_FALSE(isShown<PreFailPopup>());
    waitUntil([] { return isShown<PreFailPopup>(); });
    EXPECT_EQ(part<LeftPanelTarget>().label->text, "27");
}

TEST_F(EndingTest, MoreMovesAreOfferedAndPaidOnce) {
    open(30, 1);
    const auto prices = service<IConfigProvider>().getConfig<EconomyConfig>();
    const int first = prices->getEndLevelBooster(EndGameBoosterTypes::MOVES).coins;
    setCoins(first + 10);
    const int before = lives();
    swap();
    auto& offer = part<PreFailPopup>();
    waitUntil([&] { return offer.isActive(); });
    wait(1);
    EXPECT_EQ(offer.caption->text, "A tricky one! Still missing:");
    EXPECT_EQ(offer.priceText->text, std::to_string(first));
    const int missing = 30 - level().levelModel().targets.levelTargets.at(0).currentCount;
    EXPECT_EQ(offer.targetsContainer->find<StartLevelTarget>()->targetCount->text, std::to_string(missing));
    pressTwice("Buy");
    wait(1);
    EXPECT_EQ(session().GetCoins(), 10);
    EXPECT_EQ(level().levelHistory().countOfMoves(), 5);
    EXPECT_EQ(lives(), before);

    // The next offer costs more than there is: the shop or a message opens, and after it the offer is back.
    level().levelHistory().setMovesCount(0);
    level().commandFlowController().movesEnded();
    wait(1);
    pressTwice("Buy");
    wait(1);
    EXPECT_FALSE(offer.isActive());
    EXPECT_EQ(session().GetCoins(), 10);
    for (BasePopup* message : part<GameUI_Popups>().object().findAll<BasePopup>())
        if (message->isOpen()) message->onCloseClicked();
    wait(1);
    ASSERT_TRUE(offer.isOpen());

    pressTwice("Close");
    wait(1);
    EXPECT_EQ(lives(), before - 1);
    auto& fail = part<FailLevelPopup>();
    ASSERT_TRUE(fail.isOpen());
    EXPECT_TRUE(fail.livesLabelContainer->isActive());
    EXPECT_EQ(fail.targetsContainer->find<StartLevelTarget>()->targetCount->text, "30");
    pressTwice("Retry");
    wait(8);
    EXPECT_EQ(lives(), before - 1);
    EXPECT_EQ(level().levelHistory().countOfMoves(), 1);
    EXPECT_EQ(level().levelModel().failCounter, 0);
}

TEST_F(EndingTest, SixOffersInARowEachGiveWhatTheyCost) {
    open(300, 1);
    LevelModel& board = level().levelModel();
    const auto economy = service<IConfigProvider>().getConfig<EconomyConfig>();
    const auto countSpecials = [&] { return std::ranges::count_if(board.getAllCells(), isContainBonus); };
    setCoins(1'000'000);
    const int before = lives();
    swap();
    auto& offer = part<PreFailPopup>();
    for (int number = 0; number < static_cast<int>(EndGameBoosterTypes::COUNT); ++number) {
        SCOPED_TRACE(number);
        waitUntil([&] { return offer.isOpen(); });
        wait(1);
        for (Cell* cell : board.getAllCells()) { // without a move
            const auto [x, y] = cell->positionInModel;
            board.entityCreator->modifyEntity(*cell->entity, {EntityTypes::GEM, 1 + x % 2 + 2 * (y % 2)});
        }
        level().hintCombination = {};
        const auto sold = economy->getEndLevelBooster(static_cast<EndGameBoosterTypes>(number));
        const int coins = session().GetCoins();
        EXPECT_EQ(offer.priceText->text, std::to_string(sold.coins));
        pressTwice("Buy");
        waitUntil([&] { return !offer.isActive(); });
        EXPECT_EQ(session().GetCoins(), coins - sold.coins);
        EXPECT_EQ(level().levelHistory().countOfMoves(), sold.moves);
        EXPECT_EQ(countSpecials(), sold.rocket + sold.glider + sold.bomb + sold.rainbow);
        wait(5);
        EXPECT_FALSE(level().hintCombination.cellsForConvertation.empty()) << "who has paid can move";
        level().levelHistory().setMovesCount(0);
        level().commandFlowController().movesEnded();
    }
    wait(1);
    EXPECT_FALSE(offer.isActive());
    EXPECT_TRUE(part<FailLevelPopup>().isOpen());
    EXPECT_FALSE(part<FailLevelPopup>().livesLabelContainer->isActive());
    EXPECT_EQ(lives(), before);
}

TEST_F(EndingTest, ARetryWithoutLivesAsksForThem) {
    open(30, 1);
    while (lives() > 0) service<ILivesManager>().removeLife();
    swap();
    waitUntil([&] { return part<PreFailPopup>().isActive(); });
    wait(1);
    const TopWalletButton& stars = *part<TopWalletPanel>().starsButton;
    EXPECT_TRUE(stars.isActive()) << "between lives and coins";
    pressTwice("Close");
    wait(1);
    pressTwice("Retry");
    wait(1);
    ASSERT_TRUE(part<MoreLivesPopup>().isOpen());
    EXPECT_FALSE(stars.isActive()) << "only coins matter here";
    EXPECT_FALSE(part<FailLevelPopup>().isActive());
    EXPECT_TRUE(part<GameUI_OtherElements>().leftPanel->isActive()) << "the level is still there";
    part<MoreLivesPopup>().onCloseClicked();
    wait(1);
    EXPECT_TRUE(part<FailLevelPopup>().isOpen());
}

TEST_F(EndingTest, LeavingCostsALifeOnlyAfterTheFirstMove) {
    open(30, 9);
    const int before = lives();
    swap();
    wait(3);
    pressExit();
    auto& popup = part<ExitLevelPopup>();
    ASSERT_TRUE(popup.isOpen());
    pressTwice("Cancel");
    wait(1);
    EXPECT_FALSE(popup.isActive());
    EXPECT_EQ(lives(), before);

    wait(.5f);
    EXPECT_FALSE(part<SettingsPanel>().isOpen()) << "the goals are seen again";
    pressExit();
    pressTwice("Quit");
    wait(1);
    EXPECT_EQ(scene::name(), "TransitionScene");
    EXPECT_EQ(lives(), before - 1);

    scene::load("GameScene");
    wait(8);
    pressExit();
    EXPECT_EQ(scene::name(), "TransitionScene");
    EXPECT_EQ(lives(), before - 1);
}

TEST_F(EndingTest, WhoeverHasQuitWinsNothingMore) {
    open(3, 4);
    quitWithAMoveUnderWay();
    EXPECT_FALSE(level().isLevelCompleted);
    EXPECT_EQ(session().GetStars(), 0);
}

TEST_F(EndingTest, WhoeverHasQuitIsOfferedNothingMore) {
    open(30, 1);
    quitWithAMoveUnderWay();
    EXPECT_FALSE(isShown<PreFailPopup>());
}

TEST_F(EndingTest, WhoWinsWithPopupsOpenStays) {
    open(3, 4);
    swap();
    part<GameUIManager>().onExitClicked();
    part<GameUI_Popups>().showPopup<BuyInGameBoosterPopup>();
    waitUntil([&] { return level().isLevelCompleted; });
    wait(.5f);
    EXPECT_FALSE(part<ExitLevelPopup>().isActive());
    EXPECT_FALSE(part<BuyInGameBoosterPopup>().isActive());
    waitUntil([&] { return part<WinPopup>().isActive(); });
}

// The sale led to the shop while the last move still worked.
TEST_F(EndingTest, NoBoosterIsSoldOverTheOffer) {
    open(30, 1);
    setCoins(0);
    swap();
    part<GameUI_Popups>().showPopup<BuyInGameBoosterPopup>()->OnBuyClicked();
    wait(.2f);
    auto& shop = part<ShopPopup>();
    ASSERT_TRUE(shop.isOpen());
    waitUntil([] { return part<PreFailPopup>().isOpen(); });
    shop.onCloseClicked();
    wait(1);
    EXPECT_FALSE(part<BuyInGameBoosterPopup>().isActive());
}

TEST_F(EndingTest, NobodyLeavesAWonLevelThroughTheSettings) {
    open(3, 4);
    part<SettingsPanel>().changeSettingsPanelViewState(); // in the very frame of the win
    level().win_TEST_ONLY();
    part<GameUIManager>().onExitClicked(); // while they close
    wait(.5f);
    EXPECT_FALSE(part<SettingsPanel>().isOpen());
    EXPECT_FALSE(part<ExitLevelPopup>().isActive());
    EXPECT_EQ(scene::name(), "GameScene");
}

TEST_F(EndingTest, WhoeverOpensTheSettingsAtTheEndSeesTheOffer) {
    open(30, 1);
    const int before = lives();
    swap();
    press("Gear");
    auto& offer = part<PreFailPopup>();
    waitUntil([&] { return offer.isOpen(); });
    wait(1);
    EXPECT_FALSE(part<SettingsPanel>().isOpen());
    pressTwice("Close");
    wait(1);
    pressTwice("Close");
    wait(1);
    EXPECT_EQ(scene::name(), "TransitionScene");
    EXPECT_EQ(lives(), before - 1);
}

TEST(Coins, FlyInARowAndCarryWhatTheyCan) {
    struct Case {
        int award, coins, value;
    };
    for (const Case& one : {Case{44, 8, 5}, Case{12, 2, 6}, Case{7, 1, 7}, Case{100, 8, 12}, Case{4, 0, 0}}) {
        registerGame();
        HeadlessApp app;
        auto& flights = Object::create("Flights").add<CoinFlights>();
        std::vector<int> begun, landed;
        flights.CoinFlyStart.add([&](int value) { begun.push_back(value); });
        flights.CoinFlyEnded.add([&](int value) { landed.push_back(value); });
        EXPECT_EQ(flights.flyCoinToTopPanel({0, 0}, {-5, 4}, one.award), one.coins);
        app.run(1.5f, FRAME);
        EXPECT_TRUE(landed.empty());
        app.run(3, FRAME);
        EXPECT_EQ(begun, std::vector<int>(static_cast<std::size_t>(one.coins), one.value)) << one.award;
        EXPECT_EQ(landed, begun);
    }
}

// The feast on the board

namespace {

void win(BoardGame& game, int movesLeft) { // returns when the feast is over
    bool hasEnded = false;
    game.controller->winFlowEnded.add([&] { hasEnded = true; });
    game.controller->levelHistory().setMovesCount(movesLeft);
    game.model().onLevelTargetsComplete();
    game.controller->onStartWinFlow();
    bool isFiringTwice = false, isLostUnfired = false, areMovesAdded = false;
    for (Cell* cell : game.model().getAllCells())
        cell->tryCollectTarget.add([&](const Cell& where, const CellDamageData& damage) {
            isLostUnfired |= damage.type == DamageType::BONUS && !where.entity->behaveComponent.isBonusActivated;
        });
    for (int frame = 0; frame < 60 * 60 && !hasEnded; ++frame) {
        game.frames(1);
        areMovesAdded |= game.moves() > std::exchange(movesLeft, game.moves());
        for (const Cell* cell : game.model().getAllCells())
            isFiringTwice |=
                isContainBonus(cell) && cell->entity->behaveComponent.isBonusActivated && cell->entity->isBonusActive();
    }
    EXPECT_TRUE(hasEnded) << game.board();
    EXPECT_FALSE(isFiringTwice) << "and would be paid twice";
    EXPECT_FALSE(isLostUnfired) << game.board();
    EXPECT_FALSE(areMovesAdded) << "each would be paid";
    EXPECT_EQ(game.moves(), 0);
}

}

TEST(Feast, MovesBecomeEachKindInTurnFromOneWinToTheNext) {
    std::vector<BonusTypes> made;
    for (const int movesLeft : {3, 1}) {
        auto game = play(BOARD);
        game->frames(1);
        std::vector<const Cell*> known;
        game->controller->onValuesChange.add([&](const std::string& name, int) {
            if (name != EventTypes::CHANGE_COUNT_MOVES) return;
            for (const Cell* cell : game->model().getAllCells())
                if (isContainBonus(cell) && std::ranges::find(known, cell) == known.end()) {
                    known.push_back(cell);
                    made.push_back(cell->entity->bonusType());
                }
        });
        win(*game, movesLeft);
        EXPECT_EQ(game->services.profile.data.playerStarsManager.stars(), 1);
    }
    ASSERT_EQ(made.size(), 4U);
    constexpr std::array CYCLE{BonusTypes::ROCKET_H, BonusTypes::ROCKET_V, BonusTypes::GLIDER, BonusTypes::BOMB};
    const auto first = std::ranges::find(CYCLE, made.front()) - CYCLE.begin();
    for (std::size_t i = 0; i < made.size(); ++i) EXPECT_EQ(made[i], CYCLE[(static_cast<std::size_t>(first) + i) % 4]) << i;
}

TEST(Feast, FreesAndFiresWhatIsThere) {
    auto game = play(R"(
        B'i2 y g m b
        g G'c1 m b y
        m r'w1 +5 y g
        b g R m H)");
    game->frames(1);
    win(*game, 8);
    for (const Cell* cell : game->model().getAllCells()) EXPECT_FALSE(isContainBonus(cell)) << game->board();
}

TEST(Feast, CountsMovesThatCameWithTheLastGoal) {
    auto game = play("+5 y g\nb m y");
    game->frames(1);
    const int before = game->moves();
    game->model().onLevelTargetsComplete();
    game->cell({0, 0}).tryToDamage(GemColors::NONE, EntityExplosionTypes::BOMB, false);
    EXPECT_EQ(game->moves(), before + 5);
    EXPECT_TRUE(scene::find("MoreMoves")) << "on its way to the counter";
}

TEST(Feast, BlastsFreeNoMoreMoves) {
    auto game = play(R"(
        B y     B m b
        g +5'c2 m b y
        B r     B y g
        b g     y m r)");
    game->frames(1);
    win(*game, 0);
}

TEST(Feast, FiresEachKindInARow) {
    auto game = play(R"(
        B y g m B y g m B
        g m b y g m b y g
        y g m b y g m b y
        m b y g m b y g m
        b y g m b y g m b
        B m b y g m b y B
        y g m b y g m b y
        m b y g m b y g m
        b y g m H y g m b)");
    const auto secondsUntilQueued = [&](GridPosition at) {
        int frames = 0;
        const Cell& cell = game->cell(at);
        for (; frames < 600 && !(isContainBonus(&cell) && cell.entity->isBonusActive()); ++frames) game->frames(1);
        return static_cast<float>(frames) * BoardGame::FRAME;
    };
    game->frames(1);
    game->controller->levelHistory().setMovesCount(0);
    game->model().onLevelTargetsComplete();
    game->controller->onStartWinFlow();
    secondsUntilQueued({8, 5});
    std::vector<int> steps;
    for (const GridPosition bomb : {GridPosition{0, 0}, {0, 5}, {4, 0}, {8, 0}, {8, 5}})
        steps.push_back(game->cell(bomb).entity->stepsToActivate);
    EXPECT_EQ(steps, (std::vector{0, 5, 11, 17, 23}));
    EXPECT_NEAR(secondsUntilQueued({4, 8}), 1.8f, .1f) << "the rocket waits for the last bomb";
}

TEST(Feast, EndsWhereNoPieceCanBecomeSpecial) {
    auto game = play(R"(
        r'i2 y'i2 g'i2
        g'i2 r'i2 y'i2
        y'i2 g'i2 r'i2)");
    game->frames(1);
    win(*game, 5);
}
