/*
 * Turns the written bars of a piece into mixed stereo sound. For each section and part, the words
 * of the bars first become strokes with a start, an end and a chord; then each stroke is read
 * letter by letter into notes, which the player renders and the stage adds up. Beats are turned
 * into seconds in one place, so swing and tempo reach every part alike.
 */
#include "band.h"

#include "player.h"

#include <cctype>
#include <stdexcept>

namespace {

// Counts upwards from the lowest note, over those that belong to the given tones.
int nthAbove(int lowest, int count, const std::vector<int>& tones) {
    // With lowest 48 and tones 0, 4 and 7, a count of 4 passes 48, 52 and 55 and returns 60.
    // Counts of 0 and 1 both give the first match. The tones must hold a value from 0 to 11, or
    // the search finds no end.
    for (int note = lowest;; ++note) {
        if (std::ranges::count(tones, note % 12) > 0 && --count <= 0) return note;
    }
}

int noteFor(int digit, const Part& part, const Chord& chord, int key) {
    if (part.follows == Follows::CHORD) return nthAbove(part.lowest, digit, chord.tones);
    if (part.follows == Follows::BASS && digit == 1) return nthAbove(part.lowest, 1, {chord.bass});
    // Digits 2 and 3 take the chord's second tone, 4 and 5 its third. A digit beyond the chord's
    // tones throws.
    if (part.follows == Follows::BASS) return nthAbove(part.lowest, 1, {chord.tones.at(size_t(digit) / 2)});
    std::vector<int> scale;
    for (const int step : {0, 2, 4, 5, 7, 9, 11}) scale.push_back((key + step) % 12);
    // Counting starts at the key's own note, so 1 is always that note. With key 7 and lowest 60 it
    // starts at 67, and digit 3 gives 71.
    return nthAbove(nthAbove(part.lowest, 1, {key}), digit, scale);
}

class Band {
public:
    Band(const Music& music, const Instruments& instruments)
        : music(music),
          player(instruments, music.name),
          random(randomFor(music.name + " hands")),
          stage(timeOf(beatsIn(music.sections.size()))) {}

    Stereo play() {
        // The strokes draw from random in this order, so another order changes their timing and
        // gain.
        for (size_t i = 0; i < music.sections.size(); ++i) {
            for (const Part& part : music.parts) playLine(part, music.sections[i], beatsIn(i));
        }
        return stage.mixDown(music.finish.room);
    }

private:
    struct Stroke {
        std::string word, chord;
        double start, end;
    };

    // Given a section's index, this is the beat on which that section begins; given the number of
    // sections, it is the length of the piece.
    double beatsIn(size_t sections) const {
        double bars = 0.0;
        for (size_t i = 0; i < sections; ++i) bars += double(music.sections[i].at("chords").size());
        return bars * music.beats;
    }

    // Swing makes the first half of every beat longer.
    double timeOf(double beat) const {
        // With a swing of 0.6, beat 2.5 has part 1.0 and lands at 2.6, which is 1.3 seconds at
        // tempo 120. A swing of 0.5 leaves the beats even.
        const double part = fraction(beat) * 2.0;
        const double swung = part < 1.0 ? part * music.swing : std::lerp(music.swing, 1.0, part - 1.0);
        return (std::floor(beat) + swung) * 60.0 / music.tempo;
    }

    // The words of a bar share its time evenly. A dash holds the note before it, a dot is silence.
    // A line with fewer bars than there are chords starts over.
    void playLine(const Part& part, const Section& section, double beat) {
        const auto line = section.find(part.name);
        if (line == section.end()) return;
        // Kept across the bars of a section, so a dash that opens a bar still lengthens the last
        // stroke of the bar before.
        std::vector<Stroke> strokes;
        for (size_t number = 0; number < section.at("chords").size(); ++number, beat += music.beats) {
            // The chords of a bar share its words: with eight words and two chords, words 0 to 3
            // get the first. A held note keeps the chord it started with.
            const Bar& chords = section.at("chords")[number];
            const Bar& bar = line->second[number % line->second.size()];
            for (size_t i = 0; i < bar.size(); ++i) {
                const double start = timeOf(beat + music.beats * double(i) / double(bar.size()));
                const double end = timeOf(beat + music.beats * double(i + 1) / double(bar.size()));
                // A dash with no stroke before it becomes a stroke itself, and strike refuses it.
                if (bar[i] == "-" && !strokes.empty())
                    strokes.back().end = end;
                else if (bar[i] != ".")
                    strokes.push_back({bar[i], chords[i * chords.size() / bar.size()], start, end});
            }
        }
        // Only now, as a later dash may still have moved an end.
        for (const Stroke& stroke : strokes) strike(part, stroke);
    }

    // Digits are notes, x the part's lowest one; ' and , move a note by an octave, ! and ? make it louder and softer.
    void strike(const Part& part, const Stroke& stroke) {
        const Chord chord = readChord(stroke.chord);
        std::vector<int> notes;
        double gain = around(random);
        for (const char letter : stroke.word) {
            if (std::isdigit(letter))
                notes.push_back(noteFor(letter - '0', part, chord, music.key));
            else if (letter == 'x')
                notes.push_back(part.lowest);
            else if (letter == '!' || letter == '?')
                gain += letter == '!' ? 2.0 : -4.0;
            else if (!notes.empty() && (letter == '\'' || letter == ','))
                notes.back() += letter == ',' ? -12 : 12;
            else
                throw std::runtime_error(music.name + ": '" + stroke.word + "' can't be played");
        }
        // Drawn once for the stroke, so that the notes of a chord shift together.
        double time = stroke.start + music.looseness * around(random);
        for (const int note : notes) {
            const Samples samples = player.play(part.voice, {fromNote(note), stroke.end - stroke.start, 1.0});
            stage.add(samples, time, fromDecibels(gain), part.pan, part.reverb);
            time += part.voice.every;
        }
    }

    // Must stay the first member: the stage's initialiser calls timeOf and beatsIn, which read it.
    const Music& music;
    Player player;
    Random random;
    Stage stage;
};

}

Stereo play(const Music& music, const Instruments& instruments) { return Band(music, instruments).play(); }
