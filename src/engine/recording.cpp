// One line a frame: its length, then the inputs as "down 0 512.5 300", "text Ann%20", "pause", each after a tab.
#include "recording.h"

#include "binary.h"

#include <charconv>
#include <sstream>
#include <sys/stat.h>
#include <utility>

namespace {
constexpr std::string_view TITLE = "recorded touches 1 ";
// In the order of Input::Kind: `write` takes the word at the kind's number and `read` turns the
// place back into a kind, so both lists must change together.
constexpr std::string_view KINDS[] = {"down", "move", "up", "text", "pause", "resume", "size", "time", "loading", "loaded"};

constexpr float LONGEST_FRAME = 1; // seconds; a third of one is recorded at most

std::string exactly(float value) { // the shortest text that reads back as the same number
    char text[32];
    // Without a precision to_chars gives the shortest exact form, which fits well into 32
    // characters, and it ignores the locale.
    return {text, std::to_chars(text, text + sizeof text, value).ptr};
}

std::string write(const Input& input) {
    std::string text(KINDS[static_cast<int>(input.kind)]);
    switch (input.kind) {
    case Input::Kind::DOWN:
    case Input::Kind::MOVE:
    // Falls through so that the place follows the finger.
    case Input::Kind::UP: text += " " + std::to_string(input.finger); [[fallthrough]];
    case Input::Kind::SIZE: return text + " " + exactly(input.position.x) + " " + exactly(input.position.y);
    case Input::Kind::TEXT:
    // Escaped, as a tab or a space within the text would split it when it is read.
    case Input::Kind::TIME: return text + " " + escapeUrl(input.text);
    case Input::Kind::PAUSE:
    case Input::Kind::RESUME:
    case Input::Kind::LOADING:
    case Input::Kind::LOADED: return text;
    }
    return text;
}

// None if there is no further word or it doesn't begin with a number.
std::optional<float> number(std::istream& from) {
    std::string word;
    float value = 0;
    if (!(from >> word) || std::from_chars(word.data(), word.data() + word.size(), value).ec != std::errc{}) return std::nullopt;
    return value;
}

std::optional<Input> read(const std::string& text) {
    std::istringstream words(text);
    std::string kind;
    words >> kind;
    for (int i = 0; i < static_cast<int>(std::size(KINDS)); ++i) {
        if (kind != KINDS[i]) continue;
        Input input{static_cast<Input::Kind>(i)};
        // Relies on DOWN, MOVE and UP being the first three kinds: only they have a finger.
        if (input.kind <= Input::Kind::UP && !(words >> input.finger)) return std::nullopt;
        if (input.kind <= Input::Kind::UP || input.kind == Input::Kind::SIZE) {
            const auto x = number(words), y = number(words);
            if (!x || !y) return std::nullopt;
            input.position = {*x, *y};
        }
        // An empty text was written as nothing after the space. No word is found then, and the
        // text stays empty without failing the line.
        if (std::string escaped; words >> escaped) input.text = unescapeUrl(escaped);
        return input;
    }
    return std::nullopt;
}

std::optional<FrameRecord> readFrame(const std::string& line) {
    std::istringstream parts(line);
    std::string part;
    std::getline(parts, part, '\t');
    std::istringstream length(part);
    const auto seconds = number(length);
    // Put as a negation so that "nan", which from_chars accepts, is refused too.
    if (!seconds || !(*seconds >= 0 && *seconds <= LONGEST_FRAME)) return std::nullopt; // the window would stay open for ever
    FrameRecord frame{*seconds, {}};
    while (std::getline(parts, part, '\t')) {
        const auto input = read(part);
        // One unreadable input gives up the whole frame, since playing it in part would lead the
        // run elsewhere.
        if (!input) return std::nullopt;
        frame.inputs.push_back(*input);
    }
    return frame;
}
}

Recorder::Recorder(const std::string& path, std::string_view start) {
    // The mask holds for the whole process, so it is put back right after the file is made. With
    // 077 a new file is open to its owner alone.
    const mode_t usual = umask(077); // it may hold the player's files
    file.open(path, std::ios::binary);
    umask(usual);
    file << TITLE << escapeUrl(start) << '\n';
}
void Recorder::add(const FrameRecord& frame) {
    file << exactly(frame.length);
    for (const Input& input : frame.inputs) file << '\t' << write(input);
    file << '\n' << std::flush; // what was recorded before a crash is what one wants to see again
}

std::optional<Recording> Recording::read(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    std::string line;
    if (!std::getline(file, line) || !line.starts_with(TITLE)) return std::nullopt;
    Recording recording{unescapeUrl(std::string_view(line).substr(TITLE.size())), {}};
    // A last line without its line break sets eof and is left out even if it could be read: "move
    // 0 512.5 300" cut to "move 0 512.5 3" would still pass as a place.
    while (std::getline(file, line) && !file.eof()) {
        auto frame = readFrame(line);
        // Later frames would not fit without this one, so the recording ends before it.
        if (!frame) break;
        recording.frames.push_back(std::move(*frame));
    }
    return recording;
}
