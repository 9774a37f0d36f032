// How a thing comes into its room: the fairy's dust flies there, a puff hides the place, and it lands out of the puff.
#pragma once

#include "board/view/bezier.h"
#include "core/sound_keys.h"
#include "engine/drawing.h"

class FairyDust : public Component { // hangs on the camera, which travels with it
public:
    static constexpr float TIME_HALF_SIN = .1f, HALF_SIN_VOLUME = .8f, DISTANCE_TO_START_CENTER_MOVING = 4,
                           SPEED_TO_FLY_ONE_UNIT = 1.5f;
    Event<void()> dustFlyEnded;
    void setTargetPosition(Vec3 target);
    void addMovingByX() { isEnableMoveByX = true; } // the camera has arrived

protected:
    void enabled() override;
    void disabled() override;
    void update(float seconds) override;

private:
    void wave(float seconds);
    void flyStraight();
    void moveByBezier();
    void arrive();

    Bezier bezier;
    bool isMoving = false, isEnableMoveByX = false;
    float frameCount = 0;
    Vec3 targetPos;
};

class RoomThing : public Component { // a piece of the room's picture that the player places
public:
    static void describe(Description<RoomThing>& d);
    ScreenSoundKeys sound = ScreenSoundKeys::THING_PLACED_BIG;
    void takePlace(); // lands with its weight
};

class RoomEffectsManager : public Component {
public:
    static void describe(Description<RoomEffectsManager>& d);
    Ref<Object> puff; // waits below this object
    Ref<FairyDust> fairyDust;
    Event<void()> puffEffectEnded, dustFlyEnded;

    void activatePuffEffect(Object& thing);
    void changeFairyDustState(bool isShown) { fairyDust->object().setActive(isShown); }
    void setFairyDustTargetPosition(Vec3 target) { fairyDust->setTargetPosition(target); }
    void cameraMoveToAssetFinished();

protected:
    void created() override;

private:
    Routine showPuff(Object* thing);
    void onDustFlyEnded() { dustFlyEnded(); }
    float puffDuration = 0;
    std::vector<std::pair<Ref<Particles>, int>> clouds; // and how many of them hide a thing of one square unit
};
