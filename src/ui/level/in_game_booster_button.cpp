/*
 * Drives one booster button, from its picture and count to its use on the board. A click either
 * opens the sale, when none is left, or selects the booster; from then on update() passes each new
 * press to aim(), which uses the booster on the touched cell, ignores the touch or lets the
 * booster go. Locks, a running lesson, a blocked field and a won level each limit this. Every
 * change of the selection goes through setSelected(), which tells the rest of the screen.
 */
#include "ui/level/in_game_booster_button.h"

#include "board/boosters/in_game_booster_instances.h"
#include "board/engine/command_flow_controller.h"
#include "board/engine/gamefield_locker.h"
#include "board/i_level_controller.h"
#include "board/model/level_model.h"
#include "board/view/toucher.h"
#include "core/booster_rules.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "engine/resources.h"
#include "engine/templates.h"
#include "engine/text.h"

namespace {

constexpr float TIME_TO_LET_GO = .1f; // after a touch that hits nothing

PlayerInGameBoosters* owned() { // none before the player is known
    auto* profile = serviceIfAny<IPlayerPersistenceManager>();
    PlayerData* player = profile ? profile->player() : nullptr;
    return player ? &player->inGameBoosters : nullptr;
}

bool isLocked(InGameBoosterTypes type) {
    const auto* locker = serviceIfAny<IBoosterLocker>();
    return locker && locker->areBoosterOfTypeLocked(type);
}

// Until the taught booster has been used it can't be let go: a player without it would be stuck.
const ITutorialStep* stepThatWaitsForUse() {
    const ITutorialStep* step = currentTutorialStep();
    return step && step->isBoosterToUse() ? step : nullptr;
}

// A bare ingredient or a bare empty cell is no waste of a mitten; what else it can't harm loses its walls.
bool canWeUseHammer(const Cell& cell) {
    // An empty cell is judged by its own modifiers, an ingredient by those on itself; any other
    // piece will do.
    if (!cell.entity) return isHaveAnyModifier(&cell);
    return !isIngredient(*cell.entity) || isHaveAnyModifier(*cell.entity);
}

}

void InGameBoosterButton::describe(Description<InGameBoosterButton>& d) {
    using B = InGameBoosterButton;
    d.needs<Animator>()
        .needs<Button>()
        .fields<&B::type, &B::icon, &B::background, &B::counterBack, &B::counter, &B::plus>()
        .operations<&B::clicked>();
}

// What is shown

void InGameBoosterButton::created() {
    // The press that begins a click is also a touch for aim(), which lets the booster go after .1
    // seconds. If the finger lifts after .3, nothing is selected any more, and the click would
    // pick the booster again. So it is remembered here that the press began while aiming.
    get<Button>()->pressBegan.add(this, [this] { wasAiming = selected.get(); });
}

void InGameBoosterButton::enabled() {
    using namespace ApplicationConstants;
    // A button that is enabled again after the win stays unusable.
    isCanUse = !isWon;
    const bool locked = isLocked(type);
    background->picture =
        resources::picture(concat(locked ? BOOSTERS_GRAYSCALE_GRAPHICS_PATH : BOOSTERS_GRAPHICS_PATH, "onLeftPanel"));
    icon->picture = resources::picture(locked ? rulesOf(type).greyPicture : rulesOf(type).picture);
    counterBack->picture =
        resources::picture(locked ? concat(BOOSTERS_GRAYSCALE_GRAPHICS_PATH, "badge") : "View/Textures/UI/badge");
    setButtonState(true);
    if (const PlayerInGameBoosters* boosters = owned()) showCount(boosters->getOverallCountByType(type));
    PlayerInGameBoosters::boosterCountChanged.add(this, &InGameBoosterButton::onCountChanged);
}

void InGameBoosterButton::disabled() {
    // A button hidden while aiming would otherwise stay selected, and clicked() refuses while
    // anything is.
    setSelected(false);
    PlayerInGameBoosters::boosterCountChanged.remove(this, &InGameBoosterButton::onCountChanged);
}

void InGameBoosterButton::onCountChanged(InGameBoosterTypes changed, int count) {
    if (changed == type) showCount(count);
}

void InGameBoosterButton::showCount(int count) {
    // A locked booster keeps its badge even at 0, since the plus would offer a sale that the lock
    // doesn't allow. Unlocked, 0 shows the plus and 1 the badge.
    const bool isLeft = count > 0 || isLocked(type);
    counter->text = std::to_string(count);
    counterBack->object().setActive(isLeft);
    plus->setActive(!isLeft);
}

void InGameBoosterButton::setButtonState(bool isEnabled) { get<Button>()->usable = isEnabled && !isLocked(type); }

void InGameBoosterButton::setSelected(bool isToBe) {
    // Two quick misses start two letGo() routines; the second ends here and raises no event.
    if (isToBe == isSelected()) return;
    selected = isToBe ? this : nullptr;
    get<Animator>()->set("selected", isToBe);
    inGameBoosterChangeState(type, isToBe);
}

// Whether it can be used

void InGameBoosterButton::onClickBlockedFlagChanged(bool isBlocked) { isCanUse = !isBlocked && !isWon; }

// One that was picked just before would change the board under the lesson.
void InGameBoosterButton::onTutorialStepStarted(const ITutorialStep& step) {
    // Only the booster that the step names stays usable. A step that names none switches off every
    // button it reaches.
    setButtonState(step.boosterToSelect() == type);
    if (!step.isBoosterToUse()) setSelected(false);
}

void InGameBoosterButton::onWinFlowStarted() {
    isWon = true;
    isCanUse = false;
    setSelected(false);
}

void InGameBoosterButton::clicked() {
    const PlayerInGameBoosters* boosters = owned();
    if (!isCanUse || selected || std::exchange(wasAiming, false) || !boosters) return;
    if (boosters->getOverallCountByType(type) < 1)
        showInGameBoosterPopup(type);
    else
        setSelected(true);
}

// Aiming

void InGameBoosterButton::update(float) {
    if (!isSelected() || !isCanUse) return;
    if (const auto press = pointer::pressBegan()) aim(Camera::main()->toWorld(*press));
}

void InGameBoosterButton::aim(Vec3 point) {
    ILevelController& level = service<ILevelController>();
    const ITutorialStep* step = stepThatWaitsForUse();
    const Collider* touched = pointer::at(point);
    const Toucher* toucher = touched ? touched->get<Toucher>() : nullptr;
    Cell* cell = toucher ? toucher->cell.get() : nullptr;
    // What has just landed may still match.
    const bool isAtRest = level.levelModel().isGameFieldStable() && level.commandFlowController().isWaitingUserInput();
    // A touch beside the board, on a moving board or on a locked cell gives the booster up, except
    // in a step that waits for its use.
    if (!cell || !isAtRest || level.gamefieldLocker().isCellLocked(*cell)) {
        if (!step) start(letGo());
        return;
    }
    // From here on a wrong cell leaves the booster selected, and the player can try another.
    if (step && !step->isTapOnHighlightedCell(*cell)) return;
    if (type == InGameBoosterTypes::HAMMER && !canWeUseHammer(*cell)) return;
    // Let go before the use: the event of letting go turns the background white, and coming later
    // it would undo a tint that the booster at work has asked for.
    setSelected(false);
    if (auto* field = scene::first<InGameBoosterInstances>()) field->useInGameBooster(type, *cell);
}

Routine InGameBoosterButton::letGo() {
    co_await seconds(TIME_TO_LET_GO);
    // Asked again after the pause, because a step that waits for the booster may have begun
    // meanwhile.
    if (!stepThatWaitsForUse()) setSelected(false);
}
