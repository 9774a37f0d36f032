#include "app/services_initializer.h"
#include "app/absent.h"
#include "board/level_guests.h"
#include "board/matching/player_field_behaviour_manager.h"
#include "board/model/level_storage.h"
#include "core/application_actions.h"
#include "core/application_constants.h"
#include "core/build_settings.h"
#include "core/device_identifier_provider.h"
#include "core/file_encryption.h"
#include "core/game_parameters.h"
#include "core/scene_data_manager.h"
#include "core/sound_settings.h"
#include "core/timer_manager.h"
#include "engine/services.h"
#include "engine/text.h"
#include "meta/level_progression.h"
#include "meta/level_reward_manager.h"
#include "meta/lives_manager.h"
#include "meta/lives_shop_manager.h"
#include "meta/player_coins_manager.h"
#include "meta/player_persistence_manager.h"
#include "meta/reward_manager.h"
#include "ui/binding/data_bind_context.h"
#include "ui/wallet/wallet_context.h"

namespace {
constexpr std::string_view PLAYER_DATA = "Player.json";
constexpr std::string_view EMBEDDED_LEVELS = "Data/Levels";
}

// 1: at once
void ServicesInitializer::initServices(IServiceLocator& serviceLocator) {
    locator = &serviceLocator;
    GameSession& session = *GameSession::Instance();

    registerIfAbsent<IFileEncryption>([] { return std::make_unique<AESFileEncryption>(Env::FILE_KEY); });
    registerComponentIfAbsent<IApplicationActions, ApplicationActions>();
    registerComponentIfAbsent<ISceneDataManager, SceneDataManager>();
    if (!locator->hasService<ITimerManager>()) {
        auto timers = std::make_unique<TimerManager>();
        locator->registerService(std::make_unique<TimerManagerUpdater>(*timers, service<IApplicationActions>()));
        locator->registerService<ITimerManager>(std::move(timers));
    }
    registerComponentIfAbsent<IModel, GameModel>();
    registerIfAbsent<IPlayerCoinsManager>([] { return std::make_unique<PlayerCoinsManager>(); });
    registerIfAbsent<IGameOfWhalesManager>(absent::offersService);
    if (!locator->hasService<IGameParametersProvider>()) {
        auto gameParameters = std::make_unique<GameParametersProvider>();
        session.fillParameters(*gameParameters);
        locator->registerService<IGameParametersProvider>(std::move(gameParameters));
    }
    registerIfAbsent<IDeviceIdentifierProvider>([] { return std::make_unique<DeviceIdentifierProvider>(); });
    registerIfAbsent<IConnectionChecker>(absent::connectionChecker);
    registerIfAbsent<ISoundSettings>([] { return std::make_unique<SoundSettings>(); });
    registerIfAbsent<ITrackingSystem>(absent::trackingSystem);
    session.OnConfigsReadyToUse.add(this, [&session] { session.areConfigsReady = true; });
    if (!locator->hasService<IConfigProvider>()) registerConfigManager();
    registerIfAbsent<IPlayerFieldBehaviourManager>([] { return std::make_unique<PlayerFieldBehaviourManager>(); });
    registerIfAbsent<IQuestUpdateSender>(absent::questUpdateSender);

    absent::screensAfterLevels(session.object());
    session.OnInitComponents();
    session.areComponentsInitialized = true;
}

void ServicesInitializer::registerConfigManager() {
    ConfigCache cache;
    const CacheConfigProvider cached(cache, EmbeddedConfigProvider());
    auto manager = std::make_unique<ConfigManager>(absent::configLoader(), std::move(cache), cached);
    ConfigManager& configs = *manager;
    locator->registerService<IConfigProvider>(std::move(manager));
    configs.init([this] { onConfigsAnswered(); });
}

// 2: the server has answered with newer documents, or not at all
void ServicesInitializer::onConfigsAnswered() {
    registerProfile();
    registerIfAbsent<IFacebookManager>(absent::socialLogin);
    if (!locator->hasService<IClientServerAPI>())
        locator->registerService<IClientServerAPI>(&absent::server(GameSession::Instance()->object()));
    registerIfAbsent<ILivesShopManager>([] {
        return std::make_unique<LivesShopManager>(service<ILivesManager>(), service<IPlayerCoinsManager>(),
                                                  service<IConfigProvider>());
    });
    service<IFacebookManager>().init([this] { onSocialLoginReady(); });
}

// A profile that exists is read when the sign-in starts.
void ServicesInitializer::registerProfile() {
    registerIfAbsent<IPlayerPersistenceManager>([] {
        engine().preferences.set(std::string(ApplicationConstants::TRAKING_INSTALL_PREFS_KEY), 1);
        engine().preferences.save();
        auto profile =
            std::make_unique<PlayerPersistenceManager>(PLAYER_DATA, service<IFileEncryption>(), service<IConfigProvider>());
        if (!profile->localDataExist()) profile->setInitialData();
        return profile;
    });
    registerIfAbsent<ILivesManager>([] {
        auto& profile = service<IPlayerPersistenceManager>();
        auto lives = std::make_unique<LivesManager>(profile, ApplicationConstants::TIME_TO_REGENERATE_LIFE,
                                                    service<IApplicationActions>(), service<ISceneDataManager>());
        if (!profile.localDataExist()) lives->setDefaultValues();
        return lives;
    });
}

// 3
void ServicesInitializer::onSocialLoginReady() {
    GameSession::Instance()->isReady = true;
    service<IClientServerAPI>().onAuthComplete.add(this, [this](const std::string&) { onAuthComplete(); });
    service<IClientServerAPI>().startAuth();
}

// 4: the player is signed in, or plays with the profile of this device
void ServicesInitializer::onAuthComplete() {
    auto& profile = service<IPlayerPersistenceManager>();
    auto& coins = service<IPlayerCoinsManager>();
    service<ILivesManager>().start();
    coins.setCoins(&profile.player()->coins);
    profile.onSetPlayerData.add(this, [&coins](PlayerData& player) { coins.setCoins(&player.coins); });

    registerLevels();
    registerIfAbsent<ILevelProgression>(
        [&] { return std::make_unique<LevelProgression>(profile, service<ILevelPersistenceMetadata>()); });
    startLevelDownload();
    registerIfAbsent<ILevelLoader>([] { return std::make_unique<CachedLevelLoader>(service<ILevelPersistenceManager>()); });
    registerIfAbsent<IGameOfWhalesParametersMaker>(absent::offersParameters);
    service<IModel>().getRootContext().set("wallet", std::make_shared<WalletContext>(coins, profile));
    registerIfAbsent<IRewardManager>(
        [&] { return std::make_unique<RewardManager>(service<IConfigProvider>(), coins, service<ILivesManager>(), profile); });
    registerIfAbsent<ILevelRewardManager>([&] {
        return std::make_unique<LevelRewardManager>(service<IConfigProvider>().getConfig<LevelsCompleteConfig>(), profile,
                                                    service<ILevelProgression>(), service<IRewardManager>());
    });
    registerIfAbsent<ISpecialOfferAvailabilityChecker>(absent::specialOffers);

    GameSession::Instance()->OnAuthProcessComplete();
    GameSession::Instance()->checkInstallEventTriggerPoint();
}

void ServicesInitializer::registerLevels() {
    if (locator->hasService<ILevelPersistenceManager>()) return;
    const std::string cachePath = concat(engine().files.cacheFolder, "/Levels"), embedded(EMBEDDED_LEVELS);
    locator->registerService<ILevelPersistenceManager>(
        std::make_unique<EmbeddedLevelPersistenceManager>(embedded, std::make_unique<LevelPersistenceManager>(cachePath)));
    locator->registerService<ILevelPersistenceMetadata>(
        std::make_unique<GameLevelsMetadata>(std::make_unique<EmbeddedLevelsMetadata>(embedded),
                                             std::make_unique<LevelPersistenceMetadata>(cachePath), service<IConfigProvider>()));
}

void ServicesInitializer::startLevelDownload() {
    locator->registerService<ILevelsDownloader>(absent::levelsDownloader());
    service<ILevelsDownloader>().onDownloadComplete.add(this, [] {
        engine().log.info("Configs are ready to use");
        GameSession::Instance()->OnConfigsReadyToUse();
    });
    service<ILevelsDownloader>().startDownload();
}
