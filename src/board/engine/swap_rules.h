// May these two cells change their pieces? Whether anything comes of it shows only when they do.
#pragma once

class Cell;

enum class SwapRefusal {
    NONE,
    BUSY,    // something is happening on one of them
    BLOCKED, // a wall, an obstacle, the edge of the board, or a piece that the player can't move
    EMPTY    // two gaps
};

SwapRefusal whyNotSwap(const Cell& start, const Cell* destination);
