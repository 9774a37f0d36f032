/*
 * Lets a developer change a running level through ILevelController: place pieces, cut the turns to
 * one, or win. The buttons panel opens one of the others by index and closes itself. In the gems
 * panel a selection is only remembered as type and subtype; the change happens when a tapped cell
 * arrives through the static hook FieldClickHandler::putPieceOfDeveloper, which changeEntity turns
 * into a board command.
 */
#include "ui/debug/level_panels.h"

#include "board/command.h"
#include "board/engine/field_click_handler.h"
#include "board/i_level_controller.h"
#include "board/specials/glider_helper.h"
#include "core/session.h"
#include "engine/templates.h"

// The way in

void GameUI_ButtonsPanel::describe(Description<GameUI_ButtonsPanel>& d) {
    d.is<DeveloperPanel>().fields<&GameUI_ButtonsPanel::panels>().operations<&GameUI_ButtonsPanel::open>();
}

void GameUI_ButtonsPanel::open(int panel) {
    // The index comes from the caller and at() throws when it is outside the list, so this panel
    // then stays open.
    panels.at(static_cast<std::size_t>(panel))->setActive(true);
    onBackClicked();
}

void GameUI_Debug::describe(Description<GameUI_Debug>& d) {
    d.fields<&GameUI_Debug::showButton, &GameUI_Debug::buttonsPanel>().operations<&GameUI_Debug::showHideButtons>();
}

void GameUI_Debug::showDebug() { showButton->setActive(true); }
void GameUI_Debug::showHideButtons() { buttonsPanel->object().setActive(!buttonsPanel->object().isActiveItself()); }

// Pieces

void GameUI_GemsDebugPanel::describe(Description<GameUI_GemsDebugPanel>& d) {
    using P = GameUI_GemsDebugPanel;
    d.is<DeveloperPanel>()
        .fields<&P::gemsPanel, &P::bonusesPanel>()
        .operations<&P::changePanelClicked, &P::selectGem, &P::selectBonus>();
}

void GameUI_GemsDebugPanel::enabled() {
    // Forgets the last choice, so taps change nothing until a piece is picked again. The old type
    // may remain, since changeEntity looks at subtype first.
    subtype = 0;
    gemsPanel->setActive(true);
    bonusesPanel->setActive(false);
    FieldClickHandler::putPieceOfDeveloper = [this](Cell& cell) { changeEntity(cell); };
}

// The hook is static and its lambda holds this panel's pointer, so it must be emptied when the
// panel goes; otherwise taps would still reach the panel.
void GameUI_GemsDebugPanel::disabled() { FieldClickHandler::putPieceOfDeveloper = {}; }

void GameUI_GemsDebugPanel::changePanelClicked() {
    // The bonus page takes the gem page's state before that is flipped: with gems shown, bonuses
    // go on, then gems go off. Swapping the two lines would leave both pages in the same state.
    bonusesPanel->setActive(gemsPanel->isActiveItself());
    gemsPanel->setActive(!gemsPanel->isActiveItself());
}

// The number in subtype means a gem colour or a bonus depending on type, so both are set together.
void GameUI_GemsDebugPanel::selectGem(GemColors selectedColor) {
    type = EntityTypes::GEM;
    subtype = static_cast<int>(selectedColor);
}

void GameUI_GemsDebugPanel::selectBonus(BonusTypes bonusType) {
    type = EntityTypes::BONUS;
    subtype = static_cast<int>(bonusType);
}

void GameUI_GemsDebugPanel::changeEntity(Cell& touchedCell) const {
    if (subtype != 0)
        service<ILevelController>().commandRunner().runCommand<CommandTypes::ADD_DEBUG_BONUS_ON_POSITION>(touchedCell, type,
                                                                                                          subtype);
}

// The attempt

void GameUI_LevelDebugPanel::describe(Description<GameUI_LevelDebugPanel>& d) {
    d.is<DeveloperPanel>().operations<&GameUI_LevelDebugPanel::setSingleTurnLeft, &GameUI_LevelDebugPanel::Winlevel>();
}

void GameUI_LevelDebugPanel::setSingleTurnLeft() {
    service<ILevelController>().setSingleTurn_TEST_ONLY();
    onBackClicked();
}

void GameUI_LevelDebugPanel::Winlevel() {
    service<ILevelController>().win_TEST_ONLY();
    onBackClicked();
}

void TestAnimationPanel::describe(Description<TestAnimationPanel>& d) {
    using P = TestAnimationPanel;
    d.operations<&P::addBonus, &P::addBombAndRocket, &P::sendGlidersToTwoTargets>();
}

// Places the piece without a tracking event; addBonus sends that itself, while addBombAndRocket
// sends none.
void TestAnimationPanel::put(BonusTypes type) {
    service<ILevelController>().commandRunner().runCommand<CommandTypes::ADD_DEBUG_BONUS_RANDOMLY>(type);
}

void TestAnimationPanel::addBonus(BonusTypes type) {
    put(type);
    GameSession::Instance()->InvokeTrackingEvent(Tracking::USE_DEBUG_PANEL);
}

void TestAnimationPanel::addBombAndRocket() {
    put(BonusTypes::BOMB);
    put(BonusTypes::ROCKET_V);
}

void TestAnimationPanel::sendGlidersToTwoTargets() { GliderHelper::numberOfTargets = 2; }
