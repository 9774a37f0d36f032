#include "app/absent.h"
#include "board/boosters/player_end_game_boosters.h"
#include "board/engine/command.h"
#include "board/level_controller.h"
#include "board/level_guests.h"
#include "board/model/level_model.h"
#include "board/refill/decision_maker.h"
#include "board/view/fly_targets_view.h"
#include "core/application_constants.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "core/sound_manager.h"
#include "engine/drawing.h"
#include "engine/names.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/text.h"
#include "ui/level/game_manager.h"
#include "ui/level/game_ui_manager.h"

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

struct NoGroupQuests : IQuestUpdateSender {
    void updateQuest(int) override {}
};

struct NoOffersParameters : IGameOfWhalesParametersMaker {
    std::map<std::string, std::int64_t> makeProfileParameters() const override { return {}; }
};

struct NoSpecialOffers : ISpecialOfferAvailabilityChecker {
    void check() override {}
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

// Without popups at the end of a level.
class NoLevelPopups : public Component {
public:
    NoLevelPopups() {
        scene::changed.add(this, [this](const std::string&, const std::string& scene) {
            if (scene == ApplicationConstants::GAME_SCENE_KEY) start(joinLevel());
        });
    }

private:
    Routine joinLevel() {
        co_await until([] { return GameSession::getServiceLocator()->hasService<ILevelController>(); });
        ILevelController& level = service<ILevelController>();
        level.onLevelComplete.add(this, [this, &level](int, int) {
            announce("Prefabs/UI/Level/LevelWon");
            level.onStartWinFlow();
        });
        level.winFlowEnded.add(this, [this] {
            if (announcement) announcement->destroy();
            if (auto* screen = scene::first<GameUIManager>()) screen->winPopupHidingComplete();
        });
        level.onShowPopup.add(this, [this, &level](const std::string& name) {
            if (name != PopupNames::PRE_FAIL_POPUP && name != PopupNames::FAIL_POPUP) return;
            if (name == PopupNames::PRE_FAIL_POPUP) level.levelLost(); // nobody can take the offer of more moves
            SoundManager::play(UISoundKeys::LEVEL_END_LOSE);
            announce("Prefabs/UI/Level/OutOfMoves");
            start(leave());
        });
    }
    void announce(std::string_view words) {
        if (auto* screen = scene::first<GameUIManager>()) announcement = instantiate(words, &screen->object());
    }
    Routine leave() {
        co_await seconds(1.2f);
        gotoTransitionScene();
    }

    Ref<Object> announcement;
};
void screensAfterLevels(Object& sessionObject) { sessionObject.add<NoLevelPopups>(); }

std::unique_ptr<IConfigLoader> configLoader() { return std::make_unique<NoConfigs>(); }
std::unique_ptr<IConnectionChecker> connectionChecker() { return std::make_unique<IConnectionChecker>(); }
std::unique_ptr<IFacebookManager> socialLogin() { return std::make_unique<NoSocialLogin>(); }
std::unique_ptr<ILevelsDownloader> levelsDownloader() { return std::make_unique<NoLevelsDownloader>(); }
std::unique_ptr<IGameOfWhalesManager> offersService() { return std::make_unique<NoOffersService>(); }
std::unique_ptr<IQuestUpdateSender> questUpdateSender() { return std::make_unique<NoGroupQuests>(); }
std::unique_ptr<IGameOfWhalesParametersMaker> offersParameters() { return std::make_unique<NoOffersParameters>(); }
std::unique_ptr<ISpecialOfferAvailabilityChecker> specialOffers() { return std::make_unique<NoSpecialOffers>(); }
std::unique_ptr<ITrackingSystem> trackingSystem() { return std::make_unique<NoTrackingSystem>(); }
IClientServerAPI& server(Object& sessionObject) { return sessionObject.add<NoServer>(); }

namespace {

class NothingToDo : public BaseCommand {
    void executeExt(const std::any&, Success success) override { success({}); }
};

class NoBooster : public BaseCommand {
    void executeExt(const std::any&, Success success) override { success(InGameBoosterCommandReturnValue{}); }
};

class NoWinAnimation : public BaseCommand {
    void executeExt(const std::any&, Success success) override {
        const bool wasQuiet = std::exchange(isQuiet, controller->levelModel->isGameFieldStable());
        if (wasQuiet && isQuiet) success(true); // in between, the last pieces that fell may have matched
    }
    bool isQuiet = false;
};

}

void registerBoardCommands() {
    for (const CommandTypes type : {CommandTypes::PRE_GAME_BOOSTS, CommandTypes::END_GAME_BOOSTS, CommandTypes::P_ADD_WALLPAPER,
                                    CommandTypes::ADD_BOTTLE_BONUSES, CommandTypes::PIE_DESTROY,
                                    CommandTypes::ADD_DEBUG_BONUS_RANDOMLY, CommandTypes::ADD_DEBUG_BONUS_ON_POSITION})
        registerCommand<NothingToDo>(type);
    for (const CommandTypes type :
         {CommandTypes::USE_HAMMER, CommandTypes::USE_DICE, CommandTypes::USE_TRAIN, CommandTypes::USE_FIREWORK})
        registerCommand<NoBooster>(type);
    registerCommand<NoWinAnimation>(CommandTypes::WIN_ANIMATION_COMMAND);
}

}

// Extra moves come alone.
std::vector<BonusTypes> PlayerEndGameBoosters::getEndGameBonuses(int) { return {BonusTypes::NONE}; }

// What is collected counts at once.
void FlyTargetsView::initialize(LevelSize) {}
void FlyTargetsView::onTargetCollect(GridPosition, Vec3, int targetKey, Target& target) {
    TargetFlyEnded(targetKey, target.getTypeName());
}
void FlyTargetsView::flyCoinsFromField(Vec3, int, BonusTypes, bool) {}
