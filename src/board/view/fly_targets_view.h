// What flies from the board to the panels: collected goals and coins.
#pragma once

#include "board/model/level_model.h"
#include "engine/object.h"

class FlyTargetsView : public Component {
public:
    Event<void(int targetIndex, std::string gemName)> TargetFlyEnded;
    Event<Vec3()> GetLeftPanelMovesPosition;
    Event<Object*(int targetIndex)> getGoalTarget;

    void initialize(LevelSize boardSize);
    void onTargetCollect(GridPosition cell, Vec3 from, int targetKey, Target& target);
    void flyCoinsFromField(Vec3 position, int award, BonusTypes bonusType, bool isShowALotOfCoins);
};
