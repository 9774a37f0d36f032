/*
 * Walks the records of a fall in order and gives the new pieces their final kind. In play the
 * decision maker supplies each piece by its entry column, so the records have to stay in the order
 * of entry; in a trial fall the colour depends on the cell where the piece stops.
 */
#include "board/refill/fall_down_decision.h"

#include "board/model/entity_pool.h"
#include "board/refill/color_choose_helper.h"
#include "board/refill/decision_maker.h"

void FallDownDecisionComponent::recalculateEntitiesWithHelpOfMoveData(FallGameFieldVO& fall, GFF_DecisionMaker& decisionMaker) {
    EntityCreatorAndPool& pool = *model->entityCreator;
    for (auto& record : fall.entityFallPositionData) {
        if (!record.isEntityNew) continue;
        decisionMaker.prepareToGetGemAtColumn(record.startFallPosition.x);
        GFF_NewEntityData planned = decisionMaker.getGemFallingAtColumn(record.startFallPosition.x);
        // Subtype 0 is a gem without a planned colour, as when the column had no plan.
        if (planned.type == EntityTypes::GEM && planned.subtype == 0)
            planned.subtype = static_cast<int>(ColorChooseHelper::anyColor(*model));

        if (planned.type == EntityTypes::COOKIE)
            pool.modifyEntityToCookie(*record.entity, planned.hp);
        else
            pool.modifyEntity(*record.entity, {planned.type, planned.subtype});
        if (planned.isIceAdding) pool.addEntityModifierInGame(*record.entity, EntityModifierTypes::ICE, planned.iceHP);
    }
}

void FallDownDecisionComponent::recalculateEntities(FallGameFieldVO& fall) {
    for (auto& record : fall.entityFallPositionData) {
        if (!record.isEntityNew || !isCurrentColor(*record.entity, GemColors::NONE)) continue;
        const GemColors color = ColorChooseHelper::getPossibleColorByNoCombinationCheck(*model, record.endFallPosition);
        // Written to the model at once, so the next check is handed a board with this colour on
        // it.
        model->entityCreator->modifyEntity(*record.entity, color);
    }
}
