// The base of the small helpers that level commands own.
#pragma once

#include "board/i_level_controller.h"
#include "board/model/level_model.h"

class BaseComponent {
public:
    virtual ~BaseComponent() = default;
    virtual void initialize(ILevelController* levelController) {
        controller = levelController;
        model = levelController ? levelController->levelModel : nullptr;
    }

    LevelModel* model = nullptr;

protected:
    ILevelController* controller = nullptr;
};
