// The session and its services, from the first frame to "ready".
#include "app/registration.h"
#include "core/economy_config.h"
#include "core/game_parameters.h"
#include "core/profile_services.h"
#include "core/server_services.h"
#include "core/session.h"
#include "core/sound_manager.h"
#include "engine/app.h"
#include "engine/scripted.h"
#include "shop/game_of_whales.h"

#include <gtest/gtest.h>

namespace {

constexpr float FRAME = 1 / 30.f;

struct StartUp : testing::Test {
    ScriptedServices machine;
    std::unique_ptr<App> app = std::make_unique<App>(machine.services());
    StartUp() { registerGame(); }
};

}

TEST_F(StartUp, ReachesReadyWithoutAConnection) {
    machine.reachability.isUp = false;
    GameSession& session = *GameSession::Instance();
    std::vector<std::string> moments;
    session.OnAuthProcessComplete.add([&] {
        moments.push_back("signed in");
        EXPECT_FALSE(session.isAuthProcessComplete()) << "true only after every listener has returned";
    });
    session.OnConfigsReadyToUse.add([&] {
        moments.push_back("documents");
        EXPECT_TRUE(session.areConfigsReady);
        EXPECT_FALSE(session.serviceLocator->hasService<ILevelLoader>()) << "offline it comes inside the fourth stage";
    });
    EXPECT_TRUE(session.areComponentsInitialized && session.isReady);
    EXPECT_FALSE(session.isAuthProcessComplete());

    app->run(0.2f, FRAME);
    EXPECT_TRUE(session.isAuthProcessComplete() && session.areConfigsReady);
    EXPECT_EQ(moments, (std::vector<std::string>{"documents", "signed in"}));
    EXPECT_TRUE(machine.log.has("[CacheConfigProvider] used embedded config : economy version :1"));
    EXPECT_GT(session.getLivesPrice(), 0);
    EXPECT_GE(service<ILevelPersistenceMetadata>().getMaxLevel().id, 1);

    auto& board = GameSession::getGameParams();
    EXPECT_EQ(board.getFloatValue(GameParametersKeys::STEP_TIME), 0.051000003f);
    EXPECT_EQ(board.getIntValue(GameParametersKeys::STEPS_TO_ACTIVATE_SWITCHED_BONUS), 5);
    EXPECT_THROW(board.getIntValue(GameParametersKeys::STEP_TIME), std::logic_error);
    EXPECT_THROW(board.setValue(GameParametersKeys::STEP_TIME, 1.f), std::logic_error);
}

TEST_F(StartUp, GoesOnWithoutASocialLoginThatIsSilent) {
    machine.social.answers = false;
    const GameSession& session = *GameSession::Instance();
    app->run(10, FRAME);
    EXPECT_TRUE(session.isAuthProcessComplete());
}

TEST_F(StartUp, ThePlayerStaysTheSameWhenTheKeyStoreFails) {
    machine.keyStore.values["DeviceID"] = "kept";
    GameSession::Instance();
    EXPECT_EQ(service<IDeviceIdentifierProvider>().getDeviceId(), "kept");
    machine.keyStore.values.clear();
    EXPECT_EQ(service<IDeviceIdentifierProvider>().getDeviceId(), "kept");
}

TEST_F(StartUp, CallsNobodyBackWhoIsThere) {
    machine.notifications.schedule({30, "", ""}); // by a run that the phone has ended
    GameSession::Instance();
    EXPECT_TRUE(machine.notifications.pending.empty());
}

TEST_F(StartUp, HearsAnOfferThatIsThereAtOnce) {
    machine.offers.announce({.id = "a", .product = {}, .payload = {}, .finishedAt = machine.offers.time() + 100});
    GameSession::Instance();
    EXPECT_TRUE(service<GameOfWhalesOfferProvider>().hasActiveSpecialOffer());
}

TEST_F(StartUp, SurvivesDamagedFiles) {
    for (const char* path :
         {"/data/Player.json", "/data/quest.bin", "/cache/levelsTimestamp.json", "/cache/Configs/economy_9.cache",
          "/cache/Configs/levels_v2_3.cache", "/cache/Levels/1.9.bytes", "/cache/Levels/x.y.bytes"})
        machine.files.contents[path] = "\x01 cut sho";
    GameSession& session = *GameSession::Instance();
    app->run(0.2f, FRAME);
    EXPECT_TRUE(session.isReady && session.isAuthProcessComplete() && session.areConfigsReady);
    EXPECT_EQ(service<IConfigProvider>().getConfig<EconomyConfig>()->version, 1);
}

TEST_F(StartUp, ThereIsOneSession) {
    GameSession* session = GameSession::Instance();
    Ref<Object> second = &Object::create("another");
    second->add<GameSession>();
    app->step(FRAME);
    EXPECT_FALSE(second) << "one too many removes itself";
    EXPECT_EQ(GameSession::Instance(), session) << "and takes nothing along";

    GameSession::destroyInstance();
    EXPECT_EQ(GameSession::Instance(), nullptr);
    EXPECT_EQ(GameSession::getServiceLocator(), nullptr);
}

TEST_F(StartUp, ServicesSetBeforeTheStartStay) {
    struct Silence : ISoundSettings {
        void setSoundsMute(bool) override {}
        void setMusicMute(bool) override {}
        bool soundsMute() const override { return true; }
        bool musicMute() const override { return true; }
    };
    Object& object = Object::create("GameSession");
    object.setActive(false);
    GameSession& session = object.add<GameSession>();
    session.serviceLocator = std::make_unique<ServiceLocator>();
    session.serviceLocator->registerService<ISoundSettings>(std::make_unique<Silence>());
    object.setActive(true);
    EXPECT_EQ(GameSession::Instance(), &session);
    EXPECT_TRUE(session.soundsMute());
    EXPECT_TRUE(session.serviceLocator->hasService<ITimerManager>());
}

TEST_F(StartUp, LeavingTheGameSavesOnceThePlayerIsSignedIn) {
    struct Notes : IPushNotificationsManager, IInboxMessagesStorage {
        std::string text;
        void register_() override {}
        void scheduleNotifications(int minutes) override { text += std::to_string(minutes) + " "; }
        void cancelNotifications() override { text += "cancel "; }
        void load() override {}
        void save() override { text += "inbox "; }
    } notes;
    struct TwoLives : ILivesManager {
        void start() override {}
        void setDefaultValues() override {}
        int getLives() const override { return 2; }
        void removeLife() override {}
        void addLife() override {}
        void update(float) override {}
        void onBecameActive() override {}
        int getSecondsToNewLife() const override { return 600; }
        int getUnlimitedLivesSeconds() const override { return 0; }
        bool hasMaxLives() const override { return false; }
        void setLivesToMax() override {}
        void setUnlimitedLives(int) override {}
    } lives;
    IServiceLocator& locator = *GameSession::getServiceLocator();
    const auto replace = [&]<class I>(I* service) {
        locator.unregisterService(service);
        locator.registerService(service);
    };
    replace(static_cast<IPushNotificationsManager*>(&notes));
    replace(static_cast<IInboxMessagesStorage*>(&notes));
    replace(static_cast<ILivesManager*>(&lives));

    app->pause(true);
    app->pause(false);
    EXPECT_EQ(notes.text, "cancel cancel ");
    notes.text.clear();
    app->run(0.2f, FRAME);
    app->pause(true);
    app->pause(false);
    EXPECT_EQ(notes.text, "cancel 70 inbox cancel ");
    GameSession::destroyInstance();
    EXPECT_EQ(notes.text, "cancel 70 inbox cancel inbox ");
}

TEST_F(StartUp, TimersFollowTheApp) {
    machine.preferences.numbers.clear();
    app->setCalendar(638'000'000'000'000'000);
    GameSession::Instance();
    const auto timer = service<ITimerManager>().scheduleTimer("offer", 100);
    app->run(1, FRAME);
    EXPECT_NEAR(timer->value(), 99, 0.01);
    app->pause(true);
    app->setCalendar(638'000'000'000'000'000 + 50 * 10'000'000ll);
    app->pause(false);
    EXPECT_NEAR(timer->value(), 50, 1.01);
}

TEST(ServiceLocator, FaultsAreNamed) {
    ScriptedServices machine;
    App app(machine.services());
    ServiceLocator locator;
    EXPECT_THROW(locator.getService<ITimerManager>(), std::logic_error);
    EXPECT_TRUE(machine.log.has("The requested service ITimerManager is not registered"));

    IConnectionChecker first, second;
    locator.registerService(&first);
    EXPECT_THROW(locator.registerService(&second), std::logic_error);
    EXPECT_TRUE(machine.log.has("The registered service IConnectionChecker is already registered"));
    EXPECT_EQ(locator.getService<IConnectionChecker>(), &first);
    locator.unregisterService(&second);
    EXPECT_FALSE(locator.hasService<IConnectionChecker>());
}
