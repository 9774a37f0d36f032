/*
 * Sends an effect's object flying between two points and reports its landing through onComplete.
 */
#include "board/view/trail_effect.h"

#include "engine/fail.h"
#include "engine/tween.h"

namespace {
constexpr Vec3 SMALL{.05f, .05f, 1};
}

TrailEffect& TrailEffect::spawnEffect(Object& effect, Vec3 startPoint, Vec3 endPoint, float speed, float delay) {
    auto* trail = effect.get<TrailEffect>();
    if (!trail) fail("\"" + effect.name() + "\" has no trail to fly");
    // Drops the listeners of an earlier flight, so callers must add theirs after this call
    // returns.
    trail->onComplete.clear();
    effect.setParent(nullptr, Keep::WORLD);
    effect.setPosition(startPoint);
    effect.setActive(true);
    if (delay > 0) effect.setLocalScale(SMALL), scaleTo(effect, 1, delay); // it lights up before it goes
    moveTo(effect, endPoint, 0).speed(speed).delay(delay).ease(Easing::OUT_SINE).onEnd([trail] {
        // Hidden first, so that listeners already find it switched off.
        trail->object().setActive(false);
        trail->onComplete();
    });
    return *trail;
}
