/*
 * Turns a room's JSON layout into scales, rotations and positions; a fault in the file or in one
 * picture's numbers throws, so a caller gets a whole room or none.
 */
#include "layout.h"

#include "engine/json.h"
#include "files.h"

#include <array>
#include <charconv>
#include <cmath>

namespace {

constexpr float SCALE_OF_EXPORT = 1.223f; // drawings are exported that much smaller than they are shown

}

void TextureSceneData::ParseTransformationData() {
    // Numbers 1 and 3 are not used, yet they must be there and parse.
    enum Place { SCALE, DEGREES = 2, X = 4, Y, COUNT };
    std::array<float, COUNT> numbers{};
    const char *at = rawTransformationData.data(), *const end = at + rawTransformationData.size();
    for (float& number : numbers) {
        while (at < end && *at == ' ') ++at;
        const auto [next, error] = std::from_chars(at, end, number); // knows no other decimal sign than the point
        if (error != std::errc() || (next != end && *next != ','))
            throw std::runtime_error("picture " + std::to_string(textureID) + " has no place: \"" + rawTransformationData + '"');
        at = std::min(next + 1, end);
    }
    const float size = numbers[SCALE] * SCALE_OF_EXPORT;
    // Only x keeps the sign, so a negative size mirrors the picture left to right.
    // "-0.5,0,90,0,250,-120" with zIndex 3 gives scale (-0.6115, 0.6115, 0.6115) and position
    // (2.5, -1.2, -0.03).
    scale = {size, std::abs(size), std::abs(size)};
    rotation = {0, 0, numbers[DEGREES]};
    position = {numbers[X] / 100, numbers[Y] / 100, static_cast<float>(-zIndex) / 100};
}

SceneDataConfig SceneDataConfig::InitializeConfigFromData(const std::string& configPath) {
    SceneDataConfig room;
    if (const auto fault = readJson(readFile(configPath), room))
        throw std::runtime_error(configPath + ", line " + std::to_string(fault->line) + ": " + fault->text);
    for (TextureSceneData& item : room.data) item.ParseTransformationData();
    return room;
}
