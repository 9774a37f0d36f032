// Rules about walls, explosions and special pieces that the whole board shares.
#pragma once

#include "board/model/targets.h"

#include <array>
#include <map>
#include <span>

namespace CommonUseMethods {

// A wall between two neighbours may stand on either of them.
bool isWallOnPath(const Cell& selectedCell, const Cell& destinationCell);

// For each cell of an area the walls towards other cells of it.
std::map<GridPosition, Walls> findWallsInsideExplosionAreaPerimeter(std::span<const GridPosition> explosionArea);

bool isSuperExplosion(EntityExplosionTypes type); // all but what plain matches and conversions do
bool isBomusExplosionType(EntityExplosionTypes type);
int convertTypeToPriority(BonusTypes type); // lower is stronger

bool entityIsNotInTargets(const std::map<int, Target>& targets, const Entity& entity);

// Where a special piece may take the place of a gem that no goal wants; none: nowhere.
Cell* getRandomCellForEndGameBooster(const LevelModel& model);

} // namespace CommonUseMethods

struct WallInCombinationChecker {
    static bool hasWallBetween(GridPosition first, GridPosition second, const LevelModel& model); // a hole has none
};
