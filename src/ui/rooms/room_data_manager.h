// The room that is being furnished: its picture, and in the player's profile what stands in it. Things come in groups, one for
// each box. A thing that isn't there yet has its place in the picture all the same; its sprite is switched off.
#pragma once

#include "core/player_data.h"
#include "engine/drawing.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

class RoomDataManager : public Component {
public:
    static constexpr std::string_view ROOM_PREFAB_PATH = "Prefabs/RoomScene/Rooms/";
    static void describe(Description<RoomDataManager>& d);
    Ref<Object> place; // the picture is put below it

    Object* init(); // the room's picture; none: there is no such room
    const RoomData& room() { return data(); }
    void addStarToRoom(); // opens its next box
    const std::vector<RoomAsset>& getRoomAssets() { return currentGroup(); }
    bool isPreviousStarFullUsed(); // what the last box brought stands in its place
    bool isAllStarsUsed();         // there are no more boxes

    const Picture* getPicture(const std::string& id) const;   // what stands for a thing that isn't placed yet
    Object* getOpenAssetObject(const std::string& assetId);   // from now on it counts as placed
    Object* getObjectBySpriteId(const std::string& id) const; // of copies the first one that isn't seen yet
    void showAsset(const std::string& id);

private:
    RoomData& data(); // another profile may take the old one's place at any time
    std::vector<RoomAsset>& currentGroup();
    Sprite* pieceToShow(const std::string& id) const;

    int roomNumber = 1;
    std::map<std::string, std::vector<Ref<Sprite>>, std::less<>> pieces; // by name, in the order of the picture
};
