/*
 * Writes the refill's figures to the log as coloured text. The show methods do nothing while
 * logsState is off; otherwise they fill a Line, which sends its text when destroyed. Planned
 * combinations are also tallied by type: init empties the tally, sucessfulCombinationLog adds to
 * it and showFieldValuesAfterMoveLog prints it, so a summary covers what was logged since the last
 * init. Two reports come in through events of the decision maker instead of direct calls.
 */
#include "board/refill/algorithm_log.h"

#include "board/i_level_controller.h"
#include "board/refill/algorithm_data.h"
#include "board/refill/decision_maker.h"
#include "core/session.h"
#include "engine/names.h"
#include "engine/services.h"
#include "engine/text.h"

#include <charconv>

namespace {

class Line { // written when it ends
public:
    Line() { *this << "<b><color=red>[Algorithm]</color></b>   "; }
    // An unnamed Line is written at the end of its statement, a named one at the end of its scope.
    // One declared inside a loop therefore gives an entry for each turn.
    ~Line() { engine().log.info(text); }

    Line& operator<<(std::string_view part) { return text += part, *this; }
    // Without this overload a literal would pick the one for bool, as a pointer turns into bool by
    // a built-in conversion that beats the one to string_view, and the log would say "True".
    Line& operator<<(const char* part) { return *this << std::string_view(part); }
    Line& operator<<(bool value) { return *this << (value ? "True" : "False"); }
    Line& operator<<(int value) { return *this << std::string_view(std::to_string(value)); }
    Line& operator<<(float value) {
        char digits[64];
        // to_chars gives the shortest digits that read back as the same float, whatever the
        // locale: .1f becomes 0.1.
        return *this << std::string_view(digits, std::to_chars(digits, std::end(digits), value).ptr);
    }
    Line& operator<<(GridPosition position) { return *this << "(" << position.x << ", " << position.y << ")"; }
    // Limited to enums, which are written by name; other types have to match one of the overloads
    // above.
    template <class E>
        requires std::is_enum_v<E>
    Line& operator<<(E value) {
        return *this << nameOf(value);
    }

private:
    std::string text;
};

// The colour tells the subject: chocolate for the help given to the player, green for autofill,
// brown for the rest.
std::string brown(std::string_view text) { return concat("<b><color=brown>", text, "</color></b>"); }
std::string chocolate(std::string_view text) { return concat("<b><color=chocolate>", text, "</color></b>"); }
std::string green(std::string_view text) { return concat("<b><color=#003300>", text, "</color></b>"); }

// The gap follows the name, so names can be strung together without further separators. A type
// without a short name gives an empty text, with no gap either.
std::string shortName(BonusTypes type, const char* gap) {
    switch (type) {
    case BonusTypes::SIMPLE: return concat("M3", gap);
    case BonusTypes::ROCKET_H: return concat("M4_RH", gap);
    case BonusTypes::ROCKET_V: return concat("M4_RV", gap);
    case BonusTypes::GLIDER: return concat("M4_J", gap);
    case BonusTypes::BOMB: return concat("M5_B", gap);
    case BonusTypes::RAINBOW: return concat("M5_RB", gap);
    default: return {};
    }
}

}

GFF_Loger::GFF_Loger() {
    // Both events belong to the class and not to one decision maker, so each logger hears them
    // and, with the switch on, writes its own line.
    GFF_DecisionMaker::sendRealMaxValueDataLog.add(this, &GFF_Loger::showTheoryAndRealClampedValues);
    GFF_DecisionMaker::sendBonusesDataLog.add(this, &GFF_Loger::showBonusesDataLog);
}

void GFF_Loger::init() {
    logsCombinations.clear();
    // Listeners may change logsState here, so init has to run before the first show call of a
    // refill. Otherwise that call still goes by the switch of the refill before.
    refillBegins();
}

void GFF_Loger::showCurrentDecision(GFF_DECISION_TYPES neededDecision, int currentMove) const {
    if (!logsState) return;
    Line() << brown("Algorithm will work on decision") << " " << neededDecision << "  " << brown("Current move is") << " "
           << currentMove;
}

void GFF_Loger::showFieldValuesBeforeAddingNewCombinationLog(const GFF_FieldWorthData& fieldData) const {
    if (!logsState) return;
    // The text reads as a product, such as 20 = 2 x 10 cells, but the figures are printed as they
    // come and nothing is worked out here.
    Line() << brown("So, before generate new combinations We have field worth") << " " << fieldData.fullFieldWorth << "\n"
           << brown("it counts as Free Cell worth") << " " << fieldData.currentCellWorth << "   "
           << brown("multiply free cells count") << " " << fieldData.worthyCellsCount << "   " << brown("free possible worth")
           << " " << fieldData.lackOfWorth;
}

void GFF_Loger::showCurrentCombinationLog(std::span<const Combination> combinations,
                                          const PossibleCombinationChooseHelper& weights) const {
    if (!logsState) return;
    for (const Combination& combination : combinations) {
        Line line;
        // The colour is read from the first cell, so a combination must have at least one cell,
        // and that cell must hold a piece.
        line << brown("We have already combination Type") << " " << shortName(combination.type, "  ") << "    " << brown("Color")
             << " " << combination.cellsForConvertation[0]->entity->gemColor() << "    " << brown("Worth") << " "
             << weights.worthOf(combination.type);
        for (const Cell* cell : combination.cellsForConvertation)
            line << "    " << brown("point is") << " " << cell->positionInModel;
    }
}

void GFF_Loger::sucessfulCombinationLog(const GFF_CombinationData& planned, const PossiblePatternData& pattern,
                                        std::span<const PossiblePatternData* const> possibleTypes) {
    if (!logsState) return;
    // The first combination of a type creates its entry with a count of 0, which then becomes 1.
    Planned& sum = logsCombinations[pattern.type];
    sum.count++;
    // The latest worth replaces the one before. The summary multiplies it by the whole count,
    // which fits as long as a type keeps one worth during a refill.
    sum.patternWorth = pattern.patternWorth;
    Line line;
    line << brown("Combinaton created of type") << " " << pattern.type << "    " << brown("we randomly choose from") << " ";
    // These are the candidates that the choice was made from, not further combinations that were
    // planned.
    for (const PossiblePatternData* possible : possibleTypes) line << shortName(possible->type, "  ");
    // The start point is the first planned cell, so cells must not be empty. The loop below names
    // that cell again as part of the full list.
    line << "\n"
         << brown("Color") << " " << planned.color << "        " << brown("worth") << " " << pattern.patternWorth << "      "
         << brown("start point is") << " " << planned.cells[0];
    for (const GridPosition cell : planned.cells) line << "   " << brown("point is") << " " << cell;
}

void GFF_Loger::showFieldValuesAfterCombinationLog(const GFF_FieldWorthData& fieldData) const {
    if (!logsState) return;
    // Read as a division: a lack of 30 over 12 free cells is an average of 2.5. The average comes
    // from the caller.
    Line() << brown("Current average free cell cost") << " " << fieldData.averageCellWorth << "     "
           << brown("We count is as lack of worth") << " " << fieldData.lackOfWorth << "      "
           << brown("divide on free cells count") << " " << fieldData.freeCellsCount;
}

void GFF_Loger::showReadyBonusLog(BonusTypes type, float worth, GridPosition position) const {
    if (!logsState) return;
    Line() << brown("Ready Bonus is") << " " << type << "    " << brown("worth is") << " " << worth << "    "
           << brown("position is") << " " << position;
}

void GFF_Loger::showAutofillCombinationLog(const GFF_CombinationData& autofillData) const {
    if (!logsState) return;
    Line line;
    // Autofilled combinations are only printed; they do not enter the tally of the final summary.
    line << green("Autofill combination of type") << " " << autofillData.type << green("   color ") << autofillData.color << "\n";
    for (const GridPosition cell : autofillData.cells) line << "   " << green("point is") << " " << cell;
    line << "\n\n";
}

void GFF_Loger::showWorthyCellsCountLog(const GFF_FieldWorthData& fieldData) const {
    if (!logsState) return;
    Line() << brown("Worthy Cells count") << " " << fieldData.worthyCellsCount;
}

void GFF_Loger::showFieldValuesAfterMoveLog(const GFF_FieldWorthData& fieldData) const {
    if (!logsState) return;
    // Asked for only after the switch has been tested, so a refill without logging does not fetch
    // the settings here.
    const float percents = GameFieldCommonMethods::getAlgorithmData().config->algorithm.emptyPercentForAutofill;
    Line line;
    // With a full worth of 200 and a lack of 50 the current worth is 150. If ready bonuses bring
    // the lack down to 30, the second figure is 170. At 60 percent the limit shown is 200 / 100 *
    // 60 = 120.
    line << brown("At the end") << "   Full field worth " << fieldData.fullFieldWorth << "     free worth "
         << fieldData.lackOfWorth << "   curr field worth " << fieldData.fullFieldWorth - fieldData.lackOfWorth
         << "\ncurr field worth with bonuses " << fieldData.fullFieldWorth - fieldData.lackOfWorthIncludeReadyBonuses
         << "    if curr field worth less than " << fieldData.fullFieldWorth / 100 * percents << "  autofill must start\n";
    // Three SIMPLE combinations of worth 4 show as M3, 3 x 4 = 12.
    for (const auto& [type, planned] : logsCombinations)
        line << shortName(type, " ") << brown("count is") << " " << planned.count << "   x   " << brown("pattern Worth") << " "
             << planned.patternWorth << "   =   " << static_cast<float>(planned.count) * planned.patternWorth << "\n";
    line << "\n\n";
}

// Private, as it is reached only through the event that the constructor subscribes to. The same
// goes for showBonusesDataLog.
void GFF_Loger::showTheoryAndRealClampedValues(float theoryMin, float theoryMax, float realMin, float realMax) const {
    if (!logsState) return;
    Line() << brown("Theory(predefined) min cell value") << " " << theoryMin << "   "
           << brown("Theory(predefined) max cell value") << " " << theoryMax << "   " << brown("real min cell value") << " "
           << realMin << "   " << brown("real max cell value") << " " << realMax;
}

void GFF_Loger::showBonusesDataLog(const GFF_RTBA_BonusData& bonusesData) const {
    if (!logsState) return;
    // The purchase figures are not taken from the bonus data but from the current level's decision
    // maker, so a level controller must be registered when this is logged.
    const GFF_RTBA_EventsData& history = service<ILevelController>().howFillTheFieldDecisionMaker().getLevelAndPlayerData();
    // While help is being counted, the total equals the loose, moves and date bonuses less the win
    // and booster penalties, so the parts can be checked against it.
    Line() << chocolate("Algorithm bonus percents is") << " " << bonusesData.fullBonus << "    "
           << chocolate("consist of loose bonus") << " " << bonusesData.looseBonus << "    "
           << chocolate("additional moves bonus") << " " << bonusesData.movesBonus << "    "
           << chocolate("date to enter level bonus") << " " << bonusesData.dateBonus << "    " << chocolate("win penalty") << " "
           << bonusesData.winPenalty << "\n"
           << chocolate("booster penalty") << " " << bonusesData.boostersPenalty_LogsOnly << "    "
           << chocolate("isPlayerPurchasing") << " " << history.isPlayerPurchasing << "    "
           << chocolate("playTryesAfterBuyForRealMoney") << " " << history.playTriesWithoutPenaltiesAfterBuyForRealMoney << "    "
           << chocolate("isLevelStartedWithPreGameBoosters") << " " << bonusesData.isLevelStartedWithPreGameBoosters << "    "
           << chocolate("booster as coins is") << " " << bonusesData.boostersAsCoins_LogsOnly;
}
