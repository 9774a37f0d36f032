// The outlines of the boards, as drawn in levels/shapes.txt, and the words by which the plan names places on them.
#pragma once

#include "board/model/types.h"

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

using Cells = std::set<GridPosition>;

struct Shape {
    std::string name;
    int width = 0, height = 0;
    Cells cells;
    std::map<GridPosition, GridPosition> portals; // from the entry to the exit

    GridPosition mirrored(GridPosition cell) const { return {width - 1 - cell.x, cell.y}; }
    Cells tops() const;                 // the highest cell of each column
    Cells dry(const Cells& shut) const; // open cells that no new gem reaches while some are shut
    std::vector<std::string> faults() const;
};

std::map<std::string, Shape> readShapes(const std::string& path);

std::array<GridPosition, 4> besides(GridPosition cell);
Cells readCells(std::string_view text);                        // "05 A1": column and row of each, A the eleventh column
std::vector<GridPosition> readCellList(std::string_view text); // the same in the order written

// The cells that a place such as "row5&middle5-at55" names; "lesson" stands for those given.
Cells placeOn(const Shape& shape, std::string_view words, const Cells& lesson); // throws BadPlan for an unknown word

struct BadPlan {
    std::string sentence;
};
