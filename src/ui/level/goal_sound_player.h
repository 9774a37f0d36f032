#pragma once

#include "engine/object.h"

#include <string>

class GoalSoundPlayer : public Component { // rises while pieces reach their goals in quick succession
public:
    void play(int targetIndex, std::string gemName);

protected:
    void update(float seconds) override;

private:
    int indexToPlay = 0;
    float currentTimer = 0;
    bool allowToPlay = true;
};
