// Lights that run around the cells of a hinted move. On the scene's object "HintOutline".
#pragma once

#include "engine/object.h"

#include <span>

class Cell;

class HintOutlineComponent : public Component {
public:
    void showHint(std::span<const Ref<Cell>> cells); // at least two; the shown one stays
    void hideHint();

private:
    std::vector<Ref<Object>> effectInstances; // none while hidden
};
