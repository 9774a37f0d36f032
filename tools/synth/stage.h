// Where the layers of one sound come together. What rings past the end of a loop goes on at its start.
#pragma once

#include "samples.h"

#include <array>

using Stereo = std::array<Samples, 2>;

class Stage {
public:
    explicit Stage(double loopTime) : loops(loopTime > 0.0) { resize(toSamples(loopTime)); } // 0: it doesn't repeat
    void add(const Samples& samples, double time, double gain, double pan, double reverb);
    Stereo mixDown(double roomTime); // direct sound and room together, without rumble

private:
    void resize(size_t size) { direct[0].resize(size), direct[1].resize(size), sent.resize(size); }

    Stereo direct;
    Samples sent;
    bool loops;
};

double loudness(const Stereo& sound, double window); // how loud an ear finds the loudest stretch of that length, in LUFS
