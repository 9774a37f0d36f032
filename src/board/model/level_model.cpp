/*
 * Holds the board of one attempt, answers searches over it and passes what happens in its cells on
 * to the level. The grid owns the cells and finds them by position, while a sorted list of plain
 * pointers serves every walk over the board. Set levelSize and the targets first, then call
 * initializeModel, then addCell for each position that isn't a hole. Damage reported by a cell
 * goes to the targets, and their progress comes out as events. Pieces belong to entityCreator, so
 * a cell gives its piece back there when it is destroyed or collected.
 */
#include "board/model/level_model.h"

#include "board/model/common_use_methods.h"
#include "board/model/entity_pool.h"

#include <algorithm>

namespace {

constexpr float INGREDIENT_REMOVE_TIME = 0.204f; // seconds; nothing falls into the cell that an ingredient has left

// By NeigbourCellPosition
constexpr std::array<GridPosition, 8> NEIGHBOUR_POSITIONS{{{-1, 0}, {1, 0}, {0, -1}, {0, 1}, {-1, -1}, {-1, 1}, {1, -1}, {1, 1}}};

}

LevelModel::LevelModel() = default;
LevelModel::~LevelModel() = default;

void LevelModel::initializeModel() {
    isFieldCreated = false;
    isGameFieldReadyToFill = isGameFieldFilled = false;
    cells.clear();
    grid.clear();
    // Every place starts as a null pointer, which is a hole until addCell fills it.
    grid.resize(static_cast<std::size_t>(levelSize.x) * levelSize.y);
    hiddenStatuesOriginCellsPosition.clear();
    setupPossibleIngredientsCount();
}

void LevelModel::setupPossibleIngredientsCount() {
    possibleIngredientsCount.clear();
    // If two targets name the same ingredient, emplace keeps the count of the first.
    for (const auto& [key, target] : targets.levelTargets)
        if (target.isIngredient()) possibleIngredientsCount.emplace(target.getIngredientType(), target.possibleLevelCount);
}

// Pieces go back to their creator before the cells that point to them are freed. The zero
// levelSize then puts every position out of bounds, so getCell returns null instead of indexing
// the empty grid.
void LevelModel::destroyModel() {
    for (Cell* cell : cells)
        if (Entity* entity = std::exchange(cell->entity, nullptr); entity && entityCreator) entityCreator->destroyEntity(*entity);
    cells.clear();
    grid.clear();
    levelSize = {};
    targets = {};
    failCounter = activeBonusCounter = 0;
    needSendPrediction = false;
}

// The position must lie inside levelSize and have no cell yet: replacing one in the grid would
// free a cell that the sorted list still points to.
Cell& LevelModel::addCell(GridPosition position) {
    auto made = std::make_unique<Cell>(position);
    Cell& cell = *made;
    cell.model = this;
    cell.tryCollectTarget.add(this, &LevelModel::tryCollectTarget);
    cell.wallpaperWasDamaged.add(this, [this](Cell& damaged) { onWallpaperWasDamaged(damaged); });
    cell.pieWasDestroyed.add(this, [this](Cell& pie) { onPieWasDestroyed(pie); });
    cell.bottleWasDestroyed.add(this, [this](Cell& bottle) {
        if (!bottle.bottleAdditionalData) return;
        bottle.bottleAdditionalData->setupBottleDrops();
        onColorBottleWasDestroyed(bottle);
    });
    // The event names only the piece, so the handler captures its cell. The reference holds
    // because the cell lives on the heap and doesn't move when its owning pointer does.
    cell.entityWasDamaged.add(this, [this, &cell](Entity& entity) {
        if (isAdditionalMovesBonus(entity)) onMoreMoves(cell, entity.subtype);
    });
    // Columns lie one after another: with 9 rows, column 2, row 3 is at 2 * 9 + 3 = 21.
    grid[position.x * levelSize.y + position.y] = std::move(made);
    // Sorted insertion keeps the list column by column in whatever order cells are added;
    // checkGameFieldOnFilled depends on it.
    cells.insert(std::ranges::upper_bound(cells, position, {}, [](const Cell* other) { return other->positionInModel; }), &cell);
    return cell;
}

// Cells

std::vector<Cell*> LevelModel::getAllCellsWithColor(GemColors color) const {
    std::vector<Cell*> found;
    if (color == GemColors::NONE) return found;
    std::ranges::copy_if(cells, std::back_inserter(found),
                         [&](const Cell* cell) { return cell->entity && isCurrentColor(*cell->entity, color); });
    return found;
}

std::vector<Cell*> LevelModel::getAllCellsExceptJelly(GemColors color) const {
    if (color == GemColors::NONE) return cells;
    std::vector<Cell*> found = getAllCellsWithColor(color);
    // The piece needs no null check, since getAllCellsWithColor returns only cells that have one.
    std::erase_if(found, [](const Cell* cell) { return !canBeMached(*cell->entity); });
    return found;
}

// Cells in exceptionCells are neither counted nor returned. On a tie the colour met first in board
// order wins: for colours 3, 1, 1, 3 both count two, and 3 is chosen because its firstMet is 0
// against 1.
std::vector<Cell*> LevelModel::getPrevalentColorOnField(std::span<Cell* const> exceptionCells) const {
    constexpr auto COLOURS = static_cast<std::size_t>(GemColors::MAX);
    std::array<int, COLOURS> counts{}, firstMet{};
    const auto counted = [&](const Cell* cell) {
        return isContainGem(cell) && canBeMached(*cell->entity) &&
               std::ranges::find(exceptionCells, cell) == exceptionCells.end();
    };
    int met = 0;
    for (const Cell* cell : cells) {
        if (!counted(cell)) continue;
        const auto color = static_cast<std::size_t>(cell->entity->gemColor());
        if (counts[color]++ == 0) firstMet[color] = met++;
    }
    std::size_t best = 0;
    for (std::size_t color = 1; color < COLOURS; ++color)
        if (counts[color] > counts[best] || (counts[color] == counts[best] && firstMet[color] < firstMet[best])) best = color;

    std::vector<Cell*> found;
    // With nothing counted, best is still 0 without having won, so the result stays empty.
    if (counts[best] > 0)
        std::ranges::copy_if(cells, std::back_inserter(found), [&](const Cell* cell) {
            return counted(cell) && static_cast<std::size_t>(cell->entity->gemColor()) == best;
        });
    return found;
}

std::vector<Cell*> LevelModel::getColumn(int column) const {
    std::vector<Cell*> found;
    // Holes are skipped, so an index in the result isn't a row number.
    for (int row = 0; row < levelSize.y; ++row)
        if (Cell* cell = getCell(column, row)) found.push_back(cell);
    return found;
}

std::array<Cell*, 8> LevelModel::getAllNeighbourCells(const Cell& cell) const {
    std::array<Cell*, 8> found;
    // Holes and places off the board stay in the array as null, so that each index keeps its
    // direction.
    for (std::size_t i = 0; i < found.size(); ++i) found[i] = getCell(cell.positionInModel + NEIGHBOUR_POSITIONS[i]);
    return found;
}

// CellList has room for eight cells and add doesn't check it, so pass at most eight ways.
CellList LevelModel::getNeighborCells(GridPosition position, std::span<const GridPosition> ways) const {
    CellList found;
    for (const GridPosition way : ways)
        if (Cell* cell = getCell(position + way)) found.add(cell);
    return found;
}

CellList LevelModel::checkWallsOfNeighbourCells(const Cell& current) const {
    CellList found;
    for (Cell* cell : getNeighborCells(current.positionInModel))
        if (!CommonUseMethods::isWallOnPath(current, *cell)) found.add(cell);
    return found;
}

bool LevelModel::isHaveIngredientsInColumn(IngredientTypes type, int column) const {
    for (int row = 0; row < levelSize.y; ++row)
        if (isContainIngredientOfType(getCell(column, row), type)) return true;
    return false;
}

// All cells at once

void LevelModel::setCellsReadyForDamage() {
    for (Cell* cell : cells) cell->setCellReadyForDamage();
}

void LevelModel::resetAllIgnoreAttributes() {
    for (Cell* cell : cells) cell->isIgnoreInSearch = false;
}

void LevelModel::removeDestroyedEnities() {
    for (Cell* cell : cells) removeDestroyedEntity(*cell);
}

void LevelModel::removeDestroyedEntity(Cell& cell) {
    // The cell lets go of the piece before the pool receives it, so a reused piece is never still
    // held here.
    if (isDestroyed(cell.entity)) entityCreator->addToPool(*std::exchange(cell.entity, nullptr));
}

void LevelModel::dropEntitiesDestroyFlag() {
    for (Cell* cell : cells)
        if (cell->entity) cell->entity->behaveComponent.isDestroyed = false;
}

void LevelModel::reopenPortals() {
    for (const Cell* cell : cells)
        if (cell->entity) cell->entity->behaveComponent.portalsPassed.clear();
}

// Copies are matched by index, so no cell may be added or removed after they were taken. Only
// pointers to pieces were saved: each saved piece must still exist, and one that arrived since
// then just loses its cell, without going to the pool.
void LevelModel::returnGamefieldBeforeFallDownCalculations(std::span<const CellCopy> copy) {
    for (std::size_t i = 0; i < cells.size(); ++i) {
        Cell& cell = *cells[i];
        const CellCopy& before = copy[i];
        cell.modifiers = before.cellModifiersCopy;
        cell.entity = before.entityCopy;
        if (!cell.entity) continue;
        cell.entity->behaveComponent = before.entityBehaveComponent;
        cell.entity->modifiers = before.entityModifiersCopy;
    }
}

// How the board stands

bool LevelModel::checkGameFieldIsReadyToFill() const {
    // A running action may leave no trace in the cells, so the counter is asked first. A locked
    // cell delays the refill even when it is empty.
    if (activeBonusCounter > 0) return false;
    return std::ranges::none_of(cells, [](const Cell* cell) {
        return (cell->entity && (cell->entity->behaveComponent.isFalling() || cell->entity->isBonusActive())) || isLocked(*cell);
    });
}

void LevelModel::checkGameFieldOnFilled(bool isPlayerDidFirstMove) {
    const auto isFallDoor = [](const Cell* cell) { return isContainModifier(*cell, CellModifierTypes::FALL_DOOR); };
    const bool hasFallDoors = std::ranges::any_of(cells, isFallDoor);
    int column = -1; // whose topmost cell was seen
    const auto isEntry = [&](const Cell* cell) {
        // Works only if called once for each cell in board order. For columns 0, 0, 1 the
        // remembered value goes from -1 to 0, stays, then becomes 1, so the first and third cells
        // are topmost. Below a hole, the topmost cell may be in a lower row.
        const bool isTopmost = std::exchange(column, cell->positionInModel.x) != cell->positionInModel.x;
        return hasFallDoors ? isFallDoor(cell) : isTopmost;
    };
    // Before the player's first move the board counts as filled unseen. Afterwards an empty entry
    // holds it back, unless a modifier, a wall above or a blocked portal keeps pieces out. isEntry
    // stands first in the condition so that it sees each cell visited.
    isGameFieldFilled = !isPlayerDidFirstMove || std::ranges::all_of(cells, [&](const Cell* cell) {
        return !isEntry(cell) || cell->entity || isBlockByCellModifier(*cell) || cell->getCellWalls(Directions::UP) ||
               portalIsBlocker(*cell);
    });
}

bool LevelModel::portalIsBlocker(const Cell& cell) const {
    const auto& portal = cell.portalAdditionalData;
    // For an exit, supporterPosition is the entrance that feeds it.
    return portal && !portal->isInType && checkBlockedInPortalCell(portal->supporterPosition);
}

bool LevelModel::checkBlockedInPortalCell(GridPosition portalEntry) const {
    const Cell* entry = getCell(portalEntry);
    // An empty entrance counts as blocked too, as it has nothing to send.
    if (!entry || !entry->entity || !isCanFall(*entry->entity) || isBlockByCellModifier(*entry)) return true;
    const Cell* below = getCell(portalEntry + step(Directions::DOWN));
    // The wall under the entrance may be recorded on either of the two cells that share that side,
    // so both are asked.
    return entry->getCellWalls(Directions::DOWN) || (below && below->getCellWalls(Directions::UP));
}

// Targets

void LevelModel::setTargets(LevelTargets newTargets) {
    targets = std::move(newTargets);
    onLevelTargetChanges(targets);
}

void LevelModel::tryCollectTarget(Cell& cell, const CellDamageData& damage) {
    handleComleteData(cell, targets.tryCollectTarget(damage));
}

void LevelModel::collectIngredient(Cell& cell) {
    // The targets must look at the cell while the ingredient is still in it, so pooling comes
    // second. The block comes last and keeps the emptied cell from being filled at once.
    handleComleteData(cell, targets.collectIngredient(cell));
    entityCreator->addToPool(*std::exchange(cell.entity, nullptr));
    blockCellForAWhile(cell, ingredientFall, BlockPurpose::FALLING, INGREDIENT_REMOVE_TIME);
}

void LevelModel::handleComleteData(Cell& cell, std::span<const int> advancedTargets) {
    // Each key must exist in levelTargets, as at() throws otherwise. Completion is checked after
    // the loop, so listeners hear of every collected target before the level is reported complete.
    for (const int key : advancedTargets)
        onTargetCollect(cell.positionInModel, getViewPosition(cell), key, targets.levelTargets.at(key));
    checkLevelTargetsComplete();
}

void LevelModel::increaseTargetByType(CellModifierTypes type, std::span<const GridPosition> positions) {
    // The target grows once by the number of positions, before any event. With three positions,
    // all three events therefore carry the final target.
    targets.increaseTargetByType(type, static_cast<int>(positions.size()));
    const int key = targets.getTargetIndexByType(type);
    if (key < 0) return;
    // Each position must have a cell, because the result of getCell is dereferenced unchecked.
    for (const GridPosition position : positions)
        onTargetCollect(position, getViewPosition(*getCell(position)), key, targets.levelTargets.at(key));
}

void LevelModel::checkLevelTargetsComplete() {
    // Nothing remembers that this was raised: while the targets stay complete, each further check
    // raises it again.
    if (targets.isAllTargetsCompleted()) onLevelTargetsComplete();
}
