// Portals can feed each other: a gap then goes round for ever, and the board never comes to rest.
#pragma once

#include "board/model/level_file.h"

#include <optional>

// A cell on such a way, as the level stands at its start or once play has removed some of what is in the way.
std::optional<GridPosition> findFallCircuit(const LevelVO& level);
