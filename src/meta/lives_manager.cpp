#include "meta/lives_manager.h"
#include "board/i_level_controller.h"
#include "core/application_constants.h"
#include "core/player_data.h"
#include "core/session.h"
#include "core/time_utils.h"
#include "engine/services.h"

namespace {
constexpr int MAX_LIVES = 5;
const std::string LEFT_IN_LEVEL = "applicationMinimizedAtGameScene"; // 1: the app was left while a level was played
const std::string LEFT_AT = "applicationMinimizedAt";                // Unix time

bool isLevelBeingPlayed() { // after the first move, and not yet won, lost or left
    IServiceLocator* locator = GameSession::isRunning() ? GameSession::getServiceLocator() : nullptr;
    return locator && locator->hasService<ILevelController>() && service<ILevelController>().isPlayerDidFirstMove &&
           GameSession::Instance()->isLevelStarted();
}
}

LivesManager::LivesManager(IPlayerPersistenceManager& persistenceManager, int secondsToRegenerateLife,
                           IApplicationActions& applicationActions, const ISceneDataManager& sceneDataManager)
    : persistenceManager(persistenceManager),
      sceneDataManager(sceneDataManager),
      secondsToRegenerateLife(secondsToRegenerateLife) {
    applicationActions.onUpdate.add(this, &LivesManager::update);
    applicationActions.onPause.add(this, &LivesManager::onApplicatoinPause);
    applicationActions.onResume.add(this, &LivesManager::onBecameActive);
}

LivesData& LivesManager::data() const { return persistenceManager.player()->livesData; }

// The count

int LivesManager::getLives() const { return data().lives; }
bool LivesManager::hasMaxLives() const { return getLives() >= MAX_LIVES; }

void LivesManager::removeLife() {
    if (data().unlimitedModeEndTimeStamp > 0 || getLives() <= 0) return;
    amountOfLivesBeforeLost = data().lives--;
    if (regenerateLivesTimer == 0) data().timestamp = TimeUtils::getUnixTimestamp(); // nothing was being counted yet
}

void LivesManager::addLife() {
    if (amountOfLivesBeforeLost > MAX_LIVES) // who held more gets back what was lost
        data().lives = amountOfLivesBeforeLost;
    else if (!hasMaxLives())
        ++data().lives;
    if (hasMaxLives()) dropRegenerateLivesTimer(); // else the next one lost would soon be back
}

void LivesManager::setLivesToMax() {
    data().lives = std::max(getLives(), MAX_LIVES);
    dropRegenerateLivesTimer();
}

void LivesManager::setDefaultValues() {
    data().lives = MAX_LIVES;
    data().timestamp = TimeUtils::getUnixTimestamp();
    onLivesChanged(MAX_LIVES);
}

// Unlimited lives

void LivesManager::setUnlimitedLives(int minutes) {
    const std::int64_t end = TimeUtils::getUnixTimestamp() + std::int64_t{minutes} * ApplicationConstants::SECONDS_IN_MINUTE;
    int& latest = data().unlimitedModeEndTimeStamp;
    latest = static_cast<int>(std::clamp<std::int64_t>(end, latest, INT32_MAX));
    setLivesToMax();
    onUnlimitedModeChanged(true);
}

int LivesManager::getUnlimitedLivesSeconds() const { return data().unlimitedModeEndTimeStamp - TimeUtils::getUnixTimestamp(); }

void LivesManager::endUnlimitedLives() {
    data().unlimitedModeEndTimeStamp = 0;
    onUnlimitedModeChanged(false);
}

// The countdown

void LivesManager::dropRegenerateLivesTimer() {
    data().timestamp = TimeUtils::getUnixTimestamp();
    regenerateLivesTimer = 0;
}

int LivesManager::getSecondsToNewLife() const { return secondsToRegenerateLife - static_cast<int>(regenerateLivesTimer); }

void LivesManager::update(float dt) {
    if (!isStarted) return;
    if (!hasMaxLives()) {
        regenerateLivesTimer += dt;
        if (regenerateLivesTimer >= secondsToRegenerateLife) {
            addLife();
            dropRegenerateLivesTimer();
        }
    }
    if (getLives() != previousNumberOfLives) onLivesChanged(previousNumberOfLives = getLives());
    if (data().unlimitedModeEndTimeStamp > 0 && getUnlimitedLivesSeconds() <= 0) endUnlimitedLives();
}

// Time away

void LivesManager::start() {
    isStarted = true;
    onBecameActive();
    previousNumberOfLives = getLives();
}

void LivesManager::onBecameActive() {
    if (!isStarted) return;
    checkPreviousGameExit();
    calculateDataChangeAtDowntime();
}

void LivesManager::calculateDataChangeAtDowntime() {
    if (data().unlimitedModeEndTimeStamp > 0 && getUnlimitedLivesSeconds() < 0) endUnlimitedLives();
    calculateRegeneratedLives(TimeUtils::getUnixTimestamp());
}

void LivesManager::calculateRegeneratedLives(std::int64_t now) {
    const std::int64_t elapsed = now - data().timestamp; // below 0 when the clock was set back
    const int missing = std::max(MAX_LIVES - getLives(), 0);
    const int regenerated = static_cast<int>(std::clamp<std::int64_t>(elapsed / secondsToRegenerateLife, 0, missing));
    const std::int64_t counted = elapsed % secondsToRegenerateLife;
    regenerateLivesTimer = static_cast<double>(counted);
    data().lives += regenerated;
    data().timestamp += regenerated * secondsToRegenerateLife;           // the rest stays counted
    if (elapsed < 0) data().timestamp = static_cast<int>(now - counted); // or none would come back until the old time is reached
    if (hasMaxLives()) dropRegenerateLivesTimer();
}

// A level that was left with the whole app costs a life, unless the player returns to it.

void LivesManager::onApplicatoinPause() {
    if (sceneDataManager.currentScene != Scenes::GameScene || !isLevelBeingPlayed()) return;
    engine().preferences.set(LEFT_IN_LEVEL, 1);
    engine().preferences.set(LEFT_AT, TimeUtils::getUnixTimestamp());
    engine().preferences.save();
}

void LivesManager::checkPreviousGameExit() {
    if (engine().preferences.number(LEFT_IN_LEVEL) != 1) return;
    engine().preferences.set(LEFT_IN_LEVEL, 0);
    engine().preferences.save();
    if (sceneDataManager.currentScene == Scenes::GameScene) return;

    // It was lost when the app was left, so the time away counts as after any other loss.
    const int leftAt = engine().preferences.number(LEFT_AT).value_or(TimeUtils::getUnixTimestamp());
    const int countedSince = hasMaxLives() ? leftAt : data().timestamp;
    GameSession::Instance()->lostLive();
    data().timestamp = countedSince;
    persistenceManager.save(); // the mark is gone, so another kill would bring the life back
}
