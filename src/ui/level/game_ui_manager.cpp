/*
 * Stands between the level and what the player sees around the board. The level's events arrive at
 * GameUIManager, which passes them to its neighbours on the same object: goals to GameUI_Targets,
 * panels, wallet and combo message to GameUI_OtherElements, popups to GameUI_Popups. What the
 * player chooses in a popup comes back through callbacks joined in listenToPopups(), and goes on
 * to the level either directly or as one of the three events that GameManager listens to.
 */
#include "ui/level/game_ui_manager.h"

#include "board/engine/level_exit_tracking_data.h"
#include "board/i_level_controller.h"
#include "board/level_guests.h"
#include "board/model/level_history.h"
#include "board/model/level_model.h"
#include "board/refill/decision_maker.h"
#include "board/view/fly_targets_view.h"
#include "board/view/level_view.h"
#include "core/session.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "ui/level/buy_in_game_booster_popup.h"
#include "ui/level/combo_message.h"
#include "ui/level/game_manager.h"
#include "ui/level/in_game_booster_button.h"
#include "ui/level/lost_level_popups.h"
#include "ui/level/settings_panel.h"
#include "ui/level/show_targets_popup.h"
#include "ui/level/side_panels.h"
#include "ui/level/win_flow.h"
#include "ui/wallet/more_lives_popup.h"
#include "ui/wallet/top_wallet_panel.h"

namespace {

constexpr float TIME_TO_SHOW_TARGETS = 1;
constexpr float TIME_TO_SEE_END = .5f;    // after the last piece has landed, on the board or at its goal
constexpr float PLAQUE_OF_ONE_GOAL = 340; // its height in the panel
constexpr float TIME_TO_DARKEN = .2f;
constexpr Colour WHITE{1, 1, 1, 1}, GREY{.5f, .5f, .5f, 1};

// Its next words come as soon as the board rests. Who leaves a booster untouched plays on without any.
bool isLessonGoingOn() {
    const ITutorialStep* step = currentTutorialStep();
    return step && !step->boosterToSelect();
}
}

// Popups

void GameUI_Popups::created() { InGameBoosterButton::showInGameBoosterPopup.add(this, &GameUI_Popups::showInGameBoosterPopup); }

// The popup gets the level's model before the base class opens it, so it can already use the model
// while it opens. Without a level it is opened as it is.
void GameUI_Popups::open(BasePopup& popup) {
    if (auto* level = serviceIfAny<ILevelController>()) { // none while the player signs in
        const bool isSale = dynamic_cast<BuyInGameBoosterPopup*>(&popup);
        // No moves left counts as over even while the status is still PLAY.
        const bool isOver = level->currentStatus != SessionStatus::PLAY || level->levelHistory().countOfMoves() == 0;
        if (isSale && isOver) return; // it came to that during the shop
        popup.initialize(level->levelModel());
    }
    BasePopupManager::open(popup);
}

void GameUI_Popups::showInGameBoosterPopup(InGameBoosterTypes type) {
    // Set before the popup is shown, since its offer and its purchase both read this static field.
    BuyInGameBoosterPopup::current_Type = type;
    showPopup<BuyInGameBoosterPopup>();
}

// The screen

void GameUIManager::describe(Description<GameUIManager>& d) {
    d.needs<GameUI_Popups>().needs<GameUI_Targets>().needs<GameUI_OtherElements>().needs<GameUI_WinFlow>();
    d.operations<&GameUIManager::onExitClicked>();
}

void GameUIManager::created() {
    // The other methods use these three pointers unchecked; the parts required in describe() are
    // what makes that possible.
    popups = get<GameUI_Popups>();
    targets = get<GameUI_Targets>();
    other = get<GameUI_OtherElements>();
    popups->showFakeTopPanel.add(other, &GameUI_OtherElements::showFakeTopPanel);
    popups->hideFakeTopPanel.add(other, &GameUI_OtherElements::hideFakeTopPanel);
    listenToPopups();
}

// Two types of event change a label here; any other passes without effect.
void GameUIManager::onValueChanges(std::string eventType, int value) {
    if (eventType == EventTypes::CHANGE_COUNT_MOVES) other->leftPanel->changeMovesLabel(value);
    if (eventType == EventTypes::CHANGE_LEVEL_NUMBER) other->leftPanel->changeLevelLabel(value);
}

// Runs as a routine, so the level that asked for the popup goes on while this waits. Being out of
// lives answers a retry and needs no waiting.
Routine GameUIManager::showPopup(std::string popupName) {
    if (popupName != PopupNames::NO_MORE_LIVES_POPUP) { // first the player sees what the last move has left
        // Without a view of flying pieces there is nothing to wait for, and only the half second
        // below remains.
        co_await until([flights = Ref(scene::first<FlyTargetsView>())] { return !flights || flights->timeToLand() == 0; });
        co_await seconds(TIME_TO_SEE_END);
        if (scene::isEnding()) co_return; // who has left meanwhile is offered nothing
    }
    // Comes after the waits, because the player can still open the settings, the exit popup or a
    // sale while they last.
    closePlayersPopups();
    if (popupName == PopupNames::PRE_FAIL_POPUP) popups->showPopup<PreFailPopup>();
    if (popupName == PopupNames::FAIL_POPUP) popups->showPopup<FailLevelPopup>();
    if (popupName == PopupNames::NO_MORE_LIVES_POPUP) popups->showPopup<MoreLivesPopup>();
}

void GameUIManager::onSetLevelTargetChange(LevelTargets& levelTargets) { targets->setLevelTargetsChange(levelTargets); }
void GameUIManager::onChangeLevelTargetBySomeEvent(int targetIndex, Target& target) {
    targets->setLevelTargetChangeBySomeEvent(targetIndex, target);
}
void GameUIManager::onTargetFlyEnded(int targetIndex, std::string) { targets->changeTargetView(targetIndex); }
Object* GameUIManager::getGoalTarget(int index) { return targets->getGoalTarget(index); }
Vec3 GameUIManager::onGetLeftPanelMovesPosition() { return other->leftPanel->getLeftPanelMovesPosition(); }
// A win can come in the middle of a lesson or with a popup open, so both are cleared away before
// the panels turn to the win.
void GameUIManager::onWinFlowStarted() {
    closePlayersPopups();
    HideTutorialPopup();
    other->leftPanel->winFlowStarted();
    other->rightPanel->winFlowStarted();
}
void GameUIManager::onFieldBlockerFlagChanged(bool isBlocked) { other->rightPanel->onClickBlockedFlagChanged(isBlocked); }
// The settings are out of reach for the whole step: first the panel, which may be open, then its
// button. onTutorialStepEnded() gives the button back.
void GameUIManager::onTutorialStepStarted(ITutorialStep& step) {
    other->leftPanel->settingsPanel->disableSettingPanel();
    other->leftPanel->changeSettingsButtonState(false);
    other->rightPanel->onTutorialStepStarted(step);
}
void GameUIManager::onTutorialStepEnded(ITutorialStep&) {
    other->leftPanel->changeSettingsButtonState(true);
    other->rightPanel->onTutorialStepEnded();
}
// The event brings only the coins and the reward, so the centre of the board is asked of the level
// here.
void GameUIManager::onLevelComplete(int playerCoins, int levelReward) {
    get<GameUI_WinFlow>()->onLevelComplete(playerCoins, levelReward,
                                           service<ILevelController>().levelView().getGameFieldXCenter());
}
void GameUIManager::ShowTutorialPopup(const std::string& text, TutorialPopup::Layout layout, bool raycast,
                                      std::function<void()> onClick, float gameFieldCenter, std::span<const Bounds> lit,
                                      const Object* thing) {
    // A screen without this popup passes over the call, as HideTutorialPopup() does.
    auto* popup = object().find<TutorialPopup>();
    if (!popup) return;
    popup->setText(text, layout, raycast, std::move(onClick), gameFieldCenter);
    popup->keepOff(lit);
    if (thing) popup->pointAt(*thing);
    // Made active last, when its text, place and pointer are all set, so the player doesn't see it
    // change.
    popup->object().setActive(true);
}
void GameUIManager::HideTutorialPopup() {
    if (auto* popup = object().find<TutorialPopup>()) popup->object().setActive(false);
}
void GameUIManager::showComboMessage(int matchesInARow, float fieldCenter) {
    if (service<ILevelController>().isLevelCompleted || isLessonGoingOn()) return; // no praise in the way of other words
    other->comboMessage->show(matchesInARow, fieldCenter);
}

void GameUIManager::onGameFieldGenerated() {
    // The exchange gives back the old value: false for the first board, true for each later one.
    // So beginAnew() is skipped the first time, and on a retry it runs before the targets are
    // announced.
    if (std::exchange(hasShownBoard, true)) scene::beginAnew(); // a retry takes the last one away at once
    start(showTargetsPopup());
}

Routine GameUIManager::showTargetsPopup() {
    co_await seconds(TIME_TO_SHOW_TARGETS);
    // The targets are read after the pause, so the popup gets them as they stand when it appears.
    object().find<ShowTargetsPopup>()->show(service<ILevelController>().levelModel().targets);
}

void GameUIManager::onShowTargetsPopupHided() {
    // Through GameManager this tells the level that the popup is gone. The side panels, which a
    // retry has hidden, come back after that.
    showTargetsPopupHidden();
    other->startShowSidePanels();
}

// What the player chooses in the popups

void GameUIManager::listenToPopups() {
    // Runs once, from created(). The four popups joined here have to be found under the screen by
    // then, whether they are showing or not.
    object().find<ShowTargetsPopup>()->popupHided.add(this, &GameUIManager::onShowTargetsPopupHided);

    auto& offer = *object().find<PreFailPopup>();
    // GameManager turns this event into the level's onAddMoves().
    offer.successCallback.add(this, [this] { addMoreMovesInited(); });
    offer.closeCallback.add(this, &GameUIManager::onPreFailClose);

    auto& fail = *object().find<FailLevelPopup>();
    fail.successCallback.add(this, &GameUIManager::onRestartLevel);
    fail.closeCallback.add(this, [] {
        service<ILevelController>().howFillTheFieldDecisionMaker().rtba_Manager.removeOneMorePlayerTry();
        gotoTransitionScene();
    });

    auto& lives = *object().find<MoreLivesPopup>(); // asked for by a retry without any
    // With new lives or without, the player returns to the fail popup and can choose there between
    // another try and leaving.
    const auto showFailPopup = [this] { popups->showPopup<FailLevelPopup>(); };
    lives.successCallback.add(this, showFailPopup);
    lives.closeCallback.add(this, showFailPopup);
}

// The order matters: the tracking data is taken before levelLost() can change the level, and the
// upload follows it, so that whatever the loss has changed goes along.
void GameUIManager::onPreFailClose() {
    auto& level = service<ILevelController>();
    GameSession::Instance()->InvokeTrackingEvent(Tracking::LEVEL_FAIL, level.exitData());
    level.levelLost();
    GameSession::Instance()->uploadUserData();
    popups->showPopup<FailLevelPopup>();
}

void GameUIManager::onRestartLevel() {
    // The event below is raised in either case. Panels hidden here return when the targets popup
    // of the new board has closed, and without a new board nothing would bring them back.
    if (GameSession::Instance()->GetLives() != 0) other->hideSidePanels(); // else the level stays, and lives are asked for
    restartLevel();
}

void GameUIManager::onExitClicked() {
    const auto& level = service<ILevelController>();
    if (level.currentStatus != SessionStatus::PLAY) return; // the settings are just closing
    if (level.isPlayerDidFirstMove)
        popups->showPopup<ExitLevelPopup>();
    else
        gotoTransitionScene();
}

// The level ends without them: who quits now would lose a star, or two lives, and who buys a booster has no use for it.
void GameUIManager::closePlayersPopups() {
    other->leftPanel->settingsPanel->disableSettingPanel();
    // These two may be missing, and then there is nothing to close.
    if (auto* exit = object().find<ExitLevelPopup>()) exit->onCloseClicked();
    if (auto* sale = object().find<BuyInGameBoosterPopup>()) sale->onCloseClicked();
}

// Goals

void GameUI_Targets::describe(Description<GameUI_Targets>& d) {
    d.fields<&GameUI_Targets::targetsView, &GameUI_Targets::plaque>();
}

// Every access by index goes through here. With two places, 0 and 1 give a view, while -1 and 2
// are logged and give null, which the callers pass over.
LeftPanelTarget* GameUI_Targets::view(int index) const {
    if (index >= 0 && index < std::ssize(targetsView)) return targetsView[static_cast<std::size_t>(index)].get();
    engine().log.error(concat("There is no place for target ", index));
    return nullptr;
}

void GameUI_Targets::setLevelTargetsChange(LevelTargets& targets) {
    // One goal uses the first place in its own larger form and a plaque of its own height; with
    // more, the layout stays as it was set up. The list of places must not be empty here.
    if (targets.levelTargets.size() == 1) {
        targetsView.front()->showSingleTarget();
        // The lower edge's anchor goes to the top, so that the size stands for the plaque's own
        // height and isn't added to a stretch across the panel.
        plaque->anchorMin.y = 1, plaque->sizeDelta.y = PLAQUE_OF_ONE_GOAL;
    }
    // Each goal carries its own index, so one without a place is logged and the others are still
    // shown.
    for (auto& [index, target] : targets.levelTargets) setLevelTargetChangeBySomeEvent(index, target);
}

void GameUI_Targets::setLevelTargetChangeBySomeEvent(int index, Target& target) {
    if (LeftPanelTarget* shown = view(index)) shown->setup(target);
}
void GameUI_Targets::changeTargetView(int index) {
    if (LeftPanelTarget* shown = view(index)) shown->changeView();
}
void GameUI_Targets::hide() { plaque->object().setActive(false); }
// Gives the goal's picture and not its whole view, so that pieces fly to the picture; null if the
// index has no place.
Object* GameUI_Targets::getGoalTarget(int index) {
    const LeftPanelTarget* shown = view(index);
    return shown ? &shown->image->object() : nullptr;
}

// Around the board

void GameUI_OtherElements::describe(Description<GameUI_OtherElements>& d) {
    d.fields<&GameUI_OtherElements::background, &GameUI_OtherElements::leftPanel, &GameUI_OtherElements::rightPanel,
             &GameUI_OtherElements::topPanel, &GameUI_OtherElements::comboMessage>();
}

// A booster being chosen and the field being tinted end in the same handler. What is added here is
// taken away in disabled(), so the two lists have to match, or a hidden screen would still be
// called.
void GameUI_OtherElements::enabled() {
    inGameBoosterChangeState.add(this, &GameUI_OtherElements::onInGameBoosterChangeState);
    tintFieldForBooster.add(this, &GameUI_OtherElements::onInGameBoosterChangeState);
}
void GameUI_OtherElements::disabled() {
    inGameBoosterChangeState.remove(this, &GameUI_OtherElements::onInGameBoosterChangeState);
    tintFieldForBooster.remove(this, &GameUI_OtherElements::onInGameBoosterChangeState);
}

void GameUI_OtherElements::hideSidePanels() {
    leftPanel->object().setActive(false);
    rightPanel->object().setActive(false);
}
void GameUI_OtherElements::startShowSidePanels() {
    leftPanel->object().setActive(true);
    rightPanel->object().setActive(true);
}

void GameUI_OtherElements::showFakeTopPanel(bool withLives) {
    topPanel->showHideFakeTopPanel(true, withLives);
    // Set after the panel's own switch, so the stars follow withLives whatever that switch did to
    // them.
    topPanel->starsButton->object().setActive(withLives);
}
void GameUI_OtherElements::hideFakeTopPanel() {
    // The three buttons are switched off one by one as well, so none depends on how the fields
    // were last shown.
    topPanel->showHideFakeTopPanel(false, false);
    topPanel->coinsButton->object().setActive(false);
    topPanel->livesButton->object().setActive(false);
    topPanel->starsButton->object().setActive(false);
}

// The type doesn't matter, and nothing counts who asked for grey: the last event wins. A booster
// that lets go after another has tinted the field would make it white again.
void GameUI_OtherElements::onInGameBoosterChangeState(InGameBoosterTypes, bool state) {
    colourTo(*background, state ? GREY : WHITE, TIME_TO_DARKEN);
    leftPanel->onInGameBoosterChangeState(state);
}
