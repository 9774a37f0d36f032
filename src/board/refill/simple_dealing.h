// Deals the gems of a board without moves anew.
#pragma once

#include "board/engine/command.h"

class ShuffleEntitiesCommand : public BaseCommand { // completes with whether there is a move now
public:
    void initialize(ILevelController& levelController) override;
    void executeExt(const std::any& data, Success success) override;
};
