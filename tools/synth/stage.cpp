/*
 * Lays layers onto a stereo stage, adds a room and measures how loud the result is. Each added
 * layer goes panned into the direct sound and, by its share of reverb, into one mono track. Mixing
 * down sends that track through the room, adds it to both sides and cuts the rumble, so all layers
 * have to be added before.
 */
#include "stage.h"

namespace {

// A small warm room: the sound is smeared, then runs through eight echoes that feed each other and darken.
class Room {
public:
    explicit Room(double time) {
        for (size_t i = 0; i < SMEARS.size(); ++i) smears[i].resize(SMEARS[i]);
        for (size_t i = 0; i < ECHOES.size(); ++i) {
            echoes[i].resize(ECHOES[i]);
            // Longer echoes lose more on each trip, so that all of them fade by 60 dB in the same
            // time.
            losses[i] = std::pow(lossPerSample(time), double(ECHOES[i]));
        }
    }

    // What is heard on the left and on the right.
    std::array<double, 2> pass(double input) {
        for (Samples& smear : smears) {
            float& kept = smear[now % smear.size()];
            // Reads the old value before it is overwritten. This pair of steps leaves all
            // frequencies equally loud and only spreads them in time.
            const double passed = kept - 0.6 * input;
            kept = float(input + 0.6 * passed);
            input = passed;
        }
        double shared = 0.0;
        std::array<double, 2> heard = {};
        for (size_t i = 0; i < echoes.size(); ++i) {
            // Moves 0.55 of the way to the new value, which dulls high tones a little more on
            // every trip.
            dark[i] += 0.55 * (losses[i] * echoes[i][now % ECHOES[i]] - dark[i]);
            heard[i % 2] += i % 4 < 2 ? dark[i] : -dark[i];
            shared += dark[i] * 2.0 / double(echoes.size());
        }
        // Needs the sum over all eight, hence a second loop. Taking off a quarter of that sum
        // mixes the echoes without changing their total energy, so the feedback can't build up.
        for (size_t i = 0; i < echoes.size(); ++i) echoes[i][now % ECHOES[i]] = float(input + dark[i] - shared);
        ++now;
        return heard;
    }

private:
    // In samples, without common divisors, so that the echoes never fall together.
    static constexpr std::array<size_t, 3> SMEARS = {113, 229, 397};
    static constexpr std::array<size_t, 8> ECHOES = {1123, 1277, 1423, 1601, 1777, 1973, 2179, 2411};

    std::array<Samples, SMEARS.size()> smears;
    std::array<Samples, ECHOES.size()> echoes;
    std::array<double, ECHOES.size()> losses{}, dark{};
    size_t now = 0;
};

}

void Stage::add(const Samples& samples, double time, double gain, double pan, double reverb) {
    const size_t start = toSamples(std::max(time, 0.0));
    if (!loops) resize(std::max(sent.size(), start + samples.size()));
    // Keeps the power equal wherever a layer sits: pan -1 is left alone, 1 is right alone, and 0
    // gives both about 0.707.
    const double angle = (1.0 + pan) * PI / 4.0;
    const std::array gains = {gain * std::cos(angle), gain * std::sin(angle)};
    for (size_t i = 0; i < samples.size(); ++i) {
        // In a loop of 1000 samples, sample 150 of a layer that starts at 900 lands at 50. Without
        // a loop the stage has already grown enough.
        const size_t at = (start + i) % sent.size();
        for (size_t side = 0; side < 2; ++side) direct[side][at] += float(gains[side] * samples[i]);
        sent[at] += float(gain * reverb * samples[i]);
    }
}

// A loop goes round twice: its start has the end's echoes.
Stereo Stage::mixDown(double roomTime) {
    if (!loops) resize(sent.size() + toSamples(roomTime));
    Room room(roomTime);
    std::array<Filter, 2> rumble;
    for (Filter& filter : rumble) filter.tune(30.0, 0.7);
    // A copy, so that the second round still reads the untouched direct sound.
    Stereo mixed = direct;
    for (int round = loops ? 0 : 1; round < 2; ++round) {
        for (size_t i = 0; i < sent.size(); ++i) {
            const std::array<double, 2> echo = room.pass(sent[i]);
            for (size_t side = 0; side < 2; ++side) {
                mixed[side][i] = float(rumble[side].pass(direct[side][i] + echo[side], Pass::HIGH));
            }
        }
    }
    return mixed;
}

double loudness(const Stereo& sound, double window) {
    constexpr double SHELF = 1.2589; // a head makes everything above 1.7 kHz 4 dB louder
    // One entry more than samples: after summing, entry i holds the energy of the first i samples
    // of both sides.
    std::vector<double> energy(sound[0].size() + 1);
    for (const Samples& side : sound) {
        Filter shelf, rumble;
        shelf.tune(1682.0 * std::sqrt(SHELF), 0.707);
        rumble.tune(38.0, 0.5);
        for (size_t i = 0; i < side.size(); ++i) {
            shelf.pass(side[i], Pass::HIGH);
            const double heard = rumble.pass(shelf.low + SHELF * shelf.band + SHELF * SHELF * shelf.high, Pass::HIGH);
            energy[i + 1] += heard * heard;
        }
    }
    const size_t length = toSamples(window);
    // Keeps the logarithm finite for silence.
    double loudest = 1e-12;
    for (size_t i = 1; i < energy.size(); ++i) {
        energy[i] += energy[i - 1];
        // The difference of two sums is the energy of one window. A sound shorter than the window
        // is still divided by the full length and so measures softer.
        loudest = std::max(loudest, energy[i] - energy[i - std::min(i, length)]);
    }
    return 10.0 * std::log10(loudest / double(length)) - 0.691;
}
