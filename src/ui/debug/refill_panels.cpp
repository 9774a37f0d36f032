/*
 * Shows the data the refill algorithm works with and lets some of it be edited. The two data
 * panels subscribe to static events of GFF_DecisionMaker while enabled and also read the current
 * values at once, so they need a level controller to be registered. The worths panel copies
 * configuration values into worths, edits that copy and writes it to the preferences on save. The
 * log button flips the static flag GFF_Loger::logsState, which a starting refill sets again from
 * the algorithm data.
 */
#include "ui/debug/refill_panels.h"

#include "board/i_level_controller.h"
#include "board/refill/algorithm_data.h"
#include "board/refill/algorithm_log.h"
#include "board/refill/decision_maker.h"
#include "core/application_constants.h"
#include "core/session.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/text.h"

#include <charconv>

namespace {

// Gives the shortest digits that read back as the same float, so 0.1f becomes "0.1" and showing a
// value and parsing it again loses nothing. to_chars writes no terminator, hence the string is
// built from the start and the returned end.
std::string written(float number) {
    char digits[32];
    return {digits, std::to_chars(digits, std::end(digits), number).ptr};
}

// Both times must be local: the clock's UTC ticks get the local offset before the subtraction. A
// tick is 100 nanoseconds, so an hour is 3600 × 10,000,000 ticks. A moment 27 hours back gives 27
// % 24, shown as "3  Ago".
std::string hoursAgo(std::int64_t localTicks) { // whole days are dropped
    constexpr std::int64_t HOUR = 36'000'000'000;
    const std::int64_t now = engine().clock.utcTicks() + engine().clock.localOffset();
    return concat((now - localTicks) / HOUR % 24, "  Ago");
}

// Fetched anew at each call, so no panel holds on to the decision maker of an earlier level.
const GFF_DecisionMaker& decisionMaker() { return service<ILevelController>().howFillTheFieldDecisionMaker(); }

// Ties a preference key to the way its value is read from the configuration. The readers capture
// nothing, so they fit a plain function pointer and the table can be constexpr.
struct Worth {
    std::string_view key;
    float (*read)(const RtbaConfig&);
};
using namespace ApplicationConstants;
// The position of a row is what links it to an input field and to an entry of worths. Reordering
// the rows means reordering the panel's fields too, or values would be shown and saved under the
// wrong key. There must be no more fields than the eight rows here.
constexpr Worth WORTHS[]{
    {MIN_CELL_WORTH_KEY_PLAYER_PREFS_KEY, [](const RtbaConfig& c) { return c.algorithm.minCell; }},
    {MAX_CELL_WORTH_KEY_PLAYER_PREFS_KEY, [](const RtbaConfig& c) { return c.algorithm.maxCell; }},
    {MATCH_3_WORTH_PLAYER_PREFS_KEY, [](const RtbaConfig& c) { return c.possibleCombinations.m3; }},
    {ROCKET_H_WORTH_PLAYER_PREFS_KEY, [](const RtbaConfig& c) { return c.possibleCombinations.rocketH; }},
    {ROCKET_V_WORTH_PLAYER_PREFS_KEY, [](const RtbaConfig& c) { return c.possibleCombinations.rocketV; }},
    {JET_WORTH_PLAYER_PREFS_KEY, [](const RtbaConfig& c) { return c.possibleCombinations.glider; }},
    {BOMB_WORTH_PLAYER_PREFS_KEY, [](const RtbaConfig& c) { return c.possibleCombinations.bomb; }},
    {RAINBOW_WORTH_PLAYER_PREFS_KEY, [](const RtbaConfig& c) { return c.possibleCombinations.rainbow; }},
};

}

// Pages

void TestDebugPanelSwitcher::describe(Description<TestDebugPanelSwitcher>& d) {
    d.fields<&TestDebugPanelSwitcher::pages>().operations<&TestDebugPanelSwitcher::SwitchPanels>();
}

// Shows the page with this index and hides the rest. At the start index 1 is shown, so three pages
// follow each other as 1, 2, 0, 1. An index past the end hides them all. SwitchPanels takes a
// remainder by the number of pages, so there must be at least one.
void TestDebugPanelSwitcher::changeDebugPanel(std::size_t page) {
    current = page;
    for (std::size_t i = 0; i < pages.size(); ++i) pages[i]->setActive(i == current);
}

// Worths

void TestAlgorithmPanel::describe(Description<TestAlgorithmPanel>& d) {
    d.fields<&TestAlgorithmPanel::fields>().operations<&TestAlgorithmPanel::OnSaveClicked>();
}

// Listens once for the component's life, not at each enabling, which would add the handlers again.
// Each handler carries its field's index, the same one that worths and WORTHS use.
void TestAlgorithmPanel::created() {
    for (std::size_t i = 0; i < fields.size(); ++i)
        fields[i]->ended.add(this, [this, i](const std::string& text) { editEnded(i, text); });
}

// Starts from the algorithm's configuration at each opening, so edits that weren't saved are
// dropped, and saved ones show up only if that configuration holds them.
void TestAlgorithmPanel::enabled() {
    const GFF_AlgorithmDataVO data = GameFieldCommonMethods::getAlgorithmData();
    worths.clear();
    for (std::size_t i = 0; i < fields.size(); ++i) {
        worths.push_back(WORTHS[i].read(*data.config));
        fields[i]->text = written(worths[i]);
    }
}

void TestAlgorithmPanel::editEnded(std::size_t field, const std::string& text) {
    float worth = 0;
    const auto read = std::from_chars(text.data(), text.data() + text.size(), worth);
    // The whole text has to be a number: "1.5" is taken, while "1.5x", an empty field or a leading
    // space puts the last good value back. Thus worths holds only values that were read
    // successfully.
    if (read.ec == std::errc() && read.ptr == text.data() + text.size())
        worths[field] = worth;
    else
        fields[field]->text = written(worths[field]);
}

void TestAlgorithmPanel::OnSaveClicked() {
    // Runs over worths, not WORTHS, so just the rows that have a field are written. They are
    // stored as text, in the same form the fields show.
    for (std::size_t i = 0; i < worths.size(); ++i) engine().preferences.set(std::string(WORTHS[i].key), written(worths[i]));
    engine().preferences.save();
}

// The pace of the level

void TestAlgoMovesAndTargets::describe(Description<TestAlgoMovesAndTargets>& d) {
    using P = TestAlgoMovesAndTargets;
    d.fields<&P::currentTargetsAccomplishment, &P::currentMovesAccomplishment, &P::desiredTarhetsValue,
             &P::currentCellWorthClamped, &P::currentCellWorthInitial>();
}

void TestAlgoMovesAndTargets::enabled() {
    GFF_DecisionMaker::newTurnDataReady.add(this, &TestAlgoMovesAndTargets::onTurnDataReady);
    // The event reports later changes only, so the current data is shown right away; without this
    // the labels would keep old text until the next turn.
    onTurnDataReady(decisionMaker().getTargetsPerMoveData());
}
void TestAlgoMovesAndTargets::disabled() {
    // The event is static and outlives the panel, so the subscription has to end with each
    // disabling; it also keeps a second enabling from subscribing twice.
    GFF_DecisionMaker::newTurnDataReady.remove(this, &TestAlgoMovesAndTargets::onTurnDataReady);
}

void TestAlgoMovesAndTargets::onTurnDataReady(const GFF_TargetsPerMoveData& data) {
    currentTargetsAccomplishment->text = written(data.currentTargetsAccomplish);
    currentMovesAccomplishment->text = written(data.currentMovesAccomplish);
    desiredTarhetsValue->text = written(data.desiredTargetAccomplishValue);
    currentCellWorthClamped->text = written(data.currentCellWorthClamped);
    currentCellWorthInitial->text = written(data.currentCellWorthInitial);
}

// The player's record

void TestLevelAndPlayerDataPanel::describe(Description<TestLevelAndPlayerDataPanel>& d) {
    using P = TestLevelAndPlayerDataPanel;
    d.fields<&P::currLevelId, &P::currLevelAttempts, &P::currLevelCoinsSpent, &P::dateOfCurrLevelStart, &P::isPlayerPurchasing,
             &P::dateOfLastInAppPurchase>();
}

void TestLevelAndPlayerDataPanel::enabled() {
    GFF_DecisionMaker::rtbaEventsDataChanged.add(this, &TestLevelAndPlayerDataPanel::onLevelOrPlayerDataChanged);
    // Fills the labels at once, as the event tells only of changes from now on.
    onLevelOrPlayerDataChanged(decisionMaker().getLevelAndPlayerData());
}
void TestLevelAndPlayerDataPanel::disabled() {
    GFF_DecisionMaker::rtbaEventsDataChanged.remove(this, &TestLevelAndPlayerDataPanel::onLevelOrPlayerDataChanged);
}

void TestLevelAndPlayerDataPanel::onLevelOrPlayerDataChanged(const GFF_RTBA_EventsData& data) {
    currLevelId->text = std::to_string(data.currLevelId);
    // The attempts label shows the count of losses in a row.
    currLevelAttempts->text = std::to_string(data.looseInARow);
    currLevelCoinsSpent->text = written(data.currLevelCoinsSpent);
    dateOfCurrLevelStart->text = hoursAgo(data.dateOfCurrLevelStart);
    isPlayerPurchasing->text = data.isPlayerPurchasing ? "True" : "False";
    // 0 stands for no purchase at all and is caught here, since hoursAgo would turn it into an
    // hour count like any other.
    dateOfLastInAppPurchase->text = data.dateOfLastInAppPurchase == 0 ? "NEVER" : hoursAgo(data.dateOfLastInAppPurchase);
}

// The refill's log

void EnableDisableAlgorithmLogs::describe(Description<EnableDisableAlgorithmLogs>& d) {
    d.fields<&EnableDisableAlgorithmLogs::buttonText>().operations<&EnableDisableAlgorithmLogs::changeState>();
}

void EnableDisableAlgorithmLogs::enabled() {
    // Listens for the start of a refill because the flag can change there without a click, and the
    // caption has to follow.
    GFF_Loger::refillBegins.add(this, &EnableDisableAlgorithmLogs::setState);
    setTextByState();
}
void EnableDisableAlgorithmLogs::disabled() { GFF_Loger::refillBegins.remove(this, &EnableDisableAlgorithmLogs::setState); }

// Overwrites what a click had chosen with the flag from the algorithm data.
void EnableDisableAlgorithmLogs::setState() {
    GFF_Loger::logsState = GameFieldCommonMethods::getAlgorithmData().enableDisableLogsFlag;
    setTextByState();
}

void EnableDisableAlgorithmLogs::changeState() {
    GFF_Loger::logsState = !GFF_Loger::logsState;
    setTextByState();
}

void EnableDisableAlgorithmLogs::setTextByState() {
    // The caption names what the next click does, not the present state: with logs on it offers to
    // disable them. The label is optional; without it the button still switches the flag.
    if (buttonText) buttonText->text = GFF_Loger::logsState ? "Click to Disable Logs" : "Click to Enable Logs";
}
