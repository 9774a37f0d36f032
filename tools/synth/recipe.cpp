/*
 * Turns recipe text into instruments, sounds and pieces of music. A file is first cut into blocks,
 * each a head and its lines, and every line becomes a row of words that is used up from left to
 * right. The reader picks a branch by the first word of a head, and the readers below it take
 * words, check them and turn numbers with units into plain values. Order matters in the text: an
 * instrument has to stand before the layers that name it, and a part before the sections that play
 * it. A mistake ends the reading with an exception that carries file and line.
 */
#include "recipe.h"

#include "player.h"

#include <cctype>
#include <cstdlib>
#include <fstream>
#include <span>
#include <sstream>
#include <stdexcept>

namespace {

// What kind of value is expected at a place. NOTE has no row in the table below, so a bare number
// is refused there and just a name like A4 will do.
enum class Unit { TIME, NOTE, FREQUENCY, GAIN, INTERVAL, SHARE, RATIO, TEMPO, LOUDNESS, COUNT };

struct UnitName {
    std::string_view name;
    Unit unit;
    double factor;
};

// The factor brings a number to the unit that the rest works with: 120ms becomes 0.12 seconds, 50%
// becomes 0.5 and 25ct becomes 0.25 semitones. The empty name means that a count is written
// without a unit.
constexpr UnitName UNIT_NAMES[] = {
    {"ms", Unit::TIME, 0.001}, {"s", Unit::TIME, 1.0},      {"Hz", Unit::FREQUENCY, 1.0}, {"kHz", Unit::FREQUENCY, 1e3},
    {"dB", Unit::GAIN, 1.0},   {"st", Unit::INTERVAL, 1.0}, {"ct", Unit::INTERVAL, 0.01}, {"%", Unit::SHARE, 0.01},
    {"x", Unit::RATIO, 1.0},   {"bpm", Unit::TEMPO, 1.0},   {"LUFS", Unit::LOUDNESS, 1},  {"", Unit::COUNT, 1.0},
};

// An empty text gives no pieces at all, and a separator at the very end adds no empty one. Who
// takes the first piece must therefore pass at least one character or check the size.
std::vector<std::string> split(const std::string& text, char separator) {
    std::vector<std::string> pieces;
    std::istringstream stream(text);
    for (std::string piece; std::getline(stream, piece, separator);) pieces.push_back(piece);
    return pieces;
}

// Takes a letter and its sharps and flats off the text: 0 for C up to 11 for B, -1 for none.
int takePitchClass(std::string_view& text) {
    // The place of a letter is its distance from C in semitones, and the dots stand for the black
    // keys. A dot in the text is turned away first, since the search would find it.
    constexpr std::string_view LETTERS = "C.D.EF.G.A.B";
    const size_t letter = text.empty() || text[0] == '.' ? std::string_view::npos : LETTERS.find(text[0]);
    if (letter == std::string_view::npos) return -1;
    // The extra octave keeps the sum positive when flats go below C: Cb is 0 + 12 - 1 = 11, the
    // same as B.
    int pitchClass = int(letter) + 12;
    for (text.remove_prefix(1); text.starts_with('#') || text.starts_with('b'); text.remove_prefix(1)) {
        pitchClass += text[0] == '#' ? 1 : -1;
    }
    return pitchClass % 12;
}

// C4 is 60; -1 for what is no note.
int readNote(std::string_view word) {
    const int pitchClass = takePitchClass(word);
    // Exactly one digit must be left once letter and signs are taken off. A4 is 9 + 12 * 5 = 69.
    return pitchClass >= 0 && word.size() == 1 && std::isdigit(word[0]) ? pitchClass + 12 * (word[0] - '0' + 1) : -1;
}

// Semitones above the root, found by what follows it in the name. The transparent comparison lets
// a string_view be looked up without a copy.
const std::map<std::string, std::vector<int>, std::less<>> CHORDS = {
    {"", {0, 4, 7}},       {"m", {0, 3, 7}},        {"sus", {0, 5, 7}},      {"6", {0, 4, 7, 9}},     {"7", {0, 4, 7, 10}},
    {"m7", {0, 3, 7, 10}}, {"7sus", {0, 5, 7, 10}}, {"maj7", {0, 4, 7, 11}}, {"add9", {0, 4, 7, 14}},
};

}

Chord readChord(const std::string& name) {
    const std::vector<std::string> halves = split(name, '/');
    // Without a slash both views show the same piece, so the root is also the bass. They point
    // into the halves, which have to outlive them.
    std::string_view quality = halves.front(), bass = halves.back();
    // This shortens the view to what follows the root, so it must come before the search: Am7
    // leaves m7.
    const int root = takePitchClass(quality);
    const auto intervals = CHORDS.find(quality);
    Chord chord{takePitchClass(bass), {}};
    if (root < 0 || chord.bass < 0 || intervals == CHORDS.end()) return {};
    // Tones wrap into one octave: Am7 has root 9 and gives 9, 0, 4, 7.
    for (const int interval : intervals->second) chord.tones.push_back((root + interval) % 12);
    return chord;
}

namespace {

// The words of one recipe line, taken from left to right. Complaints name the file and the line.
class Words {
public:
    Words(std::string place, const std::string& line) : place(std::move(place)) { append(line); }

    // Also used for lines that carry on; the place stays that of the first line, and complaints
    // name that one.
    void append(const std::string& line) {
        std::istringstream stream(line);
        for (std::string word; stream >> word;) words.push_back(word);
    }

    bool done() const { return position == words.size(); }

    std::string next() {
        if (done()) fail("something is missing at the end of the line");
        return words[position++];
    }

    // Steps on only if the word matches, so a caller can try one name after the other without
    // losing anything.
    bool take(std::string_view word) {
        const bool taken = !done() && words[position] == word;
        position += taken;
        return taken;
    }

    double number(Unit unit) { return parse(next(), unit); }

    // "900Hz>300Hz@120ms": from 900 Hz to 300 Hz within 120 ms.
    Curve curve(Unit unit) {
        Curve curve;
        const std::string word = next();
        // The first step is a bare value at time 0, and each later one has a time counted from the
        // start of the curve, not from the step before. The example gives the points (0, log2 900)
        // and (0.12, log2 300).
        for (const std::string& step : split(word, '>')) {
            const std::vector<std::string> halves = split(step, '@');
            if (halves.size() != (curve.points.empty() ? 1 : 2)) fail("'" + word + "' needs an @time behind each >");
            // A multiple such as 2x is kept in octaves too, here 1, and hzAt multiplies it with
            // the note later.
            curve.relative = unit == Unit::FREQUENCY && halves[0].ends_with('x');
            const double value = parse(halves[0], curve.relative ? Unit::RATIO : unit);
            const double time = curve.points.empty() ? 0.0 : parse(halves[1], Unit::TIME);
            curve.points.push_back({time, unit == Unit::FREQUENCY ? std::log2(value) : value});
        }
        return curve;
    }

    // "3.9x:-14dB:120ms": partials at 3.9 times the note, with their gain and how long they fade.
    std::vector<Mode> modes() {
        std::vector<Mode> modes;
        // The colon is what tells a partial from the pitches and settings after it, so partials
        // have to come right behind the source.
        while (!done() && words[position].find(':') != std::string::npos) {
            const std::vector<std::string> values = split(next(), ':');
            if (values.size() != 3) fail("a partial is written ratio:gain:time");
            const double gain = fromDecibels(parse(values[1], Unit::GAIN));
            modes.push_back({parse(values[0], Unit::RATIO), gain, parse(values[2], Unit::TIME)});
        }
        return modes;
    }

    // The notes, frequencies and multiples of the played note that come next.
    std::vector<Curve> pitches() {
        // Settings start with a small letter, while notes start with a capital and numbers with a
        // digit. That is where the list ends.
        std::vector<Curve> pitches;
        while (!done() && !std::islower(words[position][0])) pitches.push_back(curve(Unit::FREQUENCY));
        // With nothing written, the layer plays the note itself: 0 octaves away is 1 times its
        // frequency. So the list has at least one entry, which readLayer relies on.
        if (pitches.empty()) pitches.push_back({{{0.0, 0.0}}, true});
        return pitches;
    }

    std::vector<Bar> bars() {
        // Starts with one open bar, and each | opens another: "C | G" makes two. A | at either
        // end, or two in a row, leaves a bar empty and is refused.
        std::vector<Bar> bars(1);
        while (!done()) {
            if (take("|"))
                bars.emplace_back();
            else
                bars.back().push_back(next());
        }
        if (std::ranges::any_of(bars, &Bar::empty)) fail("a bar is empty");
        return bars;
    }

    [[noreturn]] void fail(const std::string& complaint) const { throw std::runtime_error(place + ": " + complaint); }

private:
    // Note names count only where a note or a frequency is wanted: C5 is 72 for the one and about
    // 523.25 Hz for the other.
    double parse(const std::string& word, Unit unit) const {
        const int note = readNote(word);
        if (note >= 0 && unit == Unit::NOTE) return note;
        if (note >= 0 && unit == Unit::FREQUENCY) return fromNote(note);
        char* rest = nullptr;
        const double value = std::strtod(word.c_str(), &rest);
        for (const UnitName& name : UNIT_NAMES) {
            // All that follows the number must be the unit, to the letter. The first check refuses
            // words without a number, or "ms" alone would pass as 0 ms.
            if (rest != word.c_str() && name.unit == unit && name.name == rest) return value * name.factor;
        }
        fail("'" + word + "' is not what is expected here");
    }

    std::string place;
    std::vector<std::string> words;
    size_t position = 0;
};

// A setting that is one number
template <class T> struct Setting {
    std::string_view name;
    // Points to the field to fill, so that one function can serve layers, finishes and music. A
    // further setting of one number needs just a row in its table.
    double T::* member;
    Unit unit;
};
constexpr Setting<Layer> LAYER_SETTINGS[] = {
    {"ring", &Layer::ring, Unit::TIME},       {"damping", &Layer::damping, Unit::SHARE},
    {"at", &Layer::start, Unit::TIME},        {"every", &Layer::every, Unit::TIME},
    {"length", &Layer::length, Unit::TIME},   {"attack", &Layer::attack, Unit::TIME},
    {"hold", &Layer::hold, Unit::TIME},       {"decay", &Layer::decay, Unit::TIME},
    {"release", &Layer::release, Unit::TIME}, {"spread", &Layer::spread, Unit::INTERVAL},
};
constexpr Setting<Finish> FINISH_SETTINGS[] = {
    {"loudness", &Finish::loudness, Unit::LOUDNESS},
    {"reverb", &Finish::reverb, Unit::SHARE},
    {"room", &Finish::room, Unit::TIME},
    {"length", &Finish::length, Unit::TIME},
};
constexpr Setting<Music> MUSIC_SETTINGS[] = {
    {"tempo", &Music::tempo, Unit::TEMPO},
    {"beats", &Music::beats, Unit::COUNT},
    {"swing", &Music::swing, Unit::SHARE},
    {"loose", &Music::looseness, Unit::TIME},
};
constexpr std::pair<std::string_view, Pass> FILTERS[] = {
    {"lowpass", Pass::LOW}, {"bandpass", Pass::BAND}, {"highpass", Pass::HIGH}};

// What comes next must be one of these.
template <class T> void readNumber(T& into, Words& words, std::span<const Setting<T>> settings) {
    for (const auto& [name, member, unit] : settings)
        if (words.take(name)) return static_cast<void>(into.*member = words.number(unit));
    // Callers come here with a word left, so the complaint can quote it.
    words.fail("'" + words.next() + "' is not known here");
}

// Reads one setting with all its values. Where there are two, the braces make sure that they are
// read in the order they are written.
void readSetting(Layer& layer, Words& words) {
    for (const auto& [name, pass] : FILTERS)
        if (words.take(name)) return layer.filters.push_back({pass, words.curve(Unit::FREQUENCY)});
    // Belongs to the filter named last, so it has to follow one. Before any filter the word falls
    // through to the tables and is refused.
    if (!layer.filters.empty() && words.take("q"))
        layer.filters.back().q = words.number(Unit::COUNT);
    else if (words.take("gain"))
        layer.gain = words.curve(Unit::GAIN);
    else if (words.take("vibrato"))
        layer.vibrato = {words.number(Unit::FREQUENCY), words.curve(Unit::INTERVAL)};
    else if (words.take("tremolo"))
        layer.tremolo = {words.number(Unit::FREQUENCY), words.number(Unit::SHARE)};
    else if (words.take("scatter"))
        layer.scatter = {words.number(Unit::COUNT), words.number(Unit::TIME)};
    else if (words.take("echo"))
        layer.echo = {words.number(Unit::COUNT), words.number(Unit::TIME)};
    else
        readNumber<Layer>(layer, words, LAYER_SETTINGS);
}

Finish readFinish(Words& words) {
    Finish finish;
    while (!words.done()) readNumber<Finish>(finish, words, FINISH_SETTINGS);
    return finish;
}

void readSetting(Music& music, Words& words) {
    // The key is written with an octave, as any note, but only its pitch class is kept: A4 is 69 %
    // 12 = 9.
    if (words.take("key"))
        music.key = int(words.number(Unit::NOTE)) % 12;
    else
        readNumber<Music>(music, words, MUSIC_SETTINGS);
}

struct Block {
    Words head;
    std::vector<Words> lines;
};

// A block is a line at the margin and the lines below it that stand in. A line that starts with | carries on the last.
std::vector<Block> readBlocks(const std::filesystem::path& file) {
    std::ifstream stream(file);
    if (!stream) throw std::runtime_error(file.string() + ": can't be read");
    std::vector<Block> blocks;
    int number = 1;
    for (std::string text; std::getline(stream, text); ++number) {
        // A # inside a line opens a remark only after a space, so that sharps like F#4 stay whole.
        // Without a remark find gives npos, and min keeps the full line.
        text.resize(text.starts_with('#') ? 0 : std::min(text.size(), text.find(" #")));
        const size_t indent = text.find_first_not_of(" \t\r");
        const std::string place = file.filename().string() + ":" + std::to_string(number);
        // Blank lines are skipped but still counted, which keeps the numbers in complaints right.
        if (indent == std::string::npos) continue;
        if (indent == 0 || blocks.empty())
            blocks.push_back({Words(place, text), {}});
        else if (text[indent] == '|' && !blocks.back().lines.empty())
            blocks.back().lines.back().append(text);
        else
            blocks.back().lines.emplace_back(place, text);
    }
    return blocks;
}

// Fills the lists it inherits, so that each block can look up what earlier ones have added.
struct Reader : Recipes {
    void read(const std::filesystem::path& file) {
        for (auto& [head, lines] : readBlocks(file)) {
            const std::string kind = head.next();
            // Each head needs a second word: a path for use, which starts from the folder of the
            // file that names it, and a name for the others. A used file is read on the spot into
            // the same lists.
            const std::string name = head.next();
            if (kind == "use")
                read(file.parent_path() / name);
            else if (kind == "instrument")
                instruments[name] = readLayers(lines);
            else if (kind == "sound")
                sounds.push_back({name, readFinish(head), readLayers(lines)});
            else if (kind == "music")
                readMusic(pieces.emplace_back(Music{name, readFinish(head)}), lines);
            else if (kind == "section" && !pieces.empty())
                readSection(pieces.back(), head, lines);
            else
                head.fail("'" + kind + "' can't stand here");
        }
    }

private:
    std::vector<Layer> readLayers(std::vector<Words>& lines) const {
        std::vector<Layer> layers;
        for (Words& line : lines) layers.push_back(readLayer(line));
        return layers;
    }

    Layer readLayer(Words& words) const {
        // The order is fixed: source, partials, pitches, then settings in any order until the line
        // is used up.
        Layer layer;
        layer.source = words.next();
        layer.modes = words.modes();
        layer.pitches = words.pitches();
        while (!words.done()) readSetting(layer, words);

        const bool basic = isBasicSource(layer.source);
        // Instruments, partials and plucked strings die away by themselves; other sources need an
        // envelope that ends them.
        const bool fades = !basic || !layer.modes.empty() || layer.source == "pluck";
        if (!basic && !instruments.contains(layer.source)) words.fail("nothing is called " + layer.source);
        // Fails when both sides are true, modes without partials, and when both are false,
        // partials on another source.
        if ((layer.source == "modes") == layer.modes.empty()) words.fail("modes, and only they, need partials");
        if (!fades && layer.decay + layer.release == 0.0) words.fail("this never ends: give it a decay or a release");
        if (fades && (layer.pitches[0].moves() || layer.vibrato.rate > 0.0)) words.fail("only waves can bend");
        return layer;
    }

    void readMusic(Music& music, std::vector<Words>& lines) const {
        for (Words& line : lines) {
            // A part uses up its whole line, so the loop below finds words only on lines of
            // settings.
            if (line.take("part")) music.parts.push_back(readPart(line));
            while (!line.done()) readSetting(music, line);
        }
    }

    Part readPart(Words& words) const {
        Part part;
        part.name = words.next();
        // The optional words have to come in this order. With neither chord nor bass the part
        // follows the key.
        if (words.take("chord")) part.follows = Follows::CHORD;
        if (words.take("bass")) part.follows = Follows::BASS;
        part.lowest = int(words.number(Unit::NOTE));
        if (words.take("pan")) part.pan = words.number(Unit::SHARE);
        if (words.take("reverb")) part.reverb = words.number(Unit::SHARE);
        part.voice = readLayer(words);
        return part;
    }

    static void readSection(Music& music, const Words& head, std::vector<Words>& lines) {
        Section& section = music.sections.emplace_back();
        for (Words& line : lines) {
            const std::string name = line.next();
            // The parts must be known by now; "chords" is no part but the harmony of the section.
            const bool known = name == "chords" || std::ranges::count(music.parts, name, &Part::name) > 0;
            if (!known) line.fail("no part is called " + name);
            section[name] = line.bars();
        }
        // Must come before the lookup below, which would otherwise add an empty entry.
        if (!section.contains("chords")) head.fail("a section needs chords");
        for (const Bar& bar : section["chords"]) {
            // Chords stay text in the section; they are read here just to find mistakes early.
            const auto wrong = std::ranges::find_if(bar, [](auto& name) { return readChord(name).tones.empty(); });
            if (wrong != bar.end()) head.fail("'" + *wrong + "' is no chord");
        }
    }
};

}

Recipes readRecipes(const std::filesystem::path& file) {
    Reader reader;
    reader.read(file);
    // Hands back the Recipes part of the reader, which holds all the results.
    return reader;
}
