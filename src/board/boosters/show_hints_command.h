// Shows the move that the last search has found, in place of the hint before it.
#pragma once

#include "board/engine/command.h"

class ShowHintsCommand : public BaseCommand {
public:
    void initialize(ILevelController& levelController) override;
    void executeExt(const std::any& data, Success success) override;
};
