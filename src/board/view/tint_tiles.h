// Darkens the board and the screen around it, but for some cells: their outline has rounded corners.
#pragma once

#include <span>

class Cell;
class LevelModel;
class Object;

inline constexpr int TINT_ORDER = 10; // on the layer of the screen: what is above it stays clear

Object* showTintAround(std::span<Cell* const> cells, const LevelModel& model); // destroy it to end it; none without a view
