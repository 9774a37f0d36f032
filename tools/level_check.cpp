// Names everything in level files that would break play, or that their makers hardly want: level-check FILES. A file holds
// one level as JSON, with its container or without, or in the wrapping in which the game keeps it.

#include "app/level_doubts.h"
#include "app/level_start.h"
#include "board/model/level_file.h"
#include "core/serialised_text.h"

#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <string_view>

namespace {

std::vector<std::string> check(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file || std::filesystem::is_directory(path)) return {"can't be opened"};
    std::string text(std::istreambuf_iterator<char>(file), {});
    if (const auto unwrapped = unwrapText(text)) text = *unwrapped;

    const auto fault = [](const JsonFault& found) {
        return std::vector{"line " + std::to_string(found.line) + ": " + found.text};
    };
    const JsonDocument document(text);
    if (document.fault()) return fault(*document.fault());
    LevelVO level;
    document.root().find("data").value_or(document.root()).read(level);
    if (document.fault()) return fault(*document.fault());
    const std::vector<std::string> faults = checkLevel(level, LevelCheckFor::MAKERS);
    return faults.empty() ? doubtsAbout({.number = 1, .document = text}) : faults;
}

}

int main(int count, char** arguments) {
    if (count < 2 || std::string_view(arguments[1]).starts_with("--")) {
        std::cerr << "usage: level-check levels/40.json ...\n";
        return 2;
    }
    bool isFaultless = true;
    for (int i = 1; i < count; ++i)
        for (const std::string& sentence : check(arguments[i])) {
            std::cout << arguments[i] << ": " << sentence << '\n';
            isFaultless = false;
        }
    return isFaultless ? 0 : 1;
}
