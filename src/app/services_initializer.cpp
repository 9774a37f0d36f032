#include "app/services_initializer.h"
#include "app/absent.h"
#include "board/matching/player_field_behaviour_manager.h"
#include "board/model/level_storage.h"
#include "core/application_actions.h"
#include "core/build_settings.h"
#include "core/device_identifier_provider.h"
#include "core/file_encryption.h"
#include "core/game_parameters.h"
#include "core/scene_data_manager.h"
#include "core/sound_settings.h"
#include "core/timer_manager.h"
#include "engine/services.h"
#include "engine/text.h"
#include "ui/binding/data_bind_context.h"

namespace {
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
    registerIfAbsent<IFacebookManager>(absent::socialLogin);
    if (!locator->hasService<IClientServerAPI>())
        locator->registerService<IClientServerAPI>(&absent::server(GameSession::Instance()->object()));
    service<IFacebookManager>().init([this] { onSocialLoginReady(); });
}

// 3
void ServicesInitializer::onSocialLoginReady() {
    GameSession::Instance()->isReady = true;
    service<IClientServerAPI>().onAuthComplete.add(this, [this](const std::string&) { onAuthComplete(); });
    service<IClientServerAPI>().startAuth();
}

// 4: the player is signed in, or plays with the profile of this device
void ServicesInitializer::onAuthComplete() {
    registerLevels();
    startLevelDownload();
    registerIfAbsent<ILevelLoader>([] { return std::make_unique<CachedLevelLoader>(service<ILevelPersistenceManager>()); });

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
