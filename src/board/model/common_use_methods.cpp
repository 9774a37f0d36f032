#include "board/model/common_use_methods.h"

#include "board/model/level_model.h"
#include "engine/services.h"

#include <algorithm>

namespace CommonUseMethods {

bool isWallOnPath(const Cell& selectedCell, const Cell& destinationCell) {
    const Directions side = sideTowards(destinationCell.positionInModel - selectedCell.positionInModel);
    return selectedCell.getCellWalls(side) || destinationCell.getCellWalls(opposite(side));
}

std::map<GridPosition, Walls> findWallsInsideExplosionAreaPerimeter(std::span<const GridPosition> explosionArea) {
    std::map<GridPosition, Walls> inner;
    for (const GridPosition position : explosionArea)
        for (const Directions side : WALL_ORDER)
            inner[position].set(side, std::ranges::find(explosionArea, position + step(side)) != explosionArea.end());
    return inner;
}

bool isSuperExplosion(EntityExplosionTypes type) { return type > EntityExplosionTypes::COMBINATION; }

bool isBomusExplosionType(EntityExplosionTypes type) {
    return isSuperExplosion(type) && type != EntityExplosionTypes::RAINBOW && type != EntityExplosionTypes::KEY_CHEST;
}

int convertTypeToPriority(BonusTypes type) {
    switch (type) {
    case BonusTypes::RAINBOW: return 0;
    case BonusTypes::BOMB: return 3;
    case BonusTypes::ROCKET_H: return 6;
    case BonusTypes::ROCKET_V: return 9;
    case BonusTypes::GLIDER: return 12;
    default: return 15;
    }
}

bool entityIsNotInTargets(const std::map<int, Target>& targets, const Entity& entity) {
    return std::ranges::none_of(targets, [&](const auto& entry) {
        const Target& target = entry.second;
        return target.isGemCollect() && entity.is(EntityTypes::GEM) && entity.gemColor() == target.getGemColor();
    });
}

Cell* getRandomCellForEndGameBooster(const LevelModel& model) {
    std::vector<Cell*> cells;
    for (Cell* cell : model.getAllCells()) {
        const Entity* entity = cell->entity;
        if (entity && entity->is(EntityTypes::GEM) && !isHaveAnyModifier(*entity) &&
            entityIsNotInTargets(model.targets.levelTargets, *entity))
            cells.push_back(cell);
    }
    return cells.empty() ? nullptr : cells[engine().random.whole(0, static_cast<int>(cells.size()))];
}

} // namespace CommonUseMethods

bool WallInCombinationChecker::hasWallBetween(GridPosition first, GridPosition second, const LevelModel& model) {
    const Cell *from = model.getCell(first), *to = model.getCell(second);
    return from && to && CommonUseMethods::isWallOnPath(*from, *to);
}
