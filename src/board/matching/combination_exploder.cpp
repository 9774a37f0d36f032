/*
 * Hits an area in two waves: first its own cells, then the neighbours gathered from the gems
 * destroyed there. The list of neighbours grows over many calls, which is why addOpenNeighbours
 * appends without clearing.
 */
#include "board/matching/combination_exploder.h"

#include "board/model/level_model.h"
#include "board/model/obstacles_helper.h"

#include <algorithm>

namespace {

bool contains(std::span<Cell* const> cells, const Cell* cell) { return std::ranges::find(cells, cell) != cells.end(); }

} // namespace

void addOpenNeighbours(std::vector<Cell*>& neighbours, const Cell& cell, std::span<Cell* const> area) {
    for (Cell* neighbour : cell.model->checkWallsOfNeighbourCells(cell))
        if (!contains(area, neighbour) && !contains(neighbours, neighbour)) neighbours.push_back(neighbour);
}

void explodeCalculatedRegion(LevelModel& model, std::span<Cell* const> explosionArea) {
    // Settled before the first hit, since hits may remove the pieces it is read from.
    const GemColors colorToDestroy = ObstaclesHelper::findDestroyedColor(explosionArea);
    std::vector<Cell*> neighbours;
    for (Cell* cell : explosionArea) {
        cell->tryToDamage(colorToDestroy, EntityExplosionTypes::COMBINATION, false);
        // Asked after the hit: a gem that outlives it passes nothing on.
        if (isContainGem(cell) && isDestroyed(cell->entity)) addOpenNeighbours(neighbours, *cell, explosionArea);
    }
    for (Cell* neighbour : neighbours) neighbour->tryToDamage(colorToDestroy, EntityExplosionTypes::COMBINATION, true);
    ObstaclesHelper::tryToRemoveHiddenStatue(model);
}
