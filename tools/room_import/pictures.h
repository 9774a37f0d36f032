// The pictures of an exported room, on their way into art/.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct PivotPointConfigData { // the point a picture is placed by, as a share of its size
    std::string name;
    float x = 0, y = 0;
};

class PivotPointsConfig {
public:
    void InitializeConfigFromData(std::string_view configString); // "chair_0.5_0.1,lamp_0.5_0"
    std::optional<PivotPointConfigData> GetPivotPointDataByTextureName(std::string_view textureName); // hands each out once

private:
    std::vector<PivotPointConfigData> config;
};

// Copies them; one that is there already stops it. Returns their lines for art/pictures.txt.
std::string ImportTexturesToProject(const std::filesystem::path& startPath, const std::filesystem::path& destinationPath,
                                    PivotPointsConfig pivots);
