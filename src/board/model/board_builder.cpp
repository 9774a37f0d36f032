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

bool addModifier(Cell& cell, Modifier modifier) { // only the first of its type
    const CellModifierTypes type = modifier.cellModifierType();
    if (isContainModifier(cell, type)) return false;
    if (type != CellModifierTypes::PORTAL) modifier.portalData.reset(); // nobody has checked it there
    if (type != CellModifierTypes::BOTTLE) modifier.bottleDrops.clear();
    if (modifier.portalData) cell.portalAdditionalData = modifier.portalData;
    if (!modifier.bottleDrops.empty())
        cell.bottleAdditionalData = BottleAdditionalData{.drops = modifier.bottleDrops, .dropsToUse = {}};
    if (type == CellModifierTypes::PIE) modifier.cutPie(cell.model->colorLimit);
    cell.modifiers.add(std::move(modifier));
    return true;
}

// A basket is written once, on its top left cell, and lies on four.
void addBaskets(Cell& cell, const LevelVO& level) {
    for (const LevelCell& record : *level.gameField)
        for (const Modifier& modifier : record.modifiers) {
            if (modifier.cellModifierType() != CellModifierTypes::BASKET) continue;
            if (std::ranges::find(BASKET_CELLS, cell.positionInModel - record.position) == BASKET_CELLS.end()) continue;
            if (!addModifier(cell, modifier)) continue;
            cell.compositeRootItemCoord[CellModifierTypes::BASKET] = record.position;
            for (const GridPosition part : BASKET_CELLS)
                cell.connectedCellsCoord[CellModifierTypes::BASKET].push_back(record.position + part);
        }
}

// A statue lies hidden below its cells; a goal of the level counts it when all of them are bare.
void addStatue(LevelModel& model, const LevelCell& record, const Modifier& statue) {
    model.hiddenStatuesOriginCellsPosition[record.position] = statue.size;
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
        for (const Modifier& modifier : record.modifiers)
            if (addModifier(cell, modifier) && modifier.cellModifierType() == CellModifierTypes::HIDDEN_STATUE)
                addStatue(model, record, modifier);
        if (record.entity) model.entityCreator->createEntityOnStartByLevelData(*record.entity, cell);
    }
}
