// Looks at the end of every step whether the board has come to rest.
#pragma once

#include "board/engine/command.h"

class PCheckGamefieldStableAndFilledCommand : public BaseCommand {
public:
    void initialize(ILevelController& levelController) override;
    void executeExt(const std::any& data, Success success) override;
};
