// What every step works with: samples and their measures, chance, and the filter.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <random>
#include <string>
#include <vector>

constexpr double SAMPLE_RATE = 44100.0;
constexpr double PI = std::numbers::pi;

using Samples = std::vector<float>;

inline double fromDecibels(double decibels) { return std::pow(10.0, decibels / 20.0); }
inline double fromSemitones(double semitones) { return std::exp2(semitones / 12.0); }
inline double fromNote(int note) { return 440.0 * fromSemitones(note - 69); }
inline double fraction(double value) { return value - std::floor(value); }
inline size_t toSamples(double seconds) { return size_t(std::lround(seconds * SAMPLE_RATE)); }
inline double swell(double turn) { return 0.5 - 0.5 * std::cos(2.0 * PI * turn); } // 0 to 1 in half a turn, and back

// Things fade by 60 dB over the time that is written for them.
inline double lossPerSample(double fadeTime) { return std::exp(-6.9078 / (fadeTime * SAMPLE_RATE)); }

// The standard distributions differ from library to library, so these stand in for them.
using Random = std::mt19937;
inline double share(Random& random) { return double(random()) / 4294967296.0; }
inline double around(Random& random) { return share(random) * 2.0 - 1.0; }

inline Random randomFor(const std::string& name) {
    std::seed_seq seed(name.begin(), name.end());
    return Random(seed);
}

enum class Pass { LOW, BAND, HIGH };

// Splits a sound at a frequency; low, band and high add up to the whole.
class Filter {
public:
    double low = 0.0, band = 0.0, high = 0.0;

    void tune(double hz, double q) {
        slope = std::tan(PI * std::clamp(hz, 10.0, 0.45 * SAMPLE_RATE) / SAMPLE_RATE);
        width = 1.0 / q;
    }

    double pass(double input, Pass wanted) {
        const double middle = (first + slope * (input - second)) / (1.0 + slope * (slope + width));
        low = second + slope * middle;
        band = width * middle;
        high = input - band - low;
        first = 2.0 * middle - first;
        second = 2.0 * low - second;
        return wanted == Pass::LOW ? low : wanted == Pass::BAND ? band : high;
    }

private:
    double slope = 0.0, width = 1.0;
    double first = 0.0, second = 0.0;
};

inline void mix(Samples& target, const Samples& source, double time, double gain) {
    const size_t start = toSamples(time);
    target.resize(std::max(target.size(), start + source.size()));
    for (size_t i = 0; i < source.size(); ++i) target[start + i] += float(source[i] * gain);
}
