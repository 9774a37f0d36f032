/*
 * Copies a folder of pictures and writes one line of text for each, with its pivot where one is
 * named. The pivots are parsed from text beforehand. The import works on its own copy of them and
 * takes an entry out for each picture that matches, so the caller's list stays whole.
 */
#include "pictures.h"

#include <algorithm>
#include <charconv>
#include <set>
#include <sstream>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

float number(const std::string& text) {
    float value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size()) throw std::runtime_error("\"" + text + "\" is no pivot");
    return value;
}

}

void PivotPointsConfig::InitializeConfigFromData(std::string_view configString) {
    config.clear();
    std::istringstream entries{std::string(configString)};
    // Line breaks around an entry are skipped, and a comma at the very end adds no entry.
    for (std::string entry; std::getline(entries >> std::ws, entry, ',');) {
        while (!entry.empty() && std::isspace(static_cast<unsigned char>(entry.back()))) entry.pop_back();
        std::istringstream parts(entry);
        std::string name, x, y;
        // The name ends at the first underscore, so it can't hold one itself. A part that is
        // missing stays empty, which number() refuses.
        std::getline(parts, name, '_'), std::getline(parts, x, '_'), std::getline(parts, y, '_');
        config.push_back({name, number(x), number(y)});
    }
}

std::optional<PivotPointConfigData> PivotPointsConfig::GetPivotPointDataByTextureName(std::string_view textureName) {
    const auto found = std::ranges::find(config, textureName, &PivotPointConfigData::name);
    if (found == config.end()) return std::nullopt;
    // Moved out first, since erase destroys the entry.
    PivotPointConfigData pivot = std::move(*found);
    config.erase(found);
    return pivot;
}

std::string ImportTexturesToProject(const fs::path& startPath, const fs::path& destinationPath, PivotPointsConfig pivots) {
    // Sorted, because a directory is listed in no certain order.
    std::set<fs::path> pictures;
    for (const auto& entry : fs::directory_iterator(startPath))
        if (entry.is_regular_file() && !entry.path().filename().string().starts_with('.')) pictures.insert(entry.path());
    fs::create_directories(destinationPath);
    std::ostringstream lines;
    for (const fs::path& picture : pictures) {
        fs::copy_file(picture, destinationPath / picture.filename());
        const std::string name = picture.stem();
        lines << "rooms/" << destinationPath.filename().string() << '/' << name << "  Textures/" << name;
        if (const auto pivot = pivots.GetPivotPointDataByTextureName(name)) lines << "  pivot " << pivot->x << ' ' << pivot->y;
        lines << '\n';
    }
    return lines.str();
}
