#include "app/absent.h"
#include "board/specials/bonus_behaviour_runner.h"
#include "board/view/convert_tween_handler.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "engine/names.h"
#include "engine/services.h"
#include "engine/text.h"

namespace {

constexpr const char* NO_CONNECTION = "No internet connection";

struct NoConfigs : IConfigLoader {
    void loadConfigs(IConfigProvider&, Completion onComplete) override { onComplete(std::nullopt); }
};

struct NoSocialLogin : IFacebookManager {
    void init(std::function<void()> initCallback) override { initCallback(); }
    bool isLoggedIn() const override { return false; }
    void login(std::function<void()> callback) override { callback(); }
    void logout() override {}
    std::string getFacebookAppScopedUserID() const override { return {}; }
    void getFacebookUserName(std::function<void(const std::map<std::string, std::string>&)> callback) override { callback({}); }
};

struct NoLevelsDownloader : ILevelsDownloader {
    double loadPercent() const override { return 0; }
    bool isLoading() const override { return false; }
    void startDownload() override {
        onDownloadStarted();
        onDownloadComplete();
    }
};

struct NoOffersService : IGameOfWhalesManager {
    void convertingEvent(const std::map<std::string, std::int64_t>&, std::string_view) override {}
    void profileEvent(const std::map<std::string, std::int64_t>&) override {}
};

struct NoTrackingSystem : ITrackingSystem {
    void Invoke(Tracking type, const TrackingParam&) override {
        isStarted = type == Tracking::LEVEL_START || (isStarted && !isLevelEnd(type));
        engine().log.info(concat("[TrackingSystem] ", nameOf(type)));
    }
    bool isLevelStarted() const override { return isStarted; }
    void resetData() override { isStarted = false; }

    static bool isLevelEnd(Tracking type) {
        return type == Tracking::LEVEL_COMPLETE || type == Tracking::LEVEL_FAIL || type == Tracking::LEVEL_EXIT;
    }
    bool isStarted = false;
};

}

namespace absent {

class NoServer : public Component, public IClientServerAPI {
public:
    void startAuth() override {
        auto& profile = service<IPlayerPersistenceManager>();
        profile.load();
        if (!profile.player()) profile.setInitialData();
        start(completeAuth());
    }
    void sendFacebookConnectionCommand(std::function<void()> onConnect) override { onConnect(); }
    void sendFacebookDisconnectionCommand() override {}
    void startUploadDataFlow(bool) override { onUserDataUploadError(NO_CONNECTION); }

private:
    Routine completeAuth() {
        co_await nextFrame();
        onAuthComplete(NO_CONNECTION);
        isAuthProcessComplete = true;
    }
};

std::unique_ptr<IConfigLoader> configLoader() { return std::make_unique<NoConfigs>(); }
std::unique_ptr<IConnectionChecker> connectionChecker() { return std::make_unique<IConnectionChecker>(); }
std::unique_ptr<IFacebookManager> socialLogin() { return std::make_unique<NoSocialLogin>(); }
std::unique_ptr<ILevelsDownloader> levelsDownloader() { return std::make_unique<NoLevelsDownloader>(); }
std::unique_ptr<IGameOfWhalesManager> offersService() { return std::make_unique<NoOffersService>(); }
std::unique_ptr<ITrackingSystem> trackingSystem() { return std::make_unique<NoTrackingSystem>(); }
IClientServerAPI& server(Object& sessionObject) { return sessionObject.add<NoServer>(); }

}

// Special pieces that were set off never fire.
BonusBehaviourRunner::BonusBehaviourRunner(ILevelController&) {}
void BonusBehaviourRunner::checkIfBonusesReadyToActivate() {}

// Matches turn into special pieces where they stand.
void ConvertTweenHandler::startConvertFlying(Cell&, std::span<Cell* const>) {}
