// Scripted scenes in the rooms, in which pets speak, walk and build things. They are stored as XML. Nothing plays them yet.
#pragma once

#include "engine/maths.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

enum class PetActionEnum { SAID, MOVE, BUILD_ITEM };

struct SceneItem {
    std::string name, itemPrefabPath;
    Vec2 position;
    int order = 0;
};
struct ScenePet {
    std::string petPrefabPath;
    Vec2 position;
};
struct SceneAction {
    int index = 0;
    PetActionEnum action = PetActionEnum::SAID;
    int petIndex = 0;      // which pet of the episode acts
    std::string text;      // SAID
    Vec2 movePoint;        // MOVE
    int roomItemIndex = 0; // BUILD_ITEM: which of the scene's items
};
struct HistoryEpisode {
    int index = 0;
    std::string name;
    std::vector<ScenePet> ScenePets;
    std::vector<SceneAction> HistoryItems;
};
struct RoomHistory { // a document
    std::string Background;
    std::vector<SceneItem> SceneItems;
    std::vector<HistoryEpisode> HistoryEpisodes;
};

struct RoomEntity {
    int index = 0;
    std::string name;
    int episodesCount = 0;
};
struct HistoryEntity { // a document: what there is to see
    int totalEpisodesCount = 0;
    std::vector<RoomEntity> rooms;
};
struct EpisodeEntity { // a document: how far one is
    int roomIndex = 0;
    std::string roomName;
    int currentEpisodeIndex = 0;
};

// None when the text isn't such a document; the log says why. What is missing in it keeps its default.
template <class Document> std::optional<Document> readEpisodes(std::string_view xml);
template <class Document> std::string writeEpisodes(const Document& document);
