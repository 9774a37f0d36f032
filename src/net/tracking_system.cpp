/*
 * Turns game triggers into events for the tracking server and, for some, into game analytics.
 * Invoke updates the state first, then builds an event from it and queues it; update uploads a
 * batch once sign-in, place lookup, connection and interval allow, and onUploaded drops the batch
 * or lets it go again. The state, the queue and a coin gain still pending are saved when the app
 * is paused or quits, and load brings them back. The state takes in triggers only after sign-in or
 * a reset.
 */
#include "net/tracking_system.h"
#include "board/i_level_controller.h"
#include "board/model/level_history.h"
#include "core/analytics.h"
#include "core/file_encryption.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/server_services.h"
#include "core/session.h"
#include "core/time_utils.h"
#include "engine/names.h"
#include "engine/services.h"
#include "engine/text.h"
#include "net/command_sender.h"

#include <cmath>

namespace {

constexpr std::string_view TRACKING_PATH = "TrackingData.json", TRACKING_EVENTS_PATH = "TrackingEvents.json",
                           DEFERRED_EVENTS_PATH = "deferredEvents.json";
const std::string COINS_GAINED(nameOf(TrackingEventType::COINS_GAINED));
constexpr std::int64_t TICKS_IN_SECOND = 10'000'000;
constexpr int HTTP_OK = 200, FIRST_HTTP_ERROR = 400;

struct TrackingRequest {
    int t = 0;     // Unix time
    std::string s; // signature
    std::vector<RawJson> events;
    const TrackingDeviceInfo& device;
    template <class J> void json(J& j) { j("t", t), j("s", s), j("events", events), j("deviceInfo", DeviceInfoData{device}); }

private:
    struct DeviceInfoData {
        const TrackingDeviceInfo& device;
        template <class J> void json(J& j) {
            j("deviceId", device.id), j("countryCode", device.countryCode), j("deviceType", device.deviceType);
            j("osVersion", device.operatingSystem), j("platform", device.platform);
        }
    };
};
struct TrackingResponce {
    // A reply that names no status can't pass for "success", so its batch is kept.
    std::string status = "none";
    bool unknownDevice = false; // it wants to know more of this one
    int playerId = 0;
    template <class J> void json(J& j) { j("status", status), j("unknownDevice", unknownDevice), j("playerId", playerId); }
};

std::string pathOf(std::string_view filename) { return concat(engine().files.dataFolder, '/', filename); }

// False: there is no such file, or it was damaged and is gone now.
bool readFile(std::string_view filename, auto read) {
    const std::string path = pathOf(filename);
    const auto text = readTextFile(path, service<IFileEncryption>());
    if (!text) return false;
    const JsonDocument document(*text);
    // The fault is looked at twice: first to keep read away from a text that doesn't parse, then
    // to catch a fault that came up while read ran. By then read may have stored some values, so
    // load sets the state anew when it gets false.
    if (!document.fault()) read(document.root());
    if (!document.fault()) return true;
    engine().log.error(concat("can't read [", path, "]. Reason : ", document.fault()->text));
    engine().files.remove(path);
    return false;
}
void writeFile(std::string_view filename, std::string_view text) {
    writeTextFile(pathOf(filename), text, service<IFileEncryption>());
}

std::string_view getGASpentReasonByCoinsSpentReason(CoinsSpentReason reason) {
    switch (reason) {
    case CoinsSpentReason::BUY_ADD_MOVES: return GAItemTypes::ADDITINAL_MOVES;
    case CoinsSpentReason::BUY_IN_GAME_BOOSTER: return GAItemTypes::BUY_IN_GAME_BOOSTER;
    case CoinsSpentReason::BUY_BOOSTER: return GAItemTypes::BOOSTER_PURCHASE;
    case CoinsSpentReason::BUY_LIVES: return GAItemTypes::BUY_LIVES;
    case CoinsSpentReason::CREATE_GROUP: return GAItemTypes::CREATE_GROUP;
    case CoinsSpentReason::NONE: break;
    }
    // Reached by NONE and by a reason without a case above. sendCoinsSpent still makes its
    // analytics call, with an empty text as the reason.
    engine().log.error(concat("Unknown coinsSpentReason : ", nameOf(reason)));
    return {};
}

// Rounds because a cast alone would lose a cent: 4.99 as a float times 100 comes out just below
// 499, which a cast would cut to 498.
int convertToCents(float amount) { return static_cast<int>(std::nearbyint(amount * 100)); }

IGAEventSender& analytics() { return service<IGameAnalyticsManager>().eventSender(); }

// A session that doesn't exist counts as not signed in, so paused and quitting then leave the
// files as they are.
bool isSignedIn() {
    const GameSession* session = GameSession::Instance();
    return session && session->isAuthProcessComplete();
}

}

// The start

void TrackingSystem::created() {
    GameSession::Instance()->OnAuthProcessComplete.add(this, &TrackingSystem::onAuthProcessCompleted);
    coinsGainedTriggerPoint.assignOnComplete([this] { prepareDeferredCoinsGainedEvent(); });
    service<IConnectionChecker>().attachOnConnectionChanged(this, [this](bool isThere) { hasConnection = isThere; });
    load();
}

void TrackingSystem::load() {
    // The queue has to be loaded before the state: when the state can't be read, SaveData below
    // writes both files, and a queue still empty would overwrite the events that were waiting.
    readFile(TRACKING_EVENTS_PATH, [this](const JsonValue& list) { events.load(list); });
    if (!readFile(TRACKING_PATH, [this](const JsonValue& stored) { stored.read(state); })) {
        engine().log.info("Create new tracking data");
        state = {};
        SaveData();
        engine().log.info(concat("Tracking data file = ", pathOf(TRACKING_PATH)));
    }
    // Runs after the queue is loaded, as it compares guids with it. The gain goes into the queue
    // and not into deferredEvents, so the next pause doesn't write it as deferred again.
    readFile(DEFERRED_EVENTS_PATH, [this](const JsonValue& stored) {
        const auto coins = stored.find(COINS_GAINED);
        const auto guid = coins ? coins->find("guid") : std::nullopt;
        if (guid && !events.has(guid->text())) events.add(*coins); // a kill between two files leaves it in both
    });
}

void TrackingSystem::SaveData() const {
    writeFile(TRACKING_PATH, writeJson(state));
    writeFile(TRACKING_EVENTS_PATH, events.save());
}

void TrackingSystem::onAuthProcessCompleted() {
    GameSession::Instance()->OnAuthProcessComplete.remove(this, &TrackingSystem::onAuthProcessCompleted);
    // The callback is in place before the launch is reported, as the trigger can only call what it
    // has been given.
    sessionTriggerPoint.assignOnComplete([this] { checkSession(); });
    sessionTriggerPoint.onApplicationLaunched();
    state.initialize(service<IDeviceIdentifierProvider>().getDeviceId());
    isStateKept = true;
    // The flag is set whether or not a place was found: a failed lookup delays the uploads but
    // doesn't stop them.
    updateGeoData([this](bool) { isGeoDataChecked = true; });
    reportLevelOfKilledApp();
}

void TrackingSystem::updateGeoData(std::function<void(bool)> done) {
    const auto onReply = [this, done = std::move(done)](const HttpReply& reply) {
        GeoData place;
        // The order counts: readJson returns a fault or nothing, and place.status has a meaning
        // only after it has filled place.
        const bool isFound = reply.status == HTTP_OK && !readJson(reply.body, place) && place.status == GeoData::SuccessResult;
        if (isFound) {
            state.deviceInfo.setPlace(place);
            engine().log.info("GeoData update successfull");
        }
        done(isFound);
    };
    engine().http.send(*this, {.method = "GET", .address = EnvironmentLinks::GEO_SERVICE(), .body = {}}, onReply);
}

void TrackingSystem::resetData() {
    state = {};
    // Puts the empty state on disk at once, so a kill during the lookup can't bring the old one
    // back. The new device data follows when a place is found, or else with the next save.
    SaveData();
    state.initialize(service<IDeviceIdentifierProvider>().getDeviceId());
    isStateKept = true;
    updateGeoData([this](bool isFound) {
        if (isFound) SaveData();
    });
    engine().preferences.set(std::string(ApplicationConstants::TRAKING_INSTALL_PREFS_KEY), 1);
    engine().preferences.save();
}

// The app is left, returned to, or killed in between

void TrackingSystem::checkSession() {
    const LevelID current = service<ILevelProgression>().getCurrentLevelId();
    // Both are set before the early return because level() reads them for coin events and
    // analytics, even when no session has ended.
    state.session.maxLevelPerSession = current.id;
    state.session.levelVersion = current.version;
    if (!state.session.hasSession()) return;
    events.add(SessionEvent{state.session.sessionId, state.session});
    // Only after the event has copied the session, which this starts afresh.
    state.session.initialize();
}

void TrackingSystem::paused(bool isPause) {
    if (!isSignedIn()) return;
    if (!isPause) {
        // Takes the counted exit back before the trigger can call checkSession, which would copy
        // it into the event of the session.
        returnToLevel();
        return sessionTriggerPoint.onApplicationBecameActive();
    }
    // Everything that changes the state comes before SaveData, so the mark of an interrupted level
    // and the end time survive a kill. The coins trigger likewise goes before the deferred events
    // are written, as its callback fills them.
    leaveLevel();
    state.session.updateEndTime();
    sessionTriggerPoint.onApplicationSuspent();
    coinsGainedTriggerPoint.onApplicationSuspent();
    SaveData();
    writeFile(DEFERRED_EVENTS_PATH, writeJson(deferredEvents));
}

void TrackingSystem::quitting() {
    if (!isSignedIn()) return;
    leaveLevel();
    state.session.updateEndTime();
    SaveData();
    writeFile(DEFERRED_EVENTS_PATH, writeJson(deferredEvents));
}

void TrackingSystem::leaveLevel() {
    TrackingLevelData& level = state.levelData;
    const bool isPlaying = level.levelStarted && GameSession::getServiceLocator()->hasService<ILevelController>();
    if (!isPlaying || level.suspendedDuringPlaying) return; // a window that is closed pauses the game before it ends it
    // Makes a second call harmless: paused raises levelsExit from 0 to 1, and quitting right after
    // it leaves it at 1.
    level.suspendedDuringPlaying = true;
    ++state.session.levelsExit;
    // Invoke has no case for this trigger, so no event is sent; only the state gets the count of
    // moves.
    Invoke(Tracking::LEVEL_INTERRUPED, {service<ILevelController>().levelHistory().countOfMoves()});
}

void TrackingSystem::returnToLevel() {
    if (!std::exchange(state.levelData.suspendedDuringPlaying, false)) return;
    state.session.levelsExit = std::max(state.session.levelsExit - 1, 0);
}

void TrackingSystem::reportLevelOfKilledApp() {
    // A mark that is still set after loading means that the app was left during a level and never
    // came back to it. The saved record of that level is then sent as an exit. levelsExit was
    // already raised on leaving, so it isn't touched here.
    if (std::exchange(state.levelData.suspendedDuringPlaying, false)) sendLevelEvent(LevelStatus::EXIT);
    state.levelData.levelStarted = false;
}

void TrackingSystem::prepareDeferredCoinsGainedEvent() {
    const IPlayerCoinsManager& wallet = service<IPlayerCoinsManager>();
    const TrackingCoinsData coins{.source = std::string(ApplicationConstants::GAIN_FREE_COINS_LEVEL_COMPLETE_EVENT),
                                  .freeCoins = wallet.getFreeCoinsGained(),
                                  .freeCoinsBalance = wallet.coins().freeCoins(),
                                  .paidCoinsBalance = wallet.coins().paidCoins(),
                                  .coinsGainedReason = CoinsGainedReason::LEVEL_COMPLETE};
    // Written under one key, so a newer gain replaces the older and at most one is pending. The
    // text already has its guid, by which load recognizes it.
    deferredEvents[COINS_GAINED] = {writeJson(CoinsGainedEvent(state.session.sessionId, coins, level()))};
}

// What a trigger sends

void TrackingSystem::Invoke(Tracking type, const TrackingParam& value) {
    engine().log.info(concat("[TrackingSystem] ", nameOf(type)));
    // Comes before the switch because the senders read what the trigger brought, such as coinsData
    // or iapData, from the state.
    if (isStateKept) state.onChangeValueEventHandler(type, value);
    switch (type) {
    case Tracking::LEVEL_COMPLETE: return sendLevelEvent(LevelStatus::WIN);
    case Tracking::LEVEL_FAIL: return sendLevelEvent(LevelStatus::LOSE);
    case Tracking::LEVEL_EXIT: return sendLevelEvent(LevelStatus::EXIT);
    case Tracking::LEVEL_FUN_SELECTED: return events.add(RateEvent{state.session.sessionId, state.rateData});
    case Tracking::INSTALL: return sendInstall();
    case Tracking::PURCHASE_COMPLETED: return sendPurchase();
    case Tracking::COINS_SPENT: return sendCoinsSpent();
    case Tracking::COINS_GAINED: return sendCoinsGained();
    case Tracking::WINFLOW_STARTED: return coinsGainedTriggerPoint.onWinflowStarted();
    case Tracking::WINFLOW_COMPLETE:
        coinsGainedTriggerPoint.onWinflowComplete();
        // Clears after the trigger is told, so nothing prepared up to then is left for the next
        // start.
        deferredEvents.clear();
        return;
    default: return;
    }
}

void TrackingSystem::sendLevelEvent(LevelStatus status) {
    TrackingLevelData& played = state.levelData;
    // Takes the record out of the map, so one play is reported once: an exit that follows a fail
    // finds nothing and returns, unless a new record was made in between.
    const auto record = played.complexData.extract(played.currentLevel);
    if (!record) return;
    events.add(LevelEvent{state.session.sessionId, record.mapped(), status});
    played.boosters = {};
    const bool isWon = status == LevelStatus::WIN;
    analytics().addProgressionEvent(isWon ? GAProgressionStatus::COMPLETE : GAProgressionStatus::FAIL, level().id,
                                    level().version);
}

// A first start doesn't know the place yet: the device is then described when the server asks.
void TrackingSystem::sendInstall() {
    events.add(InstallEvent{state.session.sessionId, state.deviceInfo.id});
    if (state.deviceInfo.netUpdate) events.add(DeviceEvent{state.session.sessionId, state.deviceInfo});
}

void TrackingSystem::sendPurchase() {
    const bool isInLevel = service<ISceneDataManager>().currentScene == Scenes::GameScene;
    const TrackingIAPData& purchase = state.iapData;
    events.add(PurchaseEvent{state.session.sessionId, purchase,
                             isInLevel ? PurchaseEvent::Place::LEVEL : PurchaseEvent::Place::ELSEWHERE});
    analytics().addBusinessEvent(purchase.isoCurrencyCode, convertToCents(purchase.amount), GAItemTypes::COINS_PACK,
                                 purchase.productId, "");
}

void TrackingSystem::sendCoinsSpent() {
    const TrackingCoinsData& coins = state.coinsData;
    events.add(CoinsSpentEvent(state.session.sessionId, coins, level()));
    analytics().addResourceEvent(GAResourceFlowType::SINK, GACurrencyTypes::COINS, static_cast<float>(coins.coins()),
                                 getGASpentReasonByCoinsSpentReason(coins.coinsSpentReason), GAItemIds::of(level()));
}

void TrackingSystem::sendCoinsGained() {
    const TrackingCoinsData& coins = state.coinsData;
    events.add(CoinsGainedEvent(state.session.sessionId, coins, level()));
    if (coins.source == ApplicationConstants::GAIN_FREE_COINS_LEVEL_COMPLETE_EVENT)
        analytics().addResourceEvent(GAResourceFlowType::SOURCE, GACurrencyTypes::COINS, static_cast<float>(coins.coins()),
                                     GAItemTypes::LEVEL_COMPLETE, GAItemIds::of(level()));
    // The real event is queued now. The deferred one tells of the same gain under another guid, so
    // load couldn't recognize it as a double.
    deferredEvents.clear();
}

// To the server

void TrackingSystem::update(float seconds) {
    if (isReadyToSend()) upload();
    state.update(seconds);
}

bool TrackingSystem::isReadyToSend() const {
    // In ticks: 300 seconds in LIVE make 3,000,000,000, more than a 32-bit int holds.
    const std::int64_t interval = getEventSendInterval(ApplicationConstants::ENV) * TICKS_IN_SECOND;
    const std::int64_t passed = engine().clock.utcTicks() - sendTimestamp; // below 0 when the clock was set back
    // sendTimestamp is 0 until the first reply, so the first batch doesn't wait. hasBatch is false
    // while a batch is under way, which keeps a second upload from starting.
    return isGeoDataChecked && hasConnection && events.hasBatch() && (passed >= interval || passed < 0) &&
           GameSession::Instance()->isAuthProcessComplete();
}

void TrackingSystem::upload() {
    // One value for both t and the signature: two readings of the clock could differ, and the
    // signature wouldn't match t.
    const int now = TimeUtils::getUnixTimestamp();
    HttpRequest request{
        .address = EnvironmentLinks::TRACKING_SERVER(),
        .body = writeJson(TrackingRequest{now, ClientServerUtils::signature(now), events.takeBatch(), state.deviceInfo})};
    engine().log.info(concat("Request: ", request.body));
    engine().http.send(*this, std::move(request), [this](const HttpReply& reply) { onUploaded(reply); });
}

void TrackingSystem::onUploaded(const HttpReply& reply) {
    // Set for failures too, so a server that can't be reached is tried once per interval and not
    // on each update.
    sendTimestamp = engine().clock.utcTicks();
    TrackingResponce responce;
    const bool isAnswered = reply.status != 0 && reply.status < FIRST_HTTP_ERROR;
    const auto fault = isAnswered ? readJson(reply.body, responce) : std::nullopt;
    const bool hasArrived = isAnswered && !fault && responce.status == "success";
    // Has to come before the returns below: without it sent would stay full and nothing would be
    // uploaded again.
    events.endBatch(hasArrived);
    if (!isAnswered)
        return engine().log.info(
            concat("Tracking server : ", reply.error.empty() ? concat("HTTP status ", reply.status) : reply.error));
    if (fault) return engine().log.error(concat("Unreadable responce from tracking server : ", fault->text));
    if (!hasArrived) return engine().log.error(concat("Unexpected responce from tracking server : ", responce.status));

    // Without a place the request is passed over. The server has to ask again in a later reply.
    if (responce.unknownDevice && state.deviceInfo.netUpdate) events.add(DeviceEvent{state.session.sessionId, state.deviceInfo});
    GameSession& session = *GameSession::Instance();
    // 0 is the value when the reply names no player, so the known id stays.
    if (responce.playerId > 0 && responce.playerId != session.GetPlayerId()) session.SetPlayerId(responce.playerId);
}
