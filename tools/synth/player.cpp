/*
 * Renders layers of sound into samples. Player::play lays out the tones of a layer, in order or
 * scattered, and adds the echoes. playTone makes one tone: it opens a source, pulls samples from
 * it through the filters and the envelope, then scales the result to its peak. A source is a
 * function that gives one sample for each call and keeps its own state; it is either one of the
 * basic ones here or a whole instrument, for which openSource calls play again. Random draws come
 * from one shared stream, so their order is part of the sound.
 */
#include "player.h"

#include <array>
#include <complex>
#include <limits>

namespace {

constexpr double FOREVER = std::numeric_limits<double>::infinity();
constexpr double HIGHEST_PARTIAL = 16000.0; // Hz; what lies above is left out instead of folding back
constexpr double PICK_POSITION = 0.2;       // where a string is plucked, as a share of its length
constexpr double ECHO_GAIN = 0.35;          // of every echo, compared with the one before
constexpr size_t GLIDE_STEP = 8;            // samples between two looks at what glides

double fade(double time, double fadeTime) {
    if (time <= 0.0) return 1.0;
    // exp(-6.9078) is 0.001, so taking that off and dividing by 0.999 makes the curve run from
    // exactly 1 to 0 at fadeTime, without a click at the end.
    return time < fadeTime ? (std::exp(-6.9078 * time / fadeTime) - 0.001) / 0.999 : 0.0;
}

// What a wave lacks next to a jump, and next to a corner, to stay free of folded overtones.
double jumpRest(double phase, double step) {
    // Differs from 0 only within one step of the jump. With step 0.01, a saw at phase 0.995 is
    // 0.99 - 0.25 = 0.74, and at 0.005 it is -0.99 + 0.25 = -0.74, so the jump is spread over the
    // samples around it.
    const double before = std::max(0.0, 1.0 - (1.0 - phase) / step);
    const double behind = std::max(0.0, 1.0 - phase / step);
    return before * before - behind * behind;
}

double cornerRest(double phase, double step) {
    // The distance to the corner counts the same on both sides; at the corner itself the result is
    // step / 3.
    const double near = std::max(0.0, 1.0 - std::min(phase, 1.0 - phase) / step);
    return near * near * near * step / 3.0;
}

double sine(double phase, double) { return std::sin(2.0 * PI * phase); }
double saw(double phase, double step) { return 2.0 * phase - 1.0 - jumpRest(phase, step); }

double square(double phase, double step) {
    // It jumps up at phase 0 and down at 0.5, hence the opposite signs.
    return (phase < 0.5 ? 1.0 : -1.0) + jumpRest(phase, step) - jumpRest(fraction(phase + 0.5), step);
}

double triangle(double phase, double step) {
    // A quarter turn on, so that the triangle starts at 0 and rises, as the sine does. Its lower
    // corner is then at 0 and its upper one at 0.5.
    const double turned = fraction(phase + 0.25);
    const double rest = cornerRest(turned, step) - cornerRest(fraction(turned + 0.5), step);
    return 1.0 - 4.0 * std::abs(turned - 0.5) + 4.0 * rest;
}

template <double (*SHAPE)(double phase, double step)> Source wave(const Layer&, const Note&, Random&) {
    return [phase = 0.0](double hz) mutable {
        const double step = hz / SAMPLE_RATE;
        const double value = SHAPE(phase, step);
        // Adding up the phase, instead of computing it from the time, keeps the wave unbroken
        // while hz glides.
        phase = fraction(phase + step);
        return value;
    };
}

// A struck bar, bell, glass or box: partials that fade one by one.
Source modes(const Layer& layer, const Note& note, Random&) {
    struct Partial {
        std::complex<double> swing, step;
    };
    std::vector<Partial> partials;
    for (const auto& [ratio, gain, fadeTime] : layer.modes) {
        const double hz = ratio * note.hz;
        // Each multiplication by step turns the partial by its angle and shrinks it by its length,
        // so the imaginary part is a fading sine that starts at 0. The pitch is fixed here: glides
        // and vibrato don't reach this source.
        const auto step = std::polar(lossPerSample(fadeTime * note.ring), 2.0 * PI * hz / SAMPLE_RATE);
        if (hz < HIGHEST_PARTIAL) partials.push_back({gain, step});
    }
    return [partials](double) mutable {
        double sum = 0.0;
        for (Partial& partial : partials) {
            sum += partial.swing.imag();
            partial.swing *= partial.step;
        }
        return sum;
    };
}

// A plucked string: its first shape runs round and round and loses its edges on the way.
Source pluck(const Layer& layer, const Note& note, Random&) {
    const double period = SAMPLE_RATE / note.hz;
    const double smoothing = layer.damping * 0.5;
    // At 441 Hz the period is 100 samples; with a damping of 0.5 the smoothing takes 0.25 of that,
    // and 99.75 are left to look back.
    const double back = period - smoothing; // smoothing delays too
    const double part = fraction(back);
    // Cubic interpolation between four neighbouring samples, for looking back by a length that
    // isn't whole. For 99.75 they lie 98, 99, 100 and 101 samples back. The weights add up to 1.
    const std::array weights = {part * (1.0 - part) * (part - 2.0) / 6.0, (1.0 - part * part) * (2.0 - part) / 2.0,
                                (part + 1.0) * part * (2.0 - part) / 2.0, (part + 1.0) * part * (part - 1.0) / 6.0};
    // A value comes by once in a round, so it gets the loss of a whole period at once.
    const double loss = std::pow(lossPerSample(layer.ring * note.ring), period);
    return [=, string = std::vector<double>(size_t(back) + 4), now = size_t{0}, last = 0.0](double) mutable {
        double arrived = 0.0;
        for (size_t i = 0; i < weights.size(); ++i) {
            // The size is added before subtracting, as size_t can't go below 0. The ring starts as
            // zeros, so nothing arrives during the first round.
            arrived += weights[i] * string[(now + string.size() + 1 - size_t(back) - i) % string.size()];
        }
        const double time = double(now) / period;
        // The first round is 0.8 for a fifth of the period and -0.2 for the rest, which averages
        // to 0, so no constant offset runs round the string.
        const double shape = time >= 1.0 ? 0.0 : time < PICK_POSITION ? 1.0 - PICK_POSITION : -PICK_POSITION;
        const double value = shape + loss * std::lerp(arrived, last, smoothing);
        last = arrived;
        string[now++ % string.size()] = value;
        return value;
    };
}

Source noise(const Layer&, const Note&, Random& random) {
    // Refers to the caller's generator, which has to outlive the source.
    return [&random](double) { return around(random); };
}

// Single ticks at random moments, as many a second as the pitch says.
Source crackle(const Layer&, const Note&, Random& random) {
    return [&random](double hz) { return share(random) < hz / SAMPLE_RATE ? around(random) : 0.0; };
}

const std::map<std::string, Source (*)(const Layer&, const Note&, Random&), std::less<>> SOURCES = {
    {"sine", wave<sine>}, {"triangle", wave<triangle>},
    {"saw", wave<saw>},   {"square", wave<square>},
    {"modes", modes},     {"pluck", pluck},
    {"noise", noise},     {"crackle", crackle},
};

double endOf(const Layer& layer, const Note& note) {
    // Decay and release can only shorten the end. An attack of 0.01, a hold of 0.1 and a decay of
    // 0.5 at ring 2 end at 1.11 s; a note of 0.8 s with a release of 0.2 brings that to 1.0. With
    // none of these, only an instrument's own length ends the tone.
    double end = layer.source == "pluck" ? layer.ring * note.ring : FOREVER;
    if (!layer.modes.empty()) end = std::ranges::max(layer.modes, {}, &Mode::fadeTime).fadeTime * note.ring;
    if (layer.decay > 0.0) end = std::min(end, layer.attack + layer.hold + layer.decay * note.ring);
    if (layer.release > 0.0) end = std::min(end, note.length + layer.release);
    return end;
}

double levelAt(const Layer& layer, const Note& note, double time) {
    // An attack of 0 skips the division, since time is never below 0.
    double level = time < layer.attack ? swell(0.5 * time / layer.attack) : 1.0;
    if (layer.decay > 0.0) level *= fade(time - layer.attack - layer.hold, layer.decay * note.ring);
    if (layer.release > 0.0) level *= fade(time - note.length, layer.release);
    if (layer.tremolo.rate > 0.0) level *= 1.0 - layer.tremolo.depth * swell(layer.tremolo.rate * time);
    return level;
}

}

bool isBasicSource(std::string_view name) { return SOURCES.contains(name); }

Samples Player::play(const Layer& layer, const Note& note) {
    const bool scattered = layer.scatter.count > 0.0;
    const double count = scattered ? layer.scatter.count : double(layer.pitches.size());
    Samples once;
    for (double i = 0.0; i < count; ++i) {
        // Each tone gets a random moment within its own share of the time, so they don't bunch up
        // by chance. The draw is made even without scatter; leaving it out there would change all
        // later draws.
        const double moment = (i + share(random)) / count;
        // The power crowds the tones towards the start: moment 0.5 falls at 0.38 of the time.
        const double time = scattered ? layer.scatter.time * std::pow(moment, 1.4) : layer.every * i;
        const double gain = scattered ? fromDecibels(-9.0 * share(random) - 9.0 * moment) : 1.0;
        const size_t chosen = size_t(scattered ? share(random) * double(layer.pitches.size()) : i);
        const double detune = fromSemitones(layer.spread * around(random));
        mix(once, playTone(layer, layer.pitches[chosen], detune, note), layer.start + time, gain);
    }
    Samples all = once;
    // Echoes are made from the dry sound, not from the growing mix, so their gains are 0.35,
    // 0.1225 and so on.
    for (double i = 1.0; i <= layer.echo.count; ++i) mix(all, once, layer.echo.time * i, std::pow(ECHO_GAIN, i));
    return all;
}

// Every tone is brought to full level first, so that a gain means the same for a bell and for filtered noise.
Samples Player::playTone(const Layer& layer, const Curve& pitch, double detune, const Note& outer) {
    const double length = layer.length > 0.0 ? layer.length : outer.length;
    const Note note{pitch.hzAt(0.0, outer.hz) * detune, length, outer.ring};
    double end = endOf(layer, note);
    // Comes before the samples are allotted, as an instrument may shorten end.
    const Source source = openSource(layer, note, end);
    std::vector<Filter> filters(layer.filters.size());
    Samples tone(toSamples(end));
    double hz = note.hz;
    // Not 0, as a silent tone is divided by it too.
    float peak = 1e-9f;
    for (size_t i = 0; i < tone.size(); ++i) {
        const double time = double(i) / SAMPLE_RATE;
        // True for the first sample as well, so the filters are tuned before anything passes.
        if (i % GLIDE_STEP == 0) {
            const double vibrato = layer.vibrato.depth.at(time) * std::sin(2.0 * PI * layer.vibrato.rate * time);
            hz = pitch.hzAt(time, outer.hz) * detune * fromSemitones(vibrato);
            for (size_t f = 0; f < filters.size(); ++f)
                filters[f].tune(layer.filters[f].cutoff.hzAt(time, note.hz), layer.filters[f].q);
        }
        double sample = source(hz);
        for (size_t f = 0; f < filters.size(); ++f) sample = filters[f].pass(sample, layer.filters[f].pass);
        tone[i] = float(sample * levelAt(layer, note, time));
        peak = std::max(peak, std::abs(tone[i]));
    }

    double gain = fromDecibels(layer.gain.at(0.0)) / peak;
    for (size_t i = 0; i < tone.size(); ++i) {
        if (layer.gain.moves()) gain = fromDecibels(layer.gain.at(double(i) / SAMPLE_RATE)) / peak;
        tone[i] = float(tone[i] * gain);
    }
    return tone;
}

// An instrument is a source too: its layers, mixed.
Source Player::openSource(const Layer& layer, const Note& note, double& end) {
    const auto basic = SOURCES.find(layer.source);
    if (basic != SOURCES.end()) return basic->second(layer, note, random);
    Samples mixed;
    // Higher notes ring for a shorter time: at four times the reference pitch, half as long.
    const Note inner{note.hz, note.length, note.ring * std::sqrt(REFERENCE_NOTE / note.hz)};
    for (const Layer& part : instruments.at(layer.source)) mix(mixed, play(part, inner), 0.0, 1.0);
    // The instrument is already rendered at its starting pitch, so a glide or vibrato of the outer
    // layer doesn't move it, while its filters, envelope and gain still apply.
    end = std::min(end, double(mixed.size()) / SAMPLE_RATE);
    return [mixed, i = size_t{0}](double) mutable { return i < mixed.size() ? mixed[i++] : 0.0; };
}
