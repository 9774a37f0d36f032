// The player's profile through the running game: what is earned, spent, lost and given back, over pauses, kills and days.
#include "app/registration.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/reward_configs.h"
#include "core/serialised_text.h"
#include "core/server_services.h"
#include "core/session.h"
#include "engine/app.h"
#include "engine/desktop.h"
#include "engine/names.h"
#include "engine/scripted.h"
#include "engine/text.h"
#include "entered_level.h"
#include "killed_child.h"
#include "meta/level_progression.h"
#include "meta/player_persistence_manager.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace {

constexpr const char* PLAYER = "/data/Player.json";
constexpr int START = 1'700'000'000; // Unix time of the first start
constexpr int HOUR = 3600, DAY = 24 * HOUR;

struct Profile : testing::Test {
    ScriptedServices machine;
    std::unique_ptr<App> app;
    std::vector<std::string> events; // what the game has tracked

    Profile() {
        document("initialInventory", R"("coins":100,"hammer":3,"firework":1,"train":2,"doubleGlider":1,"rocket":1,"bomb":1)");
        document(
            "economy",
            R"("livesBooster":900,"preLevelBoosters":{},"levelComplete":{"levelReward":50},"levelBoosters":{"hammer":{"amount":3,"coins":60}},
                                "endLevelBoosters":{"booster1":{"moves":5,"coins":90},"booster6":{"moves":10,"coins":14}})");
        document("levelsComplete", R"("levels":[{"id":1,"levelId":5,"rewardId":3},{"id":2,"levelId":10,"rewardId":3},
                                                {"id":3,"levelId":23,"rewardId":3}])");
        document("rewards", R"("rewards":[
            {"id":3,"freeCoins":500,"hammer":1,"preLevelBooster1":1,"preLevelBooster2":2,"preLevelBooster3":3},
            {"id":7,"paidCoins":75,"hammer":1,"preLevelBooster1":3},
            {"id":8,"restoreLives":true}, {"id":9,"unlimitedLivesfor":30}])");
        machine.log.written.add([this](LogLevel, std::string_view line) {
            if (line.starts_with("[TrackingSystem] ")) events.emplace_back(line.substr(17));
        });
        start(START);
    }
    ~Profile() override { GameSession::destroyInstance(); }

    void document(const std::string& name, const std::string& members) {
        machine.files.contents["/cache/Configs/" + name + "_9.cache"] =
            wrapText("{\"name\":\"" + name + "\",\"version\":9," + members + "}");
    }
    void start(int time) {
        app = std::make_unique<App>(machine.services());
        setTime(time);
        registerGame();
        GameSession::createInstance();
        service<ISceneDataManager>().currentScene = Scenes::Lobby;
        app->run(0.2f);
    }
    void setTime(std::int64_t time) { app->setCalendar((time + 62'135'596'800) * 10'000'000); }
    void leave() { app->pause(true); }
    void comeBack(std::int64_t time) {
        setTime(time);
        app->pause(false);
        app->run(0.1f);
    }
    void killAndStart(int time) {
        endByKill(app, machine);
        start(time);
    }

    static PlayerData& player() { return *service<IPlayerPersistenceManager>().player(); }
    static ILivesManager& lives() { return service<ILivesManager>(); }
    static GameSession& session() { return *GameSession::Instance(); }
    using Counts = std::vector<int>;
    template <class Type> static Counts boosters(const PlayerBaseBoosters<Type>& collection, bool isFree) {
        Counts counts;
        for (int type = 0; type < 4; ++type) counts.push_back(collection.getCount(static_cast<Type>(type), isFree));
        return counts;
    }
};

}

TEST_F(Profile, ANewOneHasItsExactForm) {
    leave();
    EXPECT_EQ(
        machine.files.contents[PLAYER],
        R"({"playerId":0,"name":"","version":1,"sessionEndTime":0,"uploadDataTime":0,"currentLevel":1,"levelVersion":0,)"
        R"("settings":{"language":null,"rtba":false},)"
        R"("PreGameBoosters":{"freeBoosters":[{"type":0,"count":1},{"type":1,"count":1},{"type":2,"count":1},{"type":3,"count":0}],)"
        R"("paidBoosters":[{"type":0,"count":0},{"type":1,"count":0},{"type":2,"count":0},{"type":3,"count":0}]},)"
        R"("InGameBoosters":{"freeBoosters":[{"type":0,"count":3},{"type":1,"count":0},{"type":2,"count":2},{"type":3,"count":1}],)"
        R"("paidBoosters":[{"type":0,"count":0},{"type":1,"count":0},{"type":2,"count":0},{"type":3,"count":0}]},)"
        R"("LivesData":{"lives":5,"timestamp":1700000000,"unlimitedModeEndTimeStamp":0},"Coins":{"freeCoins":100,"paidCoins":0},)"
        R"("PlayerStarsManager":{"stars":0},"PlayerRoomProgress":{"rooms":{}},"LevelRewardsHistory":{}})");
}

TEST_F(Profile, DaysOfPlayOutliveAKill) {
    // The first evening: four levels won, two lost, a pack taken, a booster bought and one used.
    for (int level = 1; level <= 4; ++level) {
        service<ILevelProgression>().gotoNextLevel();
        session().AddFreeCoins(50);
        session().addStarAfterWin();
    }
    session().lostLive();
    session().lostLive();
    session().useStarOnRoom();
    service<IRewardManager>().applyPaidReward(7);
    EXPECT_TRUE(player().inGameBoosters.tryToBuy(InGameBoosterTypes::HAMMER));
    player().inGameBoosters.boosterWasUsed(InGameBoosterTypes::TRAIN);
    player().roomsData.checkDefaultValue();
    leave();

    // What comes after the last save is lost with a kill, and nothing else.
    const std::string saved = machine.files.contents[PLAYER];
    comeBack(START + 600);
    session().AddFreeCoins(10'000);
    killAndStart(START + HOUR);
    EXPECT_EQ(service<ILevelProgression>().getCurrentLevelId().id, 5);
    EXPECT_EQ(session().GetStars(), 3);
    EXPECT_EQ(player().coins.freeCoins(), 100 + 4 * 50 - 60);
    EXPECT_EQ(player().coins.paidCoins(), 75);
    EXPECT_EQ(boosters(player().preGameBoosters, false), (Counts{3, 0, 0, 0}));
    EXPECT_EQ(boosters(player().inGameBoosters, false), (Counts{1, 0, 0, 0}));
    EXPECT_EQ(boosters(player().inGameBoosters, true), (Counts{6, 0, 1, 1}));
    EXPECT_EQ(lives().getLives(), 5) << "an hour gives two lives back";
    EXPECT_EQ(player().roomsData.getRoomDataByNumber(1)->name, "1");

    // A profile that nothing happens to is written as it was read.
    player().livesData = {3, START, 0};
    leave();
    EXPECT_EQ(machine.files.contents[PLAYER], saved);

    // The next day the level's reward is due, until the player has played on.
    killAndStart(START + DAY);
    service<ILevelProgression>().gotoNextLevel();
    EXPECT_TRUE(service<ILevelRewardManager>().needToShowReward());
    service<ILevelRewardManager>().markRewardAsShownAndApplied();
    leave();
    killAndStart(START + 2 * DAY);
    EXPECT_FALSE(service<ILevelRewardManager>().needToShowReward());
    EXPECT_EQ(player().coins.freeCoins(), 240 + 500);
}

TEST(ProfileOnDisk, KillsWhileSavingLeaveItWhole) {
    const std::string folder = testing::TempDir() + "lantern-lane-profile-" + std::to_string(getpid());
    struct Run {
        DesktopServices desktop;
        App app{desktop.services()};
        explicit Run(const std::string& folder)
            : desktop(desktopFiles(folder, folder + "/cache"), DesktopServices::Network::OFF) {
            registerGame();
            GameSession::createInstance();
            service<IPlayerPersistenceManager>().load();
        }
        ~Run() { GameSession::destroyInstance(); }
        static std::map<int, bool>& rewards() { return service<IPlayerPersistenceManager>().player()->levelRewardsHistory; }
    };
    for (int round = 0; round < 30; ++round) {
        killAfterReports(round % 4 + 1, [&, run = std::unique_ptr<Run>()](int report) mutable {
            if (!run) run = std::make_unique<Run>(folder);
            Run::rewards().clear();
            for (int level = report % 2 == 0 ? 1 : 3000; level > 0; --level) Run::rewards()[level] = true;
            service<IPlayerPersistenceManager>().save();
            if (report == 0) engine().files.finish();
        });
        const Run after(folder);
        ASSERT_TRUE(service<IPlayerPersistenceManager>().player());
        const std::size_t found = Run::rewards().size();
        EXPECT_TRUE(found == 1 || found == 3000) << found << ": neither the old one nor the new one";
    }
    std::filesystem::remove_all(folder);
}

TEST_F(Profile, OldAndDamagedFilesLoseNothing) {
    const auto startWith = [&](const std::string& text) {
        GameSession::destroyInstance();
        machine.files.contents = {{PLAYER, text}};
        app.reset();
        start(START);
    };
    // Hammers of old stand before the list that they are added to; types that are missing can be had again.
    startWith(R"({"HammerBooster":{"count":2},"currentLevel":6,"unknown":[1],"Coins":{"freeCoins":-5},"LivesData":{"lives":2},
                  "InGameBoosters":{"inGameBoosters":[{"type":0,"count":4}]},"PreGameBoosters":{"boosters":[{"type":1,"count":7}]}})");
    EXPECT_EQ(boosters(player().inGameBoosters, true), (Counts{6, 0, 0, 0}));
    EXPECT_EQ(boosters(player().preGameBoosters, true), (Counts{0, 7, 0, 0}));
    EXPECT_EQ(boosters(player().createCopy()->inGameBoosters, true), (Counts{6, 0, 0, 0})) << "they are added once";
    EXPECT_EQ(player().currentLevel, 6);
    EXPECT_EQ(session().GetCoins(), 0);
    player().preGameBoosters.addBoostersByType(PreGameBoosterTypes::RAINBOW, 2, false);
    EXPECT_EQ(boosters(player().preGameBoosters, false), (Counts{0, 0, 0, 2}));
    const auto isOfProfile = [](const auto& file) { return file.first.starts_with(PLAYER); };
    EXPECT_EQ(std::ranges::count_if(machine.files.contents, isOfProfile), 1);

    // One odd member doesn't cost the others. Nothing that the game can't read is thrown away.
    const std::string aside = std::string(PLAYER) + ".damaged-" + std::to_string(START);
    const std::string odd = R"({"currentLevel":"six","PlayerStarsManager":{"stars":4}})", cut = R"({"currentLevel":6,"Pla)";
    startWith(odd);
    EXPECT_EQ(player().currentLevel, 1);
    EXPECT_EQ(session().GetStars(), 4);
    EXPECT_EQ(machine.files.contents[aside], odd);
    const std::string poor = R"({"currentLevel":6,"LivesData":{},"PreGameBoosters":{},"InGameBoosters":{}})";
    startWith(poor);
    EXPECT_EQ(player().currentLevel, 6);
    EXPECT_EQ(machine.files.contents[aside], poor) << "its coins are missing";
    startWith(cut);
    EXPECT_EQ(player().currentLevel, 1);
    EXPECT_EQ(lives().getLives(), 5);
    EXPECT_EQ(machine.files.contents[aside], cut);
    EXPECT_FALSE(machine.files.contents.contains(PLAYER));
}

TEST_F(Profile, WhatOnlyNewerGamesKnowGoesBackToThem) { // from another device, which has the update already
    player().roomsData.roomsData[1].roomAssets = {{.star = "1", .assets = {{.id = "sofa", .status = true}}}};
    leave();
    std::string newer = machine.files.contents[PLAYER];
    const std::string ends = "}]}]}"; // of the sofa, its box and the room
    newer.replace(newer.find(ends), ends.size(), R"(,"colour":3}],"style":2}],"theme":"old"})");
    newer.insert(newer.find('}', newer.find("freeBoosters")), R"(,"until":5)");
    newer.insert(newer.find(']'), R"(,{"type":4,"count":9,"until":6})");
    for (const char* record : {"settings", "LivesData", "Coins", "PlayerStarsManager"})
        newer.insert(newer.find('}', newer.find(record)), R"(,"album":{"cards":[1,2.50]})");
    newer.insert(newer.size() - 1, R"(,"Album":null)");
    PlayerData player;
    readJson(newer, player);
    EXPECT_EQ(writeJson(*player.createCopy()), newer);
}

TEST_F(Profile, LivesComeBackOverTime) {
    const auto expect = [&](int at, int count, int secondsToNext) {
        EXPECT_EQ(lives().getLives(), count) << at << " s";
        EXPECT_EQ(lives().getSecondsToNewLife(), secondsToNext) << at << " s";
    };
    std::vector<int> told;
    lives().onLivesChanged.add([&](int count) { told.push_back(count); });
    setTime(START);
    lives().removeLife();
    EXPECT_TRUE(told.empty()) << "the next frame tells it";
    expect(0, 4, 1800);
    app->run(1, 0.5f);
    expect(1, 4, 1799);
    app->run(599, 0.5f);
    lives().removeLife();
    app->step(0.01f);
    expect(600, 3, 1200);
    leave();
    comeBack(START + 1900);
    expect(1900, 4, 1700);
    leave();
    comeBack(START + 3599);
    expect(3599, 4, 1);
    app->run(1.5f, 0.5f);
    expect(3600, 5, 1800);
    app->run(4000, 1);
    EXPECT_EQ(lives().getLives(), 5);
    EXPECT_EQ(told, (std::vector{4, 3, 4, 5}));

    // A clock that was set back gives nothing until it has caught up.
    lives().removeLife();
    const int lost = player().livesData.timestamp;
    leave();
    comeBack(lost - 600);
    app->run(1800, 1);
    EXPECT_EQ(lives().getLives(), 4);
    app->run(601, 1);
    EXPECT_EQ(lives().getLives(), 5);

    // Who held more than five gets back what was lost.
    player().livesData.lives = 7;
    session().lostLive();
    session().returnLive();
    EXPECT_EQ(lives().getLives(), 7);
}

TEST_F(Profile, AGivenLifeThatIsTheLastEndsTheCountdown) {
    setTime(START);
    lives().removeLife();
    app->run(1200, 1);
    lives().addLife();
    lives().removeLife();
    EXPECT_EQ(lives().getSecondsToNewLife(), 1800);
    leave();
    comeBack(START + 1900);
    EXPECT_EQ(lives().getLives(), 4);
}

TEST_F(Profile, LivesComeBackAlsoWhenTheClockWasAheadForATime) {
    setTime(START + 7 * DAY + 300);
    lives().removeLife(), lives().removeLife();
    leave();
    comeBack(START);
    EXPECT_EQ(lives().getSecondsToNewLife(), 1800 + 300 - 1);
    leave();
    killAndStart(START + 2000);
    EXPECT_EQ(lives().getLives(), 3);
    leave();
    killAndStart(START + 2100);
    EXPECT_EQ(lives().getLives(), 4);
    leave();
    killAndStart(START + 3900);
    EXPECT_EQ(lives().getLives(), 5);
}

TEST_F(Profile, UnlimitedLivesEndInTime) {
    std::vector<bool> told;
    lives().onUnlimitedModeChanged.add([&](bool isOn) { told.push_back(isOn); });
    setTime(START);
    for (int i = 0; i < 6; ++i) lives().removeLife();
    EXPECT_EQ(lives().getLives(), 0);
    service<IRewardManager>().applyReward(9);
    lives().setUnlimitedLives(10);
    EXPECT_EQ(lives().getUnlimitedLivesSeconds(), 1800) << "a shorter time doesn't shorten it";
    session().lostLive();
    EXPECT_EQ(lives().getLives(), 5);
    app->run(1801, 1);
    EXPECT_EQ(told, (std::vector{true, true, false}));

    lives().setUnlimitedLives(10);
    leave();
    killAndStart(START + DAY);
    EXPECT_EQ(player().livesData.unlimitedModeEndTimeStamp, 0);
    session().lostLive();
    EXPECT_EQ(lives().getLives(), 4);

    constexpr std::int64_t YEAR_2040 = 2'208'988'800; // behind the last moment that a profile can hold
    leave();
    comeBack(YEAR_2040);
    EXPECT_FALSE(lives().hasUnlimitedLives());
    lives().setUnlimitedLives(10);
    app->run(2, 1);
    EXPECT_FALSE(lives().hasUnlimitedLives());
}

TEST_F(Profile, AWonLevelIsKept) {
    ILevelController& level = enterLevel(*app);
    bool hasEnded = false;
    level.winFlowEnded.add([&] { hasEnded = true; });
    level.win_TEST_ONLY();
    EXPECT_EQ(player().currentLevel, 2) << "whatever happens from now on";
    EXPECT_EQ(session().GetCoins(), 150);
    for (int second = 0; second < 60 && !hasEnded; ++second) app->run(1);
    EXPECT_EQ(session().GetStars(), 1);
    EXPECT_GT(player().uploadDataTime, START);
    leave();
    killAndStart(START + DAY);
    EXPECT_EQ(service<ILevelProgression>().getCurrentLevelId().id, 2);
    EXPECT_EQ(session().GetStars(), 1);
}

TEST_F(Profile, TheWinIsKeptWheneverThePlayerQuits) {
    for (int round = 0; round < 20; ++round) {
        service<IPlayerPersistenceManager>().setInitialData();
        enterLevel(*app).win_TEST_ONLY();
        app->run(0.3f * static_cast<float>(round));
        app.reset();
        start(START);
        EXPECT_EQ(player().currentLevel, 2) << round;
    }
}

TEST_F(Profile, AKillAtAnyMomentLosesNothingOfValue) {
    const auto killAfterAFrame = [&] {
        app->step(0.03f);
        killAndStart(START);
    };
    enterLevel(*app).win_TEST_ONLY();
    killAfterAFrame();
    EXPECT_EQ(player().currentLevel, 2);
    EXPECT_EQ(session().GetCoins(), 150);
    EXPECT_EQ(session().GetStars(), 1);
    player().coins.setFreeCoins(60);
    EXPECT_TRUE(player().inGameBoosters.tryToBuy(InGameBoosterTypes::HAMMER));
    killAfterAFrame();
    EXPECT_EQ(session().GetCoins(), 0);
    EXPECT_EQ(player().inGameBoosters.getOverallCountByType(InGameBoosterTypes::HAMMER), 6);
    lives().removeLife();
    killAfterAFrame();
    EXPECT_EQ(lives().getLives(), 4);
}

TEST_F(Profile, ALevelLeftWithTheAppCostsOneLife) {
    const auto playALevel = [&] {
        enterLevel(*app).isPlayerDidFirstMove = true;
        session().InvokeTrackingEvent(Tracking::LEVEL_START);
    };
    playALevel();
    leave();
    comeBack(START + 60);
    EXPECT_EQ(lives().getLives(), 5) << "the player has come back to the level";
    leave();
    killAndStart(START + 120);
    EXPECT_EQ(lives().getLives(), 4);
    app->run(1);
    killAndStart(START + 130);
    EXPECT_EQ(lives().getLives(), 4) << "another kill doesn't bring it back";

    // A level that is lost already has had its life.
    playALevel();
    session().InvokeTrackingEvent(Tracking::LEVEL_FAIL);
    service<ILevelController>().levelLost();
    EXPECT_EQ(lives().getLives(), 3);
    leave();
    killAndStart(START + 180);
    EXPECT_EQ(lives().getLives(), 3);
}

TEST_F(Profile, ALifeLostWithTheAppComesBackLikeAnyOther) {
    struct Case {
        int lives, secondsAway, livesThen, secondsToNext;
    };
    for (const auto& [had, away, left, toNext] :
         {Case{5, 60, 4, 1740}, Case{5, HOUR, 5, 1800}, Case{4, 29 * 60, 3, 60}, Case{4, 10 * HOUR, 5, 1800},
          Case{1, 60, 0, 1740}, Case{1, HOUR + 100, 2, 1700}, Case{1, 10 * HOUR, 5, 1800}}) {
        enterLevel(*app).isPlayerDidFirstMove = true;
        session().InvokeTrackingEvent(Tracking::LEVEL_START);
        setTime(START);
        player().livesData = {had, had < 5 ? START : START - DAY, 0};
        leave();
        killAndStart(START + away);
        EXPECT_EQ(lives().getLives(), left) << had << " lives, away for " << away << " s";
        EXPECT_NEAR(lives().getSecondsToNewLife(), toNext, 1) << had << " lives, away for " << away << " s";
    }
}

TEST_F(Profile, FreeCoinsAreSpentFirst) {
    auto& wallet = service<IPlayerCoinsManager>();
    std::vector<int> totals;
    wallet.currencyChanges.add([&](int total) { totals.push_back(total); });
    player().coins.setFreeCoins(10);
    player().coins.setPaidCoins(5);
    EXPECT_FALSE(session().canWeBuy(CoinsSpentReason::BUY_LIVES, "lives", 16));
    EXPECT_TRUE(session().canWeBuy(CoinsSpentReason::BUY_LIVES, "lives", 12));
    EXPECT_EQ(totals, (std::vector{10, 15, 5, 3}));
    EXPECT_EQ(wallet.getFreeCoinsSpent(), 10);
    EXPECT_EQ(wallet.getPaidCoinsSpent(), 2);
    EXPECT_EQ(std::ranges::count(events, "COINS_SPENT"), 1);

    // The offer of more moves has six steps.
    player().coins.setFreeCoins(100);
    EXPECT_TRUE(session().tryToBuyEndGameBooster(0));
    EXPECT_FALSE(session().tryToBuyEndGameBooster(5)) << "13 coins are left";
    EXPECT_FALSE(session().tryToBuyEndGameBooster(6));

    // What comes with a pack wasn't won in the level.
    wallet.addFreeCoins(20);
    wallet.addFreeCoins(15);
    EXPECT_EQ(wallet.getFreeCoinsGained(), 35);
    wallet.addPaidCoins(100);
    EXPECT_EQ(wallet.getFreeCoinsGained(), 0);
    EXPECT_EQ(wallet.getPaidCoinsGained(), 100);

    // The wallet follows when another profile takes the place of this one.
    const std::unique_ptr<PlayerData> kept = player().createCopy();
    service<IPlayerPersistenceManager>().setInitialData();
    totals.clear();
    kept->coins.setFreeCoins(1);
    EXPECT_TRUE(totals.empty());
    session().AddFreeCoins(1);
    EXPECT_EQ(totals, std::vector{101});
    EXPECT_EQ(player().coins.freeCoins(), 101);
}

TEST_F(Profile, CoinEventsTellFreeAndPaidOnesApart) {
    struct Tracker : ITrackingSystem {
        std::vector<std::string> told;
        void Invoke(Tracking type, const TrackingParam& value) override {
            const auto coins = value.As<TrackingCoinsData>();
            const int reason = static_cast<int>(coins.coinsGainedReason) + static_cast<int>(coins.coinsSpentReason);
            told.push_back(concat(nameOf(type), ' ', reason, ' ', coins.source, ": ", coins.freeCoins, '+', coins.paidCoins,
                                  ", now ", coins.freeCoinsBalance, '+', coins.paidCoinsBalance));
        }
        bool isLevelStarted() const override { return false; }
        void resetData() override {}
    } tracker;
    IServiceLocator& locator = *GameSession::getServiceLocator();
    locator.unregisterService<ITrackingSystem>(nullptr);
    locator.registerService<ITrackingSystem>(&tracker);

    player().coins.setFreeCoins(0);
    player().coins.setPaidCoins(200);
    session().AddFreeCoins(20);
    session().AddFreeCoins(10);
    session().sendFreeCoinsGainEvent();
    EXPECT_TRUE(session().canWeBuy(CoinsSpentReason::BUY_BOOSTER, "BuyBombBooster", 100));
    EXPECT_FALSE(session().canWeBuy(CoinsSpentReason::BUY_BOOSTER, "BuyBombBooster", 131));
    EXPECT_EQ(tracker.told, (std::vector<std::string>{"COINS_GAINED 1 GainFreeCoinsByLevelComplete: 30+0, now 30+200",
                                                      "COINS_SPENT 3 BuyBombBooster: 30+70, now 0+130"}));
}

TEST_F(Profile, LivesAreSoldAllAtOnce) {
    auto& shop = service<ILivesShopManager>();
    std::string told;
    shop.onNotEnoughMoney.add([&] { told += "too dear "; });
    shop.onItemBought.add([&](int price) { told += std::to_string(price); });
    player().coins.setFreeCoins(899);
    lives().removeLife();
    lives().removeLife();
    shop.initiatePurchase();
    session().AddFreeCoins(1);
    shop.initiatePurchase();
    EXPECT_EQ(lives().getLives(), 5);
    EXPECT_EQ(session().GetCoins(), 0);
    session().AddFreeCoins(900);
    shop.initiatePurchase();
    EXPECT_EQ(session().GetCoins(), 900) << "nothing is missing";
    EXPECT_EQ(told, "too dear 900");
}

TEST_F(Profile, RewardsAreGrantedInSinglePrecision) {
    auto& rewards = service<IRewardManager>();
    rewards.applyReward(3);
    EXPECT_EQ(session().GetCoins(), 600);
    EXPECT_EQ(boosters(player().preGameBoosters, true), (Counts{2, 3, 4, 0}));
    EXPECT_EQ(boosters(player().inGameBoosters, true), (Counts{4, 0, 2, 1}));
    rewards.applyReward(77);
    EXPECT_EQ(session().GetCoins(), 600) << "there is no such reward";

    for (const auto& [factor, coins, granted] :
         {std::tuple{1.1f, 10, 11}, {1.2f, 5, 6}, {1.2f, 25, 31}, {1.5f, 3, 5}, {2.f, 75, 150}}) {
        document("rewards", "\"rewards\":[{\"id\":1,\"paidCoins\":" + std::to_string(coins) + "}]");
        killAndStart(START);
        service<IRewardManager>().setCountFactor(factor);
        service<IRewardManager>().applyPaidReward(1);
        EXPECT_EQ(player().coins.paidCoins(), granted) << coins << " times " << factor;
    }
}

TEST_F(Profile, LevelRewardsAreDueRightAfterTheWin) {
    auto& rewards = service<ILevelRewardManager>();
    struct Case {
        int level;
        bool isDue;
        int start, next; // of the bar
    };
    for (const Case& at : {Case{2, false, 1, 5},
                           {5, false, 1, 10},
                           {6, true, 5, 10},
                           {7, false, 5, 10},
                           {16, false, 10, 23},
                           {24, true, 23, 1},
                           {60, false, 23, 1}}) {
        service<ILevelProgression>().setCurrentLevel(at.level, 0);
        EXPECT_EQ(rewards.needToShowReward(), at.isDue) << at.level;
        const LevelRewardProgression bar = rewards.getRewardProgression(false);
        EXPECT_EQ((std::vector{bar.currentLevel, bar.startLevel, bar.nextLevel}), (std::vector{at.level, at.start, at.next}));
    }
    service<ILevelProgression>().setCurrentLevel(11, 0);
    const LevelRewardProgression won = rewards.getRewardProgression(true);
    EXPECT_EQ((std::pair{won.startLevel, won.nextLevel}), (std::pair{5, 10}));
    EXPECT_EQ(rewards.getLevelReward()->id, 3);
    rewards.markRewardAsShownAndApplied();
    rewards.markRewardAsShownAndApplied();
    EXPECT_EQ(session().GetCoins(), 600) << "once";
    EXPECT_FALSE(rewards.needToShowReward());
}

TEST_F(Profile, BoostersAreUsedFreeOnesFirst) {
    using enum InGameBoosterTypes;
    PlayerInGameBoosters& own = player().inGameBoosters;
    std::vector<int> told;
    const auto token = PlayerInGameBoosters::boosterCountChanged.add([&](InGameBoosterTypes, int all) { told.push_back(all); });
    own.addBoostersByType(FIREWORKS, 1, false);
    EXPECT_TRUE(own.changeBoosterState(FIREWORKS, true));
    own.boosterWasUsed(FIREWORKS);
    EXPECT_EQ(own.getCount(FIREWORKS, true), 0);
    EXPECT_FALSE(own.isEnabled(FIREWORKS));
    EXPECT_TRUE(own.changeBoosterState(FIREWORKS, true)) << "there is a bought one";
    own.boosterWasUsed(FIREWORKS);
    EXPECT_FALSE(own.changeBoosterState(FIREWORKS, true));
    EXPECT_EQ(told, (std::vector{2, 1, 0}));
    EXPECT_EQ(std::ranges::count(events, "IN_GAME_BOOST_USE_4"), 2);

    player().coins.setFreeCoins(60);
    EXPECT_TRUE(own.tryToBuy(HAMMER));
    EXPECT_FALSE(own.tryToBuy(HAMMER));
    EXPECT_EQ(own.getOverallCountByType(HAMMER), 6);
    EXPECT_EQ(session().GetCoins(), 0);
    PlayerInGameBoosters::boosterCountChanged.remove(token);
}

TEST_F(Profile, LevelsForAuthorsAreInThePreferences) {
    machine.preferences.numbers["OpenLevel"] = 5;
    machine.preferences.numbers["LevelVersion"] = 3;
    EditorLevelProgression levels(service<ILevelPersistenceMetadata>());
    EXPECT_EQ(levels.getCurrentLevelId().version, 3);
    for (int i = 0; i < 400; ++i) levels.gotoNextLevel();
    EXPECT_EQ(levels.getCurrentLevelId().id, levels.getMaxLevel().id);
    for (int i = 0; i < 400; ++i) levels.gotoPreviousLevel();
    EXPECT_EQ(machine.preferences.numbers["OpenLevel"], 1);
}
