/*
 * Picks the cell for the new piece, hits the matched cells, puts in the special piece or pieces,
 * and only then hits the neighbours. Those are gathered while the match is dealt with, as the hits
 * may change which cells are bare. A wish to place the piece by the swap must reach
 * updateCellForConvertation before the conversion starts. The combination's own cell must hold a
 * piece, since its colour goes along with the hits on the match.
 */
#include "board/matching/combination_converter.h"

#include "board/matching/combination_exploder.h"
#include "board/model/entity_pool.h"
#include "board/model/obstacles_helper.h"
#include "core/game_parameters.h"
#include "core/session.h"
#include "core/sound_manager.h"

#include <algorithm>

namespace {

bool isBare(const Cell* cell) { return cell->entity && !isHaveAnyModifier(*cell->entity); }

bool contains(const Combination& combination, Cell* cell) {
    return cell && std::ranges::find(combination.cellsForConvertation, cell) != combination.cellsForConvertation.end();
}

} // namespace

// Null counts as outside the match. If neither cell belongs to it, the earlier choice stays.
void CombinationConverter::updateCellForConvertation(Combination& combination, Cell* swipeDestinationCell,
                                                     Cell* startSwipeCell) const {
    if (contains(combination, swipeDestinationCell))
        combination.cellForConvertationInType = swipeDestinationCell;
    else if (contains(combination, startSwipeCell))
        combination.cellForConvertationInType = startSwipeCell;
}

void CombinationConverter::convertCombinationByType(Combination& combination) {
    Cell* target = takeSwitchedCell(combination);
    // A swap mark outranks the cell chosen before; without one that cell must be set, as the
    // flight needs a target.
    if (!target) target = combination.cellForConvertationInType;
    SoundManager::play(SoundKeys::BONUS_CREATION);
    convertTweenHandler.startConvertFlying(*target, combination.cellsForConvertation);

    // Covers take their hit first: what they set free may become the special piece at once.
    const std::vector<Cell*> neighbours = dealWithCombination(combination);
    if (combination.multiplier > Combination::DEFAULT_MULTIPLIER)
        spawnBonusesByMultiplier(combination);
    else
        spawnSingleBonus(combination, target);

    for (Cell* neighbour : neighbours)
        neighbour->tryToDamage(combination.combinationColor, EntityExplosionTypes::COMBINATION, true);
    ObstaclesHelper::tryToRemoveHiddenStatue(*model);
}

// The marks of the player's last swap serve once.
Cell* CombinationConverter::takeSwitchedCell(const Combination& combination) const {
    const auto switched = std::ranges::find_if(combination.cellsForConvertation, &Cell::isSwitched);
    Cell* target = switched == combination.cellsForConvertation.end() ? nullptr : *switched;
    // Both ends of a swap may lie in one match, so the marks are cleared on all its cells, not
    // just on the one found.
    for (Cell* cell : combination.cellsForConvertation) cell->isSwitched = false;
    return target;
}

std::vector<Cell*> CombinationConverter::dealWithCombination(const Combination& combination) {
    // Read before the loop, since the hits may take the piece away.
    const GemColors destroyColor = combination.cellForConvertationInType->entity->gemColor();
    const float convertTime = GameSession::getGameParams().getFloatValue(GameParametersKeys::GEM_CONVERT_TIME);
    std::vector<Cell*> neighbours;
    for (Cell* cell : combination.cellsForConvertation) {
        // Asked before the hit: a cell that is still covered now is neither locked nor passes the
        // hit on to its neighbours.
        if (isBare(cell)) {
            blockCellForAWhile(*cell, blockInitiator, BlockPurpose::ALL, convertTime);
            addOpenNeighbours(neighbours, *cell, combination.cellsForConvertation);
        }
        cell->tryToDamage(destroyColor, EntityExplosionTypes::GEM, false);
    }
    return neighbours;
}

// The first bare cells become special, up to the multiplier, and the other bare ones are marked
// destroyed; covered cells are left alone. With a multiplier of 3 and five cells, one of them
// covered, three turn special and the fourth bare one goes.
void CombinationConverter::spawnBonusesByMultiplier(const Combination& combination) const {
    std::vector<Cell*> chosen;
    for (Cell* cell : combination.cellsForConvertation) {
        if (!isBare(cell)) continue;
        if (static_cast<int>(chosen.size()) < combination.multiplier)
            chosen.push_back(cell);
        else
            cell->entity->behaveComponent.isDestroyed = true;
    }
    for (Cell* cell : chosen) {
        model->entityCreator->tryToModifyCellEntityAsBonus(*cell, combination.type, ConvertTweenHandler::FLIGHT_TIME);
        // Lifts the mark that the hit on the match may have left, or the new piece would count as
        // destroyed.
        cell->entity->behaveComponent.isDestroyed = false;
    }
}

void CombinationConverter::spawnSingleBonus(Combination& combination, Cell* target) const {
    // Asked after the hits, so a cover that has just gone no longer counts. If no cell is bare,
    // the combination's own cell serves, covered or not.
    if (!isBare(target)) {
        const auto free = std::ranges::find_if(combination.cellsForConvertation, isBare);
        if (free != combination.cellsForConvertation.end()) combination.cellForConvertationInType = *free;
        target = combination.cellForConvertationInType;
    }
    model->entityCreator->tryToModifyCellEntityAsBonus(*target, combination.type, ConvertTweenHandler::FLIGHT_TIME);
    target->entity->behaveComponent.isDestroyed = false;
    setAsImmuneForDamageForAWhile(
        *target->entity, GameSession::getGameParams().getFloatValue(GameParametersKeys::IMMUNE_TO_DAMAGE_AFTER_CONVERT_TIME));
}
