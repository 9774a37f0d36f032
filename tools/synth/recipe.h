// What the recipe files say. Times are in seconds, gains in decibels, intervals in semitones.
#pragma once

#include "samples.h"

#include <filesystem>
#include <map>
#include <string_view>

// A value that may move while a sound lasts. Frequencies are kept as octaves, which glide evenly.
struct Curve {
    struct Point {
        double time, value;
    };

    std::vector<Point> points;
    bool relative = false; // a frequency given as a multiple of the note

    bool moves() const { return points.size() > 1; }
    double hzAt(double time, double note) const { return std::exp2(at(time)) * (relative ? note : 1.0); }

    double at(double time) const {
        for (size_t i = 1; i < points.size(); ++i) {
            const Point& from = points[i - 1];
            const Point& to = points[i];
            if (time < to.time) return std::lerp(from.value, to.value, (time - from.time) / (to.time - from.time));
        }
        return points.empty() ? 0.0 : points.back().value;
    }
};

struct Mode {
    double ratio, gain, fadeTime;
};

struct FilterRecipe {
    Pass pass;
    Curve cutoff;
    double q = 0.7;
};
struct Vibrato {
    double rate = 0.0;
    Curve depth;
};
struct Tremolo {
    double rate = 0.0, depth = 0.0;
};
struct Scatter {
    double count = 0.0, time = 0.0;
};
struct Echo {
    double count = 0.0, time = 0.0;
};

// One line of a recipe: a source, or an instrument described earlier, and what is done to it.
struct Layer {
    std::string source;
    std::vector<Curve> pitches;
    std::vector<Mode> modes;
    double ring = 1.0, damping = 0.5;

    double start = 0.0, every = 0.0, length = 0.0;
    double attack = 0.001, hold = 0.0, decay = 0.0, release = 0.0;
    Curve gain;
    std::vector<FilterRecipe> filters;
    Vibrato vibrato;
    Tremolo tremolo;
    Scatter scatter;
    Echo echo;
    double spread = 0.0;
};

using Instruments = std::map<std::string, std::vector<Layer>, std::less<>>;

// What is done to a whole sound once its layers are mixed.
struct Finish {
    double loudness = -22.0;
    double reverb = 0.0, room = 0.5;
    double length = 1.0;
};

struct Sound {
    std::string name;
    Finish finish;
    std::vector<Layer> layers;
};

enum class Follows { KEY, CHORD, BASS };

struct Part {
    std::string name;
    Follows follows = Follows::KEY;
    int lowest = 60;
    double pan = 0.0, reverb = 0.0;
    Layer voice;
};

using Bar = std::vector<std::string>;
using Section = std::map<std::string, std::vector<Bar>, std::less<>>;

struct Music {
    std::string name;
    Finish finish;
    double tempo = 90.0, beats = 4.0, swing = 0.5, looseness = 0.0;
    int key = 0;
    std::vector<Part> parts{};
    std::vector<Section> sections{};
};

struct Recipes {
    Instruments instruments;
    std::vector<Sound> sounds;
    std::vector<Music> pieces;
};
Recipes readRecipes(const std::filesystem::path& file); // complaints name the file and the line

struct Chord {
    int bass = 0;
    std::vector<int> tones; // from the root up; C is 0
};
Chord readChord(const std::string& name); // "Am7", or "C/E" for a C chord over an E. What is no chord has no tones
