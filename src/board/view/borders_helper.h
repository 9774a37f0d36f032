// The outline of the board: a line along each open side of a cell, and at both of its ends a piece that leads on to the next.
#pragma once

#include "engine/maths.h"

class Cell;
struct Picture;

class BordersHelper {
public:
    BordersHelper(); // measures the pieces, whose sizes set every distance
    void addBorders(const Cell& cell) const;

private:
    struct Piece { // of the sheet
        const Picture* picture = nullptr;
        Vec2 half; // of its size, in units
    };
    static void place(const Cell& cell, const Piece& piece, Vec3 angles, Vec2 position);

    Piece line, flat, inner, outer;
    float halfCell = 0;
};
