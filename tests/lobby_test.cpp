// From the first picture to the lobby, gifts for levels, and what its buttons lead to.
#include "core/reward_configs.h"
#include "engine/binary.h"
#include "finger.h"
#include "parts.h"
#include "prices.h"
#include "started_game.h"
#include "ui/binding/data_bind_context.h"
#include "ui/lobby/level_map.h"
#include "ui/lobby/level_steps_popup.h"
#include "ui/lobby/map_panels.h"
#include "ui/lobby/settings_popup.h"
#include "ui/lobby/transition_scene_manager.h"
#include "ui/lobby/transition_ui.h"
#include "ui/popups/account_popups.h"
#include "ui/popups/booster_slots.h"
#include "ui/popups/buy_booster_popup.h"
#include "ui/popups/show_rewards_popup.h"
#include "ui/popups/small_popups.h"
#include "ui/popups/start_level_popup.h"
#include "ui/tutorials/map_tutorial.h"
#include "ui/wallet/more_lives_popup.h"
#include "walk.h"

#include <map>
#include <random>

namespace {

class LobbyTest : public StartedGame {
protected:
    void enterAt(int level) {
        player().currentLevel = level;
        enter("TransitionScene", .1f);
    }
    static void press(std::string_view key) { service<IModel>().getRootContext().runCommmand(key); }
    static std::string labels() {
        std::string all;
        for (const auto& step : part<LevelStepsPopup>().steps) all += step->label->text + ' ';
        return all;
    }
};

}

TEST_F(LobbyTest, TheFirstPictureLeadsThereByItself) {
    scene::load("Lobby");
    wait(.5f);
    EXPECT_EQ(scene::name(), "Lobby") << "its name can be read";
    EXPECT_FALSE(app.crashReports.project.empty()) << "from here on crashes are reported";
    wait(2);
    EXPECT_EQ(scene::name(), "TransitionScene");
    EXPECT_TRUE(isShown<BottomMapPanel>());
    EXPECT_EQ(part<PlayLevelButton>().levelLabel->text, "Level 1");
    EXPECT_EQ(labels(), "1 2 3 4 5 ");
    EXPECT_EQ(app.log.has("occurs more that once"), false);
}

TEST_F(LobbyTest, AFullDiskIsToldOnceAndInTheLobby) {
    scene::load("GameScene");
    app.files.faults = {{"/data/Player.json", "No space"}};
    wait(1);
    EXPECT_FALSE(isShown<ErrorPopup>()) << "a lesson may lie there";
    scene::load("Lobby");
    wait(.1f);
    for (const bool isFirst : {true, false}) {
        app.files.faults = {{"/data/Player.json", "No space"}};
        wait(3);
        EXPECT_TRUE(app.log.has("can't write [/data/Player.json]: No space"));
        EXPECT_EQ(isShown<ErrorPopup>(), isFirst);
        if (isFirst) part<ErrorPopup>().onCloseClicked();
        wait(1);
    }
}

TEST_F(LobbyTest, AWonLevelBringsItsGiftOnce) {
    enterAt(6);
    const int coins = GameSession::Instance()->GetCoins(),
              rockets = player().preGameBoosters.getOverallCountByType(PreGameBoosterTypes::ROCKET);
    auto& steps = part<LevelStepsPopup>();
    EXPECT_EQ(labels(), "1 2 3 4 5 ");
    EXPECT_EQ(steps.levelNumbers.front()->text, "5");
    EXPECT_FALSE(part<PlayLevelButton>().object().isActiveItself());
    wait(.9f);
    tap(app, {});
    wait(.7f);
    EXPECT_FALSE(isShown<ShowRewardsPopup>()) << "the gift has not come forward yet";
    tap(app, {});
    wait(.5f);
    ASSERT_TRUE(isShown<ShowRewardsPopup>());

    auto& popup = part<ShowRewardsPopup>();
    const auto shown = [] {
        return std::string(*service<IModel>().getRootContext().getContext<RewardsPopupContext>("rewardsPopup")->giftCount);
    };
    tap(app, {});
    EXPECT_EQ(shown(), "x 100");
    tap(app, {});
    EXPECT_EQ(shown(), "x 1");
    tap(app, {});
    wait(.5f);
    EXPECT_EQ(GameSession::Instance()->GetCoins(), coins);
    tap(app, {});
    wait(1);
    EXPECT_FALSE(popup.isActive());
    EXPECT_EQ(GameSession::Instance()->GetCoins(), coins + 100);
    EXPECT_EQ(player().preGameBoosters.getOverallCountByType(PreGameBoosterTypes::ROCKET), rockets + 1);
    EXPECT_EQ(player().levelRewardsHistory, (std::map<int, bool>{{5, true}}));
    EXPECT_GT(player().uploadDataTime, 0);
    EXPECT_EQ(labels(), "6 7 8 9 10 ");
    EXPECT_TRUE(isShown<PlayLevelButton>());

    enterAt(6);
    wait(3);
    EXPECT_TRUE(isShown<PlayLevelButton>());
    EXPECT_FALSE(isShown<ShowRewardsPopup>());
}

TEST_F(LobbyTest, AGiftHoldsWhatItShows) {
    enterAt(6);
    RewardsConfig rewards = *service<IConfigProvider>().getConfig<RewardsConfig>();
    for (RewardItem& reward : rewards.rewards) reward.freeCoins *= 3;
    service<IConfigProvider>().setConfig(std::make_shared<RewardsConfig>(rewards)); // while it waits
    const int before = coins();
    int shown = 0;
    while (!player().levelRewardsHistory.contains(5)) {
        const auto context = service<IModel>().getRootContext().getContext<RewardsPopupContext>("rewardsPopup");
        if (context && context->rewards) shown = *context->rewards->rewardItems->at(0)->get<int>("count");
        tap(app, {});
        wait(.5f);
    }
    EXPECT_EQ(shown, 300);
    EXPECT_EQ(coins() - before, shown);
}

TEST_F(LobbyTest, TheLastOfManyTapsOnAGiftBeginsNoLevel) {
    for (const float pause : {.1f, .15f, .2f}) { // between taps
        player().levelRewardsHistory.clear();
        enterAt(6);
        wait(2);
        const Vec3 level = scene::find("Current")->position();
        for (bool isLast = false; !isLast; wait(pause)) {
            isLast = player().levelRewardsHistory.contains(5);
            tap(app, level);
        }
        wait(1);
        EXPECT_FALSE(isShown<StartLevelPopup>()) << pause;
    }
}

TEST_F(LobbyTest, AGiftShowsOneThingAfterTheOther) {
    enterAt(2);
    wait(1);
    auto& popup = part<ShowRewardsPopup>();
    int closed = 0, shownWhole = 0;
    popup.closeCallback.add([&] { ++closed; });
    popup.allRewardsShown.add([&] { ++shownWhole; });
    const struct {
        std::optional<RewardItem> gift;
        std::string texts;
    } CASES[] = {
        {RewardItem{
             .name = {}, .freeCoins = 500, .preLevelBooster1 = 1, .preLevelBooster2 = 2, .preLevelBooster3 = 3, .hammer = 1},
         "x 500, x 3, x 1, x 2, x 1, "},
        {RewardItem{.name = {}, .freeCoins = 50, .paidCoins = 25, .unlimitedLivesfor = 30}, "x 75, 30 min, "},
        {RewardItem{}, ""},
        {std::nullopt, ""}, // an unknown one closes at once, and who waits for that goes on
    };
    for (const auto& [gift, texts] : CASES) {
        SCOPED_TRACE(texts);
        closed = shownWhole = 0;
        part<TransitionPopupsManager>().showPopup<ShowRewardsPopup>();
        const auto context = service<IModel>().getRootContext().getContext<RewardsPopupContext>("rewardsPopup");
        context->giftCount = std::string();
        std::string shown, last;
        popup.show(gift);
        for (int taps = 0; popup.isActive() && taps < 20; ++taps) {
            tap(app, {});
            wait(.5f);
            if (const std::string now = *context->giftCount; now != last) shown += (last = now) + ", ";
        }
        EXPECT_FALSE(popup.isActive());
        EXPECT_EQ(shown, texts);
        EXPECT_EQ(closed, 1);
        EXPECT_EQ(shownWhole, gift ? 1 : 0);
    }
}

TEST_F(LobbyTest, NoGiftLiesOverADemandedUpdate) { // it opened below that popup, out of reach
    service<IApplicationUpdateChecker>().setUpdate(true);
    enterAt(6);
    wait(2);
    EXPECT_TRUE(isShown<MandatoryUpdatePopup>());
    EXPECT_FALSE(part<LevelStepsPopup>().blockingBackground->isActive());
    EXPECT_TRUE(service<ILevelRewardManager>().needToShowReward()) << "it waits for the new version";
}

TEST_F(LobbyTest, AWaitingGiftStandsBeforeADarkenedLobbyHoweverLongTheFrames) {
    for (const float frame : {FRAME, .1f, .4f, 3.f}) {
        enterAt(6);
        app.run(6, frame);
        EXPECT_GT(part<LevelStepsPopup>().blockingBackground->get<Sprite>()->colour.a, .5f) << frame;
    }
}

// Whatever fingers do, however long the frames are, and whatever is opened or comes by itself meanwhile.
TEST_F(LobbyTest, AGiftIsHandedOverOnceAndPlayComesBack) {
    constexpr int MOST_TAPS = 60;
    for (unsigned seed = 1; seed <= 60; ++seed) {
        SCOPED_TRACE(seed);
        std::mt19937 random{seed};
        const auto any = [&](int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); };
        player().levelRewardsHistory.clear();
        const int coinsBefore = coins();
        if (any(2)) service<ILivesManager>().setUnlimitedLives(1);
        enterAt(6);
        const auto isHandedOver = [] { return player().levelRewardsHistory.contains(5); };
        for (int i = 0; i < MOST_TAPS && !isHandedOver(); ++i) {
            const int finger = any(2);
            const Vec2 place{static_cast<float>(any(1366)), static_cast<float>(any(1024))};
            pointer::down(finger, place);
            if (any(3)) app.step(FRAME * static_cast<float>(1 + any(20)));
            if (any(6)) pointer::up(finger, place);
            app.step(FRAME * static_cast<float>(1 + any(60)));
            const int event = any(40);
            if (event == 0) press("gotoInbox"), app.step(FRAME), press("gotoHome");
            if (event == 1) press("showSettingsPopup"), wait(1), part<SettingsPopup>().onCloseClicked();
            if (event == 2) press("hideRewardPopup");
            if (event == 3) app.pause(true), app.pause(false);
        }
        for (const int finger : {0, 1}) pointer::up(finger, {});
        wait(2);
        EXPECT_TRUE(isHandedOver());
        EXPECT_EQ(coins(), coinsBefore + 100);
        EXPECT_TRUE(isShown<PlayLevelButton>());
        EXPECT_TRUE(isShown<LevelStepsPopup>());
        EXPECT_FALSE(part<LevelStepsPopup>().isMoving());
    }
}

TEST_F(LobbyTest, AGiftThatWasNotOpenedWaits) {
    engine().preferences.set("ShownAnimationForLevel", 6);
    for (int visit = 0; visit < 2; ++visit) {
        enterAt(6);
        EXPECT_FALSE(part<PlayLevelButton>().object().isActiveItself());
        wait(3);
        EXPECT_TRUE(part<LevelStepsPopup>().blockingBackgroundButton->usable);
    }
}

TEST_F(LobbyTest, TheBarAlwaysLetsThePlayerGoOn) {
    for (const int level : {1, 2, 5, 7, 10, 400}) {
        enterAt(level);
        wait(3);
        EXPECT_FALSE(part<LevelStepsPopup>().isMoving()) << level;
    }
}

TEST_F(LobbyTest, AGiftBeforeTheFifthLevelStandsBehindNoOthers) {
    enterAt(2);
    part<LevelStepsPopup>().showProgress({.progress = {2, 0, 3}, .giftLevel = 3, .reward = {}});
    std::string seen;
    for (const auto& step : part<LevelStepsPopup>().steps)
        if (step->object().isActive()) seen += step->label->text + ' ';
    EXPECT_EQ(seen, "1 2 3 ");
}

TEST_F(LobbyTest, AGiftFarAheadTellsItsOwnLevel) {
    enterAt(2);
    part<LevelStepsPopup>().showProgress({.progress = {12, 10, 23}, .giftLevel = 23, .reward = {}});
    EXPECT_EQ(labels(), "11 12 13 14 23 ");
    part<LevelStepsPopup>().showProgress({.progress = {22, 10, 23}, .giftLevel = 23, .reward = {}});
    EXPECT_EQ(labels(), "19 20 21 22 23 ");
}

TEST_F(LobbyTest, ATabThatIsOpenedWhileTheBarMovesLeavesTheMapUsable) {
    enterAt(3);
    EXPECT_TRUE(part<LevelStepsPopup>().isMoving());
    press("gotoInbox");
    EXPECT_FALSE(isShown<LevelStepsPopup>());
    press("gotoHome");
    wait(.1f);
    EXPECT_TRUE(isShown<LevelStepsPopup>());
    EXPECT_FALSE(part<LevelStepsPopup>().isMoving());
}

TEST_F(LobbyTest, PlayLeadsToALevelAsLongAsThereAreLivesAndLevels) {
    const int last = service<ILevelProgression>().getMaxLevel().id;
    enterAt(last + 1);
    press("gotoGame");
    wait(.5f);
    EXPECT_TRUE(isShown<ComingSoonPopup>());

    enterAt(last);
    while (service<ILivesManager>().getLives() > 0) service<ILivesManager>().removeLife();
    press("gotoGame");
    wait(.5f);
    EXPECT_TRUE(isShown<MoreLivesPopup>());
}

TEST_F(LobbyTest, TwoQuickTapsOnALevelOpenItsPopupAndNoMore) {
    app.device.screen = app.device.safeSize = {2340, 1080}; // where its "Play" springs up under the finger
    for (const float between : {0.f, FRAME, 2 * FRAME, 4 * FRAME}) {
        enterAt(12);
        wait(1.5f);
        const Vec3 level = scene::find("Current")->position();
        tap(app, level);
        wait(between);
        tap(app, level);
        wait(1.5f);
        EXPECT_EQ(scene::name(), "TransitionScene") << between;
        EXPECT_TRUE(part<StartLevelPopup>().isOpen()) << between;
    }

    enterAt(12);
    wait(1.5f);
    tap(app, scene::find("Current")->position());
    wait(.2f);
    tap(app, Walk::find("Panel/Play")->position());
    wait(1.5f);
    EXPECT_EQ(scene::name(), "GameScene") << "whoever has seen the popup is served at once";
}

TEST_F(LobbyTest, ADamagedLastLevelIsStillToCome) {
    auto levels = std::make_shared<LevelsConfig>();
    levels->name = LevelsConfig::NAME, levels->maxLevel = 5000;
    service<IConfigProvider>().setConfig(levels);
    app.files.contents["/cache/Levels/5000.1.bytes"] = "damaged";
    enterAt(5000);
    press("gotoGame");
    wait(1);
    EXPECT_TRUE(isShown<ComingSoonPopup>());
    EXPECT_FALSE(isShown<StartLevelPopup>());
    EXPECT_LT(service<ILevelProgression>().getMaxLevel().id, 5000) << "the server sends it again";
}

TEST_F(LobbyTest, BoostersAreChosenAndBoughtBeforeALevel) {
    enterAt(3);
    PlayerPreGameBoosters& boosters = player().preGameBoosters;
    boosters.setCount(PreGameBoosterTypes::ROCKET, 0);
    press("gotoGame");
    wait(1);
    const auto slots = part<StartLevelPopup>().boosterContainer->findAll<StartLevelBooster>();
    ASSERT_EQ(slots.size(), 4U);
    const auto tapSlot = [&](PreGameBoosterTypes type) {
        const auto* slot = *std::ranges::find(slots, type, &StartLevelBooster::getBoosterType);
        tap(app, slot->object().position());
        wait(.5f);
    };
    tapSlot(PreGameBoosterTypes::BOMB);
    EXPECT_TRUE(boosters.isEnabled(PreGameBoosterTypes::BOMB));
    tapSlot(PreGameBoosterTypes::BOMB);
    EXPECT_FALSE(boosters.isEnabled(PreGameBoosterTypes::BOMB));
    tapSlot(PreGameBoosterTypes::BOMB);

    const int price = boosters.getPriceByType(PreGameBoosterTypes::ROCKET),
              amount = boosters.getAddAmmountByType(PreGameBoosterTypes::ROCKET);
    const int coins = GameSession::Instance()->GetCoins();
    tapSlot(PreGameBoosterTypes::ROCKET);
    auto& sale = part<BuyBoosterPopup>();
    ASSERT_TRUE(sale.isOpen());
    const Vec3 buy = sale.priceLabel->object().parent()->position();
    tap(app, buy);
    tap(app, buy);
    wait(.5f);
    EXPECT_FALSE(sale.isActive());
    EXPECT_EQ(GameSession::Instance()->GetCoins(), coins - price) << "the second tap was one too many";
    EXPECT_EQ(boosters.getOverallCountByType(PreGameBoosterTypes::ROCKET), amount);
    EXPECT_EQ(slots.at(1)->textCounter->text, std::to_string(amount));
    EXPECT_FALSE(boosters.isEnabled(PreGameBoosterTypes::ROCKET));

    part<StartLevelPopup>().onSuccessClicked();
    wait(.1f);
    EXPECT_EQ(scene::name(), "GameScene") << "the popup isn't seen to go before its lobby";
    EXPECT_TRUE(boosters.isEnabled(PreGameBoosterTypes::BOMB));
}

TEST_F(LobbyTest, AFirstPlayerIsShownHowToTakeABoosterAlong) {
    player().preGameBoosters.setCount(PreGameBoosterTypes::TWO_GLIDERS, 0);
    enterAt(1);
    wait(1);
    const auto choose = [this] {
        for (MapLevel* level : part<LevelMap>().object().findAll<MapLevel>()) level->clicked(); // the first one can be played
        wait(1);
    };
    choose();
    const Object& lesson = *part<MapTutorialRunner>().mapTutorialPopup;
    const auto& gliders = part<StartLevelBooster>();
    EXPECT_TRUE(lesson.isActive() && gliders.tutorialLight->isActive());
    EXPECT_EQ(gliders.textCounter->text, "1") << "there is one to take";

    part<StartLevelPopup>().onCloseClicked();
    wait(1);
    EXPECT_FALSE(lesson.isActive()) << "the map is seen again";
    choose();
    EXPECT_TRUE(lesson.isActive() && gliders.tutorialLight->isActive());
    part<BasePopupManager>().showErrorPopup("", nullptr);
    wait(1);
    EXPECT_FALSE(lesson.isActive()) << "it doesn't hang over another popup";
    part<ErrorPopup>().onCloseClicked();
    wait(1);
    EXPECT_TRUE(lesson.isActive());

    tap(app, gliders.object().position());
    EXPECT_FALSE(lesson.isActive() || gliders.tutorialLight->isActive());
    EXPECT_TRUE(player().preGameBoosters.isEnabled(PreGameBoosterTypes::TWO_GLIDERS));

    part<BottomMapPanel>().PlayButtonClicked();
    EXPECT_FALSE(lesson.isActive()) << "once a visit";

    enterAt(1);
    wait(1);
    choose();
    EXPECT_TRUE(isShown<StartLevelPopup>());
    EXPECT_FALSE(part<MapTutorialRunner>().mapTutorialPopup->isActive()) << "it is taken along already";
}

TEST_F(LobbyTest, ItsCommandsOutliveItWithoutHarm) {
    enterAt(2);
    scene::load("Lobby");
    wait(.1f);
    for (const char* key : {"showLivesPopup", "showSettingsPopup", "hideLoadingScreen", "gotoGame"}) press(key);
    EXPECT_EQ(scene::name(), "Lobby");
}

TEST_F(LobbyTest, TheMapOpensAtTheCurrentLevel) {
    enterAt(10);
    wait(.1f);
    int seen = 0;
    for (const MapLevel* level : part<LevelMap>().object().findAll<MapLevel>())
        if (level->current->isActive()) {
            ++seen;
            EXPECT_LT(std::abs(level->object().position().x), 7);
        }
    EXPECT_EQ(seen, 1);
}

TEST_F(LobbyTest, AMousePullsTheMapFarOutOfASmallWindowAndItComesBack) {
    enterAt(10);
    auto* scroll = part<LevelMap>().get<ScrollView>();
    scroll->dragged({0, {}, {20'000, 0}});
    wait(3);
    EXPECT_NEAR(scroll->place().x, 0, .01);
}

TEST_F(LobbyTest, ThePathIsNeverSeenOnItsWayElsewhere) {
    constexpr float FAR = 3; // units, in a frame
    player().currentLevel = 30;
    scene::load("TransitionScene");
    std::map<const Sprite*, float> places;
    for (int frame = 0; frame < 90; ++frame) {
        app.step(FRAME);
        auto* scroll = part<LevelMap>().get<ScrollView>();
        if (frame > 30) scroll->setPlace(scroll->place() - Vec2{.002f, 0}); // pieces go from one end to the other
        for (const Sprite* one : part<LevelMap>().object().findAll<Sprite>()) {
            if (one->object().name() != "Path") continue;
            const float now = one->object().position().x;
            if (places.contains(one) && std::abs(now - places[one]) > FAR) EXPECT_TRUE(one->isFresh) << frame;
            places[one] = now;
            one->isFresh = false; // drawn
        }
    }
}

TEST_F(LobbyTest, TheSignHopsToTheNextLevelOnceAndHoldsUpNobody) {
    const auto way = [] { // that it still has to go
        for (const MapLevel* level : part<LevelMap>().object().findAll<MapLevel>())
            if (level->current->isActive()) return level->sign->shift.x;
        return 0.f;
    };
    engine().preferences.set("SignStandsOnLevel", 0); // from a damaged file
    enterAt(1);
    EXPECT_EQ(way(), 0);
    for (const int won : {1, 8, 15}) { // the last one brings a gift, which waits
        enterAt(won);
        EXPECT_EQ(way(), 0);
        enterAt(won + 1);
        EXPECT_LT(way(), -200) << won;
        press("gotoGame");
        EXPECT_TRUE(isShown<StartLevelPopup>());
        wait(3);
        EXPECT_EQ(way(), 0);
        enterAt(won + 1);
        EXPECT_EQ(way(), 0);
    }
}

TEST_F(LobbyTest, ProgressIsSavedWhereThereIsAServiceForIt) {
    enterAt(1);
    for (const bool isThere : {false, true, false}) {
        app.social.starts = isThere;
        app.social.initialise({}, {});
        press("showSettingsPopup");
        wait(1);
        EXPECT_EQ(part<SettingsPopup>().progressRow->isActive(), isThere);
        part<SettingsPopup>().onCloseClicked();
        wait(1);
    }
}

TEST_F(LobbyTest, TheSupportLearnsWhatItWouldAskFor) {
    player().playerId = 7;
    app.device.model = "M1", app.device.name = "My phone", app.device.appVersion = "1.2.3";
    Object::create("Help").add<SettingsSupportButton>().support();
    const std::string& address = app.urls.opened.back();
    EXPECT_EQ(address.find_first_of("+ "), std::string::npos);
    const std::string body = unescapeUrl(address.substr(address.find("&body=") + 6));
    EXPECT_TRUE(body.starts_with("\n\n\n\n" + std::string(57, '-') +
                                 "\nPlayer id      7\ndeviceModel      M1\ndeviceName      My phone\n"));
    EXPECT_TRUE(body.ends_with("\napp version      1.2.3\n" + std::string(57, '-') + "\r\nFull of non - escaped chars"));
}

TEST_F(LobbyTest, TheLoginsButtonSaysWhatItDoes) {
    enterAt(1);
    press("showSettingsPopup");
    wait(1);
    const auto& button = *part<SettingsPopup>().loginFacebookButton;
    app.social.account = "f1";
    for (const char* next : {"Disconnect", "Connect"}) { // though no server links the account
        button.get<Button>()->clicked();
        wait(.1f);
        EXPECT_EQ(button.buttonText->text, next);
    }
}
