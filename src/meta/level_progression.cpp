/*
 * Keeps the current level either in the player's profile or in the preferences. The steps to the
 * next and previous level are shared: they work out the number, take its version from the metadata
 * and store both through the setCurrentLevel() of the class in use.
 */
#include "meta/level_progression.h"
#include "core/application_constants.h"
#include "core/player_data.h"
#include "engine/services.h"

void StoredLevelProgression::gotoPreviousLevel() {
    // Level 1 is the lowest, so from there nothing is stored.
    if (const int level = getCurrentLevel(); level > 1) gotoLevel(level - 1);
}

int LevelProgression::getCurrentLevel() const {
    const PlayerData* player = persistenceManager.player();
    // Before a profile exists the player counts as being at level 1.
    return player ? player->currentLevel : 1;
}

LevelID LevelProgression::getCurrentLevelId() const {
    const int id = getCurrentLevel();
    // The version comes from the metadata, not from the levelVersion in the profile.
    return {id, metadata.getMaxLevelVersion(id)};
}

void LevelProgression::setCurrentLevel(int levelId, int version) {
    // Unlike reading, storing needs a profile to be there.
    PlayerData& player = *persistenceManager.player();
    player.currentLevel = levelId;
    player.levelVersion = version;
}

namespace {
const std::string OPEN_LEVEL(ApplicationConstants::OPEN_LEVEL_PREFS_KEY);
const std::string OPEN_LEVEL_VERSION(ApplicationConstants::OPEN_LEVEL_VERSION_PREFS_KEY);
}

LevelID EditorLevelProgression::getCurrentLevelId() const {
    Preferences& preferences = engine().preferences;
    return {preferences.number(OPEN_LEVEL).value_or(1), preferences.number(OPEN_LEVEL_VERSION).value_or(0)};
}

void EditorLevelProgression::setCurrentLevel(int levelId, int version) {
    engine().preferences.set(OPEN_LEVEL, levelId);
    engine().preferences.set(OPEN_LEVEL_VERSION, version);
    engine().preferences.save();
}

void EditorLevelProgression::gotoNextLevel() {
    // At the last level the call leaves the preferences as they are.
    if (getCurrentLevel() < getMaxLevel().id) StoredLevelProgression::gotoNextLevel();
}
