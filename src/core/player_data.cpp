/*
 * Builds a new player's profile, copies it, counts what it holds and brings profiles of an older
 * form up to date. findMissingMember() looks at the raw JSON and accepts the old hammer entry,
 * which wasRead() then turns into ordinary free boosters.
 */
#include "core/player_data.h"
#include "core/app_services.h"
#include "core/economy_config.h"
#include "engine/text.h"

PlayerData::PlayerData(const IConfigProvider& configProvider) {
    // Without the document the profile keeps its default values.
    if (!configProvider.hasConfig(InitialInventoryConfig::NAME)) return;
    const auto inventory = configProvider.getConfig<InitialInventoryConfig>();
    coins.setFreeCoins(inventory->coins);
    preGameBoosters.addInitialInventory(*inventory);
    inGameBoosters.addInitialInventory(*inventory);
}

// Goes through the saved form, so what isn't saved stays behind: boosters are switched off in the
// copy, and its booster counts change without telling anyone until it is signed on.
std::unique_ptr<PlayerData> PlayerData::createCopy() const {
    auto copy = std::make_unique<PlayerData>();
    readJson(writeJson(*this), *copy);
    return copy;
}

// The order is fixed: eight single numbers, then free and paid counts for each booster type, then
// the rooms. The length grows with the rooms and their boxes. A missing chest count looks like 0.
std::vector<int> PlayerData::countBelongings() const {
    std::vector<int> all{currentLevel,
                         coins.freeCoins(),
                         coins.paidCoins(),
                         playerStarsManager.stars(),
                         livesData.lives,
                         livesData.unlimitedModeEndTimeStamp,
                         static_cast<int>(levelRewardsHistory.size()),
                         chestsToOpen.value_or(0)};
    const auto count = [&]<class Type>(const PlayerBaseBoosters<Type>& boosters) {
        for (const Type type : VALUES<Type>)
            for (const bool isFree : {true, false}) all.push_back(boosters.getCount(type, isFree));
    };
    count(preGameBoosters), count(inGameBoosters);
    for (const auto& [number, room] : roomsData.roomsData) {
        // Each room starts with its number, open or not as 1 or 0, and its stars; one count of the
        // assets with status set follows for each box.
        all.insert(all.end(), {number, room.isOpen, room.stars});
        for (const RoomAssetsData& box : room.roomAssets)
            all.push_back(static_cast<int>(std::ranges::count(box.assets, true, &RoomAsset::status)));
    }
    return all;
}

void PlayerData::wasRead(const JsonValue& from) {
    // A stored level of 0 or less becomes 1.
    currentLevel = std::clamp(currentLevel, 1, Amount::MOST);
    const auto old = from.find("HammerBooster");
    const auto count = old ? old->find("count") : std::nullopt;
    // Added to the hammers already read: 2 there and an old count of 3 make 5. A negative old
    // count adds nothing.
    if (count) inGameBoosters.addBoostersByType(InGameBoosterTypes::HAMMER, std::max(count->as<int>(), 0), true);
    unknownMembers.erase("HammerBooster"); // or it would be added at every start
}

// Counts the assets with status set, as countBelongings() does, but in one sum over all rooms.
int RoomsData::countFurniture() const {
    std::ptrdiff_t count = 0;
    for (const auto& [number, room] : roomsData)
        for (const RoomAssetsData& box : room.roomAssets) count += std::ranges::count(box.assets, true, &RoomAsset::status);
    return static_cast<int>(count);
}

// A name that is empty or only spaces becomes Player; others are kept as they are, with their
// outer spaces.
std::string shownName(std::string_view name) {
    return std::string(name.find_first_not_of(' ') == std::string_view::npos ? "Player" : name);
}

// Names the first missing member only, and returns an empty text when nothing is missing. A member
// without a value counts as missing.
std::string findMissingMember(const JsonValue& profile) {
    const auto has = [&](std::string_view name) {
        const auto member = profile.find(name);
        return member && member->kind() != JsonKind::NONE;
    };
    for (const std::string_view name : {"currentLevel", "LivesData", "Coins", "PreGameBoosters", "InGameBoosters"})
        if (!has(name) && !(name == "InGameBoosters" && has("HammerBooster"))) // of old there were hammers alone
            return concat(name, " is missing");
    return {};
}
