#include "board/refill/ingredients_generator.h"

#include "board/model/entity_pool.h"

#include <algorithm>

IngredientsGeneratorComponent::IngredientsGeneratorComponent(LevelModel& board) : BaseComponent(board) {
    for (const auto& [key, target] : model->targets.levelTargets)
        if (target.isIngredient()) levelIngredientTypes.push_back(target.getIngredientType());
}

// Only a piece that stays on its entry cell becomes one: it begins its way at the very top.
void IngredientsGeneratorComponent::checkAddingIngredients(FallGameFieldVO& fall) {
    for (auto& record : fall.entityFallPositionData)
        if (record.isEntityNew && record.fallPath.size() == 1)
            redefineEntityToIngredient(*record.entity, record.startFallPosition.x);
    checkAddingPossiblity();
}

void IngredientsGeneratorComponent::redefineEntityToIngredient(Entity& entity, int column) {
    for (const IngredientTypes type : levelIngredientTypes) {
        if (!canAddNow[type] || model->isHaveIngredientsInColumn(type, column) || !isNeeded(type)) continue;
        model->entityCreator->modifyEntity(entity, type);
        canAddNow[type] = false;
        return;
    }
}

bool IngredientsGeneratorComponent::isNeeded(IngredientTypes type) const {
    const Target& target = targetOf(type);
    return ingredientOnFieldCount(type) + target.currentCount < target.limitCount;
}

void IngredientsGeneratorComponent::checkAddingPossiblity() {
    for (const auto& [key, target] : model->targets.levelTargets) {
        if (!target.isIngredient() || target.isCompleted()) continue;
        const IngredientTypes type = target.getIngredientType();
        canAddNow[type] = ingredientOnFieldCount(type) < model->possibleIngredientsCount.at(type);
    }
}

int IngredientsGeneratorComponent::ingredientOnFieldCount(IngredientTypes type) const {
    return static_cast<int>(
        std::ranges::count_if(model->getAllCells(), [&](const Cell* cell) { return isContainIngredientOfType(cell, type); }));
}

const Target& IngredientsGeneratorComponent::targetOf(IngredientTypes type) const {
    return std::ranges::find_if(
               model->targets.levelTargets,
               [&](const auto& target) { return target.second.isIngredient() && target.second.getIngredientType() == type; })
        ->second;
}
