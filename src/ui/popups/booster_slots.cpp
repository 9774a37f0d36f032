/*
 * Runs the row of pre-game booster slots. BasePopupWithBoosters creates the slots once,
 * initializes them again at each showing and passes their requests to buy on through
 * onBuyBoosterClick. A slot takes its count and its on or off state from the player's
 * PlayerPreGameBoosters, and redraws its count when boosterCountChanged names its type.
 */
#include "ui/popups/booster_slots.h"

#include "core/booster_rules.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "core/sound_manager.h"
#include "engine/animator.h"
#include "engine/resources.h"
#include "engine/templates.h"
#include "engine/text.h"

namespace {

constexpr auto SLOT = "Prefabs/UI/StartLevelBooster";
constexpr int ABOVE_TUTORIAL_DARK = 11;

constexpr std::array SORTED_BOOSTERS{PreGameBoosterTypes::TWO_GLIDERS, PreGameBoosterTypes::ROCKET, PreGameBoosterTypes::BOMB,
                                     PreGameBoosterTypes::RAINBOW};
// Compares sizes only: a new booster type stops the build here until it is given a place in the
// row.
static_assert(SORTED_BOOSTERS.size() == VALUES<PreGameBoosterTypes>.size());

PlayerPreGameBoosters& boosters() { return service<IPlayerPersistenceManager>().player()->preGameBoosters; }

const Picture* background(std::string_view state) {
    return resources::picture(concat("View/Textures/UI/Booster view elements/booster_back_", state));
}

}

// One slot

void StartLevelBooster::describe(Description<StartLevelBooster>& d) {
    using B = StartLevelBooster;
    d.needs<Animator>()
        .fields<&B::boosterView, &B::bgView, &B::checkmarkView, &B::counterView, &B::textCounter, &B::tutorialLight>()
        .operations<&B::boosterButtonClicked>();
}

void StartLevelBooster::created() {
    // The event tells of every type, so each slot picks out its own. The count is read again in
    // showCount rather than taken from the event.
    PlayerPreGameBoosters::boosterCountChanged.add(this, [this](PreGameBoosterTypes type, int) {
        if (type == boosterType) showCount();
    });
}

void StartLevelBooster::initialize(PreGameBoosterTypes type) {
    boosterType = type;
    isOn = boosters().isEnabled(type);
    setupView(service<IBoosterLocker>().areBoosterOfTypeLocked(type));
}

void StartLevelBooster::setupView(bool isLocked) {
    boosterView->picture = resources::picture(isLocked ? rulesOf(boosterType).greyPicture : rulesOf(boosterType).picture);
    bgView->get<Button>()->usable = !isLocked;
    // Has to come before the locked look: showState sets the background and may show the counter,
    // and both are overridden below for a locked slot.
    showState();
    if (!isLocked) return;
    bgView->picture = background("locked");
    counterView->object().setActive(false);
}

void StartLevelBooster::showState() {
    bgView->picture = background(isOn ? "picked" : "active");
    checkmarkView->object().setActive(isOn);
    counterView->object().setActive(!isOn);
    showCount();
}

void StartLevelBooster::showCount() {
    // A count of 3 gives the badge with "3"; 0 gives the plus without text, and a press then asks
    // to buy.
    const int count = boosters().getOverallCountByType(boosterType);
    counterView->picture = resources::picture(count > 0 ? "View/Textures/UI/badge" : "View/Textures/UI/plus");
    textCounter->text = count > 0 ? std::to_string(count) : "";
}

void StartLevelBooster::boosterButtonClicked() {
    if (boosters().getOverallCountByType(boosterType) <= 0) return onBuyBooster(boosterType);
    // The slot shows the state that changeBoosterState returns, not the one it asked for, so a
    // refused change leaves the picture true.
    isOn = boosters().changeBoosterState(boosterType, !isOn);
    showState();
    if (!isOn) return;
    get<Animator>()->setTrigger("Chosen");
    SoundManager::play(ScreenSoundKeys::TICK_SET);
}

void StartLevelBooster::setAsTutorial(bool isTaught) {
    Canvas* canvas = get<Canvas>();
    // The canvas is added the first time the slot is taught and only disabled afterwards, so later
    // tutorials use it again.
    if (!canvas && isTaught) canvas = &object().add<Canvas>();
    if (canvas) canvas->order = ABOVE_TUTORIAL_DARK;
    if (canvas) canvas->setEnabled(isTaught);
    tutorialLight->setActive(isTaught);
}

// All four

void BasePopupWithBoosters::describe(Description<BasePopupWithBoosters>& d) {
    d.is<BasePopup>().fields<&BasePopupWithBoosters::boosterContainer>();
}

void BasePopupWithBoosters::setContentData() {
    // Only an empty container is filled. Popups are shown many times, and filling it each time
    // would add four more slots and listeners.
    if (boosterContainer->children().empty())
        for (std::size_t i = 0; i < SORTED_BOOSTERS.size(); ++i)
            instantiate(SLOT, boosterContainer.get())
                ->get<StartLevelBooster>()
                ->onBuyBooster.add(this, [this](PreGameBoosterTypes type) { onBuyBoosterClick(type); });
    // Slots get their types by position. The at() throws if the container holds more slots than
    // there are sorted boosters.
    for (std::size_t i = 0; StartLevelBooster * slot : slots()) slot->initialize(SORTED_BOOSTERS.at(i++));
}

void BasePopupWithBoosters::changeBoosterTutorialStateByType(PreGameBoosterTypes type, bool isTaught) {
    for (StartLevelBooster* slot : slots())
        if (slot->getBoosterType() == type) slot->setAsTutorial(isTaught);
}
