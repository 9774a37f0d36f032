// The base of the small helpers that work on a level's board.
#pragma once

#include "board/model/level_model.h"

class BaseComponent {
public:
    explicit BaseComponent(LevelModel& model) : model(&model) {}

protected:
    LevelModel* const model;
};
