#include "board/engine/fall_down_command.h"

#include "board/model/entity_pool.h"
#include "board/view/cell_view.h"
#include "board/view/entity_view.h"

#include <algorithm>

void PFallDownCommand::execute(Done done) {
    LevelModel& model = attempt.board;
    for (const Cell* cell : model.getAllCells())
        if (cell->entity) cell->entity->behaveComponent.isLogicFalling = false;

    FallGameFieldVO fall = fallCalculator.executeFallCalculation();
    markFieldUnstable(fall);
    fallDecision.recalculateEntitiesWithHelpOfMoveData(fall, attempt.refill);

    // Whatever was hit in this step may be hit again in the next.
    model.dropEntitiesDestroyFlag();
    model.setCellsReadyForDamage();

    ingredientsChecker.checkIngredientsFall();
    reparentFallEntities(fall);
    fallAnimator.animateFalling(fall);
    done();
}

void PFallDownCommand::markFieldUnstable(const FallGameFieldVO& fall) {
    LevelModel& model = attempt.board;
    const bool isMoving = !fall.entityFallPositionData.empty() || std::ranges::any_of(model.getAllCells(), [](const Cell* cell) {
        return cell->entity && cell->entity->behaveComponent.isFalling();
    });
    if (isMoving) model.isGameFieldReadyToFill = false;
}

// Pieces belong to their new cells from now on and are still seen where they were; new ones begin above their entry.
void PFallDownCommand::reparentFallEntities(const FallGameFieldVO& fall) {
    for (const auto& record : fall.entityFallPositionData) {
        Cell& cell = *attempt.board.getCell(record.endFallPosition);
        if (cell.entity != record.entity) continue;
        if (record.isEntityNew) attempt.pieces.place(*record.entity, cell);
        if (!record.entity->viewComponent || !cell.view) continue;
        if (record.isEntityNew)
            record.entity->viewComponent->object().setPosition(getViewPosition(cell) + Vec3{0, getViewSize(cell)});
        else
            viewOf(*record.entity)->setEntityParent(cell.view->object());
    }
}
