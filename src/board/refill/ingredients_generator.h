// Brings ingredients onto boards that ask for them: one of a kind in a refill, in a column that has none of it, and never
// more than the goal still needs.
#pragma once

#include "board/component.h"
#include "board/refill/fall_game_field.h"

#include <map>

class IngredientsGeneratorComponent : public BaseComponent {
public:
    explicit IngredientsGeneratorComponent(LevelModel& model);
    void checkAddingIngredients(FallGameFieldVO& fall);

private:
    void redefineEntityToIngredient(Entity& entity, int column);
    bool isNeeded(IngredientTypes type) const;
    void checkAddingPossiblity();
    int ingredientOnFieldCount(IngredientTypes type) const;
    const Target& targetOf(IngredientTypes type) const;

    std::vector<IngredientTypes> levelIngredientTypes; // in the order of the goals
    std::map<IngredientTypes, bool> canAddNow;         // as the last refill left it: the first one brings none
};
