/*
 * Settles the kind of each piece that a fall brought in, by walking the fall's record in its order
 * and changing the entities in place. In play the kind comes from the refill's plan for the entry
 * column; in a trial fall a gem gets a colour that makes no match where it comes to rest, if there
 * is one. Both passes skip records that aren't new or already have their final kind.
 */
#include "board/engine/fall_down_decision.h"

#include "board/model/entity_pool.h"
#include "board/refill/color_choose_helper.h"
#include "board/refill/decision_maker.h"
#include "engine/services.h"

void FallDownDecisionComponent::recalculateEntitiesWithHelpOfMoveData(FallGameFieldVO& fall, ILevelController& levelController) {
    EntityCreatorAndPool& pool = *levelController.entityPool;
    for (auto& record : fall.entityFallPositionData) {
        if (!record.isEntityNew || record.isEntityRecolored) continue;
        GFF_DecisionMaker& decisionMaker = *levelController.howFillTheFieldDecisionMaker;
        decisionMaker.prepareToGetGemAtColumn(record.startFallPosition.x);
        GFF_NewEntityData planned = decisionMaker.getGemFallingAtColumn(record.startFallPosition.x);
        // Subtype 0 on a planned gem leaves the colour open, so one is drawn here; on another type
        // 0 is passed on as it stands.
        if (planned.type == EntityTypes::GEM && planned.subtype == 0) planned.subtype = static_cast<int>(anyColor());

        if (planned.type == EntityTypes::COOKIE)
            pool.modifyEntityToCookie(*record.entity, planned.hp);
        else
            pool.modifyEntity(*record.entity, planned.type, planned.subtype);
        if (planned.isIceAdding) pool.addEntityModifierInGame(*record.entity, EntityModifierTypes::ICE, planned.iceHP);
    }
}

void FallDownDecisionComponent::recalculateEntities(FallGameFieldVO& fall) {
    for (auto& record : fall.entityFallPositionData) {
        const Entity& entity = *record.entity;
        if (!record.isEntityNew || record.isEntityRecolored || !isGem(entity) || isCurrentColor(entity, GemColors::MULTICOLOR))
            continue;
        // The end position counts, not the entry cell, because the gem is judged where it rests.
        GemColors color = ColorChooseHelper::getPossibleColorByNoCombinationCheck(*model, record.endFallPosition);
        if (color == GemColors::NONE) color = anyColor();
        model->entityCreator->modifyEntity(*record.entity, EntityTypes::GEM, static_cast<int>(color));
    }
}

// A match at once is better than a gem that can never match.
GemColors FallDownDecisionComponent::anyColor() const {
    return static_cast<GemColors>(engine().random.whole(1, model->colorLimit + 1));
}
