/*
 * Maps the passed share of a movement's time to the share of its way. `in` has one curve per
 * shape; `eased` turns it round for out and joins two halves for in-out.
 */
#include "tween.h"

#include <cmath>
#include <numbers>

namespace {
constexpr float PI = std::numbers::pi_v<float>;
constexpr float OVERSHOOT = 1.70158f; // a tenth beyond the end

enum class Shape { SINE, QUAD, CUBIC, BACK, ELASTIC, BOUNCE };

float bounce(float t) { // towards the end, each bounce a quarter as high
    constexpr float HEIGHT = 7.5625f, UNIT = 1 / 2.75f;
    if (t < UNIT) return HEIGHT * t * t;
    if (t < 2 * UNIT) return t -= 1.5f * UNIT, HEIGHT * t * t + .75f;
    if (t < 2.5f * UNIT) return t -= 2.25f * UNIT, HEIGHT * t * t + .9375f;
    return t -= 2.625f * UNIT, HEIGHT * t * t + .984375f;
}

float in(Shape shape, float t) {
    switch (shape) {
    case Shape::SINE: return 1 - std::cos(t * PI / 2);
    case Shape::QUAD: return t * t;
    case Shape::CUBIC: return t * t * t;
    case Shape::BACK: return t * t * ((OVERSHOOT + 1) * t - OVERSHOOT);
    case Shape::ELASTIC: return -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * PI / .3f);
    case Shape::BOUNCE: return 1 - bounce(1 - t);
    }
    return t;
}
}

float eased(Easing easing, float t) {
    // The curves only come near their ends, ELASTIC starts at about -.0005, so these are given
    // exactly.
    if (t <= 0 || t >= 1 || easing == Easing::LINEAR) return t <= 0 ? 0 : t >= 1 ? 1 : t;
    // Easing must keep the order of Shape: place 7 is 7 / 3 = 2, CUBIC, and 7 % 3 = 1, out.
    const int place = static_cast<int>(easing) - static_cast<int>(Easing::IN_SINE); // in, out and in-out of each shape
    const auto shape = static_cast<Shape>(place / 3);
    if (place % 3 == 0) return in(shape, t);
    if (place % 3 == 1) return 1 - in(shape, 1 - t);
    return t < .5f ? in(shape, 2 * t) / 2 : 1 - in(shape, 2 - 2 * t) / 2;
}
