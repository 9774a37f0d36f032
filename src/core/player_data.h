// The player's profile, as it is saved and as the server keeps it. The services that keep it hand it out at each use: another
// profile may take its place at any time. What only newer games know stays in it, for the player's other device may have one.
#pragma once

#include "core/amount.h"
#include "core/player_boosters.h"
#include "engine/event.h"
#include "engine/json.h"

#include <algorithm>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class IConfigProvider;

class Coins : public Tracked { // neither amount is ever negative
public:
    Event<void(int newValue)> freeCoinsChanges, paidCoinsChanges;
    UnknownMembers unknownMembers;

    int freeCoins() const { return free; }
    int paidCoins() const { return paid; }
    void setFreeCoins(std::int64_t value) { freeCoinsChanges(free = amount(value)); }
    void setPaidCoins(std::int64_t value) { paidCoinsChanges(paid = amount(value)); }
    int getCurrency() const { return amount(std::int64_t{free} + paid); }

    template <class J> void json(J& j) { j("freeCoins", free), j("paidCoins", paid); }
    void wasRead(const JsonValue&) { free = amount(free), paid = amount(paid); }

private:
    static int amount(std::int64_t value) { return static_cast<int>(std::clamp<std::int64_t>(value, 0, INT32_MAX)); }
    int free = 0, paid = 0; // earned; from bought packs
};

class PlayerStarsManager { // won and not yet spent on rooms
public:
    Event<void(int newValue)> starsChanges;
    UnknownMembers unknownMembers;
    int stars() const { return count; }
    void AddStars(int addValue) { starsChanges(count += addValue); }
    void UseStars(int useValue) { AddStars(-useValue); } // the caller has checked that there are enough
    template <class J> void json(J& j) { j("stars", count, Amount{}); }

private:
    int count = 0;
};

struct LivesData { // Unix seconds
    int lives = 0;
    int timestamp = 0;                 // the next life is counted from here
    int unlimitedModeEndTimeStamp = 0; // 0: lives are limited
    UnknownMembers unknownMembers = {};
    template <class J> void json(J& j) {
        j("lives", lives, Amount{}), j("timestamp", timestamp), j("unlimitedModeEndTimeStamp", unlimitedModeEndTimeStamp);
    }
    void wasRead(const JsonValue&) {
        timestamp = std::max(timestamp, 0), unlimitedModeEndTimeStamp = std::max(unlimitedModeEndTimeStamp, 0);
    }
};

struct PlayerSettingsData {
    std::optional<std::string> language;
    bool rtba = false; // help that follows the player's record; the server switches it on
    UnknownMembers unknownMembers;
    template <class J> void json(J& j) { j("language", language), j("rtba", rtba); }
};

// Rooms

struct RoomAsset { // one piece of furniture
    std::string id;
    bool status = false; // it stands in the room
    UnknownMembers unknownMembers = {};
    template <class J> void json(J& j) { j("id", id), j("status", status); }
};
struct RoomAssetsData { // what one box brings
    std::string star;   // how many stars the room has had by then
    std::vector<RoomAsset> assets;
    UnknownMembers unknownMembers = {};
    template <class J> void json(J& j) { j("star", star), j("assets", assets); }
};
struct RoomData {
    std::string name;
    int number = 0;
    bool isOpen = false, isLocked = false, isAllAssetsOpen = false, isHaveSpareParts = false;
    int stars = 0; // spent on this room
    std::vector<RoomAssetsData> roomAssets = {};
    UnknownMembers unknownMembers = {};
    template <class J> void json(J& j) {
        j("name", name), j("number", number), j("isOpen", isOpen), j("isLocked", isLocked);
        j("isAllAssetsOpen", isAllAssetsOpen), j("isRoomHaveSpareParts", isHaveSpareParts);
        j("stars", stars), j("roomAssets", roomAssets);
    }
};
struct RoomsData {
    std::map<int, RoomData> roomsData; // by number
    UnknownMembers unknownMembers;
    void checkDefaultValue() { // the first room is there from the start
        if (roomsData.empty()) roomsData[1] = {.name = "1", .number = 1, .isOpen = true};
    }
    RoomData* getRoomDataByNumber(int roomNumber) {
        const auto found = roomsData.find(roomNumber);
        return found == roomsData.end() ? nullptr : &found->second;
    }
    int countFurniture() const; // what stands in all of them
    template <class J> void json(J& j) { j("rooms", roomsData); }
};

class PlayerData {
public:
    PlayerData() = default;
    explicit PlayerData(const IConfigProvider& configProvider); // with what a new player owns
    std::unique_ptr<PlayerData> createCopy() const;
    void setChestsToOpen(int count) { chestsToOpen = count > 0 ? std::optional(count) : std::nullopt; }
    std::vector<int> countBelongings() const; // whatever the player would miss; it changes when something changes hands

    int playerId = 0; // on the tracking server
    std::string name;
    int version = 1, sessionEndTime = 0, uploadDataTime = 0;
    int currentLevel = 1, levelVersion = 0;
    PlayerSettingsData settings;
    PlayerPreGameBoosters preGameBoosters;
    PlayerInGameBoosters inGameBoosters;
    LivesData livesData;
    Coins coins;
    PlayerStarsManager playerStarsManager;
    RoomsData roomsData;
    std::map<int, bool> levelRewardsHistory; // levels whose reward has been given
    std::optional<int> chestsToOpen;         // of the level just won, until their gifts have been seen
    std::optional<int> questToClaim;         // whose gift the server was asked for, until it is given
    UnknownMembers unknownMembers;

    template <class J> void json(J& j) {
        j("playerId", playerId), j("name", name), j("version", version);
        j("sessionEndTime", sessionEndTime), j("uploadDataTime", uploadDataTime);
        j("currentLevel", currentLevel), j("levelVersion", levelVersion), j("settings", settings);
        j("PreGameBoosters", preGameBoosters), j("InGameBoosters", inGameBoosters);
        j("LivesData", livesData), j("Coins", coins), j("PlayerStarsManager", playerStarsManager);
        j("PlayerRoomProgress", roomsData), j("LevelRewardsHistory", levelRewardsHistory);
        j("ChestsToOpen", chestsToOpen, OMIT_EMPTY), j("QuestToClaim", questToClaim, OMIT_EMPTY);
    }
    void wasRead(const JsonValue& from); // profiles of old keep hammers apart
};
std::string shownName(std::string_view name);            // of who has none: "Player"
std::string findMissingMember(const JsonValue& profile); // of those that every profile has held since the first; empty: none
