/*
 * Samples a cubic Bezier curve at equal steps of t, which are not equal distances along it.
 */
#include "board/view/bezier.h"

Vec3 Bezier::Evaluate(float t) const {
    const float rest = 1 - t;
    return startPoint * (rest * rest * rest) + firstHelpPoint * (3 * rest * rest * t) + secondHelpPoint * (3 * rest * t * t) +
           endPoint * (t * t * t);
}

std::vector<Vec3> Bezier::getPath(Vec3 start, Vec3 end, int numPoints) {
    startPoint = start;
    endPoint = end;
    std::vector<Vec3> path;
    // The last point is the given end itself, free of rounding; with numPoints at 1 or below the
    // path is that point alone and nothing is divided.
    for (int i = 0; i < numPoints - 1; ++i) path.push_back(Evaluate(static_cast<float>(i) / static_cast<float>(numPoints - 1)));
    path.push_back(end);
    return path;
}
