// The board of a level: its grid of cells, its goals, and what the level file says about new pieces.
#pragma once

#include "board/model/cell.h"
#include "board/model/level_rtba_config.h"
#include "board/model/targets.h"
#include "engine/ordered_map.h"

#include <array>
#include <memory>
#include <vector>

class EntityCreatorAndPool;

struct LevelSize {
    int x = 0, y = 0; // columns, rows
};

// Neighbours, in the orders that searches rely on.
constexpr std::array<GridPosition, 4> SIDE_NEIGHBOURS{{{-1, 0}, {1, 0}, {0, -1}, {0, 1}}};
constexpr std::array<GridPosition, 4> DIAGONAL_NEIGHBOURS{{{-1, 1}, {-1, -1}, {1, 1}, {1, -1}}};
constexpr std::array<GridPosition, 4> DISTANT_NEIGHBOURS{{{0, 2}, {0, -2}, {2, 0}, {-2, 0}}};
constexpr std::array<GridPosition, 8> ALL_NEIGHBOURS{{{-1, 0}, {1, 0}, {0, -1}, {0, 1}, {-1, 1}, {-1, -1}, {1, 1}, {1, -1}}};

class CellList { // a few cells, kept in place
public:
    void add(Cell* cell) { cells[count++] = cell; }
    Cell* const* begin() const { return cells.data(); }
    Cell* const* end() const { return cells.data() + count; }
    Cell* operator[](std::size_t index) const { return cells[index]; }
    std::size_t size() const { return count; }
    bool empty() const { return count == 0; }
    operator std::vector<Cell*>() const { return {begin(), end()}; }

private:
    std::array<Cell*, ALL_NEIGHBOURS.size()> cells{};
    std::size_t count = 0;
};

// One cell as it was before a trial fall.
struct CellCopy {
    ModifiersPool cellModifiersCopy{ModifiersPool::Of::CELL};
    Entity* entityCopy = nullptr;
    EntityBehaviourComponent entityBehaveComponent;
    ModifiersPool entityModifiersCopy{ModifiersPool::Of::ENTITY};
};

class LevelModel : public Tracked {
public:
    LevelModel();
    ~LevelModel() override;

    int levelId = 0, levelVersion = 0;
    LevelSize levelSize;
    int colorLimit = 5;
    int cookieDelayCount = 0, cookieStartLives = 0, singleIceDelayCount = 0, doubleIceDelayCount = 0;
    LevelRtbaConfig rtba;
    OrderedMap<GridPosition, GridPosition> hiddenStatuesOriginCellsPosition; // top left cell -> columns, rows
    std::map<IngredientTypes, int> possibleIngredientsCount;                 // how many of each the level may bring in
    int activeBonusCounter = 0; // special pieces, boosters and pies whose action is under way
    int failCounter = 0;        // purchases of extra moves in this attempt
    bool isFieldCreated = false;
    EntityCreatorAndPool* entityCreator = nullptr; // the level's pieces

    void initializeModel();               // an empty grid of levelSize; targets and parameters are set before
    void destroyModel();                  // ends the attempt: the cells are gone after it
    Cell& addCell(GridPosition position); // its events reach the model

    // Cells. A hole, like every place outside the board, has none.
    Cell* getCell(GridPosition position) const { return getCell(position.x, position.y); }
    Cell* getCell(int column, int row) const {
        return isPositionOutOfBounds(column, row) ? nullptr : grid[column * levelSize.y + row].get();
    }
    bool isCellExist(GridPosition position) const { return getCell(position); }
    bool isPositionOutOfBounds(int column, int row) const {
        return column < 0 || row < 0 || column >= levelSize.x || row >= levelSize.y;
    }
    const std::vector<Cell*>& getAllCells() const { return cells; } // column by column, each from the top
    std::vector<Cell*> getAllCellsWithColor(GemColors color) const;
    std::vector<Cell*> getAllCellsExceptJelly(GemColors color) const; // NONE: every cell; else bare of windows
    std::vector<Cell*> getPrevalentColorOnField(std::span<Cell* const> exceptionCells = {}) const;
    std::vector<Cell*> getColumn(int column) const;
    std::array<Cell*, 8> getAllNeighbourCells(const Cell& cell) const; // by NeigbourCellPosition
    CellList getNeighborCells(GridPosition position, std::span<const GridPosition> ways = SIDE_NEIGHBOURS) const;
    CellList checkWallsOfNeighbourCells(const Cell& current) const; // the cells beside it with no wall between
    bool isHaveIngredientsInColumn(IngredientTypes type, int column) const;

    // All cells at once.
    void setCellsReadyForDamage();
    void resetAllIgnoreAttributes();
    void removeDestroyedEnities();
    void removeDestroyedEntity(Cell& cell);
    void dropEntitiesDestroyFlag();
    void reopenPortals();                                                           // to those who have been through them
    void returnGamefieldBeforeFallDownCalculations(std::span<const CellCopy> copy); // one for each of getAllCells()

    // Stable: nothing moves, fires or is locked, and no entry waits for a piece. Recomputed at the end of every step.
    bool isGameFieldStable() const { return isGameFieldReadyToFill && isGameFieldFilled; }
    bool isGameFieldReadyToFill = false, isGameFieldFilled = false;
    bool checkGameFieldIsReadyToFill() const;
    void checkGameFieldOnFilled(bool isPlayerDidFirstMove);

    // Targets
    LevelTargets targets;
    void setTargets(LevelTargets targets);
    void tryCollectTarget(Cell& cell, const CellDamageData& damage);
    void collectIngredient(Cell& cell);
    void increaseTargetByType(CellModifierTypes type, std::span<const GridPosition> positions);
    void checkLevelTargetsComplete();

    Event<void(LevelTargets&)> onLevelTargetChanges;
    Event<void()> onLevelTargetsComplete;
    Event<void(GridPosition, Vec3, int, Target&)> onTargetCollect; // cell, its place in the world, target key
    Event<void(Cell&)> onWallpaperWasDamaged;
    Event<void(Cell&)> onColorBottleWasDestroyed; // its drops have been chosen: bottleAdditionalData->dropsToUse
    Event<void(Cell&)> onPieWasDestroyed;         // its last slice went: the pie strikes the whole board
    Event<void(const Cell&, int)> onMoreMoves;    // extra moves came from a piece
    Event<void()> weHaveDestroyedGems;            // the refill plans the next pieces
    bool needSendPrediction = false;              // it has not heard yet of the cells marked since

private:
    bool portalIsBlocker(const Cell& cell) const;                  // an exit that gets nothing
    bool checkBlockedInPortalCell(GridPosition portalEntry) const; // because this can't deliver
    void handleComleteData(Cell& cell, std::span<const int> advancedTargets);
    void setupPossibleIngredientsCount();

    std::vector<std::unique_ptr<Cell>> grid; // [column * rows + row]
    std::vector<Cell*> cells;
    CellBlockInitiatorInfo ingredientFall;
};
