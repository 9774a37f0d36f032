// What the game loads: by path without extension, in exact letter case. A missing one reads as none.
// It lies in the folder "resources" beside the program, or where LANTERN_LANE_RESOURCES says.
#pragma once

#include "drawing.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

class Sound;
namespace resources {
bool areThere();
const std::string& folder();
void addFolder(std::string folder);                     // looked through before all others: tests bring files of their own
std::optional<std::string> text(std::string_view path); // or bytes
std::vector<std::string> list(std::string_view folder); // names of its texts, sorted
std::vector<std::string> dataFiles();                   // paths of all JSON files, sorted
const Picture* picture(std::string_view path);          // of a sheet its first one
std::vector<const Picture*> sheet(std::string_view path);
const Sound* sound(std::string_view path);
}
