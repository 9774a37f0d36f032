// What the moments of play add up to: the level being played, the running session, the latest coins, purchase and rating.
// All of it is saved; the events for the tracking server are made from it.
#pragma once

#include "core/amount.h"
#include "core/player_field_behaviour.h"
#include "core/tracking.h"
#include "core/types.h"
#include "engine/names.h"
#include "net/tracking_device_info.h"

#include <array>
#include <cstdint>
#include <map>
#include <string>

struct GFF_RTBA_BonusData;
struct LevelExitTrackingData;
struct ProductData;

template <class Booster> using Uses = std::array<int, VALUES<Booster>.size()>; // by type

struct TrackingComplexLevelData {    // one level's record, from which its event is made
    int index = 0, levelVersion = 0; // the level
    int countOfMoves = 0, movesLimit = 0;
    float playTime = 0; // seconds
    Uses<PreGameBoosterTypes> totalBoosters{};
    Uses<InGameBoosterTypes> inGameBoosters{};
    std::array<int, 2> totalTargets{};
    bool noMovesLeft = false;
    int totalMovesLeft = 0, totalMovesBooster = 0, usedDebugPanelCount = 0;
    float target1Percentage = 0, target2Percentage = 0;
    // The game's help, in per cent
    int overallAlgorithmBonusPercents = 0, dateAlgorithmBonus = 0, looseInRowAlgorithmBonus = 0, winInRowAlgorithmBonus = 0,
        addMovesOnPreFailAlgorithmBonus = 0;
    PlayerFieldBehaviourData fieldStatsData;

    template <class J> void json(J& j) {
        j("countOfMoves", countOfMoves), j("playTime", playTime), j("totalBoosters", totalBoosters);
        j("totalTargets", totalTargets), j("totalMovesLeft", totalMovesLeft), j("totalMovesBooster", totalMovesBooster);
        describe(j);
    }
    template <class J> void describe(J& j) { // what its event holds too
        j("index", index), j("levelVersion", levelVersion), j("movesLimit", movesLimit), j("inGameBoosters", inGameBoosters);
        j("usedDebugPanelCount", usedDebugPanelCount), j("noMovesLeft", noMovesLeft);
        j("target1Percentage", target1Percentage), j("target2Percentage", target2Percentage);
        j("overallAlgorithmBonusPercents", overallAlgorithmBonusPercents), j("dateAlgorithmBonus", dateAlgorithmBonus);
        j("looseInRowAlgorithmBonus", looseInRowAlgorithmBonus), j("winInRowAlgorithmBonus", winInRowAlgorithmBonus);
        j("addMovesOnPreFailAlgorithmBonus", addMovesOnPreFailAlgorithmBonus), j("fieldStatsData", fieldStatsData);
    }
};

class TrackingLevelData {
public:
    bool suspendedDuringPlaying = false; // the app was left in the middle of the level
    bool levelStarted = false;           // the player has moved, and the attempt hasn't ended
    int currentLevel = 0, currentLevelVersion = 0;
    float playTime = 0;
    bool noMovesLeft = false;
    int movesLimit = 0;                                  // as the level's file has it
    std::map<int, TrackingComplexLevelData> complexData; // by level
    Uses<PreGameBoosterTypes> boosters{};                // of the attempt: chosen or not
    Uses<InGameBoosterTypes> inGameBoosters{};           // and how often
    std::array<int, 2> targets{};                        // what the goals have come to
    float target1Percentage = 0, target2Percentage = 0;

    void loadLevel(int level);
    void startLevel();
    void interruptLevel(int movesLeft) { updateLevelData(movesLeft); }
    void finishLevel(const LevelExitTrackingData& end);
    void setCountOfMoves(int count);
    void addMovesBooster() { setMovesBooster(movesBooster + 1); }
    void countBooster(Tracking use);
    void addDebugPanelUse();

    template <class J> void json(J& j) {
        j("suspendedDuringPlaying", suspendedDuringPlaying), j("currentLevel", currentLevel);
        j("currentLevelVersion", currentLevelVersion), j("playTime", playTime), j("levelStarted", levelStarted);
        j("noMovesLeft", noMovesLeft), j("movesLimit", movesLimit), j("complexData", complexData), j("boosters", boosters);
        j("inGameBoosters", inGameBoosters), j("targets", targets), j("CountOfMoves", countOfMoves), j("MovesLeft", movesLeft);
        j("MovesBooster", movesBooster, Amount{}), j("UsedDebugPanelCount", usedDebugPanelCount, Amount{});
        j("target1Percentage", target1Percentage), j("target2Percentage", target2Percentage);
    }

private:
    // A retry isn't loaded anew, so the record that the last attempt's event took along is made again here.
    TrackingComplexLevelData& getCurrentLevelData();
    void setMovesBooster(int count);
    void updateLevelData(int movesLeft);
    void updatelevelAlgorithmBonusesData(const GFF_RTBA_BonusData& bonuses);

    int countOfMoves = 0, movesLeft = 0, movesBooster = 0, usedDebugPanelCount = 0;
    TrackingComplexLevelData ofNoLevel;
};

struct TrackingSession {             // number 0: there was none yet
    std::int64_t start = 0, end = 0; // Unix time
    float duration = 0;
    int livesSpent = 0;                           // less the levels won
    int maxLevelPerSession = 0, levelVersion = 0; // the level loaded last
    int attemptsPerSession = 0, levelsCompleted = 0, levelsExit = 0;
    int coinsSpent = 0; // nobody counts it
    int sessionId = 0, lives = 0, stars = 0;

    void initialize(); // the next one begins
    void updateEndTime();
    bool hasSession() const { return end - start > 1; }

    template <class J> void json(J& j) {
        j("start", start), j("end", end), j("duration", duration), j("sessionId", sessionId, Amount{});
        j("stars", stars);
        describe(j);
    }
    template <class J> void describe(J& j) { // what its event holds too
        j("livesSpent", livesSpent), j("lives", lives), j("maxLevelPerSession", maxLevelPerSession);
        j("levelVersion", levelVersion), j("attemptsPerSession", attemptsPerSession), j("levelsCompleted", levelsCompleted);
        j("coinsSpent", coinsSpent), j("levelsExit", levelsExit);
    }
};

struct TrackingUserData {
    int lives = 0, stars = 0;
    template <class J> void json(J& j) { j("lives", lives), j("stars", stars); }
};
struct TrackingIAPData { // a purchase
    int timestamp = 0;
    std::string productId, transactionId, isoCurrencyCode;
    float amount = 0;
    void set(const ProductData& product);
    template <class J> void json(J& j) {
        j("timestamp", timestamp), j("productId", productId), j("transactionId", transactionId);
        j("isoCurrencyCode", isoCurrencyCode), j("amount", amount);
    }
};
struct RateData { // how much fun a level was
    int level = 0, levelVersion = 0, funLevel = 0;
    template <class J> void json(J& j) { j("level", level), j("levelVersion", levelVersion), j("funLevel", funLevel); }
};

struct TrackingContainer {
    TrackingLevelData levelData;
    TrackingUserData userData;
    TrackingIAPData iapData;
    RateData rateData;
    TrackingCoinsData coinsData;
    TrackingDeviceInfo deviceInfo;
    TrackingSession session;

    void initialize(std::string deviceId);
    void update(float seconds);
    void onChangeValueEventHandler(Tracking type, const TrackingParam& value);

    template <class J> void json(J& j) {
        j("levelData", levelData), j("userData", userData), j("iapData", iapData), j("rateData", rateData);
        j("coinsData", coinsData), j("deviceInfo", deviceInfo), j("session", session);
    }
};
