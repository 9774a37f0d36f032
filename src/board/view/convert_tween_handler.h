// The pieces of a match flying together into the special piece that they make.
#pragma once

#include <span>

class Cell;

class ConvertTweenHandler {
public:
    void startConvertFlying(Cell& cellAsTarget, std::span<Cell* const> cellsForConvertation);
};
