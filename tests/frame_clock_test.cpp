// How evenly things move on displays that are faster than the game's own frames.
#include "engine/frame_clock.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numeric>
#include <vector>

namespace {
struct Display { // shows a picture at each of its beats; who draws waits for that, if it sets the pace
    double period;
    bool setsPace;
    double time = 100;
    FrameClock::Time clock() {
        return {[this] { return time; }, [this](double seconds) { time += seconds; }};
    }
    void draw(double seconds) {
        time += seconds;
        if (setsPace) time = (std::floor(time / period + 1e-6) + 1) * period;
    }
};

// Where something is seen that moves by 1 in each frame.
std::vector<double> places(Display display, int pictures, double frameTakes, double pictureTakes) {
    FrameClock clock(display.clock());
    clock.period = display.period;
    std::vector<double> seen;
    int frames = 0;
    while (static_cast<int>(seen.size()) < pictures) {
        frames += clock.wait([&](float share) {
            seen.push_back(frames - 1 + share);
            display.draw(pictureTakes);
        });
        display.time += frameTakes;
        seen.push_back(frames - 1 + clock.nextShare());
        display.draw(pictureTakes);
        clock.shownNow();
    }
    return seen;
}
}

TEST(FrameClock, WhatMovesEvenlyIsSeenInEqualSteps) {
    for (const int rate : {60, 75, 90, 120, 144})
        for (const bool setsPace : {true, false}) {
            SCOPED_TRACE(std::to_string(rate) + (setsPace ? " pictures a second, awaited" : " pictures a second, not awaited"));
            const std::vector<double> seen = places({1. / rate, setsPace}, 20 * rate, .002, .001);
            const double step = 30. / rate;
            for (std::size_t i = seen.size() / 4; i < seen.size(); ++i) ASSERT_NEAR(seen[i] - seen[i - 1], step, .025) << i;
        }
}
