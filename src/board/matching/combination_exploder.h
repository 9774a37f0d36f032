// Passes the hits of a plain match into the board.
#pragma once

#include "board/model/types.h"

#include <span>
#include <vector>

class Cell;
class LevelModel;

// The cells beside this one that no wall hides and that aren't hit themselves, each once.
void addOpenNeighbours(std::vector<Cell*>& neighbours, const Cell& cell, std::span<Cell* const> area);

// Every cell of the area is hit; gems that this destroys hit what stands beside them.
void explodeCalculatedRegion(LevelModel& model, std::span<Cell* const> explosionArea);
