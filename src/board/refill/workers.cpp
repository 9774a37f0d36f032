#include "board/refill/workers.h"

#include "board/model/common_use_methods.h"
#include "board/model/entity_pool.h"
#include "board/refill/algorithm_data.h"
#include "board/refill/chance.h"
#include "board/refill/color_choose_helper.h"
#include "core/player_field_behaviour.h"
#include "core/session.h"

#include <algorithm>
#include <numeric>

namespace {

// Offers the shapes that make this type in random order, each in all its directions before the next, until one is taken.
template <class PatternsHolder, class Take> bool tryShapes(BonusTypes type, const Take& take) {
    std::vector<int> patterns(PatternsHolder::getNeededPatternCombinationsCount(type));
    std::iota(patterns.begin(), patterns.end(), 0);
    while (!patterns.empty()) {
        const int pattern = anyOf(patterns);
        std::vector directions{Directions::LEFT, Directions::RIGHT, Directions::UP, Directions::DOWN};
        while (!directions.empty()) {
            const Directions direction = anyOf(directions);
            const auto* shape = PatternsHolder::getCombinationPattern(type, pattern, direction);
            if (shape && take(*shape)) return true;
            std::erase(directions, direction);
        }
        std::erase(patterns, pattern);
    }
    return false;
}

}

void GFF_BaseWorker::createGroup(const GFF_CombinationData& group) {
    for (const GridPosition position : group.cells) {
        Cell& cell = *model->getCell(position);
        if (!cell.entity)
            model->entityCreator->createEntity(group.color, &cell);
        else if (isCurrentColor(*cell.entity, GemColors::NONE))
            model->entityCreator->modifyEntity(*cell.entity, group.color);
    }
}

const std::vector<Combination>& GFF_BaseWorker::measureField(FillPass& pass) {
    const auto config = GameFieldCommonMethods::getAlgorithmData().config;
    possibleCombinations.getCombinationWorths(config->possibleCombinations);
    readyBonuses.getBonusesWorths(config->readyCombinations);

    const std::vector<Combination>& combinations = matchSearcher.findAllPossiblesCombinationsOnField(false);
    log.showCurrentCombinationLog(combinations, possibleCombinations);
    field.fieldData.freeCellsCount = static_cast<int>(pass.freeCells.size());
    field.fieldData.currentCellWorth = pass.singleCellWorth;
    field.countFieldWorthData(*model, combinations, possibleCombinations, readyBonuses);
    pass.moveData.addStartFieldData(field.fieldData);
    log.showFieldValuesBeforeAddingNewCombinationLog(field.fieldData);
    return combinations;
}

// Moves

GFF_StandartAlgorithmWorker::GFF_StandartAlgorithmWorker(LevelModel& board, GFF_Loger& log) : GFF_BaseWorker(board, log) {
    matchSearcher.sendAllPossibleCombinations.add([this](const std::vector<Combination>& combinations) {
        reserved.assign(static_cast<std::size_t>(model->levelSize.x * model->levelSize.y), false);
        for (const Combination& combination : combinations)
            for (const Cell* cell : combination.getAllCellsInCombination())
                if (isContainEntity(cell)) reserve(*cell);
    });
}

void GFF_StandartAlgorithmWorker::startWorking(FillPass& pass) {
    const std::vector<Combination>& combinationsBeforeWork = measureField(pass);
    prepareForNextCombination();
    addingCombinations(pass);
    addingCombinationWithMaxPossiblePower(pass);

    field.countWorthyCellsAndFieldWorth(*model);
    log.showWorthyCellsCountLog(field.fieldData);
    log.showFieldValuesAfterMoveLog(field.fieldData);
    pass.moveData.addEndMoveWorth(field.fieldData);

    std::vector<Combination> prepared;
    for (const GFF_CombinationData& planned : pass.moveData.combinationsByMove) prepared.emplace_back(planned.type);
    service<IPlayerFieldBehaviourManager>().recordPossibleCombinationsToPlayerBehaviourData(*model, combinationsBeforeWork,
                                                                                            prepared);
}

void GFF_StandartAlgorithmWorker::prepareForNextCombination() {
    if (!hasWork()) return;
    field.fieldData.countAverageCellWorth();
    possibleCombinations.setupPossibleCombinationsList(field.fieldData);
}

void GFF_StandartAlgorithmWorker::addingCombinations(FillPass& pass) {
    for (const GridPosition position : pass.freeCells) {
        if (!hasWork()) return;
        Cell& start = *model->getCell(position);
        if (!isSuitable(&start, Role::SWAP, pass.isAfterFall) || !addCombination(start, pass)) continue;
        field.decreaseLackOfWorth(possibleCombinations.currentPattern());
        prepareForNextCombination();
        log.showFieldValuesAfterCombinationLog(field.fieldData);
    }
}

// A lack that is left is filled with what is worth most, then with the next, down to plain matches.
void GFF_StandartAlgorithmWorker::addingCombinationWithMaxPossiblePower(FillPass& pass) {
    if (!hasWork()) return;
    possibleCombinations.tryMaxPowerfullPatternAproach();
    possibleCombinations.getMostPowerfullCombination(field.fieldData);
    addingCombinations(pass);
    while (hasWork()) {
        possibleCombinations.getNextMaxPatternType();
        possibleCombinations.getMostPowerfullCombination(field.fieldData);
        addingCombinations(pass);
        if (possibleCombinations.currentPattern().type == BonusTypes::SIMPLE) return;
    }
}

bool GFF_StandartAlgorithmWorker::addCombination(Cell& start, FillPass& pass) {
    const PossiblePatternData& pattern = possibleCombinations.getRandomPatternDataFromList();
    GemColors color = GemColors::NONE;
    const bool isFound = tryShapes<PossiblePatternsHolder>(pattern.type, [&](const PossibleCombination& shape) {
        color = checkCombination(start, shape, pass);
        return color != GemColors::NONE;
    });
    if (!isFound) return false;

    GFF_CombinationData& planned = pass.moveData.combinationsByMove.emplace_back(pattern.type, color);
    for (const Cell* cell : group) {
        planned.cells.push_back(cell->positionInModel);
        reserve(*cell);
    }
    createGroup(planned);
    log.sucessfulCombinationLog(planned, pattern, possibleCombinations.getPossibleCombinations());
    return true;
}

// The colour in which the shape fits there, or none.
GemColors GFF_StandartAlgorithmWorker::checkCombination(Cell& start, const PossibleCombination& shape, const FillPass& pass) {
    const Cell* gap = model->getCell(start.positionInModel + shape.switchPosition);
    if (!isSuitable(gap, Role::SWAP, pass.isAfterFall)) return GemColors::NONE;
    group.assign(1, &start);
    for (const GridPosition offset : shape.neighbors) {
        Cell* cell = model->getCell(start.positionInModel + offset);
        if (!isSuitable(cell, Role::PATTERN, pass.isAfterFall)) return GemColors::NONE;
        group.push_back(cell);
    }

    const Cell& moving = *shape.getTargetCell(*model, start.positionInModel);
    const auto isHeld = [](const Cell& cell) { return cell.entity && !canBeSwiched(*cell.entity); };
    if (isHeld(*gap) || isHeld(moving) ||
        WallInCombinationChecker::hasWallBetween(gap->positionInModel, moving.positionInModel, *model))
        return GemColors::NONE;
    return colorChecker.checkCombinationOnColors(group, shape.type, pass.lastSwaps);
}

bool GFF_StandartAlgorithmWorker::isSuitable(const Cell* cell, Role role, bool isAfterFall) const {
    if (!cell || isReserved(*cell) || isBlockByCellModifier(*cell)) return false;
    if (role == Role::PATTERN && isGemGenerationBlocker(*cell)) return false;
    if (!cell->entity) return !isAfterFall;
    const Entity& entity = *cell->entity;
    if (isAfterFall && (isIngredient(entity) || isCookie(entity) || isAdditionalMovesBonus(entity))) return false;
    return (role == Role::SWAP || isGem(entity)) && canBeMached(entity);
}

// Special pieces

void GFF_FullBudgetAutofillWorker::startWorking(FillPass& pass) {
    measureField(pass);
    addingBonuses(pass);
    field.countWorthyCellsAndFieldWorth(*model);
    log.showFieldValuesAfterMoveLog(field.fieldData);
    pass.moveData.addEndMoveWorth(field.fieldData);
}

void GFF_FullBudgetAutofillWorker::addingBonuses(const FillPass& pass) {
    for (const GridPosition position : pass.freeCells) {
        if (field.fieldData.lackOfWorthIncludeReadyBonuses < readyBonuses.smallestBonusWorth()) return;
        Entity& entity = *model->getCell(position)->entity;
        const CellList neighbours = model->getNeighborCells(position);
        if (!isGem(entity) || std::ranges::any_of(neighbours, isContainBonus)) continue;

        const BonusTypes type = readyBonuses.getRandomPossibleBonusType(field.fieldData);
        const float worth = readyBonuses.worthOf(type);
        log.showReadyBonusLog(type, worth, position);
        model->entityCreator->modifyEntity(entity, type);
        field.decreaseLackOfWorth(worth);
    }
}

// Matches

void GFF_QuickAutofillWorker::startWorking(FillPass& pass) {
    for (const GridPosition position : pass.freeCells)
        if (const Cell* start = model->getCell(position); isContainGem(start) && tryToCreateCombination(*start)) return;
}

bool GFF_QuickAutofillWorker::tryToCreateCombination(const Cell& start) {
    std::vector<BonusTypes> types{BonusTypes::ROCKET_H, BonusTypes::BOMB};
    shuffleList(types);
    return std::ranges::any_of(types, [&](BonusTypes type) {
        return tryShapes<ReadyPatternsHolder>(type, [&](const ReadyCombination& shape) { return tryPattern(start, shape); });
    });
}

bool GFF_QuickAutofillWorker::tryPattern(const Cell& start, const ReadyCombination& shape) {
    GFF_CombinationData group{.type = shape.type, .color = start.entity->gemColor(), .cells = {start.positionInModel}};
    const auto isOpen = [](GemColors color) { return color == GemColors::NONE || color == GemColors::MULTICOLOR; };
    for (const GridPosition offset : shape.neighbors) {
        const Cell* cell = model->getCell(start.positionInModel + offset);
        if (!isContainGem(cell)) return false;
        const GemColors color = cell->entity->gemColor();
        if (!isOpen(color) && !isOpen(group.color) && color != group.color) return false;
        if (isOpen(group.color)) group.color = color;
        group.cells.push_back(cell->positionInModel);
    }
    if (isOpen(group.color)) group.color = ColorChooseHelper::anyColor(*model);
    createGroup(group);
    log.showAutofillCombinationLog(group);
    return true;
}
