// Moments of play, reported through GameSession::InvokeTrackingEvent.
#pragma once

#include <any>
#include <string>

enum class Tracking {
    NONE,
    LEVEL_LOAD,
    LEVEL_START,
    LEVEL_COMPLETE,
    LEVEL_FAIL,
    LEVEL_EXIT,
    LEVEL_RETRY,
    LEVEL_INTERRUPED,
    LEVEL_RATING,
    LEVEL_FUN_SELECTED,
    TOTAL_MOVES_COUNT,
    GOLD_EARNED,
    MOVES_BOOSTER,
    BOOST_USE_1,
    BOOST_USE_2,
    BOOST_USE_3,
    BOOST_USE_4,
    IN_GAME_BOOST_USE_1,
    IN_GAME_BOOST_USE_2,
    IN_GAME_BOOST_USE_3,
    IN_GAME_BOOST_USE_4,
    TARGET_INCREASE_1,
    TARGET_INCREASE_2,
    USE_DEBUG_PANEL,
    INSTALL,
    DEVICE_INFO,
    LOST_LIFE,
    BUY_LIFES,
    COINS_SPENT,
    COINS_GAINED,
    TARGET_1_PERCENTAGE_CHANGED,
    TARGET_2_PERCENTAGE_CHANGED,
    RETURN_LIFE,
    PURCHASE_COMPLETED,
    NO_MOVES_LEFT,
    LEVEL_VERSION_CHANGED,
    ADD_STAR,
    LEVEL_MOVES_PARSED,
    WINFLOW_STARTED,
    WINFLOW_COMPLETE
};

struct TrackingParam { // a number or a record, or nothing
    std::any value;
    // The pointer form of any_cast gives null instead of throwing when the value is empty or of
    // another type, and the caller then gets a default T. The type must match exactly: an int that
    // was put in reads as 0 through As<long>().
    template <class T> T As() const {
        const T* held = std::any_cast<T>(&value);
        return held ? *held : T{};
    }
};

enum class CoinsGainedReason { NONE, LEVEL_COMPLETE, COINS_PURCHASE };
enum class CoinsSpentReason { NONE, BUY_ADD_MOVES, BUY_IN_GAME_BOOSTER, BUY_BOOSTER, BUY_LIVES, CREATE_GROUP };
struct TrackingCoinsData {
    std::string source;
    int freeCoins = 0, paidCoins = 0; // gained or spent by this
    int freeCoinsBalance = 0, paidCoinsBalance = 0;
    CoinsGainedReason coinsGainedReason = CoinsGainedReason::NONE;
    CoinsSpentReason coinsSpentReason = CoinsSpentReason::NONE;
    // The two kinds are kept apart in the record and added only here: 30 free and 20 paid coins
    // give 50.
    int coins() const { return freeCoins + paidCoins; }
    // The fields are passed by name as lvalues, so a J that takes references could fill them as
    // well as write them out. The names are part of the format. coins() is left out because it
    // follows from two of the fields.
    template <class J> void json(J& j) {
        j("source", source), j("freeCoins", freeCoins), j("paidCoins", paidCoins);
        j("freeCoinsBalance", freeCoinsBalance), j("paidCoinsBalance", paidCoinsBalance);
        j("coinsGainedReason", coinsGainedReason), j("coinsSpentReason", coinsSpentReason);
    }
};

class ITrackingSystem {
public:
    // Virtual, so that an implementation can be destroyed through a pointer to this interface.
    virtual ~ITrackingSystem() = default;
    virtual void Invoke(Tracking type, const TrackingParam& value) = 0;
    virtual bool isLevelStarted() const = 0;
    virtual void resetData() = 0;
};
