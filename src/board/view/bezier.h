// The curve that collected things fly along. Set its help points, then ask for the path.
#pragma once

#include "engine/maths.h"

#include <vector>

struct Bezier {
    static constexpr int PATH_SEGMENTS_COUNT = 50; // points of a flight

    Vec3 startPoint, firstHelpPoint{0, 0, 1}, secondHelpPoint{1, 0, 1}, endPoint{1, 0, 0};

    Vec3 Evaluate(float t) const; // t from 0 to 1
    std::vector<Vec3> getPath(Vec3 start, Vec3 end, int numPoints = PATH_SEGMENTS_COUNT);
};
