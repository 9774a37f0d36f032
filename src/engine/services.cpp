#include "services.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float NARROWEST = 1, WIDEST = 21.f / 9; // width to height
}

void Device::fill(Vec2 display) {
    if (safeSize == Vec2{}) safeSize = screen;
    const Vec2 low = safeFrom, high = screen - safeFrom - safeSize, edgeBefore = edge;
    screen = {std::min(display.x, std::round(display.y * WIDEST)), std::min(display.y, std::round(display.x / NARROWEST))};
    edge = {std::floor((display.x - screen.x) / 2), std::floor((display.y - screen.y) / 2)};

    // Cut-outs stay as wide as they are, whatever the size. An edge may hide them.
    const auto covered = [](float before, float edgeBefore, float edge) {
        return before > 0 ? std::max(before + edgeBefore - edge, 0.f) : 0;
    };
    const auto cutOut = [&](Vec2 before) {
        return Vec2{covered(before.x, edgeBefore.x, edge.x), covered(before.y, edgeBefore.y, edge.y)};
    };
    safeFrom = cutOut(low);
    safeSize = screen - safeFrom - cutOut(high);
}
