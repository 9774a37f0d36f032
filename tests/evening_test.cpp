// An evening with the game, offline and by touch from its first picture on: ten levels, gifts, a chest, lives lost and bought.
// All that the player is promised is there, to the coin, and stays there when the program is killed at a bad moment.
#include "app/automatic_player.h"
#include "app/registration.h"
#include "board/model/level_history.h"
#include "core/application_constants.h"
#include "core/config_provider.h"
#include "core/economy_config.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/reward_configs.h"
#include "core/session.h"
#include "parts.h"
#include "pupil.h"
#include "ui/level/win_flow.h"
#include "ui/lobby/level_map.h"
#include "ui/lobby/level_steps_popup.h"
#include "ui/lobby/map_panels.h"
#include "ui/popups/booster_slots.h"
#include "ui/popups/show_rewards_popup.h"
#include "ui/popups/small_popups.h"
#include "ui/popups/start_level_popup.h"
#include "ui/wallet/more_lives_popup.h"
#include "ui/wallet/top_wallet_panel.h"

#include <gtest/gtest.h>

namespace {

constexpr float FRAME = 1 / 30.f, LONGEST_WAIT = 60;
constexpr std::int64_t TICKS_IN_SECOND = 10'000'000;

using Owned = std::map<std::string, int>;

Owned owned() {
    const PlayerData& player = *service<IPlayerPersistenceManager>().player();
    const auto before = [&](PreGameBoosterTypes type) { return player.preGameBoosters.getOverallCountByType(type); };
    const auto inside = [&](InGameBoosterTypes type) { return player.inGameBoosters.getOverallCountByType(type); };
    return {{"level", player.currentLevel},
            {"coins", player.coins.getCurrency()},
            {"stars", player.playerStarsManager.stars()},
            {"lives", player.livesData.lives},
            {"rocket", before(PreGameBoosterTypes::ROCKET)},
            {"bomb", before(PreGameBoosterTypes::BOMB)},
            {"gliders", before(PreGameBoosterTypes::TWO_GLIDERS)},
            {"rainbow", before(PreGameBoosterTypes::RAINBOW)},
            {"hammer", inside(InGameBoosterTypes::HAMMER)},
            {"dice", inside(InGameBoosterTypes::DICE)},
            {"train", inside(InGameBoosterTypes::TRAIN)},
            {"firework", inside(InGameBoosterTypes::FIREWORKS)}};
}

void add(Owned& all, const RewardItem& gift, int times = 1) {
    for (const auto& [what, count] : Owned{{"coins", gift.freeCoins + gift.paidCoins},
                                           {"rocket", gift.preLevelBooster1},
                                           {"bomb", gift.preLevelBooster2},
                                           {"gliders", gift.preLevelBooster3},
                                           {"rainbow", gift.preLevelBooster4},
                                           {"hammer", gift.hammer},
                                           {"dice", gift.dice},
                                           {"train", gift.train},
                                           {"firework", gift.firework}})
        all[what] += count * times;
}

template <class Document> std::shared_ptr<const Document> document() { return service<IConfigProvider>().getConfig<Document>(); }
RewardItem reward(int id) { return document<RewardsConfig>()->getReward(id).value(); }

bool isMapThere() { return scene::name() == "TransitionScene" && isShown<BottomMapPanel>(); }

class Evening : public testing::Test {
protected:
    struct Disk { // what a kill leaves behind
        std::map<std::string, std::string> files, texts, keys;
        std::map<std::string, int> numbers;
        std::int64_t time = 0;
    };

    Evening() { turnOn({}); }
    ~Evening() override { GameSession::destroyInstance(); }

    void turnOn(const Disk& disk) {
        GameSession::destroyInstance();
        app = nullptr;
        app = std::make_unique<HeadlessApp>(::Setup{.screen = {2340, 1080}}); // a phone with cut-outs
        engine().device.safeFrom = {132, 63};
        engine().device.safeSize = {2076, 1017};
        app->reachability.isUp = false;
        app->files.contents = disk.files, app->keyStore.values = disk.keys;
        app->preferences.numbers = disk.numbers, app->preferences.texts = disk.texts;
        if (disk.time) app->setCalendar(disk.time);
        registerGame();
        TutorialManager::enableTutorial = true;
        GameSession::createInstance();
        scene::load("Lobby");
        waitForMap();
    }
    Disk disk() const {
        return {app->files.contents, app->preferences.texts, app->keyStore.values, app->preferences.numbers,
                engine().clock.utcTicks()};
    }

    void wait(float seconds) { app->run(seconds, FRAME); }
    template <class Condition> void waitUntil(Condition isTrue, const char* what) {
        for (const double end = engine().clock.time + LONGEST_WAIT; !isTrue(); app->step(FRAME))
            if (engine().clock.time > end) throw std::runtime_error(std::string("it never comes: ") + what);
    }
    void waitForMap() {
        waitUntil(isMapThere, "the map");
        wait(2); // the bar's marker has moved
    }
    void putAway(int seconds) { // the phone
        app->pause(true);
        app->setCalendar(engine().clock.utcTicks() + seconds * TICKS_IN_SECOND);
        app->pause(false);
        wait(1.1f);
    }

    void press(std::string_view name) {
        const Object* found = nullptr; // the last one lies above the others
        for (const Object* top : scene::tops())
            for (const Button* button : top->findAll<Button>())
                if (button->isActive() && button->usable && button->object().name() == name) found = &button->object();
        if (!found) throw std::runtime_error("there is no button " + std::string(name));
        tap(*app, found->position());
        wait(1);
    }

    // A level

    void openLevel(Owned* expected = nullptr) {
        tap(*app, part<PlayLevelButton>().object().position());
        wait(1);
        if (expected) takeBoosters(*expected);
        press("Play");
        waitUntil([] { return scene::name() == "GameScene"; }, "the level");
    }
    void takeBoosters(Owned& expected) {
        const std::map<PreGameBoosterTypes, std::string> names{{PreGameBoosterTypes::ROCKET, "rocket"},
                                                               {PreGameBoosterTypes::BOMB, "bomb"},
                                                               {PreGameBoosterTypes::TWO_GLIDERS, "gliders"},
                                                               {PreGameBoosterTypes::RAINBOW, "rainbow"}};
        for (const StartLevelBooster* slot : part<StartLevelPopup>().boosterContainer->findAll<StartLevelBooster>()) {
            int& left = expected.at(names.at(slot->getBoosterType()));
            if (left == 0) continue;
            tap(*app, slot->object().position());
            --left;
        }
    }
    static void makeMove(PlayedLevel& level, AutomaticPlayer& player) {
        const TaughtStep* lesson = scene::first<TutorialManager>()->getAwaitedStep();
        lesson ? follow(level, *lesson) : static_cast<void>(player.play());
        level.settle();
    }
    void leaveLevel() {
        openLevel();
        PlayedLevel level(*app);
        AutomaticPlayer player(level);
        do makeMove(level, player);
        while (scene::first<TutorialManager>()->getCurrentTutorialStep());
        for (const char* button : {"Gear", "Exit", "Quit"}) press(button);
        waitForMap();
    }
    void winLevel(Owned& expected) {
        openLevel(&expected);
        for (bool isWon = false; !isWon;) {
            PlayedLevel level(*app);
            AutomaticPlayer player(level);
            while (level.end() == PlayedLevel::End::NONE) makeMove(level, player);
            isWon = level.end() == PlayedLevel::End::WIN;
            if (isWon) break;
            wait(1);
            press("Close"); // no more moves, thank you
            press("Retry");
            --expected["lives"];
        }
        waitUntil([] { return isShown<WinPopup>(); }, "the win popup");
        wait(1);
        const int coins = std::stoi(part<WinPopup>().coinReciever->label->text);
        EXPECT_GE(coins, document<EconomyConfig>()->levelComplete.levelReward);
        expected["coins"] += coins;
        ++expected["stars"], ++expected["level"];
    }

    // Taps a gift until it has closed, which alone brings what it holds.
    void openGift(Owned& expected, const RewardItem& gift) {
        waitUntil([] { return isShown<ShowRewardsPopup>(); }, "the gift");
        const Owned before = expected;
        while (owned() == before) {
            ASSERT_TRUE(isShown<ShowRewardsPopup>());
            tap(*app, {});
            wait(.3f);
        }
        app->step(FRAME); // which saves it
        add(expected, gift);
        EXPECT_EQ(owned(), expected);
    }

    void expectOnMap(const Owned& all) {
        const std::string level = std::to_string(all.at("level"));
        EXPECT_EQ(owned(), all);
        auto& wallet = part<TopWalletPanel>();
        EXPECT_EQ(wallet.coinsButton->textComponent->text, std::to_string(all.at("coins")));
        EXPECT_EQ(wallet.starsButton->textComponent->text, std::to_string(all.at("stars")));
        EXPECT_EQ(part<PlayLevelButton>().levelLabel->text, "Level " + level);
        for (const MapLevel* place : part<LevelMap>().object().findAll<MapLevel>())
            if (place->current->isActive()) EXPECT_EQ(place->current->find<Text>()->text, level);
        const auto& bar = part<LevelStepsPopup>();
        const auto step = std::ranges::find(bar.steps, level, [](const auto& each) { return each->label->text; });
        ASSERT_NE(step, bar.steps.end());
        EXPECT_NEAR(bar.marker->position.x, (*step)->get<Rect>()->position.x, 100); // beside the gift
        EXPECT_FALSE(bar.isMoving());
    }

    std::unique_ptr<HeadlessApp> app;
};

}

TEST_F(Evening, BringsAllThatIsPromised) {
    const auto inventory = document<InitialInventoryConfig>();
    Owned all = owned();
    EXPECT_EQ(all, (Owned{{"level", 1},
                          {"coins", inventory->coins},
                          {"stars", 0},
                          {"lives", 5},
                          {"rocket", inventory->rocket},
                          {"bomb", inventory->bomb},
                          {"gliders", inventory->doubleGlider},
                          {"rainbow", inventory->rainbow},
                          {"hammer", inventory->hammer},
                          {"dice", inventory->dice},
                          {"train", inventory->train},
                          {"firework", inventory->firework}}));

    const auto gifts = document<LevelsCompleteConfig>();
    for (int level = 1; level <= 10; ++level) {
        SCOPED_TRACE("level " + std::to_string(level));
        expectOnMap(all);
        winLevel(all);
        press("Continue");
        waitForMap();
        if (!gifts->hasRewardForLevel(level)) continue;
        EXPECT_FALSE(isShown<PlayLevelButton>());
        tap(*app, {}); // the gift comes forward
        openGift(all, reward(gifts->getRewardForLevel(level)));
        wait(1);
    }
    expectOnMap(all);

    // The last gift brought a quarter of an hour without a lost life.
    const auto livesShown = [] { return part<TopWalletPanel>().livesButton->textComponent->text; };
    EXPECT_EQ(livesShown(), "");
    leaveLevel();
    expectOnMap(all);
    putAway(15 * 60);
    EXPECT_EQ(livesShown(), "5");

    // Five lives are lost. More are bought as long as there are coins.
    const int price = document<EconomyConfig>()->livesBooster;
    for (bool isFirst = true; all["coins"] >= price; isFirst = false) {
        for (int lost = isFirst ? 5 : 1; lost > 0; --lost, --all["lives"]) leaveLevel();
        expectOnMap(all);
        EXPECT_EQ(livesShown(), std::to_string(all["lives"]));
        const Button& button = isFirst ? *part<PlayLevelButton>().button : *part<TopWalletPanel>().livesButton->buttonComponent;
        tap(*app, button.object().position());
        wait(1);
        ASSERT_TRUE(isShown<MoreLivesPopup>());
        press("Buy");
        EXPECT_FALSE(isShown<MoreLivesPopup>());
        all["coins"] -= price, all["lives"] = 5;
        expectOnMap(all);
    }
    leaveLevel();
    --all["lives"];
    tap(*app, part<TopWalletPanel>().livesButton->buttonComponent->object().position());
    wait(1);
    press("Buy");
    EXPECT_TRUE(isShown<NoInternetConnectionPopup>()) << "coins can't be bought offline";
    press("Ok");
    EXPECT_TRUE(isShown<MoreLivesPopup>());
    press("Close");
    expectOnMap(all);

    // They come back with time, also while the phone is away.
    const int period = ApplicationConstants::TIME_TO_REGENERATE_LIFE;
    leaveLevel();
    --all["lives"];
    expectOnMap(all);
    putAway(period);
    ++all["lives"];
    expectOnMap(all);
    app->run(static_cast<float>(period), 1);
    ++all["lives"];
    expectOnMap(all);
}

TEST_F(Evening, LosesNothingToAKill) {
    Owned all = owned();
    service<IPlayerPersistenceManager>().player()->currentLevel = all["level"] = 5;
    const auto killed = [&] { turnOn(disk()); };

    openLevel();
    {
        PlayedLevel level(*app);
        AutomaticPlayer player(level);
        while (scene::first<TutorialManager>()->getCurrentTutorialStep()) makeMove(level, player);
    }
    const Disk inLevel = disk();
    app->pause(true);
    killed();
    --all["lives"];
    expectOnMap(all); // who leaves a level with the whole app has lost it
    ++all["lives"];
    turnOn(inLevel);
    expectOnMap(all);

    std::optional<Disk> atLastGoal; // in the frame after its last hit, while it may still fly
    bool wasWon = false;
    app->draw = [&] {
        const auto* played = serviceIfAny<ILevelController>();
        if (std::exchange(wasWon, played && played->isLevelCompleted) && !atLastGoal) atLastGoal = disk();
    };
    const int coins = all["coins"], level = all["level"];
    winLevel(all);
    const Disk afterFeast = disk();
    turnOn(*atLastGoal);
    EXPECT_EQ(owned()["stars"], 1);
    EXPECT_EQ(owned()["level"], level + 1);
    EXPECT_GE(owned()["coins"], coins + document<EconomyConfig>()->levelComplete.levelReward);

    turnOn(afterFeast);
    const RewardItem gift = reward(document<LevelsCompleteConfig>()->getRewardForLevel(level));
    tap(*app, {});
    wait(1);
    for (int taps = 0; taps < 2; ++taps) tap(*app, {});
    EXPECT_TRUE(isShown<ShowRewardsPopup>());
    killed();
    tap(*app, {});
    openGift(all, gift);
    killed();
    expectOnMap(all);

    // Lives and their price change hands together.
    while (all["lives"] > 0) service<ILivesManager>().removeLife(), --all["lives"];
    tap(*app, part<PlayLevelButton>().object().position());
    wait(1);
    std::vector<Disk> moments;
    app->draw = [&] { moments.push_back(disk()); };
    press("Buy");
    app->draw = nullptr;
    Owned bought = all;
    bought["coins"] -= document<EconomyConfig>()->livesBooster, bought["lives"] = 5;
    EXPECT_EQ(owned(), bought);
    for (std::size_t i = 0; i < 6; ++i) {
        turnOn(moments.at(i));
        EXPECT_TRUE(owned() == all || owned() == bought) << i;
    }
    EXPECT_EQ(owned(), bought);
}

TEST_F(Evening, BringsTheGiftOfEachChestOnce) {
    constexpr int WITH_CHESTS = 201;
    Owned all = owned();
    service<IPlayerPersistenceManager>().player()->currentLevel = all["level"] = WITH_CHESTS;
    winLevel(all);
    const int chests = service<ILevelController>().levelHistory().chestCounter;
    ASSERT_GT(chests, 0);
    const Disk won = disk();
    const RewardItem gift = reward(document<ChestConfig>()->rewardId);
    Owned whole = all;
    add(whole, gift, chests);

    press("Continue");
    std::vector<Disk> moments{won};
    for (int chest = 0; chest < chests; ++chest) {
        openGift(all, gift);
        const auto* popup = scene::first<WinPopup>();
        EXPECT_FALSE(popup && popup->isActive()) << "its coins have left";
        moments.push_back(disk());
    }
    EXPECT_EQ(all, whole);
    waitForMap();
    expectOnMap(all);
    for (const Disk& moment : moments) {
        turnOn(moment);
        EXPECT_EQ(owned(), whole);
    }
}
