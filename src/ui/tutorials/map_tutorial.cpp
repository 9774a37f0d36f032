/*
 * Teaches the player to switch on one booster in the popup before a level. A click on Play decides
 * whether to teach, the popup's appearance brings up the hint, and switching the booster on ends
 * it. In between, update() shows or hides the hint as popups open and close.
 */
#include "ui/tutorials/map_tutorial.h"

#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "engine/templates.h"
#include "meta/booster_locker.h"
#include "ui/lobby/map_panels.h"
#include "ui/popups/start_level_popup.h"

#include <algorithm>

namespace {
constexpr PreGameBoosterTypes TAUGHT = PreGameBoosterTypes::TWO_GLIDERS;
constexpr int LEVEL = BoosterLocker::LEVELS_FOR_BOOSTER_STEPS[static_cast<std::size_t>(TAUGHT)];

PlayerPreGameBoosters& boosters() { return service<IPlayerPersistenceManager>().player()->preGameBoosters; }
}

void MapTutorialRunner::describe(Description<MapTutorialRunner>& d) {
    using R = MapTutorialRunner;
    d.fields<&R::mapTutorialPopup, &R::startLevelPopup, &R::bottomMapPanel>();
}

void MapTutorialRunner::created() {
    bottomMapPanel->playButtonClicked.add(this, &MapTutorialRunner::onPlayButtonClicked);
    startLevelPopup->onAppearanceComplete.add(this, &MapTutorialRunner::onStartLevelPopupAppear);
}

void MapTutorialRunner::onPlayButtonClicked() {
    if (isShownAlready || service<ILivesManager>().getLives() < 1) return;
    // Set before the level is checked, so the first click with a life left decides for this
    // object's whole lifetime. A click without lives doesn't count.
    isShownAlready = true;
    if (service<ILevelProgression>().getCurrentLevel() != LEVEL || boosters().isEnabled(TAUGHT)) return;
    // The player needs one to switch on; those who have some already get no more.
    if (boosters().getOverallCountByType(TAUGHT) == 0) boosters().addBoostersByType(TAUGHT, 1, true);
    boosters().onChangedBoosterState.add(this, &MapTutorialRunner::onChangedBoosterState);
    isTeaching = true;
}

void MapTutorialRunner::update(float) {
    if (!isTeaching) return;
    // Closing the popup clears the flag, and only its next complete appearance sets it again, so
    // the hint doesn't show during the opening animation.
    areBoostersSeen &= startLevelPopup->isOpen();
    const bool isCovered =
        std::ranges::any_of(startLevelPopup->object().parent()->findAll<BasePopup>(),
                            [this](const auto* popup) { return popup != startLevelPopup.get() && popup->isOpen(); });
    mapTutorialPopup->setActive(areBoostersSeen && !isCovered);
}

void MapTutorialRunner::onStartLevelPopupAppear() {
    if (!isTeaching) return;
    areBoostersSeen = true;
    startLevelPopup->changeBoosterTutorialStateByType(TAUGHT, true);
}

void MapTutorialRunner::onChangedBoosterState(PreGameBoosterTypes type, bool isOn) {
    // Other boosters, and switching this one off, leave the lesson running.
    if (!isOn || type != TAUGHT) return;
    boosters().onChangedBoosterState.remove(this, &MapTutorialRunner::onChangedBoosterState);
    isTeaching = false;
    mapTutorialPopup->setActive(false);
    startLevelPopup->changeBoosterTutorialStateByType(TAUGHT, false);
}
