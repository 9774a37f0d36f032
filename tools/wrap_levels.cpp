// Wraps the level files as the game loads them: LEVELS/12.json becomes OUT/12.bytes. OUT/timestamp.txt tells how new they are.
//
//     wrap_levels LEVELS OUT

#include "files.h"

#include "core/serialised_text.h"
#include "engine/json.h"

#include <algorithm>
#include <iostream>

namespace fs = std::filesystem;

namespace {

// Turns each .json level into a .bytes file and keeps the largest timestamp among them. main
// empties the output folder, passes the levels one by one to wrap, and writes timestamp.txt last,
// so a run that fails on a level leaves none behind. Errors travel as exceptions to main, which
// prints them and returns 1.
struct Level {
    int level = 0, version = 0, timestamp = 0;
    template <class J> void json(J& j) { j("level", level), j("version", version), j("timestamp", timestamp); }
};

// The parsed Level serves only for the checks and the timestamp; what gets wrapped is the text as
// read.
Level wrap(const fs::path& from, const fs::path& to) {
    const std::string text = readFile(from);
    Level level;
    if (const auto fault = readJson(text, level))
        throw std::runtime_error(from.string() + ", line " + std::to_string(fault->line) + ": " + fault->text);
    // The name must match exactly: level 12 in 012.json is refused.
    if (std::to_string(level.level) != from.stem())
        throw std::runtime_error(from.string() + " says that it is level " + std::to_string(level.level));
    writeFile(to / from.stem().concat(".bytes"), wrapText(text));
    return level;
}

}

int main(int count, char** arguments) {
    if (count != 3) {
        std::cerr << "usage: wrap_levels LEVELS OUT\n";
        return 2;
    }
    try {
        const fs::path to = arguments[2];
        fs::remove_all(to); // levels that are gone
        fs::create_directories(to);
        // Stays 0 when LEVELS is missing or holds no .json, which is no error.
        int newest = 0;
        if (fs::exists(arguments[1]))
            for (const auto& entry : fs::directory_iterator(arguments[1]))
                if (entry.path().extension() == ".json") newest = std::max(newest, wrap(entry.path(), to).timestamp);
        writeFile(to / "timestamp.txt", std::to_string(newest));
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
