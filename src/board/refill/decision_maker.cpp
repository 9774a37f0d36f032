/*
 * Turns the pace of an attempt into the worth of a cell for the next refill, and hands out planned
 * pieces column by column. The worth comes from the moves used and the goals reached, held within
 * bounds that the player's bonus shifts; the record of the last move picks the kind of refill. For
 * an entering piece, prepareToGetGemAtColumn has to run before getGemFallingAtColumn, since it
 * asks for a plan where none is left. Changes to the player's record are stored first and
 * broadcast afterwards.
 */
#include "board/refill/decision_maker.h"

#include "board/i_level_controller.h"
#include "board/refill/algorithm_data.h"
#include "engine/services.h"

#include <cmath>

namespace {
constexpr const char* NO_COLOR = "<b><color=magenta>[Algorithm Decision Warning] We have no color for column</color></b> ";

float countLeft(const std::map<int, Target>& targets) {
    int left = 0;
    for (const auto& [key, target] : targets) left += target.limitCount - target.currentCount;
    return static_cast<float>(left);
}

// An emptied queue is erased, so a column found in the map has a piece waiting and front() is
// taken unchecked. A plan handed to setFutureFallingGems must therefore hold no empty queues.
bool take(GFF_DecisionMaker::Plan& plan, int column, GFF_NewEntityData& entity) {
    const auto planned = plan.find(column);
    if (planned == plan.end()) return false;
    entity = planned->second.front();
    planned->second.pop_front();
    if (planned->second.empty()) plan.erase(planned);
    return true;
}
}

GFF_DecisionMaker::GFF_DecisionMaker(int levelId, int levelMoves, const std::map<int, Target>& targets,
                                     const LevelRtbaConfig& rtba)
    : rtba_Manager(levelId, rtba),
      levelId(levelId),
      percentsToStartAutofill(GameFieldCommonMethods::getAlgorithmData().config->algorithm.emptyPercentForAutofill) {
    targetsPerMove.fullMoves = static_cast<float>(levelMoves);
    targetsPerMove.fullTargets = countLeft(targets);
}

void GFF_DecisionMaker::onStartLevel() {
    rtba_Manager.eventsRecorder.onStartLevel(levelId);
    rtbaEventsDataChanged(getLevelAndPlayerData());
}

void GFF_DecisionMaker::onMovesBuyed(int price) {
    rtba_Manager.eventsRecorder.onMovesBuyed(price);
    rtbaEventsDataChanged(getLevelAndPlayerData());
}

void GFF_DecisionMaker::onInGameBoosterBuyed(int price) {
    rtba_Manager.eventsRecorder.onInGameBoosterBuyed(price);
    rtbaEventsDataChanged(getLevelAndPlayerData());
}

// The further the moves run ahead of the goals, the more a cell is worth; the help widens or narrows its bounds. Before the
// first move the division has no result, and without progress an endless one.
void GFF_DecisionMaker::countMovesAndTargetsResults(int movesCount, const std::map<int, Target>& targets) {
    const auto config = GameFieldCommonMethods::getAlgorithmData().config;
    const auto& [minCell, maxCell, a, b, m, percents] = config->algorithm;
    GFF_TargetsPerMoveData& pace = targetsPerMove;
    // movesCount is what is left: 15 of 20 moves still to go give 0.25.
    pace.currentMovesAccomplish = (pace.fullMoves - static_cast<float>(movesCount)) / pace.fullMoves;
    // Spreading wallpaper can leave more to do than there was.
    pace.currentTargetsAccomplish = std::max((pace.fullTargets - countLeft(targets)) / pace.fullTargets, 0.f);
    pace.desiredTargetAccomplishValue = a * pace.currentMovesAccomplish + b;
    pace.currentCellWorthInitial =
        m * pace.currentMovesAccomplish * pace.desiredTargetAccomplishValue / (pace.currentTargetsAccomplish * minCell);

    const float levelBonus = rtba_Manager.getBonusData().fullBonus;
    // The bonus is a percentage on both bounds: with a minCell of 200, a bonus of 20 gives 120 * 2
    // = 240, and a bonus of -100 brings both to 0.
    const float lowest = (levelBonus + 100) * (minCell / 100), highest = (levelBonus + 100) * (maxCell / 100);
    sendRealMaxValueDataLog(minCell, maxCell, lowest, highest);
    // NaN compares false with both bounds and would slip through the choice below; as 0 it ends on
    // the lower bound while that is positive.
    const float wanted = std::isnan(pace.currentCellWorthInitial) ? 0 : pace.currentCellWorthInitial;
    // No std::clamp: penalties above 100 per cent turn the bounds round.
    pace.currentCellWorthClamped = wanted < lowest ? lowest : wanted > highest ? highest : wanted;
    newTurnDataReady(pace);
}

// Special pieces enter next if the board was left far below its budget, but never twice in a row.
void GFF_DecisionMaker::makeDecisionForMove(SessionStatus currentStatus, const GFF_BaseMoveData& moveData) {
    const bool isEnough = moveData.endMoveWorthOfFieldWithBonuses > moveData.getFieldNeededfWorth(percentsToStartAutofill);
    // One of the three reasons is enough. A worth exactly at the threshold does not count as
    // enough.
    const bool isStandart =
        currentStatus != SessionStatus::PLAY || moveData.moveDecision != GFF_DECISION_TYPES::STANDART || isEnough;
    currentDecision = isStandart ? GFF_DECISION_TYPES::STANDART : GFF_DECISION_TYPES::FULL_BUDGET_AUTOFILL;
}

void GFF_DecisionMaker::prepareToGetGemAtColumn(int column) {
    if (futureFallingGemsColors.contains(column)) return;
    engine().log.info(NO_COLOR + std::to_string(column) + "<b><color=magenta>  we need to add by fly.</color></b>");
    // The answer is expected through setFutureFallingGems, which replaces the queues of all
    // columns, not just this one.
    weHaveNoEntitiesToFall();
}

GFF_NewEntityData GFF_DecisionMaker::getGemFallingAtColumn(int column) {
    GFF_NewEntityData entity;
    if (!take(futureFallingGemsColors, column, entity))
        engine().log.info(NO_COLOR + std::to_string(column) +
                          "<b><color=magenta>  we need to add by fly. Color became </color></b>NONE");
    // The planned piece is used up even when a replacement overwrites it: with red and blue
    // planned and one bomb as replacement, two calls give the bomb, then blue.
    take(replacements, column, entity);
    return entity;
}
