// Light that flies from one point to another and tells when it is there.
#pragma once

#include "engine/event.h"
#include "engine/maths.h"
#include "engine/object.h"

template <class T> class Description;

class TrailEffect : public Component {
public:
    // Takes an object from the effects' pool to the top of the scene; whoever took it brings it back in the end.
    static TrailEffect& spawnEffect(Object& effect, Vec3 startPoint, Vec3 endPoint, float speed, float delay); // units, seconds

    Event<void()> onComplete; // of this flight

    static void describe(Description<TrailEffect>&) {}
};
