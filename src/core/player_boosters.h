// The boosters that the player owns, one collection for those chosen before a level and one for those used inside it.
#pragma once

#include "core/amount.h"
#include "core/types.h"
#include "engine/event.h"
#include "engine/json.h"
#include "engine/names.h"

#include <vector>

struct InitialInventoryConfig;

struct PlayerBoosterStock { // of one type
    int count = 0;
    bool isEnabled = false; // switched on for use; never saved
    UnknownMembers unknownMembers = {};
    bool changeState(bool newState) { return isEnabled = newState && count > 0; }
};

struct StoredBooster {
    int type = -1, count = 0;
    UnknownMembers unknownMembers = {};
    template <class J> void json(J& j) { j("type", type), j("count", count, Amount{}); }
};

// Boosters that came with bought packs are kept apart from the free ones, which are used first.
template <class Type> class PlayerBaseBoosters {
public:
    static inline Event<void(Type type, int overallCount)> boosterCountChanged; // in the profile that is played with
    Event<void(Type type, bool isOn)> onChangedBoosterState;                    // asked for, whether or not there is one
    UnknownMembers unknownMembers;

    int getCount(Type type, bool needFree) const;
    int getOverallCountByType(Type type) const { return getCount(type, true) + getCount(type, false); }
    void setCount(Type type, int count); // of the free ones
    void addBoostersByType(Type type, int countToAdd, bool needFreeBoosters);
    void addInitialInventory(const InitialInventoryConfig& inventory);

    bool isEnabled(Type type) const;
    bool changeBoosterState(Type type, bool state); // false: it is off now
    void boosterWasUsed(Type type);

    int getPriceByType(Type type) const;
    int getAddAmmountByType(Type type) const; // what one purchase gives
    bool tryToBuy(Type type);
    static std::string_view getBoosterEventName(Type type);

    void signOnActions() { isSigned = true; } // from now on changes are told

    template <class J> void json(J& j) {
        j("freeBoosters", freeBoosters, StocksForm{});
        j("paidBoosters", paidBoosters, StocksForm{});
    }
    void wasRead(const JsonValue& from); // profiles of old have one list only

private:
    struct Stocks : std::array<PlayerBoosterStock, VALUES<Type>.size()> { // by type
        std::vector<StoredBooster> ofNewerGames;                          // types that only they know
    };
    struct StocksForm { // [{"type":0,"count":3}, ...]
        static void read(const JsonValue& from, Stocks& into);
        static void write(JsonWriter& to, const Stocks& stocks);
    };
    void setCount(Stocks& stocks, Type type, std::int64_t count);

    Stocks freeBoosters, paidBoosters;
    bool isSigned = false;
};

class PlayerInGameBoosters : public PlayerBaseBoosters<InGameBoosterTypes> {};
class PlayerPreGameBoosters : public PlayerBaseBoosters<PreGameBoosterTypes> {};
