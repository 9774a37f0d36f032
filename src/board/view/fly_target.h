// The picture of something collected on its way to the goal's counter.
#pragma once

#include "board/model/types.h"
#include "engine/drawing.h"

#include <optional>
#include <span>

class Target;

struct StatueFlyData { // how a hidden statue leaves the board
    const Picture* sprite = nullptr;
    float rotation = 0; // one that lies across stands up first
    float scale = 1;    // when it arrives
};
std::optional<StatueFlyData> foundNeededStatueSprite(std::span<const GridPosition> cells); // none without a picture for its size

class FlyTarget : public Component { // inactive between its flights
public:
    Event<void()> TargetFlyEnded; // of this flight
    bool isFlying() const { return object().isActiveItself(); }
    float timeToLand() const; // seconds; 0: it doesn't fly

    void startFlyByPathToTarget(std::vector<Vec3> path, const Target& target);
    void startStatueFly(std::vector<Vec3> path, const StatueFlyData& statue);

protected:
    void created() override;

private:
    void preSetup(const Picture* picture, Vec3 position, Colour trailColour);
    Routine statuePreFlyActions(std::vector<Vec3> path, StatueFlyData statue);
    void doPath(std::vector<Vec3> path, float upScale, float finalScale);
    void landIn(float seconds);
    void onFlyComplete();

    Ref<Sprite> sprite;
    std::vector<Particles*> trail;
    double landing = 0; // by the game's clock
};
