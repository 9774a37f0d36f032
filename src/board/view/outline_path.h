// The border around a group of cells as a closed path, for what runs around them.
#pragma once

#include "board/model/types.h"
#include "engine/maths.h"

#include <span>
#include <vector>

// In columns and rows: a cell's centre lies on whole numbers. Clockwise on the screen, a point at each corner of a cell. Cells
// that don't hang together have more than one border; this is the first one's.
std::vector<Vec2> buildOutlinePath(std::span<const GridPosition> cells);

// Leaves out the straight points and rounds the corners: `smooth` is the share of a cell's side that each one takes.
std::vector<Vec2> smoothOutlinePath(std::span<const Vec2> path, float smooth);
