// What flies between the board and what stands around it: collected goals, the star of a won level, its leftover moves, coins.
#pragma once

#include "board/model/level_model.h"
#include "engine/object.h"

class CoinFlights;
class FlyTarget;

class IStarReciever { // on the star that flies out of the popup of a won level
public:
    virtual ~IStarReciever() = default;
    virtual void hideStarReciever() = 0; // it sets off
    virtual void disactivate() = 0;      // it has arrived
};

class FlyTargetsView : public Component {
public:
    Event<void(int targetIndex, std::string gemName)> TargetFlyEnded; // also of what counts at once
    Event<void()> StarFlyEnded;
    Event<Vec3()> GetLeftPanelMovesPosition, getTopPanelStarPosition;
    Event<Object*(int targetIndex)> getGoalTarget;

    void initialize(const LevelModel& board); // once getGoalTarget has its answer
    void onTargetCollect(GridPosition cell, Vec3 from, int targetKey, Target& target);
    float timeToLand() const; // of the last one, in seconds; 0: none is flying

    void showMoreMoves(const Cell& cell); // its piece flies to the counter of moves, which is counting up already

    void startStarFly(Object& star);                  // with its IStarReciever, to the wallet bar; switches it on
    void showSpawnWinBonusEffect(Vec3 bonusPosition); // from the counter of moves to a piece, there after WIN_BONUS_FLY_TIME
    static constexpr float WIN_BONUS_FLY_TIME = .2f;  // seconds

    CoinFlights& coins() const { return *coinFlights; }

private:
    bool fly(GridPosition cell, Vec3 from, int targetKey, const Target& target); // or else it has to count at once
    bool flyStatue(FlyTarget& icon, GridPosition cell, Vec3 goal, const Target& target);
    Routine sendStarToFly(Ref<Object> star, std::vector<Vec3> path);

    const LevelModel* model = nullptr;
    CoinFlights* coinFlights = nullptr;
    std::vector<FlyTarget*> flyTargets; // as many as the board has cells
    std::array<Ref<Object>, 2> goals;   // the counters' pictures
};
