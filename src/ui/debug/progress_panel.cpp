/*
 * Changes the player's saved progress and jumps between levels. MapDebugPanel gives stars and
 * coins at once, but a reset goes through a question: ask stores what is to be dropped and opens
 * the confirm panel, whose answer event comes back to onAnswer. LevelChooser keeps the last valid
 * input and uses it only when GoToLevel is called. Jumps set the current level first and load the
 * game scene afterwards.
 */
#include "ui/debug/progress_panel.h"

#include "board/model/level_storage.h"
#include "core/app_services.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "ui/lobby/level_steps_popup.h"

#include <algorithm>

namespace {

constexpr int STARS = 10, COINS = 1000;
constexpr int NOT_SHOWN_YET = -10;

// Requires that the persistence manager already holds a player.
PlayerData& player() { return *service<IPlayerPersistenceManager>().player(); }

// Without a version, the highest one known for that level is taken.
void goTo(int levelId, std::optional<int> version = {}) {
    service<ILevelProgression>().setCurrentLevel(
        levelId, version ? *version : service<ILevelPersistenceMetadata>().getMaxLevelVersion(levelId));
}

// Player data and tracking are reset before level 1 is set as current, so the level is chosen on
// top of the fresh data.
void beginAnew() {
    engine().preferences.set(LevelStepsPopup::SHOW_ANIM_PREFS_KEY, NOT_SHOWN_YET);
    service<IPlayerPersistenceManager>().setInitialData();
    GameSession::Instance()->resetTrackingData();
    goTo(1);
}

}

// Asking first

void ConfirmDebugPanel::describe(Description<ConfirmDebugPanel>& d) {
    d.operations<&ConfirmDebugPanel::onYesClicked, &ConfirmDebugPanel::onNoClicked>();
}

void ConfirmDebugPanel::close(bool isYes) {
    // Listeners hear the answer while this panel is still open; it closes afterwards.
    answer(isYes);
    onBackClicked();
}

// The player's things

void MapDebugPanel::describe(Description<MapDebugPanel>& d) {
    using P = MapDebugPanel;
    d.is<DeveloperPanel>()
        .fields<&P::confirmPanel, &P::staysInScene>()
        .operations<&P::addStars, &P::addCoins, &P::dropMatchGameProgress, &P::dropMetaProgress>();
}

void MapDebugPanel::enabled() { confirmPanel->answer.add(this, &MapDebugPanel::onAnswer); }
void MapDebugPanel::disabled() {
    // Closing the panel withdraws a pending question, so a later Yes can't carry out an old
    // request.
    drop = Drop::NOTHING;
    confirmPanel->answer.remove(this, &MapDebugPanel::onAnswer);
}

void MapDebugPanel::addStars() { player().playerStarsManager.AddStars(STARS); }
void MapDebugPanel::addCoins() { GameSession::Instance()->AddFreeCoins(COINS); }

void MapDebugPanel::ask(Drop what) {
    drop = what;
    confirmPanel->object().setActive(true);
}

void MapDebugPanel::onAnswer(bool isYes) {
    // Takes the request and clears it in one step, so each question is acted on at most once; a
    // Yes with nothing pending, or a No, changes nothing.
    const Drop dropped = std::exchange(drop, Drop::NOTHING);
    if (!isYes || dropped == Drop::NOTHING) return;
    if (dropped == Drop::META)
        GameSession::Instance()->resetMetaData();
    else
        beginAnew();
    // Lost level progress always leads to the lobby. A meta reset does so too, unless staysInScene
    // is set.
    if (dropped == Drop::PROGRESS || !staysInScene) service<ISceneDataManager>().LoadScene(Scenes::Lobby);
}

// Levels

void LevelChooser::describe(Description<LevelChooser>& d) {
    using P = LevelChooser;
    d.operations<&P::OnInputLevelChanged, &P::GoToLevel, &P::PrevLevelClicked, &P::NextLevelClicked>();
}

void LevelChooser::OnInputLevelChanged(std::string text) {
    const LevelID typed = LevelVersioningHelper::parseLevelIDFromFileName(text);
    const auto points = std::ranges::count(text, '.');
    // Rejected text leaves the previous level and version untouched. "1.2.3" fails for its second
    // point, "12a" for its letter, and so does whatever parses to level 0.
    if (typed.id == 0 || points > 1 || text.find_first_not_of("0123456789.") != text.npos) return;
    levelId = typed.id;
    // "12" stores no version, so goTo looks up the newest; "12.3" has one point and keeps the
    // parsed version. Assigning nullopt also clears a version typed earlier.
    version = points ? std::optional(typed.version) : std::nullopt;
}

void LevelChooser::GoToLevel() {
    // Before any valid input this goes to level 1 in its newest version.
    goTo(levelId, version);
    service<ISceneDataManager>().LoadScene(Scenes::GameScene);
}

void LevelChooser::PrevLevelClicked() {
    service<ILevelProgression>().gotoPreviousLevel();
    service<ISceneDataManager>().LoadScene(Scenes::GameScene);
}

void LevelChooser::NextLevelClicked() {
    service<ILevelProgression>().gotoNextLevel();
    service<ISceneDataManager>().LoadScene(Scenes::GameScene);
}
