/*
 * Turns the words of the command line into an Options value, or throws BadOption with a sentence
 * for the user. readOptions() looks a word up in a table of setters and hands the word behind it
 * to the setter found; values with a form of their own go through a small parser first. The
 * numeric parsers build on number(), which accepts a text only as a whole. Rules that span several
 * options are checked after the last word has been read.
 */
#include "app/options.h"

#include <charconv>
#include <cmath>
#include <functional>
#include <map>
#include <sstream>

const char* const OPTIONS_HELP = R"(
  --level N, FILE.json  start in that level; saved progress stays as it is
  --scene NAME          start in that scene
  --show TEMPLATE       show one object template, alone, in the middle
  --size WxH            size of the window or picture (1366x1024; a window shrinks to fit the display)
  --data DIR            keep all player data below DIR (~/.local/share/lantern-lane)
  --server URL          talk to that game server; levels, pictures and replays talk to none unless told so
  --seed N              random seed
  --record FILE         write down the touches, with the player's files: whoever gets it can play on as that player
  --replay FILE         play them back
  --picture FILE.png    draw without a window and exit
  --at SECONDS          when the picture is taken; "1,1.5,2" writes FILE-1.png, FILE-1.5.png ...
  --tap X,Y@SECONDS     press what lies at that pixel of the picture at that moment; may be given several times
)";

namespace {

// from_chars stops at the first character that doesn't fit, so the end is compared too: "12px"
// gives nothing rather than 12. Empty, overflowing and space-led texts give nothing as well, and
// so does a minus before an unsigned N.
template <class N> std::optional<N> number(std::string_view text) {
    N value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(value) : std::nullopt;
}

std::vector<std::string> momentsOf(const std::string& text) {
    std::vector<std::string> moments;
    std::istringstream parts(text);
    for (std::string part; std::getline(parts, part, ',');) {
        const auto seconds = number<float>(part);
        // from_chars also reads "inf" and "nan", and nan < 0 is false, hence isfinite(). An empty
        // part, as in "1,,2", is no number and ends here too.
        if (!seconds || *seconds < 0 || !std::isfinite(*seconds))
            throw BadOption{"--at takes seconds, as 1.5 or 1,1.5,2, not \"" + text + "\"."};
        // The text is kept, not the number, so that "1.50" stays as it was typed.
        moments.push_back(part);
    }
    // Only an empty text gets here: getline() then yields no part at all.
    if (moments.empty()) throw BadOption{"--at takes seconds, as 1.5 or 1,1.5,2."};
    return moments;
}

Tap tapOf(const std::string& text) {
    const std::size_t comma = text.find(','), at = text.find('@');
    // A missing comma is npos, the largest value, and fails the first test; a missing @ passes
    // that one and needs the second.
    if (comma < at && at != std::string::npos) {
        const auto x = number<float>(text.substr(0, comma)), y = number<float>(text.substr(comma + 1, at - comma - 1));
        const auto seconds = number<float>(text.substr(at + 1));
        if (x && y && seconds && *seconds >= 0) return {{*x, *y}, *seconds};
    }
    throw BadOption{"--tap takes a pixel of the picture and seconds, as 683,512@1.5, not \"" + text + "\"."};
}

std::string serverOf(const std::string& text) {
    if (text.starts_with("http://") || text.starts_with("https://")) return text;
    throw BadOption{"--server takes an address, as http://127.0.0.1:8080, not \"" + text + "\"."};
}

std::uint32_t seedOf(const std::string& text) {
    if (const auto seed = number<std::uint32_t>(text)) return *seed;
    throw BadOption{"--seed takes a whole number below 4294967296, not \"" + text + "\"."};
}

}

Vec2 readSize(const std::string& text) {
    const std::size_t cross = text.find('x');
    const auto width = number<int>(text.substr(0, cross));
    // Without a cross, npos + 1 would wrap to 0 and "500" would be read as 500x500.
    const auto height = cross == std::string::npos ? std::nullopt : number<int>(text.substr(cross + 1));
    constexpr int LARGEST = 8192;
    if (!width || !height || *width < 1 || *height < 1 || *width > LARGEST || *height > LARGEST)
        throw BadOption{"--size takes width and height in pixels, as 1366x1024, not \"" + text + "\"."};
    return {static_cast<float>(*width), static_cast<float>(*height)};
}

Options readOptions(const std::vector<std::string>& words) {
    Options options;
    // The setters write into options by reference. An option given twice keeps its last value,
    // except --tap, which collects.
    const std::map<std::string, std::function<void(const std::string&)>> known{
        {"--level", [&](auto& value) { options.level = value; }},
        {"--scene", [&](auto& value) { options.scene = value; }},
        {"--show", [&](auto& value) { options.show = value; }},
        {"--size", [&](auto& value) { options.size = readSize(value); }},
        {"--data", [&](auto& value) { options.data = value; }},
        {"--server", [&](auto& value) { options.server = serverOf(value); }},
        {"--seed", [&](auto& value) { options.seed = seedOf(value); }},
        {"--record", [&](auto& value) { options.record = value; }},
        {"--replay", [&](auto& value) { options.replay = value; }},
        {"--picture", [&](auto& value) { options.picture = value; }},
        {"--at", [&](auto& value) { options.moments = momentsOf(value); }},
        {"--tap", [&](auto& value) { options.taps.push_back(tapOf(value)); }},
    };
    for (auto word = words.begin(); word != words.end(); ++word) {
        if (*word == "--help" || *word == "-h") {
            // Reading goes on, so a bad option behind --help still throws.
            options.wantsHelp = true;
            continue;
        }
        const auto option = known.find(*word);
        if (option == known.end()) throw BadOption{"There is no option " + *word + "; --help lists them."};
        // The next word is taken as the value whatever it looks like, even if it begins with
        // dashes.
        if (++word == words.end()) throw BadOption{option->first + " needs something behind it; --help tells what."};
        option->second(*word);
    }
    if (options.picture.empty()) {
        if (!options.taps.empty()) throw BadOption{"--tap goes with --picture."};
        if (!options.moments.empty()) throw BadOption{"--at goes with --picture."};
    }
    // Must follow the check above, or a run without --picture would be refused for a moment that
    // nobody asked for.
    if (options.moments.empty()) options.moments.emplace_back("0");
    return options;
}
