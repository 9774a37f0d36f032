// Effects in a cell of the board: nobody waits for them, and on a board that isn't seen there are none.
#pragma once

#include "engine/maths.h"

#include <optional>
#include <string_view>

class Cell;
class Object;

// A template of "Prefabs/Effects", gone after so many seconds. Its particles may take a colour.
Object* playGameFieldEffect(const Cell& cell, std::string_view name, float lifetime, std::optional<Colour> colour = {});

void dimBoard(const Cell& cell, float time); // on which the cell lies: for so long from now, whoever has dimmed it before
