// Renders the game's sounds and music from text recipes.
//
//     synth RECIPE_FILE OUT_DIR
//
// Every `sound` and `music` of the recipe file becomes OUT_DIR/NAME.ogg, 44.1 kHz, Vorbis. The same recipe always
// gives the same bytes.

#include "band.h"
#include "files.h"
#include "player.h"
#include "vorbis.h"

#include <cstdio>

namespace {

constexpr double LOUDNESS_WINDOW = 0.2; // seconds; an effect is as loud as its loudest stretch of this length
constexpr double SOFT_ABOVE = 0.7;      // louder samples are pressed together...
constexpr double CEILING = 0.9;         // ...and never get above this
constexpr double TAIL = 0.35;           // the share of an effect over which it is led to silence

// Presses together what is too loud, so that nothing ever clips.
double softened(double level) {
    const double room = CEILING - SOFT_ABOVE;
    return level < SOFT_ABOVE ? level : SOFT_ABOVE + room * std::tanh((level - SOFT_ABOVE) / room);
}

// Brings a mixed sound to its loudness, writes it and tells its measures. Effects are mono, loops stereo.
void deliver(Stereo sound, const Finish& finish, bool loops, const std::filesystem::path& file) {
    const double seconds = double(sound[0].size()) / SAMPLE_RATE;
    const double window = loops ? seconds : LOUDNESS_WINDOW;
    const double gain = fromDecibels(finish.loudness - loudness(sound, window));
    double peak = 0.0;
    for (Samples& side : sound) {
        for (float& sample : side) {
            const double level = gain * std::abs(sample);
            peak = std::max(peak, level);
            sample = std::copysign(float(softened(level)), sample);
        }
    }
    writeFile(file, asVorbis(sound, loops ? 2 : 1));
    std::printf("%-24s %6.2f s  %6.1f LUFS  peak %5.1f dB%s\n", file.stem().c_str(), seconds, loudness(sound, window),
                20.0 * std::log10(peak), peak > SOFT_ABOVE ? "  pressed" : "");
}

// Gives an effect its length and leads it gently to silence there.
Stereo trimmed(Stereo sound, double length) {
    for (Samples& side : sound) {
        side.resize(toSamples(length));
        for (size_t i = 0; i < side.size(); ++i) {
            const double left = double(side.size() - 1 - i) / (TAIL * double(side.size()));
            side[i] *= float(swell(0.5 * std::min(left, 1.0)));
        }
    }
    return sound;
}

Stereo play(const Sound& sound, const Instruments& instruments) {
    Player player(instruments, sound.name);
    Stage stage(0.0);
    for (const Layer& layer : sound.layers) stage.add(player.play(layer, {}), 0.0, 1.0, 0.0, sound.finish.reverb);
    return trimmed(stage.mixDown(sound.finish.room), sound.finish.length);
}

}

int main(int argumentCount, char** arguments) {
    if (argumentCount != 3) {
        std::fprintf(stderr, "usage: synth RECIPE_FILE OUT_DIR\n");
        return 2;
    }
    try {
        const std::filesystem::path folder = arguments[2];
        std::filesystem::create_directories(folder);
        const Recipes recipes = readRecipes(arguments[1]);
        for (const auto& sound : recipes.sounds) {
            deliver(play(sound, recipes.instruments), sound.finish, false, folder / (sound.name + ".ogg"));
        }
        for (const auto& music : recipes.pieces) {
            deliver(play(music, recipes.instruments), music.finish, true, folder / (music.name + ".ogg"));
        }
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
