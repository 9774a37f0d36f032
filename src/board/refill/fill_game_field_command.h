// Prepares the board of a new attempt: its goals counted, its free cells filled, no match ready and some moves to make.
#pragma once

#include "board/engine/command.h"

class FillGameFieldCommand : public BaseCommand {
public:
    void initialize(ILevelController& levelController) override;
    void executeExt(const std::any& data, Success success) override;

private:
    void updateObstaclesCountInTargets();
};
