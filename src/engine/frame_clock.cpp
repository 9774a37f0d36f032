#include "frame_clock.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr double FRAME = 1. / FrameClock::FRAMES;
constexpr int MOST_AT_ONCE = 10;       // frames that one may stand for; what a stall takes beyond that is dropped
constexpr double NEAR = .02;           // of a frame
constexpr double DRIFT = .002 * FRAME; // seconds that a frame may be longer or shorter
}

int FrameClock::wait(const std::function<void(float)>& show) {
    double next = awaitDisplay();
    for (; next < last + FRAME * (1 + NEAR); next = awaitDisplay()) {
        show(shareAt(next));
        shownNow();
    }
    const int frames = std::clamp(static_cast<int>((next - last) * FRAMES - NEAR), 1, MOST_AT_ONCE);
    hasDropped = frames == MOST_AT_ONCE;
    last = hasDropped ? time.now() : last + frames * FRAME;
    // Frames settle where pictures are seen, so that one in each shows all that has happened.
    last += std::clamp(std::remainder(next - last, period), -DRIFT, DRIFT);
    return frames;
}

void FrameClock::shownNow() {
    if (const double now = time.now(); now > seen - period / 2) seen = now;
}

double FrameClock::awaitDisplay() {
    for (double now = time.now(); now < seen; now = time.now()) time.wait(seen - now);
    return afterNow();
}
double FrameClock::afterNow() const { return seen + period * std::max(1., std::ceil((time.now() - seen) / period)); }
float FrameClock::shareAt(double moment) {
    seen = moment;
    return static_cast<float>(std::clamp((moment - last) * FRAMES, 0., 1.));
}
