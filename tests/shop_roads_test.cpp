// Every way to the shop, walked with a finger: it leads back to where it began, and the coins add up.
#include "app/played_level.h"
#include "board/model/board_text.h"
#include "board/model/level_model.h"
#include "core/server_services.h"
#include "engine/widgets.h"
#include "played_server.h"
#include "prices.h"
#include "shop/shop_popup.h"
#include "started_game.h"
#include "ui/popups/small_popups.h"
#include "walk.h"

namespace {

constexpr int PACK = 2400; // coins of the third one, which begins the second row

struct Road {
    const char* name;
    std::vector<std::string_view> buttons; // to the popup that sells for coins, which leads on to the shop and comes back
    std::string_view wallet;               // above that popup
};

struct ShopWalk : Walk {
    void makePoor() const {
        PlayerData& player = *service<IPlayerPersistenceManager>().player();
        player.coins.setFreeCoins(0), player.coins.setPaidCoins(0);
        player.preGameBoosters.setCount(PreGameBoosterTypes::RAINBOW, 0);
        player.inGameBoosters.setCount(InGameBoosterTypes::FIREWORKS, 0);
        while (service<ILivesManager>().getLives() > 1) service<ILivesManager>().removeLife();
    }
    void setConnection(bool isUp) const {
        static_cast<ScriptedReachability&>(engine().reachability).isUp = isUp;
        for (int second = 0; second < 20 && service<IConnectionChecker>().hasConnection != isUp; ++second) wait(1);
    }

    void buyAPack() const {
        ASSERT_TRUE(isOpen<ShopPopup>());
        EXPECT_EQ(wallet(), "COINS ");
        const int before = coins();
        press("Rows/SmallRow/First");
        EXPECT_EQ(coins(), before + PACK);
        ASSERT_TRUE(isOpen<ErrorPopup>());
        press("Panel/Ok");
        EXPECT_FALSE(isOpen<ErrorPopup>());
        EXPECT_EQ(wallet(), "COINS ");
        press("Panel/Close");
        EXPECT_FALSE(isOpen<ShopPopup>());
    }
    void go(const Road& road) const {
        SCOPED_TRACE(road.name);
        makePoor();
        std::string home;
        for (const std::string_view button : road.buttons) home = wallet(), press(button);
        EXPECT_EQ(wallet(), road.wallet);
        const int price = std::stoi(find("Buy/Price")->get<Text>()->text);

        setConnection(false);
        press("Panel/Buy");
        ASSERT_TRUE(isOpen<NoInternetConnectionPopup>());
        press("Panel/Ok");
        EXPECT_EQ(wallet(), road.wallet);
        EXPECT_EQ(find("Buy/Price")->get<Text>()->text, std::to_string(price));
        setConnection(true);

        press("Panel/Buy");
        buyAPack();
        EXPECT_EQ(wallet(), road.wallet);
        press("Panel/Buy");
        EXPECT_EQ(coins(), PACK - price);
        EXPECT_EQ(wallet(), home);
    }
};

struct ShopRoads : StartedGame {
    PlayedServer server{app.http};
    ShopWalk walk{app};
    void enter(const char* scene) {
        player().currentLevel = 12;
        StartedGame::enter(scene, 3);
    }
};

}

TEST_F(ShopRoads, LeadFromTheWalletOfEachScreen) {
    for (const char* screen : {"TransitionScene", "MapScene", "RoomsChooseScene"}) {
        SCOPED_TRACE(screen);
        enter(screen);
        walk.makePoor();
        walk.press("Coins/Field");
        walk.buyAPack();
        EXPECT_EQ(walk.wallet(), "coins lives");
        EXPECT_FALSE(app.log.has("occurs more that once"));
    }
}

TEST_F(ShopRoads, EndInATabToo) {
    enter("TransitionScene");
    walk.makePoor();
    walk.press("Shop/Plain");
    EXPECT_FALSE(app.log.has("Shop icon"));
    walk.press("Coins/Field");
    EXPECT_FALSE(walk.isOpen<ShopPopup>()) << "not above itself";
    float finger = 300; // on the list, and up
    for (pointer::down(0, {700, finger}); finger < 900; finger += 50) pointer::move(0, {700, finger}), walk.wait(.03f);
    pointer::up(0, {700, finger});
    walk.wait(1);
    EXPECT_EQ(walk.coins(), 0) << "who scrolls doesn't buy";
    walk.press("Rows/BigTile"); // the last one
    EXPECT_EQ(walk.coins(), 40000);
    EXPECT_EQ(walk.wallet(), "COINS LIVES") << "where they stood";
    walk.press("Panel/Ok");
    EXPECT_EQ(walk.wallet(), "coins lives");
}

TEST_F(ShopRoads, SellNothingWhileTheListMovesByItself) {
    enter("TransitionScene");
    walk.makePoor();
    tap(app, walk.find("Shop/Plain")->position());
    wait(.15f);
    const Object& pack = *walk.find("Rows/SmallRow/First");
    const Vec3 place = pack.position();
    wait(.15f);
    for (int i = 0; i < 5; ++i) tap(app, place), wait(.05f);
    EXPECT_EQ(walk.coins(), 0);
    wait(.5f);
    EXPECT_NEAR(pack.position().y, place.y, 1e-3f) << "it has come back";
    tap(app, place);
    EXPECT_EQ(walk.coins(), PACK);

    enter("TransitionScene");
    tap(app, walk.find("Shop/Plain")->position());
    wait(.3f);
    tap(app, place);
    EXPECT_EQ(walk.coins(), 2 * PACK) << "whoever knows the list is served at once";
}

TEST_F(ShopRoads, LeadFromWhatIsSoldInTheLobby) {
    const Road roads[] = {
        {"lives", {"Lives/Field"}, "COINS "},
        {"a booster to begin with", {"Play/Button", "StartLevelBooster/Slot"}, "COINS "},
    };
    for (const Road& road : roads) enter("TransitionScene"), walk.go(road);
}

TEST_F(ShopRoads, LeadFromAGroupThatIsTooDear) {
    enter("TransitionScene");
    walk.makePoor();
    for (const char* button : {"Groups/Plain", "Panel/Ok", "Search/New", "Form/Name"}) walk.press(button);
    pointer::type("Lamps");
    walk.wait(.1f);
    const int price = std::stoi(walk.find("Create/Price")->get<Text>()->text);
    walk.press("Form/Create");
    walk.press("Panel/Yes");
    walk.buyAPack();
    EXPECT_EQ(walk.wallet(), "coins lives");
    walk.press("Form/Create");
    EXPECT_EQ(walk.coins(), PACK - price);
}

namespace {

struct SmallLevel : PlayedLevel { // one move, which isn't enough
    SmallLevel() : PlayedLevel({.number = 7, .document = document()}) {}
    const ShopWalk walk{game()};
    void lose() {
        swap({0, 0}, {0, 1});
        settle();
        walk.wait(2);
    }

private:
    static std::string document() {
        LevelVO level = readLevelText(R"(
            b r r g y b
            r y g b b g
            b g y y g m
            y b m b m b
            g m b g y g)");
        level.levelTargets = {{1, 1, 30}};
        level.countOfMoves = 1;
        return writeJson(level);
    }
};

}

TEST(ShopRoadsInALevel, LeadFromWhatIsSoldThere) {
    const struct {
        Road road;
        bool isLost;
    } cases[] = {
        {{"a booster in play", {"Slide/Firework"}, "COINS "}, false},
        {{"more moves", {}, "COINS LIVES"}, true},
        {{"a booster for another try", {"Panel/Close", "StartLevelBooster/Slot"}, "COINS "}, true},
        {{"lives for another try", {"Panel/Close", "Panel/Retry"}, "COINS "}, true},
    };
    for (const auto& [road, isLost] : cases) {
        SmallLevel level;
        level.walk.wait(2);
        if (isLost) level.lose();
        level.walk.go(road);
    }
}

TEST(ShopRoadsInALevel, WhoDeclinesMoreMovesLosesOneLife) {
    SmallLevel level;
    const auto& log = static_cast<const ScriptedLog&>(engine().log);
    int uploads = 0; // without a server each ends with an error
    service<IClientServerAPI>().onUserDataUploadError.add(GameSession::Instance(), [&](const std::string&) { ++uploads; });
    const auto fails = [&] { return std::ranges::count(log.lines, "[TrackingSystem] LEVEL_FAIL", &ScriptedLog::Line::text); };
    level.lose();
    EXPECT_EQ(service<ILivesManager>().getLives(), 5);
    EXPECT_EQ(level.walk.find("Buy/Price")->get<Text>()->text, "900");
    const auto failsBefore = fails();
    uploads = 0;
    const Vec3 close = level.walk.find("Panel/Close")->position();
    tap(level.game(), close);
    tap(level.game(), close);
    level.walk.wait(1);
    EXPECT_EQ(fails(), failsBefore + 1);
    EXPECT_EQ(uploads, 1);
    EXPECT_EQ(service<ILivesManager>().getLives(), 4);
    EXPECT_TRUE(level.walk.find("Panel/Retry"));
    EXPECT_EQ(level.walk.wallet(), "COINS LIVES");
}
