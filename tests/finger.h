// One finger that taps what stands somewhere in the world.
#pragma once

#include "engine/app.h"
#include "engine/drawing.h"
#include "engine/pointer.h"

inline void tap(App& app, Vec3 at, float seconds = 1 / 30.f) {
    constexpr float FRAME = 1 / 30.f;
    const Vec2 place = Camera::main()->toScreen(at);
    pointer::down(0, place);
    app.run(seconds, FRAME);
    pointer::up(0, place);
    app.step(FRAME);
}
