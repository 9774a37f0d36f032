// Offers come, are taken, refused, withdrawn or over: the player has never more than one, and pays for nothing twice.
#include "app/registration.h"
#include "core/config_provider.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/reward_configs.h"
#include "core/shop_configs.h"
#include "engine/headless.h"
#include "engine/widgets.h"
#include "parts.h"
#include "played_server.h"
#include "prices.h"
#include "shop/gow_offer.h"
#include "shop/shop_manager.h"
#include "shop/special_offer_availability_checker.h"
#include "shop/timed_offer.h"
#include "ui/binding/data_bind_context.h"
#include "ui/popups/small_popups.h"
#include "ui/wallet/top_wallet_panel.h"
#include "walk.h"

namespace {

using enum GameProductType;

constexpr int TIME = 65; // seconds that an offer lasts

struct Play { // from the start of the game on
    HeadlessApp app;
    PlayedServer server{app.http};
    Walk walk{app};

    Play() {
        setTime(1'700'000'000);
        registerGame();
        GameSession::createInstance();
        walk.wait(.5f);
        player().currentLevel = 12;
    }
    ~Play() { GameSession::destroyInstance(); }

    static PlayerData& player() { return *service<IPlayerPersistenceManager>().player(); }
    static int hammers() { return player().inGameBoosters.getOverallCountByType(InGameBoosterTypes::HAMMER); }
    void setTime(std::int64_t time) {
        app.offers.now = time;
        app.setCalendar((time + 62'135'596'800) * 10'000'000);
    }
    void ask() const { // as after each won level
        service<SpecialOfferAvailabilityChecker>().check();
        walk.wait(.2f);
    }
    void visitLobby() const {
        ask();
        scene::load("TransitionScene");
        walk.wait(3);
    }
    void put(const char* offer, bool isThere) { // on the server
        server.put(concat(R"({"offer":")", offer, R"(","available":)", isThere ? "true" : "false", R"(,"expirationTime":)",
                          isThere ? TIME : 0, "}"));
    }
    void announce(const char* id, const char* product, float factor, std::int64_t in = 0) { // by the service
        const std::int64_t from = app.offers.now + in;
        app.offers.announce(
            {.id = id, .product = product, .payload = {}, .countFactor = factor, .startsAt = from, .finishedAt = from + TIME});
    }
};

struct OffersTest : testing::Test, Play {};

struct Offer {
    const char *name, *icon;
    int coins;
    std::function<void(Play&)> begin, withdraw;
};
const Offer OFFERS[] = {
    {"starter pack", "Offers/StarterPack/Icon", 2000, [](Play& play) { play.put("starterPack", true); },
     [](Play& play) { play.put("starterPack", false); }},
    {"weekly offer", "Offers/WeeklyOffer/Icon", 5000, [](Play& play) { play.put("weeklyOffer", true); },
     [](Play& play) { play.put("weeklyOffer", false); }},
    {"the service's offer", "Offers/CoinOffer", 3840, [](Play& play) { play.announce("a", "editor.coins2400", 1.6f); },
     [](Play& play) { play.app.offers.withdraw("a"); }},
};

struct End { // of an offer whose popup has opened
    const char* name;
    std::function<void(Play&, const Offer&)> happens;
    bool isTaken = false;
};
const End ENDS[] = {
    {"taken",
     [](Play& play, const Offer& offer) {
         play.walk.press("Panel/Buy");
         EXPECT_TRUE(play.walk.isOpen<ErrorPopup>());
         play.walk.wait(2);
         EXPECT_FALSE(part<ErrorPopup>().contents->object().children().empty()) << "it shows what came";
         EXPECT_EQ(part<CoinsTopWalletButton>().textComponent->text, std::to_string(GameSession::Instance()->GetCoins()));
         play.walk.press("Panel/Ok");
         if (std::string_view(offer.icon).ends_with("CoinOffer")) offer.withdraw(play); // the service has heard of it
         play.walk.wait(1);
     },
     true},
    {"over while it is looked at",
     [](Play& play, const Offer&) {
         play.walk.wait(TIME);
         play.app.offers.now += TIME;
         play.walk.wait(1);
     }},
    {"over while the game is in the background",
     [](Play& play, const Offer&) {
         play.app.pause(true);
         play.setTime(play.app.offers.now + TIME);
         play.app.pause(false);
         play.walk.wait(1);
     }},
    {"withdrawn while it is looked at",
     [](Play& play, const Offer& offer) {
         offer.withdraw(play);
         play.ask();
         play.walk.wait(1);
     }},
    {"withdrawn between two visits",
     [](Play& play, const Offer& offer) {
         scene::load("GameScene");
         play.walk.wait(1);
         offer.withdraw(play);
         play.visitLobby();
     }},
};

}

TEST(Offers, GoWithoutATrace) {
    for (const Offer& offer : OFFERS)
        for (const End& end : ENDS) {
            SCOPED_TRACE(concat(offer.name, ' ', end.name));
            Play play;
            const int coins = play.walk.coins() + (end.isTaken ? offer.coins : 0);
            offer.begin(play);
            play.visitLobby();
            ASSERT_TRUE(play.walk.find("Panel/Buy") && play.walk.find(offer.icon));
            EXPECT_EQ(play.walk.wallet(), "COINS ");
            end.happens(play, offer);
            for (int visit = 0; visit < 2; ++visit) {
                EXPECT_FALSE(play.walk.find("Panel/Buy") || play.walk.find(offer.icon)) << visit;
                EXPECT_EQ(play.walk.wallet(), "coins lives");
                EXPECT_EQ(play.walk.coins(), coins);
                play.visitLobby();
            }
        }
}

TEST(Offers, ThatAreRefusedStayInReach) {
    for (const Offer& offer : OFFERS) {
        SCOPED_TRACE(offer.name);
        Play play;
        offer.begin(play);
        play.visitLobby();
        play.walk.press("Panel/Close");
        EXPECT_EQ(play.walk.wallet(), "coins lives");
        play.visitLobby();
        EXPECT_FALSE(play.walk.find("Panel/Buy")) << "it opens by itself once";
        play.walk.press(offer.icon);
        EXPECT_TRUE(play.walk.find("Panel/Buy"));
        EXPECT_EQ(play.walk.wallet(), "COINS ");
    }
}

TEST(Offers, WaitForTheGiftOfALevel) {
    for (const Offer& offer : OFFERS) {
        SCOPED_TRACE(offer.name);
        Play play;
        play.player().currentLevel = 11;
        offer.begin(play);
        play.visitLobby();
        for (int taps = 0; taps < 20 && !play.walk.find("PlayAtHome/Play"); ++taps) {
            EXPECT_FALSE(play.walk.find("Panel/Buy"));
            tap(play.app, {});
            play.walk.wait(.5f);
        }
        play.walk.wait(1);
        EXPECT_TRUE(play.walk.find("Panel/Buy"));
    }
}

TEST_F(OffersTest, WhatTheStoreHandsOverLateIsNotOfferedAgain) {
    put("starterPack", true);
    ask();
    scene::load("TransitionScene");
    walk.wait(1);
    service<ShopManager>().InitiatePurchase("editor.starter_pack"); // paid for before a kill
    walk.wait(1);
    walk.press("Panel/Ok");
    walk.wait(2);
    EXPECT_FALSE(walk.find("Panel/Buy") || walk.find("Offers/StarterPack/Icon"));
}

TEST_F(OffersTest, EachOfTheServersHasItsIconInTheLobbyAndItsLook) {
    scene::load("TransitionScene");
    walk.wait(1);
    const std::vector<TimedOfferIcon*> icons = scene::find("UI")->findAll<TimedOfferIcon>();
    for (const OfferRules& offer : TIMED_OFFERS) {
        SCOPED_TRACE(offer.document);
        const auto isIts = [&](const TimedOfferIcon* icon) { return icon->popup->offer() == offer.type; };
        ASSERT_EQ(std::ranges::count_if(icons, isIts), 1);
        const TimedOfferPopup& popup = *(*std::ranges::find_if(icons, isIts))->popup;
        EXPECT_TRUE(popup.looks->getElement(offer.config(service<IConfigProvider>())->iconId));
    }
}

TEST_F(OffersTest, TheServerSaysWhoSeesWhichOffer) {
    auto pack = std::make_shared<StarterPackConfig>(*service<IConfigProvider>().getConfig<StarterPackConfig>());
    pack->availableAfterLevel = 5;
    service<IConfigProvider>().setConfig(pack);
    auto& checker = service<SpecialOfferAvailabilityChecker>();
    const std::string yes = R"({"data":{"available":true,"expirationTime":3600}})", no = R"({"data":{"available":false}})";
    const struct {
        int level;
        std::string starter, weekly;
        std::size_t requests;
        int starterTime, weeklyTime; // 0: none
    } CASES[] = {
        {5, yes, yes, 1, 0, 0},
        {6, yes, yes, 1, 3600, 0},
        {6, no, yes, 2, 0, 3600},
        {6, no, "<html>", 2, 0, 0},
        {6, "oops", yes, 1, 0, 0},
        {6, no, yes, 2, 0, 3600},
        {6, yes, yes, 1, 3600, 0},
        {6, R"({"data":null})", yes, 2, 0, 3600},
        {6, R"({"status_code":6,"data":"none"})", yes, 2, 0, 3600},
        {6, no, R"({"data":null})", 2, 0, 3600}, // nothing new
    };
    for (const auto& [level, starter, weekly, requests, starterTime, weeklyTime] : CASES) {
        player().currentLevel = level;
        server.answer({.command = "getStarterPack", .body = starter});
        server.answer({.command = "getWeeklyOffer", .body = weekly});
        walk.wait(.1f);
        server.requests.clear();
        checker.check();
        EXPECT_FALSE(checker.isChecked());
        walk.wait(.2f);
        EXPECT_TRUE(checker.isChecked());
        EXPECT_EQ(server.requests.size(), requests) << starter << weekly;
        const auto time = [&](GameProductType offer) { return checker.isAvailable(offer) ? checker.getExpireTime(offer) : 0; };
        EXPECT_EQ(time(GameProductType::STARTER_PACK), starterTime) << starter << weekly;
        EXPECT_EQ(time(GameProductType::WEEKLY_OFFER), weeklyTime) << starter << weekly;
    }
    const std::int64_t now = app.offers.time();
    app.offers.announce({.id = "a", .product = "editor.coins500", .payload = {}, .startsAt = now, .finishedAt = now + 100});
    EXPECT_FALSE(checker.isAvailable(GameProductType::WEEKLY_OFFER));
    app.offers.withdraw("a");
    EXPECT_TRUE(checker.isAvailable(GameProductType::WEEKLY_OFFER));
}

TEST_F(OffersTest, ALateAnswerLeavesNoMoreThanOne) {
    const auto& checker = service<SpecialOfferAvailabilityChecker>();
    put("weeklyOffer", true);
    server.answer({.command = "getWeeklyOffer", .times = 1, .hold = true});
    ask();
    put("starterPack", true);
    ask();
    EXPECT_TRUE(checker.isAvailable(STARTER_PACK) && !checker.isAvailable(WEEKLY_OFFER));
    server.release();
    walk.wait(.2f);
    EXPECT_TRUE(checker.isAvailable(WEEKLY_OFFER) && !checker.isAvailable(STARTER_PACK));
}

TEST_F(OffersTest, ALateFailureTakesNoneAway) { // of a question that a lost connection took along
    const auto& checker = service<SpecialOfferAvailabilityChecker>();
    put("starterPack", true);
    server.answer({.command = "getStarterPack", .times = 1, .http = 500, .hold = true});
    ask();
    ask();
    EXPECT_TRUE(checker.isAvailable(STARTER_PACK));
    walk.wait(61);
    EXPECT_TRUE(checker.isAvailable(STARTER_PACK));
}

TEST_F(OffersTest, TheOffersServiceGivesMoreForAWhile) {
    auto rewards = std::make_shared<RewardsConfig>(*service<IConfigProvider>().getConfig<RewardsConfig>());
    for (RewardItem& reward : rewards->rewards)
        if (reward.id == 101) reward.paidCoins = 2500, reward.hammer = 1;
    put("starterPack", true);
    announce("a", "editor.coins500", 1.33f);
    visitLobby();
    service<IConfigProvider>().setConfig(rewards);
    service<IConfigProvider>().onUpdated();
    const auto shown = [] {
        const auto offer = service<IModel>().getRootContext().getContext<GOWOfferContext>("gowOffer");
        return concat(*offer->percent, ' ', *offer->regularPrice, ' ', *offer->offerPrice, ' ', *offer->price);
    };
    EXPECT_EQ(shown(), "34 2500 3325 $0.99");
    announce("b", "editor.coins1100", 2, 100'000);
    EXPECT_EQ(shown(), "34 2500 3325 $0.99") << "the next one hasn't begun";

    const int before = walk.coins(), owned = hammers();
    walk.press("Panel/Buy");
    EXPECT_EQ(walk.coins(), before + 3325);
    EXPECT_EQ(hammers(), owned + 2);
    service<IRewardManager>().applyReward(101);
    EXPECT_EQ(hammers(), owned + 3) << "a gift holds what it says";
    EXPECT_EQ(walk.wallet(), "COINS ") << "the new ones are seen";
    walk.press("Panel/Ok");
    EXPECT_EQ(walk.wallet(), "coins lives");

    app.offers.withdraw("a");
    walk.wait(1);
    EXPECT_TRUE(walk.find("StarterPackPopup/Panel/Buy")) << "which had to wait";
    EXPECT_TRUE(walk.find("Offers/StarterPack/Icon"));
}

TEST_F(OffersTest, TheServicesOwnTakesThePlaceOfTheServers) {
    put("weeklyOffer", true);
    visitLobby();
    EXPECT_TRUE(walk.find("Panel/Buy"));
    announce("a", "editor.coins500", 1.5f);
    walk.wait(1);
    EXPECT_FALSE(walk.find("Panel/Buy") || walk.find("Offers/WeeklyOffer/Icon"));
    EXPECT_TRUE(walk.find("Offers/CoinOffer"));
    app.offers.withdraw("a");
    walk.wait(2);
    EXPECT_TRUE(walk.find("Offers/WeeklyOffer/Icon"));
    EXPECT_FALSE(walk.find("Panel/Buy") || walk.find("Offers/CoinOffer"));
}

TEST_F(OffersTest, OneThatIsOverBeforeTheLobbyHasTimeForItStaysAway) {
    announce("a", "editor.coins500", 1.5f, 1 - TIME);
    announce("b", "editor.coins1100", 2);
    visitLobby();
    EXPECT_FALSE(walk.find("Panel/Buy"));
    ++app.offers.now;
    visitLobby();
    EXPECT_TRUE(walk.find("Panel/Buy")) << "the other one lasts";
}
