// Fetches the document of the level that the player has reached. Completes with std::shared_ptr<const LevelVO>.
#pragma once

#include "board/engine/command.h"

class ParseLevelConfigCommand : public BaseCommand {
public:
    void initialize(ILevelController& levelController) override;
    void executeExt(const std::any& data, Success success) override;
};
