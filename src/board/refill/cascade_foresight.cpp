/*
 * Plays out, on the real board, the matches and falls that would follow a refill, and recolours
 * new gems that would match in them. Each pass of keepNewGemsApart runs one trial, puts the fallen
 * pieces back, and then gives the first offending gem another colour. It ends when a trial finds
 * none or the changes run out. The trial moves and removes pieces, so colours may be chosen only
 * after the board is restored.
 */
#include "board/refill/cascade_foresight.h"

#include "board/model/entity_pool.h"
#include "board/refill/color_choose_helper.h"

#include <algorithm>

namespace {
constexpr int MOST_ROUNDS = 6; // of matches and falls that are looked at
constexpr int MOST_CHANGES = 20;

std::vector<Entity*> piecesOf(const LevelModel& model) {
    std::vector<Entity*> pieces;
    for (const Cell* cell : model.getAllCells()) pieces.push_back(cell->entity);
    return pieces;
}

// Relies on getAllCells giving the same cells in the same order as it did for piecesOf.
void putBack(const LevelModel& model, const std::vector<Entity*>& pieces) {
    auto piece = pieces.begin();
    for (Cell* cell : model.getAllCells()) cell->entity = *piece++;
}
}

void CascadeForesight::keepNewGemsApart(const FallGameFieldVO& fall, std::span<const GFF_CombinationData> plannedMoves) {
    NewGems newGems;
    for (const auto& record : fall.entityFallPositionData)
        if (record.isEntityNew && record.entity->is(EntityTypes::GEM)) newGems.push_back(&record);
    // Gems outside the planned moves go to the front. The search takes the first match in list
    // order, so a planned gem is recoloured only if no other new gem matches in that round.
    std::ranges::partition(newGems, [&](const auto* record) {
        return std::ranges::none_of(plannedMoves, [&](const GFF_CombinationData& move) {
            return std::ranges::find(move.cells, record->endFallPosition) != move.cells.end();
        });
    });

    const std::vector<Entity*> fallen = piecesOf(*model);
    for (int change = 0; change < MOST_CHANGES; ++change) {
        const auto* matching = findMatchingGem(newGems);
        putBack(*model, fallen);
        // Pieces made for the trial go back to the pool only now that no cell holds them. The
        // exchange also empties the list for the next pass.
        for (Entity* piece : std::exchange(passing, {})) model->entityCreator->addToPool(*piece);
        if (!matching) return;
        const GemColors color = ColorChooseHelper::getPossibleColorByNoCombinationCheck(*model, matching->endFallPosition);
        model->entityCreator->modifyEntity(*matching->entity, color);
    }
}

const FallGameFieldVO::EntityPositionData* CascadeForesight::findMatchingGem(const NewGems& newGems) {
    for (int round = 0; round < MOST_ROUNDS; ++round) {
        const std::vector<Cell*> cells = findMatchedCells();
        // Compares pieces and not positions, because a gem may have fallen further since the
        // refill.
        const auto isMatched = [&](const auto* record) {
            return std::ranges::find(cells, record->entity, &Cell::entity) != cells.end();
        };
        if (const auto found = std::ranges::find_if(newGems, isMatched); found != newGems.end()) return *found;

        bool isOpening = false;
        // Pieces with modifiers stay where they are. If no cell opens, nothing can fall, and
        // further rounds would only find the same matches.
        for (Cell* cell : cells)
            if (cell->entity->modifiers.isEmpty()) cell->entity = nullptr, isOpening = true;
        if (!isOpening) return nullptr;
        letFall();
    }
    return nullptr;
}

std::vector<Cell*> CascadeForesight::findMatchedCells() {
    std::vector<Cell*> cells;
    for (const RawCombination& region : searcher.findAllRawCombinations()) {
        if (region.combinationColor == GemColors::NONE) continue;
        // Regions can share cells; each cell is listed once.
        for (Cell* cell : comparer.findMatchedCells(region))
            if (std::ranges::find(cells, cell) == cells.end()) cells.push_back(cell);
    }
    return cells;
}

void CascadeForesight::letFall() {
    for (const auto& record : fallCalculator.executeFallCalculation().entityFallPositionData)
        if (record.isEntityNew) passing.push_back(record.entity);
}
