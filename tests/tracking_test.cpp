// What the tracking server learns of play: what each event says, and that all of them arrive once, whatever happens between.
#include "app/registration.h"
#include "board/engine/level_exit_tracking_data.h"
#include "core/player_data.h"
#include "core/player_field_behaviour.h"
#include "core/product.h"
#include "core/profile_services.h"
#include "core/server_services.h"
#include "core/session.h"
#include "engine/app.h"
#include "engine/names.h"
#include "engine/text.h"
#include "entered_level.h"
#include "net/game_analytics_manager.h"
#include "net/tracking_system.h"
#include "played_server.h"
#include "prices.h"

#include <set>

namespace {

constexpr int START = 1'700'000'000; // Unix time
constexpr int HOUR = 3600;

struct TrackingTest : testing::Test {
    ScriptedServices machine;
    std::unique_ptr<App> app;
    std::optional<PlayedServer> server;

    TrackingTest() { start(START); }
    ~TrackingTest() override { GameSession::destroyInstance(); }

    void start(int time, float seconds = .2f) {
        app = std::make_unique<App>(machine.services());
        setTime(time);
        if (!server) server.emplace(machine.http);
        registerGame();
        GameSession::createInstance();
        service<ISceneDataManager>().currentScene = Scenes::Lobby;
        app->run(seconds);
    }
    void setTime(int time) { app->setCalendar((time + 62'135'596'800) * 10'000'000, 36'000'000'000); }
    void comeBack(int time) {
        setTime(time);
        app->pause(false);
    }
    void kill(int timeOfNextStart) {
        endByKill(app, machine);
        start(timeOfNextStart);
    }

    static GameSession& session() { return *GameSession::Instance(); }
    template <class... T> static void tell(Tracking type, T... value) { session().InvokeTrackingEvent(type, value...); }

    std::vector<std::vector<RawJson>> batches() const { // that the server was sent
        std::vector<std::vector<RawJson>> all;
        for (const ReceivedRequest& request : server->requests) {
            if (request.command != "uploadEvents") continue;
            const JsonDocument body(request.data.text);
            all.push_back(body.root().find("events")->as<std::vector<RawJson>>());
        }
        return all;
    }
    std::vector<RawJson> events() { // all so far, sent or not
        std::vector<RawJson> all;
        for (const std::vector<RawJson>& batch : batches()) all.insert(all.end(), batch.begin(), batch.end());
        app->pause(true);
        app->pause(false);
        const JsonDocument waiting(machine.files.contents["/data/TrackingEvents.json"]);
        for (const JsonValue& event : waiting.root()) all.push_back({std::string(event.source())});
        return all;
    }
    static std::string nameOfEvent(const RawJson& event) {
        const JsonDocument text(event.text);
        return std::string(nameOf(static_cast<TrackingEventType>(text.root().find("type")->as<int>())));
    }
    std::string names() {
        std::string all;
        for (const RawJson& event : events()) all += nameOfEvent(event) + ' ';
        return all;
    }
    RawJson last(TrackingEventType type) {
        RawJson found;
        for (const RawJson& event : events())
            if (nameOfEvent(event) == nameOf(type)) found = event;
        return found;
    }
    static std::string member(const RawJson& event, std::string_view name) {
        const JsonDocument text(event.text);
        const auto value = text.root().find(name);
        return value ? std::string(value->source()) : "missing";
    }
    static std::string members(const RawJson& event, std::initializer_list<std::string_view> names) {
        std::string all;
        for (const std::string_view name : names) all += member(event, name) + ' ';
        return all;
    }
};

LevelExitTrackingData levelEnd() {
    return {{.fullBonus = 12.9f, .dateBonus = -1.5f, .looseBonus = 3, .movesBonus = 0, .winPenalty = 2.7f}, 0};
}

}

TEST_F(TrackingTest, AnAttemptInNumbers) {
    auto& behaviour = service<IPlayerFieldBehaviourManager>();
    behaviour.startLevel();
    tell(Tracking::LEVEL_LOAD, 7), tell(Tracking::BOOST_USE_1); // and left before the first move
    tell(Tracking::LEVEL_LOAD, 7), tell(Tracking::LEVEL_VERSION_CHANGED, 2);
    tell(Tracking::LEVEL_MOVES_PARSED, 20), tell(Tracking::TOTAL_MOVES_COUNT, 20);
    tell(Tracking::BOOST_USE_3), tell(Tracking::BOOST_USE_3);
    tell(Tracking::LEVEL_START);
    app->run(12.5f, .5f);
    tell(Tracking::TARGET_INCREASE_1, 7), tell(Tracking::TARGET_1_PERCENTAGE_CHANGED, 70.f);
    tell(Tracking::IN_GAME_BOOST_USE_2), tell(Tracking::IN_GAME_BOOST_USE_2);
    tell(Tracking::MOVES_BOOSTER, 1);
    behaviour.addValue("assembledBomb", 1);
    tell(Tracking::LEVEL_FAIL, levelEnd());
    behaviour.addValue("assembledBomb", 1); // the pieces still fall

    const auto describe = [](const RawJson& event) {
        return members(event, {"index", "levelVersion", "levelStatus", "boosters", "inGameBoosters", "movesLeft", "movesBooster",
                               "movesLimit", "target1Percentage", "noMovesLeft"});
    };
    const RawJson lost = last(TrackingEventType::LEVEL);
    EXPECT_EQ(describe(lost), "7 2 2 [0,0,1,0] [0,2,0,0] 0 1 20 70 false ");
    EXPECT_EQ(members(lost, {"playTime", "overallAlgorithmBonusPercents", "dateAlgorithmBonus", "looseInRowAlgorithmBonus",
                             "addMovesOnPreFailAlgorithmBonus", "winInRowAlgorithmBonus"}),
              "12 12 -1 3 0 2 ");
    EXPECT_NE(lost.text.find(R"("assembledBomb":1,)"), std::string::npos);

    behaviour.startLevel();
    tell(Tracking::LEVEL_RETRY), tell(Tracking::LEVEL_MOVES_PARSED, 20), tell(Tracking::LEVEL_START);
    tell(Tracking::LEVEL_COMPLETE, levelEnd());
    const RawJson won = last(TrackingEventType::LEVEL);
    EXPECT_EQ(describe(won), "7 2 1 [0,0,0,0] [0,0,0,0] 0 0 20 0 false ");
    EXPECT_NE(won.text.find(R"("assembledBomb":0,)"), std::string::npos);
    EXPECT_TRUE(member(won, "date").starts_with("\"2023-11-14T23:13:32.")) << "local time";
    EXPECT_TRUE(member(won, "date").ends_with("+01:00\""));
    EXPECT_EQ(members(won, {"appVersion", "environment"}), R"("1.0.0" "LOCAL" )");
}

TEST_F(TrackingTest, EveryKindOfEventTellsItsOwn) {
    IServiceLocator& locator = *GameSession::getServiceLocator();
    locator.unregisterService<IGameAnalyticsManager>(nullptr);
    locator.registerService<IGameAnalyticsManager>(std::make_unique<GameAnalyticsManager>()); // as players have it
    tell(Tracking::LEVEL_LOAD, 7), tell(Tracking::LEVEL_VERSION_CHANGED, 2);
    const TrackingCoinsData coins{"BuyDice", 20, 30, 5, 6, {}, CoinsSpentReason::BUY_IN_GAME_BOOSTER};
    ProductData pack;
    pack.productId = "pack1", pack.transactionId = "t1", pack.isoCurrencyCode = "EUR", pack.transactionTimestamp = 5;
    pack.amount = {499, 2};

    tell(Tracking::COINS_SPENT, coins);
    EXPECT_EQ(members(last(TrackingEventType::COINS_SPENT),
                      {"source", "spentReason", "freeCoinsSpent", "paidCoinsSpent", "freeCoinsBalance", "paidCoinsBalance",
                       "levelId", "levelVersion", "sessionId"}),
              R"("BuyDice" 2 20 30 5 6 7 2 1 )");
    session().AddFreeCoins(35);
    session().sendFreeCoinsGainEvent();
    EXPECT_EQ(members(last(TrackingEventType::COINS_GAINED), {"gainedReason", "freeCoinsGained", "paidCoinsGained", "levelId"}),
              "1 35 0 7 ");
    session().sendCoinsGainedEvent(CoinsGainedReason::COINS_PURCHASE, "GainPaidCoinsByPurchase");
    tell(Tracking::PURCHASE_COMPLETED, pack);
    EXPECT_EQ(members(last(TrackingEventType::PURCHASE),
                      {"timestamp", "productId", "transactionId", "isoCurrencyCode", "amount", "place"}),
              R"(5 "pack1" "t1" "EUR" 4.99 2 )");
    service<ISceneDataManager>().currentScene = Scenes::GameScene;
    tell(Tracking::PURCHASE_COMPLETED, pack);
    EXPECT_EQ(member(last(TrackingEventType::PURCHASE), "place"), "1");
    tell(Tracking::LEVEL_FUN_SELECTED, 4);
    EXPECT_EQ(members(last(TrackingEventType::RATE_EVENT), {"level", "levelVersion", "funLevel"}), "7 2 4 ");
    EXPECT_EQ(member(last(TrackingEventType::INSTALL), "id"), '"' + machine.device.id + '"');
    tell(Tracking::LEVEL_EXIT, levelEnd());
    service<ILivesManager>().removeLife();
    session().AddFreeCoins(900);
    service<ILivesShopManager>().initiatePurchase();

    const int version = service<ILevelPersistenceMetadata>().getMaxLevelVersion(1); // of the level that comes next
    EXPECT_EQ(machine.analytics.events,
              (std::vector<std::string>{
                  "resource sink coins 50 inGameBooterPurchase 7.2", "resource source coins 35 levelComplete 7.2",
                  "business EUR 499 coinsPack pack1 ", "business EUR 499 coinsPack pack1 ", "progression fail level 7 2",
                  concat("resource sink coins 900 extraLife 1.", version), "resource sink coins 900 buyLives 7.2"}));
}

TEST_F(TrackingTest, TheOldestHundredGoFirstAndGoAgainUntilTheyArrive) {
    std::string old = "[null,{},{\"type\":12,\"guid\":\"x\"}";
    for (int i = 0; i < 250; ++i) {
        const int age = i * 37 % 250; // shuffled
        old += concat(R"(,{"type":7,"guid":"old)", age, R"(","date":"2023-01-01T00:0)", age / 60, ':', age % 60 < 10 ? "0" : "",
                      age % 60, R"(Z"})");
    }
    machine.files.contents["/data/TrackingEvents.json"] = old + ']';
    server->answer({.command = "uploadEvents", .times = 1, .http = 500});
    for (const char* body : {R"({"status":"busy"})", "x"}) server->answer({.command = "uploadEvents", .times = 1, .body = body});
    server->world.tracks.playerIds[machine.device.id] = 17;
    server->requests.clear();
    kill(START + HOUR);
    app->run(30);

    std::vector<std::string> sent;
    for (const std::vector<RawJson>& batch : batches())
        sent.push_back(concat(batch.size(), " from ", member(batch.front(), "guid")));
    const std::string first = R"(100 from "old0")";
    EXPECT_EQ(sent, (std::vector<std::string>{first, first, first, first, R"(100 from "old100")", R"(53 from "old200")"}));
    // The last one ends with the install event and, for each answer that asked for it, the device.
    std::int64_t previous = 0;
    for (const ReceivedRequest& request : server->requests) {
        if (request.command != "uploadEvents") continue;
        EXPECT_GE(request.time - previous, 3);
        previous = request.time;
    }
    EXPECT_NE(machine.files.contents["/data/Player.json"].find(R"("playerId":17,)"), std::string::npos);
    EXPECT_TRUE(machine.log.has("Unexpected responce from tracking server : busy"));
    EXPECT_TRUE(machine.log.has("Try to deserialize unknown trackinge event type : 12"));
    EXPECT_EQ(TrackingSystem::getEventSendInterval(Environment::LIVE), 300);
}

TEST_F(TrackingTest, AClockThatIsSetBackHoldsUpNoEvent) {
    app->run(5);
    setTime(START - HOUR);
    tell(Tracking::LEVEL_FUN_SELECTED, 3);
    app->run(1);
    EXPECT_EQ(nameOfEvent(batches().back().back()), "RATE_EVENT");
}

TEST_F(TrackingTest, SessionsEndWithALongBreakOrTheApp) {
    const auto sessions = [this] {
        std::string all;
        for (const RawJson& event : events())
            if (nameOfEvent(event) == "SESSION")
                all += members(event, {"sessionId", "duration", "levelsExit", "livesSpent"}) + "| ";
        return all;
    };
    app->run(10);
    EXPECT_EQ(names(), "INSTALL DEVICE_INFO ") << "the server asked what kind of device it is";
    EXPECT_EQ(member(last(TrackingEventType::INSTALL), "sessionId"), "1");

    app->pause(true);
    comeBack(static_cast<int>(engine().clock.unixTime()) + 14);
    EXPECT_EQ(sessions(), "");
    app->pause(true);
    comeBack(START + HOUR);
    EXPECT_EQ(sessions(), "1 10 0 0 | ");
    app->run(5);
    session().lostLive();
    app->pause(true);
    kill(START + 2 * HOUR);
    EXPECT_EQ(sessions(), "1 10 0 0 | 2 5 0 1 | ");
    EXPECT_EQ(member(last(TrackingEventType::INSTALL), "sessionId"), "4");
    EXPECT_TRUE(names().ends_with("INSTALL DEVICE_INFO ")) << "the place is known by now";
}

TEST_F(TrackingTest, WhatTheAppWasLeftInIsToldAtTheNextStart) {
    const auto levels = [this] {
        std::string all;
        for (const RawJson& event : events())
            if (nameOfEvent(event) == "LEVEL") all += members(event, {"index", "levelStatus"}) + "| ";
        return all;
    };
    enterLevel(*app);
    tell(Tracking::LEVEL_START);
    app->pause(true);
    app->pause(false);
    EXPECT_EQ(levels(), "") << "the player is back";
    app->pause(true);
    kill(START + HOUR);
    EXPECT_EQ(levels(), "1 3 | ");
    enterLevel(*app);
    app->pause(true);
    kill(START + HOUR + 60);
    EXPECT_EQ(levels(), "1 3 | ") << "no move was made in the second one";

    // A window that is closed first pauses the game, then ends it.
    enterLevel(*app);
    tell(Tracking::LEVEL_START);
    app->pause(true);
    app.reset();
    EXPECT_NE(machine.files.contents["/data/TrackingData.json"].find(R"("levelsExit":1})"), std::string::npos);
    start(START + HOUR + 120);
    EXPECT_EQ(levels(), "1 3 | 1 3 | ");

    // A level that is won pays when its celebration has ended.
    enterLevel(*app).win_TEST_ONLY();
    EXPECT_EQ(levels(), "1 3 | 1 3 | 1 1 | ");
    app->pause(true);
    EXPECT_EQ(member(last(TrackingEventType::COINS_GAINED), "source"), "missing");
    app->pause(true);
    kill(START + 2 * HOUR);
    EXPECT_EQ(members(last(TrackingEventType::COINS_GAINED), {"source", "gainedReason", "levelId"}),
              R"("GainFreeCoinsByLevelComplete" 1 1 )");
}

TEST_F(TrackingTest, CoinsThatWaitInTwoFilesAreToldOnce) {
    machine.reachability.isUp = false;
    enterLevel(*app).win_TEST_ONLY();
    app->pause(true);
    const std::string deferred = machine.files.contents["/data/deferredEvents.json"];
    kill(START + HOUR);
    app->pause(true);
    machine.files.contents["/data/deferredEvents.json"] = deferred; // the phone ended the game before the last file was written
    kill(START + 2 * HOUR);
    const std::string all = names();
    EXPECT_EQ(all.find("COINS_GAINED"), all.rfind("COINS_GAINED")) << all;
}

TEST_F(TrackingTest, AnEveningArrivesWholeAndInOrder) {
    int time = START;
    std::string played;
    for (int level = 1; level <= 10; ++level) {
        machine.reachability.isUp = level < 5 || level > 8; // an hour in a train
        tell(Tracking::LEVEL_LOAD, level), tell(Tracking::LEVEL_START);
        app->run(20, .5f);
        session().AddFreeCoins(100);
        tell(Tracking::LEVEL_COMPLETE, levelEnd());
        session().sendFreeCoinsGainEvent();
        EXPECT_TRUE(session().canWeBuy(CoinsSpentReason::BUY_BOOSTER, "BuyBombBooster", 50));
        played += concat("LEVEL ", level, " COINS_GAINED ", level, " COINS_SPENT ", level, ' ');
        if (level == 4 || level == 7) {
            app->pause(true);
            kill(time += HOUR);
        }
    }
    app->run(30);

    std::string arrived;
    std::set<std::string> seen;
    for (const std::vector<RawJson>& batch : batches())
        for (const RawJson& event : batch) {
            EXPECT_TRUE(seen.insert(member(event, "guid")).second) << event.text;
            const std::string name = nameOfEvent(event);
            if (name == "LEVEL") arrived += "LEVEL " + member(event, "index") + ' ';
            if (name.starts_with("COINS_")) arrived += name + ' ' + member(event, "levelId") + ' ';
        }
    EXPECT_EQ(arrived, played);
    EXPECT_EQ(server->world.tracks.events.size(), seen.size());
    app->pause(true);
    EXPECT_EQ(machine.files.contents["/data/TrackingEvents.json"], "[]");
    EXPECT_TRUE(machine.analytics.events.empty()) << "only what players do counts there";
}
