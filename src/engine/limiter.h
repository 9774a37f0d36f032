// Makes the whole mix as loud as that of other games. What would be cut off then is turned down at once and comes back softly.
#pragma once

#include <cstdint>
#include <span>

class Limiter {
public:
    static constexpr float LOUDER = 2.5f;     // times; until then the mix has room for many sounds at once
    static constexpr float CEILING = 0.7f;    // of full scale, which a board full of bombs doesn't pass
    void pass(std::span<std::int16_t> mixed); // left and right by turns
private:
    float gain = LOUDER;
};
