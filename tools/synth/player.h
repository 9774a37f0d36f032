// Turns the layers of a recipe into samples.
#pragma once

#include "recipe.h"

#include <functional>

constexpr double REFERENCE_NOTE = 523.25; // Hz; an instrument rings as written at C5, longer below, shorter above

struct Note {
    double hz = REFERENCE_NOTE;
    double length = 0.25;
    double ring = 1.0; // stretches every fading
};

// Gives one sample after the other, at the pitch it is asked for. Only waves follow a pitch that moves.
using Source = std::function<double(double hz)>;
bool isBasicSource(std::string_view name); // and no instrument

class Player {
public:
    Player(const Instruments& known, const std::string& name) : instruments(known), random(randomFor(name)) {}

    // Everything the layer does for one note: its own notes one after the other, or scattered like pieces that fall,
    // thick and loud first, then thinner and softer; and their echoes.
    Samples play(const Layer& layer, const Note& note);

private:
    Samples playTone(const Layer& layer, const Curve& pitch, double detune, const Note& outer);
    Source openSource(const Layer& layer, const Note& note, double& end);

    const Instruments& instruments;
    Random random;
};
