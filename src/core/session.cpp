/*
 * Builds the single session on first access, starts the services through the initializer and gives
 * the game one place to call them. Instance() finds or makes the object, created() publishes it
 * and fills the locator, and destroyed() saves and then closes access until beginRun(). Service
 * calls go through service<T>(), which itself calls Instance(), so the order in which the instance
 * and its flag are set matters. Popups are looked up in the current scene instead.
 */
#include "core/session.h"
#include "core/app_services.h"
#include "core/application_constants.h"
#include "core/economy_config.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/screen_popups.h"
#include "core/server_services.h"
#include "core/time_utils.h"
#include "engine/services.h"
#include "engine/text.h"

#include <array>

namespace {

// The whole start shares the first as one deadline; once the configs are ready, getPatience()
// gives the full sixty seconds at each call.
constexpr float START_PATIENCE = 10, PATIENCE = 60; // seconds

Ref<GameSession> instance;
// Stays true after the session has ended, so late callers get null rather than a new session;
// beginRun() lowers it.
bool isInstanceDestroying = false;

}

GameSession::GameSession() = default;
GameSession::~GameSession() = default;

GameSession* GameSession::Instance() {
    if (isInstanceDestroying) return nullptr;
    // A session already placed in the scene is taken before a new one is made.
    if (!instance) instance = scene::first<GameSession>();
    if (!instance) {
        Object& object = Object::create("GameSession");
        object.surviveScenes();
        object.add<GameSession>(); // publishes itself: the services it starts ask for the session
    }
    return instance.get();
}

bool GameSession::isRunning() { return instance && !isInstanceDestroying; }

// Leaves isInstanceDestroying as destroyed() set it, so Instance() keeps returning null
// afterwards.
void GameSession::destroyInstance() {
    if (instance) instance->object().destroyNow();
    instance = nullptr;
}

void GameSession::beginRun() {
    destroyInstance();
    // Must follow the destruction, since destroyed() raises the flag.
    isInstanceDestroying = false;
}

// Can itself start the session, because it goes through Instance(); the result is null once the
// session has ended.
IServiceLocator* GameSession::getServiceLocator() {
    GameSession* session = Instance();
    return session ? session->serviceLocator.get() : nullptr;
}

IGameParametersProvider& GameSession::getGameParams() { return service<IGameParametersProvider>(); }

void GameSession::created() {
    // A second session removes itself before it touches a locator, and its destroyed() then
    // returns without saving.
    if (instance && instance.get() != this) {
        engine().log.error(
            "[Singleton] Something went really wrong  - there should never be more than 1 singleton! Reopening the "
            "scene might fix it.");
        object().destroy();
        return;
    }
    // Set before initServices(), because services call Instance() as they start and would
    // otherwise set off another search or creation.
    instance = this;
    object().surviveScenes();

    patienceEnd = engine().clock.time + START_PATIENCE;
    if (!serviceLocator) serviceLocator = std::make_unique<ServiceLocator>();
    if (!newServicesInitializer) return;
    initializer = newServicesInitializer();
    initializer->initServices(*serviceLocator);
}

// Runs on both pausing and resuming. Old notifications are cancelled either way, so a pause
// replaces the schedule and a return clears it. Saving and scheduling happen only on a pause after
// the sign-in is complete.
void GameSession::paused(bool isPause) {
    if (!serviceLocator) return;
    if (serviceLocator->hasService<IPushNotificationsManager>()) service<IPushNotificationsManager>().cancelNotifications();
    if (!isPause || !isAuthProcessComplete()) return;

    saveData();
    if (serviceLocator->hasService<IPushNotificationsManager>())
        service<IPushNotificationsManager>().scheduleNotifications(getMinutesToFullLives());
    saveInbox();
}

void GameSession::destroyed() {
    if (instance.get() != this) return; // one too many, which never held anything
    // Saving comes before the flag is raised: the helpers use service<T>(), which would get a null
    // locator once isInstanceDestroying is true.
    if (isAuthProcessComplete()) {
        saveData();
        saveInbox();
    }
    isInstanceDestroying = true;
}

// Tests each step in turn, so it can be asked before the locator or the server API exists and then
// answers false.
bool GameSession::isAuthProcessComplete() const {
    return serviceLocator && serviceLocator->hasService<IClientServerAPI>() &&
           serviceLocator->getService<IClientServerAPI>()->isAuthProcessComplete;
}

// Skips the save if no persistence service is registered, but dereferences the locator, so callers
// need one in place.
void GameSession::saveData() {
    if (serviceLocator->hasService<IPlayerPersistenceManager>()) service<IPlayerPersistenceManager>().save();
}
void GameSession::saveInbox() {
    if (serviceLocator->hasService<IInboxMessagesStorage>()) service<IInboxMessagesStorage>().save();
}
void GameSession::resetMetaData() {
    service<IPlayerPersistenceManager>().dropMeta();
    saveData();
}
void GameSession::uploadUserData() {
    const int now = TimeUtils::getUnixTimestamp();
    // A reference into the profile, so the new stamp is in place before the save and the upload.
    // With 1000 stored, a clock at 1000 or 990 gives 1001, and one at 1005 gives 1005.
    int& time = service<IPlayerPersistenceManager>().player()->uploadDataTime;
    // Tells the newer of two games, so it grows each time: also within a second, and when the clock is set back.
    time = now <= time && time < INT32_MAX ? time + 1 : now;
    service<IPlayerPersistenceManager>().save();
    service<IClientServerAPI>().startUploadDataFlow(false);
}

// The result is -1 without a locator, without the persistence service or without a profile.
int GameSession::GetPlayerId() const {
    if (!serviceLocator || !serviceLocator->hasService<IPlayerPersistenceManager>()) return -1;
    const PlayerData* player = service<IPlayerPersistenceManager>().player();
    return player ? player->playerId : -1;
}
void GameSession::SetPlayerId(int id) {
    service<IPlayerPersistenceManager>().player()->playerId = id;
    saveData();
}

// Looked up anew on each call, because the session outlives scenes and a kept pointer could go
// stale.
IScreenPopups* GameSession::getPopupManager() const { return scene::first<IScreenPopups>(); }

void GameSession::showLoadingScreen() {
    if (auto* popups = getPopupManager()) popups->setupLoadingScreen(true);
}
void GameSession::hideLoadingScreen() {
    if (auto* popups = getPopupManager()) popups->setupLoadingScreen(false);
}
void GameSession::showErrorPopup(std::string_view error, const ProductData* productData) {
    if (auto* popups = getPopupManager()) popups->showErrorPopup(error, productData);
}
void GameSession::onPurchaseError(std::string_view errorDescription) {
    hideLoadingScreen();
    showErrorPopup(errorDescription);
}
void GameSession::checkMandatoryUpdate() {
    auto* popups = getPopupManager();
    // popups is tested first, so a scene without them doesn't need the update service.
    if (popups && service<IApplicationUpdateChecker>().needToUpdate()) popups->showMandatoryUpdate();
}
bool GameSession::startProgressSelection(const PlayerData& localData, const PlayerData& remoteData,
                                         std::function<void(bool isRemoteSelected)> onProgressSelected) {
    auto* popups = getPopupManager();
    const double asked = engine().clock.time;
    // The time the player spends choosing is added back to the deadline. Asked at 4 with the
    // deadline at 10 and answered at 34, it moves to 40, so 6 seconds remain as before. The shift
    // comes first, so that whatever the callback starts already sees the later deadline.
    const auto onSelected = [this, asked, onProgressSelected = std::move(onProgressSelected)](bool isRemoteSelected) {
        patienceEnd += engine().clock.time - asked;
        onProgressSelected(isRemoteSelected);
    };
    return popups && popups->startProgressSelection(localData, remoteData, onSelected);
}
// Before the configs are ready this is what remains of the start, and it goes below zero once the
// deadline has passed.
float GameSession::getPatience() const {
    return areConfigsReady ? PATIENCE : static_cast<float>(patienceEnd - engine().clock.time);
}

bool GameSession::isLoggedToFacebook() const { return service<IFacebookManager>().isLoggedIn(); }

// onConnect runs at once without a connection, after a login that didn't succeed, or is handed to
// the server command. It therefore doesn't mean success; ask isLoggedToFacebook() for that. The
// name is fetched alongside, and onConnect doesn't wait for it.
void GameSession::loginToFacebook(std::function<void()> onConnect) {
    if (!service<IConnectionChecker>().hasConnection) {
        if (auto* popups = getPopupManager()) popups->showNoInternetConnection();
        return onConnect();
    }
    service<IFacebookManager>().login([this, onConnect = std::move(onConnect)] {
        if (!isLoggedToFacebook()) return onConnect();
        service<IFacebookManager>().getFacebookUserName([this](const auto& rawResult) { onGetFacebookUserName(rawResult); });
        service<IClientServerAPI>().sendFacebookConnectionCommand(onConnect);
    });
}

void GameSession::logOutFacebook() {
    service<IFacebookManager>().logout();
    service<IClientServerAPI>().sendFacebookDisconnectionCommand();
}

void GameSession::onGetFacebookUserName(const std::map<std::string, std::string>& rawResult) {
    // A missing key reads as empty text, where at() alone would throw.
    const auto textOf = [&](const char* key) { return rawResult.contains(key) ? rawResult.at(key) : std::string(); };
    const std::string firstName = textOf("first_name"), lastName = textOf("last_name");
    // Without either part the present name is kept, and nothing is saved or uploaded.
    if (firstName.empty() && lastName.empty()) return;
    service<IPlayerPersistenceManager>().player()->name = concat(firstName, " ", lastName);
    saveData();
    service<IClientServerAPI>().startUploadDataFlow(false); // else it counts as a game that went on here
}

int GameSession::GetLives() const { return service<ILivesManager>().getLives(); }

int GameSession::getMinutesToFullLives() const {
    using namespace ApplicationConstants;
    const int missing = LIVES_TO_STOP_TIMER - GetLives();
    if (missing <= 0) return 0;
    // The first missing life needs only the rest of the running countdown, each further one a full
    // period: 3 missing with 40 seconds to go make 40 + 2 * TIME_TO_REGENERATE_LIFE. The division
    // below drops the remainder, so 119 seconds give 1 minute.
    const int seconds = service<ILivesManager>().getSecondsToNewLife() + (missing - 1) * TIME_TO_REGENERATE_LIFE;
    return seconds / SECONDS_IN_MINUTE;
}

int GameSession::getLivesPrice() const { return service<IConfigProvider>().getConfig<EconomyConfig>()->livesBooster; }

void GameSession::returnLive() {
    service<ILivesManager>().addLife();
    InvokeTrackingEvent(Tracking::RETURN_LIFE);
}

void GameSession::lostLive() {
    service<ILivesManager>().removeLife();
    InvokeTrackingEvent(Tracking::LOST_LIFE);
    // With unlimited lives no lost attempt is reported here, though the tracking event above is
    // sent either way.
    if (!service<ILivesManager>().hasUnlimitedLives())
        service<IGameOfWhalesManager>().convertingEvent({{"level_attempt", -1}}, "game");
}

int GameSession::GetStars() const {
    // Without a locator or a profile the count is 0; once there is a locator, the persistence
    // service must be registered.
    const PlayerData* player = serviceLocator ? service<IPlayerPersistenceManager>().player() : nullptr;
    return player ? player->playerStarsManager.stars() : 0;
}
void GameSession::addStarAfterWin() {
    service<IPlayerPersistenceManager>().player()->playerStarsManager.AddStars(1);
    InvokeTrackingEvent(Tracking::ADD_STAR);
}
void GameSession::useStarOnRoom() { service<IPlayerPersistenceManager>().player()->playerStarsManager.UseStars(1); }

int GameSession::GetCoins() const { return service<IPlayerCoinsManager>().coins().getCurrency(); }
void GameSession::AddFreeCoins(int addValue) { service<IPlayerCoinsManager>().addFreeCoins(addValue); }
// A balance equal to the price is enough: 100 coins pay for a price of 100. The event goes out
// after buy(), because it reads the wallet's balances and spent amounts at that moment.
bool GameSession::canWeBuy(CoinsSpentReason spentReason, std::string_view source, int price) {
    if (GetCoins() < price) return false;
    service<IPlayerCoinsManager>().buy(price);
    sendCoinsSpentEvent(spentReason, source);
    return true;
}

namespace {
using namespace ApplicationConstants;
// Indexed by failCounter, so the order must follow EndGameBoosterTypes; at() throws if that enum
// outgrows the list.
constexpr std::array END_GAME_BOOSTER_EVENTS{BUY_MOVES_BOOSTER_EVENT,
                                             BUY_MOVES_ROCKET_BOOSTER_EVENT,
                                             BUY_MOVES_BOMB_BOOSTER_EVENT,
                                             BUY_MOVES_RAINBOW_AND_GLIDER_BOOSTER_EVENT,
                                             BUY_MOVES_PLUS_BONUSES_BOOSTER_EVENT,
                                             BUY_LOT_MOVES_PLUS_BONUSES_BOOSTER_EVENT};

bool isOffered(int failCounter) { return failCounter < static_cast<int>(EndGameBoosterTypes::COUNT); }
// Past the last step this returns a value-initialised entry without asking the config, so the
// price alone doesn't tell whether there is an offer.
EconomyConfig::EndLevelBooster endGameBooster(int failCounter) {
    if (!isOffered(failCounter)) return {};
    const auto step = static_cast<EndGameBoosterTypes>(failCounter);
    return service<IConfigProvider>().getConfig<EconomyConfig>()->getEndLevelBooster(step);
}
}
int GameSession::getEndGameBoosterPrice(int failCounter) const { return endGameBooster(failCounter).coins; }
int GameSession::getEndGameBoosterMoves(int failCounter) const { return endGameBooster(failCounter).moves; }
bool GameSession::tryToBuyEndGameBooster(int failCounter) {
    const int price = getEndGameBoosterPrice(failCounter);
    // isOffered() comes first, so past the last step no coins are taken and at() isn't reached.
    if (!isOffered(failCounter) || !canWeBuy(CoinsSpentReason::BUY_ADD_MOVES, END_GAME_BOOSTER_EVENTS.at(failCounter), price))
        return false;
    // Packs are numbered from 1: a failCounter of 0 reports additional_moves_pack_1, with the
    // price as a negative amount of coins.
    service<IGameOfWhalesManager>().convertingEvent({{concat("additional_moves_pack_", failCounter + 1), 1}, {"coins", -price}},
                                                    "game");
    return true;
}

void GameSession::InvokeTrackingEvent(Tracking type, const TrackingParam& value) {
    service<ITrackingSystem>().Invoke(type, value);
}
bool GameSession::isLevelStarted() const { return service<ITrackingSystem>().isLevelStarted(); }
void GameSession::resetTrackingData() { service<ITrackingSystem>().resetData(); }

namespace {
// The part that gain and spend events share. Balances are read at the call, so the wallet must
// have changed before it.
TrackingCoinsData coinsEvent(std::string_view source) {
    const Coins& coins = service<IPlayerCoinsManager>().coins();
    return {.source = std::string(source), .freeCoinsBalance = coins.freeCoins(), .paidCoinsBalance = coins.paidCoins()};
}
}
void GameSession::sendCoinsGainedEvent(CoinsGainedReason reason, std::string_view source) {
    const IPlayerCoinsManager& wallet = service<IPlayerCoinsManager>();
    TrackingCoinsData data = coinsEvent(source);
    data.coinsGainedReason = reason;
    // A gain fills just the amount that fits its reason; for other reasons both amounts keep their
    // defaults.
    if (reason == CoinsGainedReason::LEVEL_COMPLETE) data.freeCoins = wallet.getFreeCoinsGained();
    if (reason == CoinsGainedReason::COINS_PURCHASE) data.paidCoins = wallet.getPaidCoinsGained();
    InvokeTrackingEvent(Tracking::COINS_GAINED, data);
}
void GameSession::sendFreeCoinsGainEvent() {
    sendCoinsGainedEvent(CoinsGainedReason::LEVEL_COMPLETE, ApplicationConstants::GAIN_FREE_COINS_LEVEL_COMPLETE_EVENT);
}
void GameSession::sendCoinsSpentEvent(CoinsSpentReason reason, std::string_view source) {
    const IPlayerCoinsManager& wallet = service<IPlayerCoinsManager>();
    TrackingCoinsData data = coinsEvent(source);
    data.coinsSpentReason = reason;
    // Unlike a gain, a spend reports both kinds of coins whatever the reason.
    data.freeCoins = wallet.getFreeCoinsSpent();
    data.paidCoins = wallet.getPaidCoinsSpent();
    InvokeTrackingEvent(Tracking::COINS_SPENT, data);
}

void GameSession::checkInstallEventTriggerPoint() {
    const std::string key(ApplicationConstants::TRAKING_INSTALL_PREFS_KEY);
    // A missing key counts as 0, so the event needs a stored number above zero.
    if (engine().preferences.number(key).value_or(0) <= 0) return;
    // Cleared and saved before the event is sent, so a stop in between can lose the event but not
    // repeat it at the next start.
    engine().preferences.set(key, 0);
    engine().preferences.save();
    InvokeTrackingEvent(Tracking::INSTALL);
}

bool GameSession::soundsMute() const { return !serviceLocator || serviceLocator->getService<ISoundSettings>()->soundsMute(); }
bool GameSession::musicMute() const {
    return !serviceLocator || !serviceLocator->hasService<ISoundSettings>() || service<ISoundSettings>().musicMute();
}
void GameSession::setSoundsMute(bool value) { service<ISoundSettings>().setSoundsMute(value); }
void GameSession::setMusicMute(bool value) { service<ISoundSettings>().setMusicMute(value); }
