#pragma once

#include "maths.h"
#include "routine.h"

#include <functional>
#include <vector>

class Fade;
class Object;
class Rect;
class Graphic;

enum class Easing {
    LINEAR,
    IN_SINE,
    OUT_SINE,
    IN_OUT_SINE,
    IN_QUAD,
    OUT_QUAD,
    IN_OUT_QUAD,
    IN_CUBIC,
    OUT_CUBIC,
    IN_OUT_CUBIC,
    IN_BACK,
    OUT_BACK,
    IN_OUT_BACK,
    IN_ELASTIC,
    OUT_ELASTIC,
    IN_OUT_ELASTIC,
    IN_BOUNCE,
    OUT_BOUNCE,
    IN_OUT_BOUNCE,
    STANDARD = OUT_QUAD
};

float eased(Easing easing, float share); // how far a motion is after this share of its time
enum class Axis { X, Y, Z };

struct Path {
    std::vector<Vec3> points; // in the world; where the object stands comes before them
    bool curved = false;      // Catmull-Rom through them, in so many straight pieces from point to point
    int samples = 10;
};

// A handle to a motion; harmless once that has ended. It first moves in the next frame's tweens, or in this frame's if those are
// still to come. On the same property and axis of an object, the later one takes over for good.
class Tween {
public:
    Tween& delay(float seconds);
    Tween& speed(float unitsPerSecond); // in place of a time
    Tween& ease(Easing easing);
    Tween& ease(std::function<float(float)> curve);
    Tween& only(Axis axis);
    Tween& loops(int count);          // from the beginning each time; 0: for ever
    Tween& facePath(float lookAhead); // turns its x axis to the point this share of the path ahead
    Tween& onStart(std::function<void()> call);
    Tween& onUpdate(std::function<void()> call);
    Tween& onWaypoint(std::function<void(int)> call); // the number of each given point that is passed
    Tween& onComplete(std::function<void()> call);
    Tween& onEnd(std::function<void()> call); // completed or stopped; not when its object died
    bool isRunning() const;
    float duration() const;     // of all its loops, without the delay
    void jumpTo(float seconds); // counted from the end of its delay; seen when tweens move next
    void complete();            // lands on the end, with its callbacks
    void stop();                // leaves the object where it is
    Wait operator co_await() const;
private:
    friend struct Motion;
    std::uint32_t slot = 0, birth = 0;
};

Tween moveTo(Object& object, Vec3 position, float seconds);
Tween moveLocalTo(Object& object, Vec3 position, float seconds);
Tween moveAnchoredTo(Rect& rect, Vec2 position, float seconds);
Tween moveAlong(Object& object, Path path, float seconds);
Tween scaleTo(Object& object, Vec3 scale, float seconds);
Tween scaleTo(Object& object, float scale, float seconds);
Tween turnTo(Object& object, Vec3 localAngles, float seconds); // the shortest way
Tween colourTo(Graphic& graphic, Colour colour, float seconds);
Tween fadeTo(Graphic& graphic, float alpha, float seconds);
Tween fadeTo(Fade& fade, float alpha, float seconds);
Tween countTo(Object& owner, float from, float to, float seconds, std::function<void(float)> show);
Tween pauseFor(float seconds);                            // a step of a sequence
Tween sequence(Object& object, std::vector<Tween> steps); // one after the other; its easing runs on top of its steps'
