#include "board/refill/refill_makers.h"

#include "board/model/entity_pool.h"

void CookieCreatorComponent::recalculateEntities(FallGameFieldVO& fall) {
    if (model->cookieDelayCount <= 0) return;
    int piecesSinceLast = 0;
    for (auto& record : fall.entityFallPositionData) {
        if (++piecesSinceLast < model->cookieDelayCount || !record.isEntityNew || isIngredient(*record.entity)) continue;
        model->entityCreator->modifyEntityToCookie(*record.entity, model->cookieStartLives);
        piecesSinceLast = 0;
    }
}

void IceGeneratorComponent::recalculateEntities(FallGameFieldVO& fall) {
    const auto isDue = [&](int interval) { return interval > 0 && iceGenerationCounter % interval == 0; };
    for (auto& record : fall.entityFallPositionData) {
        if (!record.isEntityNew) continue;
        ++iceGenerationCounter;
        if (isDue(model->doubleIceDelayCount))
            model->entityCreator->addEntityModifierInGame(*record.entity, EntityModifierTypes::ICE, 2);
        else if (isDue(model->singleIceDelayCount))
            model->entityCreator->addEntityModifierInGame(*record.entity, EntityModifierTypes::ICE, 1);
    }
}
