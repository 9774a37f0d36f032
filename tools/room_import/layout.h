// A room as its artists export it: which picture lies where. Pictures have numbers: "Textures/101".
#pragma once

#include "engine/maths.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct TextureSceneData {
    int textureID = 0;
    std::string rawTransformationData; // "0.5,0,90,0,250,-120": scale, -, degrees, -, x and y from the room's middle
    std::string subtype;               // what kind of thing it is
    int layer = 0, zIndex = 0;
    Vec3 position, rotation, scale;

    void ParseTransformationData();
    template <class J> void json(J& j) {
        j("assetId", textureID), j("transformation", rawTransformationData), j("subtype", subtype);
        j("layer", layer), j("zIndex", zIndex);
    }
};

struct SceneDataConfig {
    std::string roomID;
    std::vector<TextureSceneData> data;

    static SceneDataConfig InitializeConfigFromData(const std::string& configPath);
    template <class J> void json(J& j) { j("roomId", roomID), j("assets", data); }
};

std::string roomTemplate(const SceneDataConfig& room); // as the game loads it
