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
    virtual void clear() {}   // after each run
    virtual void destroy() {} // with the command that owns it

    LevelModel* model = nullptr;

protected:
    ILevelController* controller = nullptr;
};
