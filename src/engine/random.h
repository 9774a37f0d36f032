/*
 * Declares a seeded source of random numbers whose whole state is one 64-bit word that moves on
 * with each draw.
 */
#pragma once

#include "services.h"

struct SeededRandom : Random { // the same numbers on every machine
    explicit SeededRandom(std::uint64_t seed) : state(seed) {}
    int whole(int low, int end) override;
    float real(float low, float high) override;
    std::uint8_t byte() override;
private:
    std::uint32_t next();
    std::uint64_t state;
};
