#include "board/refill/shuffler.h"

#include "board/model/common_use_methods.h"
#include "board/model/obstacle_rules.h"
#include "board/view/animation_parameters.h"
#include "board/view/cell_view.h"
#include "board/view/entity_view.h"
#include "engine/tween.h"

#include <algorithm>

namespace {

bool isLoose(const Cell& cell) {
    return cell.entity && isCanShuffle(*cell.entity) && !isContainAnyModifierExcept(&cell, OBSTACLES_UP_TO<Bulk::FLOOR>);
}

std::vector<GemColors> colorsOn(const LevelModel& model) {
    std::vector<GemColors> colors;
    for (const Cell* cell : model.getAllCells()) colors.push_back(cell->entity ? cell->entity->gemColor() : GemColors::NONE);
    return colors;
}

} // namespace

void GFF_Shuffler::shuffle(std::function<void(bool)> landed) {
    const std::vector<GemColors> before = colorsOn(*model);
    bool isSucess = deal();
    // A board that stays as it was is no shuffle: then another colour goes first.
    for (std::size_t others = gems.size(); others > 1 && colorsOn(*model) == before; --others) {
        std::ranges::rotate(gems, gems.begin() + 1);
        isSucess = deal();
    }
    if (filledCells.empty())
        landed(isSucess);
    else
        attempt.startRoutine(fly(std::move(landed), isSucess));
}

bool GFF_Shuffler::deal() {
    getAllEntitiesSuitableForShuffleOnField();
    const bool isSucess = tryToCreateCombination();
    shuffleLeftUnusedEntities();
    return isSucess;
}

void GFF_Shuffler::getAllEntitiesSuitableForShuffleOnField() {
    freeCells.clear();
    filledCells.clear();
    for (Cell* cell : model->getAllCells()) {
        if (!isLoose(*cell)) continue;
        freeCells.push_back(cell);
        gems[cell->entity->gemColor()].push_back(std::exchange(cell->entity, nullptr));
    }
}

// A move of three, else a group that matches when it has landed.
bool GFF_Shuffler::tryToCreateCombination() {
    if (const auto color = findColor(3))
        for (const Cell* start : freeCells)
            if (const PossibleCombination* move = tryToCreatePotentialCombination(*start)) {
                createCombination(*start, move->neighbors, *color);
                return true;
            }
    for (const Cell* start : freeCells)
        for (const ReadyCombination& group : ReadyPatternsHolder::getCopyOfAllPatterns()) {
            const auto color = findColor(1 + group.neighbors.size());
            if (!color || !std::ranges::all_of(group.neighbors,
                                               [&](GridPosition offset) { return isFree(start->positionInModel + offset); }))
                continue;
            createCombination(*start, group.neighbors, *color);
            return true;
        }
    return false;
}

const PossibleCombination* GFF_Shuffler::tryToCreatePotentialCombination(const Cell& start) const {
    for (const PossibleCombination& move : PossiblePatternsHolder::getPatterns(BonusTypes::SIMPLE))
        if (fits(start, move)) return &move;
    return nullptr;
}

bool GFF_Shuffler::fits(const Cell& start, const PossibleCombination& move) const {
    const Cell* gap = model->getCell(start.positionInModel + move.switchPosition);
    if (!gap || isBlockByCellModifier(*gap) || isGemGenerationBlocker(*gap)) return false;
    if (gap->entity && (!isGem(*gap->entity) || !canBeSwiched(*gap->entity))) return false;
    if (!std::ranges::all_of(move.neighbors, [&](GridPosition offset) { return isFree(start.positionInModel + offset); }))
        return false;
    const Cell& moving = *move.getTargetCell(*model, start.positionInModel);
    return !WallInCombinationChecker::hasWallBetween(gap->positionInModel, moving.positionInModel, *model);
}

bool GFF_Shuffler::isFree(GridPosition position) const {
    return std::ranges::find(freeCells, position, &Cell::positionInModel) != freeCells.end();
}

std::optional<GemColors> GFF_Shuffler::findColor(int gemsCount) const {
    for (const auto& [color, left] : gems)
        if (std::ssize(left) >= gemsCount) return color;
    return std::nullopt;
}

void GFF_Shuffler::createCombination(const Cell& start, const Offsets& neighbors, GemColors color) {
    const GridPosition position = start.positionInModel;
    place(*model->getCell(position), color);
    for (const GridPosition offset : neighbors) place(*model->getCell(position + offset), color);
    std::erase_if(freeCells, [](const Cell* cell) { return cell->entity; });
}

void GFF_Shuffler::shuffleLeftUnusedEntities() {
    for (auto cell = freeCells.rbegin(); cell != freeCells.rend(); ++cell) place(**cell, getNeededColor(**cell));
}

// The most frequent colour that doesn't lie twice in a row beside the cell; if there is none left, the most frequent one.
GemColors GFF_Shuffler::getNeededColor(const Cell& cell) const {
    const auto isTwiceBeside = [&](GemColors color) {
        return std::ranges::any_of(SIDE_NEIGHBOURS, [&](GridPosition side) {
            const auto has = [&](GridPosition position) {
                const Cell* other = model->getCell(position);
                return isContainGem(other) && canBeMached(*other->entity) && other->entity->gemColor() == color;
            };
            return has(cell.positionInModel + side) && has(cell.positionInModel + side + side);
        });
    };
    const auto findMostFrequent = [&](auto isAllowed) {
        const std::pair<GemColors, std::deque<Entity*>>* best = nullptr;
        for (const auto& entry : gems)
            if (entry.second.size() > (best ? best->second.size() : 0) && isAllowed(entry.first)) best = &entry;
        return best;
    };
    const auto* best = findMostFrequent([&](GemColors color) { return !isTwiceBeside(color); });
    if (!best) best = findMostFrequent([](GemColors) { return true; });
    return best->first; // there are as many gems as cells
}

void GFF_Shuffler::place(Cell& cell, GemColors color) {
    std::deque<Entity*>& left = *gems.find(color);
    cell.entity = left.front();
    left.pop_front();
    blockCell(cell, blockInitiator, BlockPurpose::ALL);
    filledCells.push_back(&cell);
}

Routine GFF_Shuffler::fly(std::function<void(bool)> landed, bool isSucess) {
    for (const Cell* cell : filledCells)
        if (cell->entity->viewComponent)
            moveTo(cell->entity->viewComponent->object(), getViewPosition(*cell), AnimationParameters::SHUFFLE_ANIM_TIME);
    co_await seconds(AnimationParameters::SHUFFLE_ANIM_TIME);
    for (Cell* cell : filledCells) {
        if (cell->entity && cell->entity->viewComponent && cell->view) {
            viewOf(*cell->entity)->setEntityParent(cell->view->object());
            cell->entity->viewComponent->object().setLocalPosition({});
        }
        unblockCell(*cell, blockInitiator, BlockPurpose::ALL);
    }
    landed(isSucess);
}
