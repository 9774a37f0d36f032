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
        int newEntityIndex = -1;        // 0, 1, 2 ... for the pieces that this fall brought in; -1: it stood on the board
        bool isEntityNew = false;       // still to be given its kind
        bool isEntityRecolored = false; // has its final kind
        bool isFirstFallStep = false;
        int stepToStartFall = 0;
        GridPosition startFallPosition, endFallPosition; // a new piece starts on its entry cell
        std::vector<FallPathSegment> fallPath;           // the cells it came to; a new piece's path begins with its entry cell

        void addFallPath(GridPosition position, bool isPortal);
        bool isIceAdding() const;
        int getIceHP() const; // 0 without ice
    };

    std::vector<EntityPositionData> entityFallPositionData;
    int fallStepIndex = 0;
};
