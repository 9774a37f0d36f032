// An explosion pushes the pieces around it outwards; they spring back, the farther ones later and less.
#pragma once

#include "board/view/animation_parameters.h"

#include <span>

class Cell;

void showRecoil(std::span<Cell* const> match, float delay); // of the resting pieces beside it when it bursts

class ShakeEffect {
public:
    enum class Way { OUTWARDS, INWARDS };
    // Moves the neighbours of the targets, which aren't moved themselves unless one stands beside another.
    static void applyShakeEffectUsingParameters(const Cell& epicenter, std::span<Cell* const> targets,
                                                const ShakeParameters& parameters, Way way = Way::OUTWARDS);
};
