#include "limiter.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <limits>

namespace {
constexpr float RECOVERY = 1.00008f; // a sample: 6 dB in a fifth of a second
constexpr float FULL = std::numeric_limits<std::int16_t>::max();
}

void Limiter::pass(std::span<std::int16_t> mixed) {
    for (std::size_t i = 1; i < mixed.size(); i += 2) {
        const auto loudest = static_cast<float>(std::max({1, std::abs(mixed[i - 1]), std::abs(mixed[i])}));
        gain = std::min({LOUDER, gain * RECOVERY, CEILING * FULL / loudest});
        for (std::int16_t* const side : {&mixed[i - 1], &mixed[i]})
            *side = static_cast<std::int16_t>(std::lround(gain * static_cast<float>(*side)));
    }
}
