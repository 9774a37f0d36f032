// How a board comes: its frame pops up while the pieces drop into their columns, one after the other. Only their pictures move.
// Cells and pieces stand in their places from the first frame on, so that flights find them and the player may begin.
#pragma once

#include "engine/object.h"

#include <vector>

class Fade;
class LevelModel;

class BoardEntrance : public Component { // on the board's root, which has a Fade
public:
    void begin(const LevelModel& board);

protected:
    void update(float dt) override;

private:
    struct Drop {
        Ref<Fade> piece;
        float begin; // seconds
    };
    void show();

    std::vector<Drop> drops;
    float time = 0, dropTime = 0;
};
