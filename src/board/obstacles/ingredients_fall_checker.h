// Collects the ingredients that have reached an exit: the catch cells of a board that has some, else the lowest cells.
#pragma once

#include "board/component.h"

#include <span>
#include <vector>

class IngredientsFallCheckerComponent : public BaseComponent {
public:
    explicit IngredientsFallCheckerComponent(LevelModel& model);
    void checkIngredientsFall();
    void checkIngredientsAfterSwitch(std::span<Cell* const> cells); // marks the caught ones; the next fall collects them

private:
    void collectIngredient(Cell& cell);

    bool isActing = false, usesCatchers = false;
    std::vector<Cell*> exits;
};

namespace GameFieldCalculationsHelper {
std::vector<Cell*> getLowestCells(const LevelModel& model); // of each column that has one
std::vector<GridPosition> getPositionsWithIngredientArrows(const LevelModel& model);
}
