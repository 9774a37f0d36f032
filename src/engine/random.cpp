/*
 * Scrambles a 64-bit counter into random numbers: `next` steps the state and gives 32 bits, and
 * the other methods shape those bits. The results depend only on the seed and the order of the
 * calls.
 */
#include "random.h"

std::uint32_t SeededRandom::next() { // SplitMix64, upper half
    state += 0x9e3779b97f4a7c15u;
    std::uint64_t mixed = state;
    mixed = (mixed ^ mixed >> 30) * 0xbf58476d1ce4e5b9u;
    mixed = (mixed ^ mixed >> 27) * 0x94d049bb133111ebu;
    return static_cast<std::uint32_t>((mixed ^ mixed >> 31) >> 32);
}

// The upper half of draw times range is the number, so `end` itself never comes. With range 10,
// 2^32 leaves a remainder of 6, so a lower half under 6 is drawn again. An empty range takes no
// draw.
int SeededRandom::whole(int low, int end) {
    if (end <= low) return low;
    const auto range = static_cast<std::uint32_t>(end) - static_cast<std::uint32_t>(low);
    const std::uint32_t unfair = -range % range; // so many of the draws would favour some numbers
    std::uint64_t drawn;
    do drawn = std::uint64_t{next()} * range;
    while (static_cast<std::uint32_t>(drawn) < unfair);
    return static_cast<int>(static_cast<std::uint32_t>(low) + static_cast<std::uint32_t>(drawn >> 32));
}

float SeededRandom::real(float low, float high) {
    // A float holds 24 bits exactly; the last step returns `high` itself, free of rounding.
    constexpr std::uint32_t STEPS = (1 << 24) - 1;
    const std::uint32_t step = next() >> 8;
    return step == STEPS ? high : low + (high - low) * (static_cast<float>(step) / STEPS);
}
std::uint8_t SeededRandom::byte() { return static_cast<std::uint8_t>(next() >> 24); }
