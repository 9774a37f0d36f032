/*
 * Registers the network services at start and wires their events together. GameSession::Instance()
 * must exist by then, as it is used without a check. configManager() has to run before
 * levelDownload(), whose downloader asks for the IConfigProvider registered there. The two meet
 * again later: a new session updates the configs, and updated configs make the downloader ask for
 * more levels.
 */
#include "app/start_up.h"
#include "core/application_constants.h"
#include "core/config_provider.h"
#include "core/profile_services.h"
#include "core/timestamp_holder.h"
#include "engine/services.h"
#include "net/application_update_checker.h"
#include "net/client_server_api.h"
#include "net/command_sender.h"
#include "net/config_loader.h"
#include "net/connection_checker.h"
#include "net/facebook_manager.h"
#include "net/game_analytics_manager.h"
#include "net/levels_downloader.h"
#include "net/push_notifications_manager.h"
#include "net/sync_triggers.h"
#include "net/tracking_system.h"

namespace {
constexpr const char* LEVELS_TIMESTAMP = "levelsTimestamp.json";

void onNewSession() {
    // Until the configs are ready nothing is started here; the first download belongs to
    // levelDownload().
    if (!GameSession::Instance()->areConfigsReady) return;
    auto& levels = service<ILevelsDownloader>();
    // A share strictly between 0 and 1 means that some levels have come and others are due, so a
    // download is under way even if isLoading() is false at this moment. At 0.5 nothing is
    // started; at 0 or 1 a new download may begin.
    const bool isBetweenPages = levels.loadPercent() > 0 && levels.loadPercent() < 1;
    if (!levels.isLoading() && !isBetweenPages) levels.startDownload();
}
}

void startUp::serverLink() {
    registerIfAbsent<IApplicationUpdateChecker>(std::make_unique<ApplicationUpdateChecker>);
    // Comes before the command sender, whose factory asks for this service.
    registerComponentIfAbsent<IConnectionChecker, ConnectionChecker>();
    registerIfAbsent<ICommandSender>([] {
        return std::make_unique<CommandSender>(EnvironmentLinks::API(), *GameSession::Instance(), service<IConnectionChecker>());
    });
    registerIfAbsent<IPushNotificationsManager>(std::make_unique<PushNotificationsManager>);
    service<IPushNotificationsManager>().cancelNotifications(); // a phone may have ended the last run while it was away
    const std::string wasAsked(ApplicationConstants::SHOWN_LOCAL_NOTIFICATION_REGISTER_PREFS_KEY);
    // Registers again only if the saved number is 1; any other number leaves register_() uncalled.
    if (engine().preferences.number(wasAsked) == 1) service<IPushNotificationsManager>().register_();
}

void startUp::tracking() {
    // The return type is spelled out because the two branches return different unique_ptr types,
    // which a lambda can't deduce. Each environment but LIVE gets the Dev manager.
    registerIfAbsent<IGameAnalyticsManager>([]() -> std::unique_ptr<IGameAnalyticsManager> {
        if (ApplicationConstants::ENV == Environment::LIVE) return std::make_unique<GameAnalyticsManager>();
        return std::make_unique<GameAnalyticsManagerDev>();
    });
    registerComponentIfAbsent<ITrackingSystem, TrackingSystem>();
}

void startUp::configManager(std::function<void()> onAnswered) {
    ConfigCache cache;
    // Built before cache is moved into the manager below; after that move its contents can't be
    // relied on.
    const CacheConfigProvider cached(cache, EmbeddedConfigProvider());
    auto& newSession = GameSession::Instance()->object().add<NewSessionSyncTriggerPoint>();
    newSession.onSync.add(onNewSession);
    auto manager = std::make_unique<ConfigManager>(std::make_unique<ConfigLoader>(), std::move(cache), cached);
    // Taken before the unique_ptr is moved away. The object itself stays where it is, so the
    // listener below may keep this reference for as long as the registered manager lives.
    ConfigManager& configs = *manager;
    newSession.onSync.add([&configs] { configs.updateConfigs(); });
    GameSession::getServiceLocator()->registerService<IConfigProvider>(std::move(manager));
    if (!isGameSaved()) return configs.init(std::move(onAnswered)); // a new player's first things depend on them
    // With a saved game the start doesn't wait: the update is asked for and onAnswered is called
    // right after.
    configs.updateConfigs();
    onAnswered();
}

void startUp::account() {
    registerIfAbsent<IFacebookManager>(std::make_unique<FacebookManager>);
    registerComponentIfAbsent<IClientServerAPI, ClientServerAPI>();
}

void startUp::levelDownload() {
    registerIfAbsent<ILevelsDownloader>([] {
        auto timestamp = std::make_unique<TimestampHolder>(service<IApplicationActions>(),
                                                           concat(engine().files.cacheFolder, "/", LEVELS_TIMESTAMP),
                                                           service<IFileEncryption>());
        auto downloader = std::make_unique<LevelsDownloader>(service<ILevelPersistenceManager>(), std::move(timestamp),
                                                             service<ILevelPersistenceMetadata>(), service<IConfigProvider>());
        // The downloader is wired up while this function still holds it; the raw pointer stays
        // valid when ownership passes on with the return.
        service<IApplicationActions>().onUpdate.add(downloader.get(), &LevelsDownloader::update);
        service<IConfigProvider>().onUpdated.add(downloader.get(), &LevelsDownloader::askForMore);
        return downloader;
    });
    // May be called twice or more, directly below and after each completed download; the check
    // lets only the first call through.
    const auto onReady = [] {
        if (GameSession::Instance()->areConfigsReady) return; // only the start waits for it
        engine().log.info("Configs are ready to use");
        GameSession::Instance()->OnConfigsReadyToUse();
    };
    const auto& levels = service<ILevelProgression>();
    // With 40 as the highest level here, a player at 40 can start at once, while one at 41 waits
    // for the download.
    const bool isLevelHere = levels.getCurrentLevel() <= levels.getMaxLevel().id;
    if (isLevelHere) onReady(); // the others come while it is played
    // Subscribed before the download starts, so that even an immediate completion is heard.
    service<ILevelsDownloader>().onDownloadComplete.add(onReady);
    service<ILevelsDownloader>().startDownload();
}
