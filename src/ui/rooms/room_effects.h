// How a thing comes into its room: the fairy's dust flies there, a puff hides the place, and it lands out of the puff.
#pragma once

#include "core/sound_keys.h"
#include "engine/drawing.h"
#include "engine/tween.h"

class FairyDust : public Component { // hangs on the camera, which travels with it
public:
    Routine flyTo(Vec3 target, Tween camera); // waves until the thing is near, or the camera has arrived

private:
    std::vector<Vec3> curveTo(Vec3 target) const;
};

class RoomThing : public Component { // a piece of the room's picture that the player places
public:
    static constexpr float SHINING_TIME = .7f; // seconds
    static void describe(Description<RoomThing>& d);
    ScreenSoundKeys sound = ScreenSoundKeys::THING_PLACED_BIG;
    bool isLamp = false;
    void takePlace(); // lands with its weight
    void shine(float afterSeconds);

private:
    bool isWall() const; // or a floor: all of it is never seen at once
};

class RoomEffectsManager : public Component {
public:
    static void describe(Description<RoomEffectsManager>& d);
    Ref<Object> puff; // waits below this object
    Ref<FairyDust> fairyDust;
    Routine showPuff(Object* thing);       // until it has gone
    Routine shineOver(const Object* room); // each of its things once, the last ones in the middle of the screen

protected:
    void created() override;

private:
    float puffDuration = 0;
    std::vector<std::pair<Ref<Particles>, int>> clouds; // and how many of them hide a thing of one square unit
};
