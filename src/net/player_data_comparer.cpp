/*
 * Decides whether two profiles hold the same progress by comparing level, name, coins, boosters
 * and rooms. Rooms are first reduced to the parts that matter, so that differences in how they are
 * stored don't count.
 */
#include "net/player_data_comparer.h"
#include "core/player_data.h"

#include <set>

namespace {

template <class Type> bool haveSameBoosters(const PlayerBaseBoosters<Type>& one, const PlayerBaseBoosters<Type>& other) {
    // Free and paid ones are compared separately: two free and one paid differ from one free and
    // two paid, though both make three.
    for (const Type type : VALUES<Type>)
        for (const bool areFree : {true, false})
            if (one.getCount(type, areFree) != other.getCount(type, areFree)) return false;
    return true;
}

struct RoomProgress {
    int stars = 0;
    // A set, so neither the order of the assets nor the box they lie in makes a difference.
    std::set<std::string> furniture;
    bool operator==(const RoomProgress&) const = default;
};
std::map<int, RoomProgress> roomProgress(const RoomsData& rooms) {
    std::map<int, RoomProgress> progress;
    for (const auto& [number, room] : rooms.roomsData) {
        RoomProgress found{.stars = room.stars, .furniture = {}};
        for (const RoomAssetsData& box : room.roomAssets)
            for (const RoomAsset& asset : box.assets)
                if (asset.status) found.furniture.insert(asset.id);
        // A profile that lists room 2 with no stars and no furniture thus equals one that lacks
        // room 2.
        if (found != RoomProgress{}) progress[number] = std::move(found); // one that was never touched may be missing
    }
    return progress;
}

}

bool PlayerDataComparer::compare(const PlayerData* playerData1, const PlayerData* playerData2) {
    // Two absent profiles don't count as equal either.
    if (!playerData1 || !playerData2) return false;
    const PlayerData &one = *playerData1, &other = *playerData2;
    return one.currentLevel == other.currentLevel && one.name == other.name && one.coins.freeCoins() == other.coins.freeCoins() &&
           one.coins.paidCoins() == other.coins.paidCoins() && haveSameBoosters(one.preGameBoosters, other.preGameBoosters) &&
           haveSameBoosters(one.inGameBoosters, other.inGameBoosters) &&
           roomProgress(one.roomsData) == roomProgress(other.roomsData);
}
