/*
 * Keeps a record's end position equal to the last cell of its path, and reads the ice from the
 * entity at the time of asking.
 */
#include "board/refill/fall_game_field.h"

#include "board/model/entity.h"

#include <algorithm>

void FallGameFieldVO::EntityPositionData::addFallPath(GridPosition position, bool isPortal) {
    fallPath.push_back({position, isPortal});
    endFallPosition = position;
}

bool FallGameFieldVO::EntityPositionData::isIceAdding() const { return getIceHP() > 0; }

int FallGameFieldVO::EntityPositionData::getIceHP() const {
    return std::max(0, getModifierHitPoints(*entity, EntityModifierTypes::ICE));
}
