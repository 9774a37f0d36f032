// What the tracking server is told: one record for each kind of event, made from what the game has counted.
#pragma once

#include "core/date_time.h"
#include "core/types.h"
#include "net/tracking_container.h"

#include <cmath>

// The numbers outlive one run: the queue reads a saved event's type back as an int, so LEVEL has
// to stay 1 and COINS_SPENT 9, and a new type belongs at the end.
enum class TrackingEventType {
    NONE,
    LEVEL,
    USER, // none is ever sent
    SESSION,
    PURCHASE,
    INSTALL,
    DEVICE_INFO,
    RATE_EVENT,
    COINS_GAINED,
    COINS_SPENT
};
enum class LevelStatus { NONE, WIN, LOSE, EXIT, ERROR };

struct TrackingEvent { // what all begin with
    TrackingEvent(TrackingEventType type, int sessionId);
    TrackingEventType type;
    int sessionId;
    std::string guid; // no two are alike
    DateTime date;
    void json(JsonWriter& j) const;
};
// The constructor has to stay implicit: LevelEvent{sessionId, level, status} is an aggregate, and
// its base is made straight from the int.
template <TrackingEventType TYPE> struct EventOfType : TrackingEvent {
    EventOfType(int sessionId) : TrackingEvent(TYPE, sessionId) {}
};

struct LevelEvent : EventOfType<TrackingEventType::LEVEL> {
    TrackingComplexLevelData level;
    LevelStatus levelStatus;
    // Hides the json of the base, so the shared fields come only through the qualified call.
    template <class J> void json(J& j) {
        TrackingEvent::json(j), j("levelStatus", levelStatus);
        // Rounds to a whole number, halves to the even one: 12.5 gives 12 and 13.5 gives 14.
        j("playTime", std::nearbyint(double{level.playTime})), j("boosters", level.totalBoosters);
        j("movesLeft", level.totalMovesLeft), j("movesBooster", level.totalMovesBooster);
        level.describe(j);
    }
};
struct SessionEvent : EventOfType<TrackingEventType::SESSION> {
    TrackingSession session;
    template <class J> void json(J& j) {
        // Cuts the fraction off, where a level's play time is rounded: 59.9 gives 59.
        TrackingEvent::json(j), j("duration", std::trunc(double{session.duration}));
        j("sessionStart", DateTime::fromUnixTime(session.start)), j("sessionEnd", DateTime::fromUnixTime(session.end));
        session.describe(j);
    }
};
struct PurchaseEvent : EventOfType<TrackingEventType::PURCHASE> {
    // Counted from 1, so ELSEWHERE is 2 and 0 stands for neither.
    enum class Place { LEVEL = 1, ELSEWHERE };
    TrackingIAPData purchase;
    Place place;
    template <class J> void json(J& j) { TrackingEvent::json(j), j("place", place), purchase.json(j); }
};
struct InstallEvent : EventOfType<TrackingEventType::INSTALL> {
    std::string id; // of the device
    template <class J> void json(J& j) { TrackingEvent::json(j), j("id", id); }
};
struct DeviceEvent : EventOfType<TrackingEventType::DEVICE_INFO> {
    TrackingDeviceInfo device;
    // describe() leaves the operating system out, so it is added here under the name osVersion.
    template <class J> void json(J& j) { TrackingEvent::json(j), j("osVersion", device.operatingSystem), device.describe(j); }
};
struct RateEvent : EventOfType<TrackingEventType::RATE_EVENT> {
    RateData rating;
    template <class J> void json(J& j) { TrackingEvent::json(j), rating.json(j); }
};

// Holds its own coins, so later changes to the state don't reach it. Gains and spendings share the
// source, the level and the balances; the derived types add the reason and the amounts under names
// of their own.
template <TrackingEventType TYPE> struct CoinsEvent : EventOfType<TYPE> {
    CoinsEvent(int sessionId, TrackingCoinsData coins, LevelID level)
        : EventOfType<TYPE>(sessionId), coins(std::move(coins)), level(level) {}
    TrackingCoinsData coins;
    LevelID level;
    template <class J> void json(J& j) {
        TrackingEvent::json(j), j("source", coins.source), j("levelId", level.id), j("levelVersion", level.version);
        j("freeCoinsBalance", coins.freeCoinsBalance), j("paidCoinsBalance", coins.paidCoinsBalance);
    }
};
struct CoinsGainedEvent : CoinsEvent<TrackingEventType::COINS_GAINED> {
    using CoinsEvent::CoinsEvent;
    template <class J> void json(J& j) {
        CoinsEvent::json(j), j("gainedReason", coins.coinsGainedReason);
        j("freeCoinsGained", coins.freeCoins), j("paidCoinsGained", coins.paidCoins);
    }
};
struct CoinsSpentEvent : CoinsEvent<TrackingEventType::COINS_SPENT> {
    using CoinsEvent::CoinsEvent;
    template <class J> void json(J& j) {
        CoinsEvent::json(j), j("spentReason", coins.coinsSpentReason);
        j("freeCoinsSpent", coins.freeCoins), j("paidCoinsSpent", coins.paidCoins);
    }
};
