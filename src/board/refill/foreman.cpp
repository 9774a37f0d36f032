#include "board/refill/foreman.h"

#include "board/model/level_history.h"
#include "board/refill/chance.h"
#include "board/refill/decision_maker.h"

std::vector<GridPosition> findFreeCells(const LevelModel& model) {
    std::vector<GridPosition> found;
    for (const Cell* cell : model.getAllCells())
        if (!cell->entity && !isBlockByCellModifier(*cell) && !isGemGenerationBlocker(*cell))
            found.push_back(cell->positionInModel);
    shuffleList(found);
    return found;
}

void GFF_Foreman::fillGameFieldOnLevelCreation() { run(GFF_DECISION_TYPES::STANDART, findFreeCells(*model), false); }

void GFF_Foreman::fillGameFieldAfterMatch(const FallGameFieldVO& fall, GFF_DECISION_TYPES decision) {
    std::vector<GridPosition> freeCells;
    for (const auto& record : fall.entityFallPositionData)
        if (record.isEntityNew) freeCells.push_back(record.endFallPosition);
    shuffleList(freeCells);
    run(decision, std::move(freeCells), true);
}

void GFF_Foreman::run(GFF_DECISION_TYPES decision, std::vector<GridPosition> freeCells, bool isAfterFall) {
    log.init();
    GFF_DecisionMaker& decisionMaker = attempt.refill;
    decisionMaker.rtba_Manager.countCellWorthBonuses();
    decisionMaker.countMovesAndTargetsResults(attempt.history.countOfMoves(), model->targets.levelTargets);
    log.showCurrentDecision(decision, attempt.history.currentMoveIndex());

    const bool isPlaying = attempt.level.currentStatus == SessionStatus::PLAY;
    const auto moveData = std::make_shared<GFF_BaseMoveData>();
    moveData->moveDecision = decision;
    FillPass pass{.freeCells = std::move(freeCells),
                  .isAfterFall = isAfterFall,
                  .singleCellWorth = isPlaying ? decisionMaker.getTargetsPerMoveData().currentCellWorthClamped : 0,
                  .lastSwaps = attempt.history.switchHistory.getLastSwitchPairs(),
                  .moveData = *moveData};
    switch (decision) {
    case GFF_DECISION_TYPES::STANDART: standartWorker.startWorking(pass); break;
    case GFF_DECISION_TYPES::QUICK_AUTOFILL: quickAutofillWorker.startWorking(pass); break;
    case GFF_DECISION_TYPES::FULL_BUDGET_AUTOFILL: fullBudgetAutofillWorker.startWorking(pass); break;
    }
    attempt.history.addMoveDataToHistory(moveData);
    decisionMaker.makeDecisionForMove(attempt.level.currentStatus, *moveData);
}
