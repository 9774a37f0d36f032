#include "board/model/board_builder.h"

#include "board/model/entity_pool.h"
#include "board/model/level_file.h"
#include "board/model/level_model.h"

#include <algorithm>

namespace {

void setFigures(LevelModel& model, const LevelVO& level) {
    model.levelSize = {level.levelSize->x, level.levelSize->y};
    model.colorLimit = level.colorLimit;
    model.cookieDelayCount = level.countCookies;
    model.cookieStartLives = level.cookieStartLives;
    model.singleIceDelayCount = level.countIce;
    model.doubleIceDelayCount = level.countDoubleIce;
    model.rtba = level.rtba;
}

void setTargets(LevelModel& model, const LevelVO& level) {
    LevelTargets targets;
    for (int key = 0; const RawTarget& raw : *level.levelTargets) {
        targets.createTargetByType(raw.type, raw.subtype);
        targets.setTargetDataByType(key++, raw.limit, raw.posibleLevelCount);
    }
    model.setTargets(std::move(targets));
}

std::array<GridPosition, 4> basketBlock(GridPosition root) {
    return {root, root + GridPosition{1, 0}, root + GridPosition{0, 1}, root + GridPosition{1, 1}};
}

void addModifier(Cell& cell, Modifier modifier) {
    const CellModifierTypes type = modifier.cellModifierType();
    if (isContainModifier(cell, type)) return;
    if (modifier.portalData) cell.portalAdditionalData = modifier.portalData;
    if (!modifier.bottleDrops.empty())
        cell.bottleAdditionalData =
            BottleAdditionalData{.color = modifier.color, .drops = modifier.bottleDrops, .dropsToUse = {}};
    if (type == CellModifierTypes::PIE) modifier.cutPie(cell.model->colorLimit);
    cell.modifiers.add(std::move(modifier));
}

// A basket is written once, on its top left cell, and lies on four.
void addBaskets(Cell& cell, const LevelVO& level) {
    for (const LevelCell& record : *level.gameField)
        for (const Modifier& modifier : record.modifiers) {
            if (modifier.cellModifierType() != CellModifierTypes::BASKET) continue;
            const auto block = basketBlock(record.position);
            if (std::ranges::find(block, cell.positionInModel) == block.end()) continue;
            cell.compositeRootItemCoord[CellModifierTypes::BASKET] = record.position;
            cell.connectedCellsCoord[CellModifierTypes::BASKET].assign(block.begin(), block.end());
            addModifier(cell, modifier);
        }
}

// A statue lies hidden below its cells; a goal of the level counts it when all of them are bare.
void addStatue(LevelModel& model, const LevelCell& record, const Modifier& statue) {
    model.hiddenStatuesOriginCellsPosition[record.position] = {statue.size.x, statue.size.y};
    constexpr std::array GOAL{Target::RemoveTypes::HIDDEN_STATUE};
    const std::vector<int> keys = model.targets.getTargetsIndexByTypes(GOAL);
    if (keys.empty() || !record.compositeItem) return;

    std::vector<GridPosition> positions;
    for (int x = 0; x < record.compositeItem->size.x; ++x)
        for (int y = 0; y < record.compositeItem->size.y; ++y) positions.push_back(record.position + GridPosition{x, y});
    auto& statues = model.targets.levelTargets.at(keys.front()).hiddenStatuesTargetData;
    statues.emplace(static_cast<int>(statues.size()), std::move(positions));
}

}

void buildBoard(LevelModel& model, const LevelVO& level) {
    setFigures(model, level);
    setTargets(model, level);
    model.initializeModel();

    for (const LevelCell& record : *level.gameField) {
        Cell& cell = model.addCell(record.position);
        cell.walls = record.walls;
        addBaskets(cell, level);
        for (const Modifier& modifier : record.modifiers) {
            addModifier(cell, modifier);
            if (modifier.cellModifierType() == CellModifierTypes::HIDDEN_STATUE) addStatue(model, record, modifier);
        }
        if (record.entity) model.entityCreator->createEntityOnStartByLevelData(*record.entity, cell);
    }
}
