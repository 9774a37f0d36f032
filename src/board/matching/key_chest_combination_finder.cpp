/*
 * Pairs a chest cell with the cell straight above it when a resting, unblocked key lies there and
 * no wall parts the two. The board is only read, and the pairs follow its cell order.
 */
#include "board/matching/key_chest_combination_finder.h"

#include "board/model/common_use_methods.h"

std::vector<KeyChestPair> KeyChestCombinationFinder::findCombinations(const LevelModel& model) {
    std::vector<KeyChestPair> pairs;
    for (Cell* chest : model.getAllCells()) {
        if (!isContainModifier(*chest, CellModifierTypes::CHEST)) continue;
        Cell* above = model.getCell(chest->positionInModel + step(Directions::UP));
        if (!above || !above->entity) continue;
        const Entity& key = *above->entity;
        if (!key.is(EntityTypes::KEY) || isBlockByModifiers(key) || key.behaveComponent.isFalling()) continue;
        // An empty chest cell passes; a piece on it rules out the pair only when its modifiers
        // block it.
        if (chest->entity && isBlockByModifiers(*chest->entity)) continue;
        if (!CommonUseMethods::isWallOnPath(*above, *chest)) pairs.push_back({above, chest});
    }
    return pairs;
}
