/*
 * Rehearses the refill on the real board, which makes the order of the steps in execute binding:
 * the board is saved before anything is cleared, and restored only after the new pieces have been
 * written down. The plan goes to attempt.refill as plain values, so it outlives the trial pieces,
 * which return to the pool. It all happens within one call, before done.
 */
#include "board/refill/algorithm_decision_command.h"

#include "board/model/entity_pool.h"
#include "board/model/level_history.h"
#include "board/refill/decision_maker.h"

namespace {
constexpr int LONGEST_CASCADE = 50; // matches since the last swap; after that only gems enter that complete nothing
}

void PAlgorithmDecisionProcessCommand::execute(Done done) {
    copyGameFieldBeforeStart();
    setEntitiesReadyForAlgorithm();
    FallGameFieldVO fall = fallCalculator.executeFallCalculation();
    recolorAndRecalculateFallEntities(fall);
    setupGameFieldVoAndSaveNewGems(fall);
    returnGameField(fall);
    done();
}

void PAlgorithmDecisionProcessCommand::copyGameFieldBeforeStart() {
    gamefieldCopy.resize(attempt.board.getAllCells().size());
    auto copy = gamefieldCopy.begin();
    for (const Cell* cell : attempt.board.getAllCells()) {
        CellCopy& before = *copy++;
        before.cellModifiersCopy = cell->modifiers;
        before.entityCopy = cell->entity;
        if (!cell->entity) continue;
        // Cleared before the behaviour is copied, so the saved state has no falling marks either.
        cell->entity->behaveComponent.isLogicFalling = false;
        cell->entity->behaveComponent.isTweenFalling = false;
        before.entityBehaveComponent = cell->entity->behaveComponent;
        before.entityModifiersCopy = cell->entity->modifiers;
    }
}

// What the hit will clear goes; a piece under one last cover loses that and stays.
void PAlgorithmDecisionProcessCommand::setEntitiesReadyForAlgorithm() {
    for (Cell* cell : attempt.board.getAllCells()) {
        if (cell->isUseByAlgorithm) {
            cell->modifiers.clear();
            // Only the cell's pointer is dropped. The piece itself must live on, as the saved copy
            // still points to it.
            if (cell->entity && cell->entity->modifiers.isEmpty())
                cell->entity = nullptr;
            else if (cell->entity && cell->entity->modifiers.count() == 1 && cell->entity->modifiers.all()[0].hp <= 1) {
                // One cover with 1 hit point goes. A cover with 2, or a second cover, leaves the
                // piece and its covers as they are.
                cell->entity->modifiers.clear();
                // A tulip does not outlast its cover, unlike other pieces.
                if (isTulip(*cell->entity)) cell->entity = nullptr;
            }
        }
        // This applies to all cells, hit or not: a gem or NONE piece of subtype 0 counts as an
        // empty cell.
        const bool isBlank = cell->entity && cell->entity->subtype == 0 &&
                             (cell->entity->is(EntityTypes::NONE) || cell->entity->is(EntityTypes::GEM));
        if (isBlank) cell->entity = nullptr;
    }
}

void PAlgorithmDecisionProcessCommand::recolorAndRecalculateFallEntities(FallGameFieldVO& fall) {
    std::span<const GFF_CombinationData> plannedMoves;
    // Match 50 in a row still gets the full treatment, match 51 does not. After that, or after a
    // win, plannedMoves stays empty.
    if (attempt.level.currentStatus != SessionStatus::WIN && attempt.history.matchesInARow <= LONGEST_CASCADE) {
        ingredientsCreator.checkAddingIngredients(fall);
        cookieCreator.recalculateEntities(fall);
        iceCreator.recalculateEntities(fall);
        fillFieldForeman.fillGameFieldAfterMatch(fall, attempt.refill.getDecisionForMove());
        // Read after the foreman has run. The span owns nothing, so the history must keep these
        // combinations until keepNewGemsApart is through.
        plannedMoves = attempt.history.getCurrentTurnFieldFillData().combinationsByMove;
    }
    fallDecision.recalculateEntities(fall);
    foresight.keepNewGemsApart(fall, plannedMoves);
}

void PAlgorithmDecisionProcessCommand::setupGameFieldVoAndSaveNewGems(const FallGameFieldVO& fall) {
    GFF_DecisionMaker::Plan plan;
    for (const auto& record : fall.entityFallPositionData) {
        if (!record.isEntityNew) continue;
        const Entity& entity = *record.entity;
        // Within a column the pieces keep the order of the fall records. New pieces starting in
        // columns 2, 0, 2 give two entries for column 2 and one for column 0.
        plan[record.startFallPosition.x].push_back({.type = entity.entityType(),
                                                    .subtype = entity.subtype,
                                                    .hp = entity.hp(),
                                                    .isIceAdding = record.isIceAdding(),
                                                    .iceHP = record.getIceHP()});
    }
    attempt.refill.setFutureFallingGems(std::move(plan));
}

void PAlgorithmDecisionProcessCommand::returnGameField(const FallGameFieldVO& fall) {
    LevelModel& model = attempt.board;
    // The cells get their old pieces back before the trial pieces go to the pool, so that no cell
    // is left pointing at a pooled one.
    model.returnGamefieldBeforeFallDownCalculations(gamefieldCopy);
    for (const auto& record : fall.entityFallPositionData)
        if (record.isEntityNew) attempt.pieces.addToPool(*record.entity);
    // The marks were needed until now to tell which cells the hit clears; the next plan must start
    // without them.
    for (Cell* cell : model.getAllCells()) cell->isUseByAlgorithm = false;
    model.setCellsReadyForDamage();
}
