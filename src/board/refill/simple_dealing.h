// Deals gems by chance: the first board, what enters later, and a board without moves anew.
#pragma once

#include "board/engine/command.h"

class FillGameFieldCommand : public BaseCommand {
public:
    void initialize(ILevelController& levelController) override;
    void executeExt(const std::any& data, Success success) override;
};

class PAlgorithmDecisionProcessCommand : public BaseCommand {
public:
    void initialize(ILevelController& levelController) override;
    void executeExt(const std::any& data, Success success) override;
};

class ShuffleEntitiesCommand : public BaseCommand { // completes with whether there is a move now
public:
    void initialize(ILevelController& levelController) override;
    void executeExt(const std::any& data, Success success) override;
};
