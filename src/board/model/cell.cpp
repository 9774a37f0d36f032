#include "board/model/cell.h"

#include "board/model/level_model.h"
#include "board/model/obstacle_rules.h"

#include <algorithm>
#include <functional>

namespace {

template <class Quality> bool hasOne(const Cell& cell, Quality quality) {
    return std::ranges::any_of(cell.modifiers.all(),
                               [=](const Modifier& modifier) { return quality(rulesOf(modifier.cellModifierType())); });
}

}

Cell::Cell(GridPosition position) : positionInModel(position) {}
Cell::~Cell() = default;

void Cell::removeCellWall(Walls broken) {
    for (const Directions side : {Directions::DOWN, Directions::UP, Directions::LEFT, Directions::RIGHT}) {
        if (!broken.has(side) || !walls.has(side)) continue;
        walls.set(side, false);
        if (view) view->showWallDestroyed(side);
        onDestroyedWall(side);
    }
}

Modifier* Cell::getHigestModifier() { return modifiers.getHigestModifier(OBSTACLES_UP_TO<Bulk::BURIED>); }

// What a cell holds

bool isContainEntity(const Cell* cell) { return cell && cell->entity; }
bool isContainGem(const Cell* cell) { return isContainEntity(cell) && isGem(*cell->entity); }
bool isContainBonus(const Cell* cell) { return isContainEntity(cell) && isBonus(*cell->entity); }
bool isFreeGem(const Cell& cell) { return isContainGem(&cell) && !isHaveAnyModifier(*cell.entity); }
bool isFreeBonus(const Cell& cell) { return isContainBonus(&cell) && !isHaveAnyModifier(*cell.entity); }
bool isContainIngredient(const Cell* cell) { return isContainEntity(cell) && isIngredient(*cell->entity); }
bool isContainIngredientOfType(const Cell* cell, IngredientTypes type) {
    return isContainEntity(cell) && isCurrentIngredient(*cell->entity, type);
}
bool isContainModifier(const Cell& cell, CellModifierTypes type) { return cell.modifiers.find(type); }
bool isHaveAnyModifier(const Cell* cell) { return cell && !cell->modifiers.isEmpty(); }
bool isContainAnyModifierExcept(const Cell* cell, std::span<const CellModifierTypes> types) {
    return cell && cell->modifiers.getHigestModifier(types);
}
int getModifierHitPoints(const Cell& cell, CellModifierTypes type) { return cell.modifiers.hitPoints(type); }

// What it lets others do

bool isBlockByCellModifier(const Cell& cell) {
    return hasOne(cell, [](const ObstacleRules& it) { return it.bulk == Bulk::FULL; });
}
bool isCanTakeDamage(const Cell& cell, bool asNeighbour, bool superExplosion) {
    const Reach reach = !asNeighbour ? ON_CELL | KEY_ON_CELL : superExplosion ? BLAST_BESIDE : MATCH_BESIDE;
    return hasOne(cell, [=](const ObstacleRules& it) { return (it.reach & reach) != 0; });
}
bool isGemGenerationBlocker(const Cell& cell) { return hasOne(cell, std::mem_fn(&ObstacleRules::startsEmpty)); }
bool isExplodedForBonus(const Cell* cell) {
    return cell && !cell->isIgnoreInSearch && !(cell->entity && isBlockedForBonusAction(cell->entity));
}
bool isStopRocketPatternSearch(const Cell* cell) {
    if (!cell || cell->isIgnoreInSearch || isBlockedForAction(cell->entity)) return false;
    const Entity& entity = *cell->entity;
    return (isCookie(entity) || isAdditionalMovesBonus(entity)) && !isHaveAnyModifier(entity);
}
bool isAllowedToSpawnBonus(const Cell& cell) { return !cell.entity || isCanShuffle(*cell.entity); }
bool isAllowedToShowIngredientArrows(const Cell& cell) {
    return !cell.portalAdditionalData || !cell.portalAdditionalData->isInType;
}
bool isCellObstacleToSwitch(const Cell* cell) {
    if (!cell || isBlockByCellModifier(*cell) || isLocked(*cell)) return true;
    if (!cell->entity) return false;
    const Entity& entity = *cell->entity;
    return !canBeMached(entity) || entity.doubleBonusType != DoubleBonusTypes::NONE || entity.behaveComponent.isFalling() ||
           entity.behaveComponent.isBonusActivated;
}

// Where it is seen; a board without a picture has cells of one unit

float getViewSize(const Cell& cell) { return cell.view ? cell.view->size() : 1; }
Vec3 getViewPosition(const Cell& cell) {
    if (cell.view) return cell.view->object().position();
    const Vec3 start = cell.model ? calculateInitialPoint(1, cell.model->levelSize.x, cell.model->levelSize.y) : Vec3{};
    return start + toWorld(cell.positionInModel);
}
Vec3 calculateInitialPoint(float viewSize, int columns, int rows) {
    return {viewSize * 0.5f - static_cast<float>(columns) * viewSize * 0.5f,
            static_cast<float>(rows) * viewSize * 0.5f - viewSize * 0.5f};
}

// Locks

bool getBlockStatus(const Cell& cell, BlockPurpose purpose) {
    return cell.cellBlockController && cell.cellBlockController->getBlockStatus(cell, purpose);
}
bool isLocked(const Cell& cell) {
    return getBlockStatus(cell, BlockPurpose::FALLING) || getBlockStatus(cell, BlockPurpose::SWITCHING) ||
           getBlockStatus(cell, BlockPurpose::MATCHING);
}
void blockCell(Cell& cell, CellBlockInitiatorInfo& holder, BlockPurpose purpose) {
    if (cell.cellBlockController) cell.cellBlockController->blockCell(cell, holder, purpose);
}
void unblockCell(Cell& cell, CellBlockInitiatorInfo& holder, BlockPurpose purpose) {
    if (cell.cellBlockController) cell.cellBlockController->unblockCell(cell, holder, purpose);
}
void blockCellForAWhile(Cell& cell, CellBlockInitiatorInfo& holder, BlockPurpose purpose, float seconds) {
    if (cell.cellBlockController) cell.cellBlockController->blockCellForAWhile(cell, holder, purpose, seconds);
}
