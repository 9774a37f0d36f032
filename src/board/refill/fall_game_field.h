// The record of one fall: every piece that moved or entered, in the order in which it did so.
#pragma once

#include "board/model/types.h"

#include <vector>

class Entity;

struct FallPathSegment {
    GridPosition position;
    bool isPortalEnter = false; // the piece comes out of a portal there
};

struct FallGameFieldVO {
    struct EntityPositionData {
        Entity* entity = nullptr;
        bool isEntityNew = false;                        // this fall brought it in
        bool isFirstFallStep = false;                    // it has never moved before
        GridPosition startFallPosition, endFallPosition; // a new piece starts on its entry cell
        std::vector<FallPathSegment> fallPath;           // the cells it came to; a new piece's path begins with its entry cell

        void addFallPath(GridPosition position, bool isPortal);
        bool isIceAdding() const;
        int getIceHP() const; // 0 without ice
    };

    std::vector<EntityPositionData> entityFallPositionData;
};
