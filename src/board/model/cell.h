// One slot of the board. Plain data with the rules of damage; a view is attached on boards that are seen.
#pragma once

#include "board/model/cell_locks.h"
#include "board/model/entity.h"
#include "board/model/modifier.h"
#include "board/model/views.h"
#include "engine/event.h"
#include "engine/maths.h"

#include <map>
#include <optional>
#include <span>
#include <vector>

class LevelModel;
struct CellHit;

struct CellDamageData { // what one hit did, for those who count
    DamageType type = DamageType::NONE;
    EntityModifierTypes entityModifier = EntityModifierTypes::NONE;
    CellModifierTypes cellModifier = CellModifierTypes::NONE;
    BonusTypes bonusType = BonusTypes::NONE;
    GemColors gemColor = GemColors::NONE;
};

struct BottleAdditionalData {
    std::vector<BottleDrop> drops, dropsToUse;
    void setupBottleDrops(); // one drop of each index, by chance
};

class Cell : public Tracked {
public:
    explicit Cell(GridPosition position);
    ~Cell() override;

    GridPosition positionInModel;
    Entity* entity = nullptr; // owned by the pool of pieces; a piece that is destroyed for good leaves its cell first
    ModifiersPool modifiers{ModifiersPool::Of::CELL};
    std::optional<BottleAdditionalData> bottleAdditionalData;
    std::optional<PortalAdditionalData> portalAdditionalData;
    // A modifier that spans several cells: its cells and its top left one.
    std::map<CellModifierTypes, std::vector<GridPosition>> connectedCellsCoord;
    std::map<CellModifierTypes, GridPosition> compositeRootItemCoord;

    bool isSwitched = false;       // took part in the player's last swap
    bool isIgnoreInSearch = false; // left out of match searches
    bool isUseByAlgorithm = false; // the refill is about to replace its piece

    Walls walls;
    bool getCellWalls(Directions side) const { return walls.has(side); }
    void removeCellWall(Walls broken); // those of them that stand

    // Ordinary hits damage a cell once between two clearings of this flag.
    bool isCellDamaged() const { return damaged; }
    void setCellReadyForDamage() { damaged = false; }
    bool isCanDamageEntity() const;
    bool isCanDamageCell(bool asNeighbour, bool superExplosion) const;
    void tryToDamage(GemColors destroyColor, EntityExplosionTypes type, bool asNeighbour);
    void tryToDamageByHammer(HammerDamageType type);

    // For the rules of single obstacles
    void changeCellModifierHitPoints(); // the highest obstacle that hits can reach loses one
    void reportDamage(DamageType type, CellModifierTypes obstacle = CellModifierTypes::NONE);

    Modifier* getHigestModifier(); // never a statue, a fall door, a portal or an exit for ingredients
    const Modifier* getHigestModifier() const { return const_cast<Cell*>(this)->getHigestModifier(); }

    Event<void(Cell&, const CellDamageData&)> tryCollectTarget;
    Event<void(Cell&)> wallpaperWasDamaged, bottleWasDestroyed, pieWasDestroyed;
    Event<void(Entity&)> entityWasDamaged;
    Event<void(Directions)> onDestroyedWall;
    Event<void(InGameBoosterTypes, Cell&)> sendForInGameBoosterUseCommnand;

    Ref<ICellView> view;
    ICellBlockController* cellBlockController = nullptr;
    LevelModel* model = nullptr;

private:
    bool isEntityOpenToDamage() const;
    bool isOpenToDamage(bool asNeighbour, bool superExplosion) const;
    void report() { tryCollectTarget(*this, damageData); }
    void hitEntity(EntityExplosionTypes type, bool asNeighbour);
    void hitModifiers(const CellHit& hit);
    void setModifierAsDamaged(CellModifierTypes type, int hp);
    void damageParquetOrTiles();
    bool changeEntityModifierHitPoints(); // true when the modifier broke
    void changeEntityHitPoints();
    void setEntityAsDestroyed();

    bool damaged = false;
    CellDamageData damageData;
};

// What a cell holds and lets others do. A missing cell is a hole.
bool isContainEntity(const Cell* cell);
bool isContainGem(const Cell* cell);
bool isContainBonus(const Cell* cell);
bool isFreeGem(const Cell& cell); // without a cover
bool isFreeBonus(const Cell& cell);
bool isContainIngredient(const Cell* cell);
bool isContainIngredientOfType(const Cell* cell, IngredientTypes type);
bool isContainModifier(const Cell& cell, CellModifierTypes type);
bool isHaveAnyModifier(const Cell* cell);
bool isContainAnyModifierExcept(const Cell* cell, std::span<const CellModifierTypes> types);
int getModifierHitPoints(const Cell& cell, CellModifierTypes type); // -1 without one
bool isBlockByCellModifier(const Cell& cell);
bool isCanTakeDamage(const Cell& cell, bool asNeighbour, bool superExplosion);
bool isGemGenerationBlocker(const Cell& cell);
bool isExplodedForBonus(const Cell* cell);
bool isStopRocketPatternSearch(const Cell* cell);
bool isAllowedToSpawnBonus(const Cell& cell);
bool isAllowedToShowIngredientArrows(const Cell& cell);
bool isCellObstacleToSwitch(const Cell* cell);

constexpr Vec3 toWorld(GridPosition way) { return {static_cast<float>(way.x), static_cast<float>(-way.y)}; } // in cells
Vec3 getViewPosition(const Cell& cell);                                                                      // in the world
float getViewSize(const Cell& cell);                               // the pitch of the board as drawn
Vec3 calculateInitialPoint(float viewSize, int columns, int rows); // centre of the top left cell of a centred board

// Locks; a cell without a lock service is never locked.
bool getBlockStatus(const Cell& cell, BlockPurpose purpose);
bool isLocked(const Cell& cell); // by anybody, for anything
void blockCell(Cell& cell, CellBlockInitiatorInfo& holder, BlockPurpose purpose);
void unblockCell(Cell& cell, CellBlockInitiatorInfo& holder, BlockPurpose purpose);
void blockCellForAWhile(Cell& cell, CellBlockInitiatorInfo& holder, BlockPurpose purpose, float seconds);
