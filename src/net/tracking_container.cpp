/*
 * Keeps the running totals behind the tracking events. onChangeValueEventHandler() sorts each
 * moment of play into the level, session, purchase, rating or coins data, while update() adds the
 * passing time. The level's working values are copied into its record in complexData when the
 * level is interrupted or finished. LEVEL_LOAD has to come before a level's other moments, since
 * they apply to currentLevel.
 */
#include "net/tracking_container.h"
#include "board/engine/level_exit_tracking_data.h"
#include "core/booster_rules.h"
#include "core/product.h"
#include "core/session.h"
#include "core/time_utils.h"
#include "engine/services.h"

// The level

void TrackingLevelData::loadLevel(int level) {
    // Set first, because getCurrentLevelData() below picks the record by it.
    currentLevel = level;
    // Drops what an earlier visit left, so the next line makes a record with default values; that
    // call is made for this effect alone.
    complexData.erase(level);
    getCurrentLevelData();
    boosters = {}; // else those chosen for a level that was left before its first move count as used here
    suspendedDuringPlaying = false;
}

// Boosters chosen before the level stay: they were counted before its first move.
void TrackingLevelData::startLevel() {
    // update() adds time whether or not the level has started, so this reset takes out the time
    // between loading and the first move.
    playTime = target1Percentage = target2Percentage = 0;
    levelStarted = true;
    noMovesLeft = false;
    inGameBoosters = {};
    setMovesBooster(0);
}

void TrackingLevelData::finishLevel(const LevelExitTrackingData& end) {
    updateLevelData(end.countOfMoves);
    updatelevelAlgorithmBonusesData(end.bonusesData);
    // Cleared last. Whoever needs to know if an attempt was running has to ask before calling
    // finishLevel(), as LEVEL_EXIT does.
    levelStarted = suspendedDuringPlaying = false;
}

TrackingComplexLevelData& TrackingLevelData::getCurrentLevelData() {
    // Without a level, callers still get something to write to: a spare record, blanked at each
    // call and kept out of complexData.
    if (currentLevel <= 0) return ofNoLevel = {};
    // Creates the record if it is missing, which is why the index is written each time.
    TrackingComplexLevelData& level = complexData[currentLevel];
    level.index = currentLevel;
    return level;
}

// The working value and the record are set together here and in the next two methods, so the
// record is current before the level ends.
void TrackingLevelData::setCountOfMoves(int count) { getCurrentLevelData().countOfMoves = countOfMoves = count; }
void TrackingLevelData::setMovesBooster(int count) { getCurrentLevelData().totalMovesBooster = movesBooster = count; }
void TrackingLevelData::addDebugPanelUse() { getCurrentLevelData().usedDebugPanelCount = ++usedDebugPanelCount; }

void TrackingLevelData::countBooster(Tracking use) {
    // A booster chosen before the level is marked with 1 however often it is reported; one used in
    // the level is counted up. A use that matches no rule changes nothing.
    for (const auto type : VALUES<PreGameBoosterTypes>)
        if (rulesOf(type).use == use) boosters[static_cast<std::size_t>(type)] = 1;
    for (const auto type : VALUES<InGameBoosterTypes>)
        if (rulesOf(type).use == use) ++inGameBoosters[static_cast<std::size_t>(type)];
}

void TrackingLevelData::updateLevelData(int moves) {
    TrackingComplexLevelData& level = getCurrentLevelData();
    level.playTime = playTime;
    level.levelVersion = currentLevelVersion;
    level.totalMovesLeft = movesLeft = moves;
    level.totalBoosters = boosters;
    level.inGameBoosters = inGameBoosters;
    for (std::size_t i = 0; i < targets.size(); ++i) level.totalTargets[i] += targets[i];
    level.target1Percentage = target1Percentage;
    level.target2Percentage = target2Percentage;
    level.noMovesLeft = noMovesLeft;
    level.movesLimit = movesLimit;
    // If there is no collected data, the record keeps the field statistics it had.
    if (const auto counted = service<IPlayerFieldBehaviourManager>().collectedData()) level.fieldStatsData = *counted;
}

// The casts cut off any fraction: 12.9 becomes 12.
void TrackingLevelData::updatelevelAlgorithmBonusesData(const GFF_RTBA_BonusData& bonuses) {
    TrackingComplexLevelData& level = getCurrentLevelData();
    level.addMovesOnPreFailAlgorithmBonus = static_cast<int>(bonuses.movesBonus);
    level.winInRowAlgorithmBonus = static_cast<int>(bonuses.winPenalty);
    level.looseInRowAlgorithmBonus = static_cast<int>(bonuses.looseBonus);
    level.dateAlgorithmBonus = static_cast<int>(bonuses.dateBonus);
    level.overallAlgorithmBonusPercents = static_cast<int>(bonuses.fullBonus);
}

// The session

void TrackingSession::initialize() {
    // The new value is built in full before it is assigned, so the old level and sessionId can
    // still be read: session 7 becomes 8. Fields not named here return to their defaults. Start
    // and end are equal, so hasSession() is false until updateEndTime() finds at least two seconds
    // gone.
    const std::int64_t now = engine().clock.unixTime();
    *this = {.start = now,
             .end = now,
             .maxLevelPerSession = maxLevelPerSession,
             .levelVersion = levelVersion,
             .sessionId = sessionId + 1,
             .lives = GameSession::Instance()->GetLives()};
    engine().log.info("Session start");
}

void TrackingSession::updateEndTime() { end = engine().clock.unixTime(); }

void TrackingIAPData::set(const ProductData& product) {
    timestamp = product.transactionTimestamp;
    productId = product.productId, transactionId = product.transactionId, isoCurrencyCode = product.isoCurrencyCode;
    amount = static_cast<float>(static_cast<double>(product.amount));
}

// All together

void TrackingContainer::initialize(std::string deviceId) {
    deviceInfo.initialize(std::move(deviceId));
    session.initialize();
}

void TrackingContainer::update(float seconds) {
    levelData.playTime += seconds;
    session.duration += seconds;
}

// The type decides what the value must hold; a sender has to pass exactly what the matching As<>()
// asks for.
void TrackingContainer::onChangeValueEventHandler(Tracking type, const TrackingParam& value) {
    switch (type) {
    case Tracking::LEVEL_LOAD:
        levelData.loadLevel(value.As<int>());
        // Reads the level that loadLevel() has just set, so the order matters.
        session.maxLevelPerSession = levelData.currentLevel;
        break;
    case Tracking::LEVEL_VERSION_CHANGED: session.levelVersion = levelData.currentLevelVersion = value.As<int>(); break;
    case Tracking::LEVEL_MOVES_PARSED: levelData.movesLimit = value.As<int>(); break;
    case Tracking::TOTAL_MOVES_COUNT: levelData.setCountOfMoves(value.As<int>()); break;

    case Tracking::LEVEL_START:
        levelData.startLevel();
        ++session.attemptsPerSession;
        session.lives = GameSession::Instance()->GetLives();
        break;
    case Tracking::LEVEL_COMPLETE:
        levelData.finishLevel(value.As<LevelExitTrackingData>());
        ++session.levelsCompleted;
        // Wins are taken off the lives lost, so this can fall below zero: two lives lost and three
        // levels won give -1.
        --session.livesSpent;
        break;
    case Tracking::LEVEL_FAIL: levelData.finishLevel(value.As<LevelExitTrackingData>()); break;
    case Tracking::LEVEL_EXIT:
        // Asked before finishLevel() clears the flag. A level left before its first move isn't
        // counted as an exit.
        if (levelData.levelStarted) ++session.levelsExit;
        levelData.finishLevel(value.As<LevelExitTrackingData>());
        break;
    case Tracking::LEVEL_INTERRUPED: levelData.interruptLevel(value.As<int>()); break;
    case Tracking::LEVEL_FUN_SELECTED: rateData = {levelData.currentLevel, levelData.currentLevelVersion, value.As<int>()}; break;

    // The value replaces the old one and isn't added to it, so the sender passes the sum so far.
    case Tracking::TARGET_INCREASE_1: levelData.targets[0] = value.As<int>(); break;
    case Tracking::TARGET_INCREASE_2: levelData.targets[1] = value.As<int>(); break;
    case Tracking::TARGET_1_PERCENTAGE_CHANGED: levelData.target1Percentage = value.As<float>(); break;
    case Tracking::TARGET_2_PERCENTAGE_CHANGED: levelData.target2Percentage = value.As<float>(); break;
    case Tracking::NO_MOVES_LEFT: levelData.noMovesLeft = true; break;

    case Tracking::MOVES_BOOSTER: levelData.addMovesBooster(); break;
    case Tracking::USE_DEBUG_PANEL: levelData.addDebugPanelUse(); break;

    // Counts the loss, then goes on to refresh the lives like the other two. They are read from
    // the game session, not from the value, so the session must be up to date before this is sent.
    case Tracking::LOST_LIFE: ++session.livesSpent; [[fallthrough]];
    case Tracking::BUY_LIFES:
    case Tracking::RETURN_LIFE: session.lives = userData.lives = GameSession::Instance()->GetLives(); break;
    case Tracking::ADD_STAR: session.stars = userData.stars = GameSession::Instance()->GetStars(); break;
    case Tracking::COINS_SPENT:
    case Tracking::COINS_GAINED: coinsData = value.As<TrackingCoinsData>(); break;
    case Tracking::PURCHASE_COMPLETED: iapData.set(value.As<ProductData>()); break;
    // Types without a case of their own end here; those that are no booster's use pass through
    // without effect.
    default: levelData.countBooster(type);
    }
}
