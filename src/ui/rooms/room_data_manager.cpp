/*
 * Joins two things: the profile's record of a room and the picture built for it. init() takes the
 * chosen room number, fills in the list of boxes if the record has none, indexes the picture's
 * sprites by name and switches on those that are already placed. Looking up pieces relies on that
 * index, so it finds nothing before init(). Which things are on offer follows from the number of
 * stars, so addStarToRoom() also changes the current group.
 */
#include "ui/rooms/room_data_manager.h"

#include "core/profile_services.h"
#include "core/session.h"
#include "engine/json.h"
#include "engine/resources.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/text.h"
#include "ui/rooms/room_manager.h"

#include <algorithm>

void RoomDataManager::describe(Description<RoomDataManager>& d) { d.fields<&RoomDataManager::place>(); }

RoomData& RoomDataManager::data() {
    RoomsData& rooms = service<IPlayerPersistenceManager>().player()->roomsData;
    if (RoomData* chosen = rooms.getRoomDataByNumber(roomNumber)) return *chosen;
    roomNumber = 1; // another profile came, which doesn't have the chosen one
    // A record made here has no boxes until init() fills them in; until then currentGroup() is the
    // empty list.
    return rooms.roomsData.try_emplace(1, RoomData{.name = "1", .number = 1, .isOpen = true}).first->second;
}

Object* RoomDataManager::init() {
    roomNumber = service<IRoomManager>().currentRoomNumber();
    RoomData& room = data();
    if (room.roomAssets.empty()) room.roomAssets = rooms::boxesOf(roomNumber); // one that was entered before keeps those it had
    Object* picture = instantiate(concat(ROOM_PREFAB_PATH, roomNumber), place.get());
    if (!picture) {
        engine().log.error(concat("[RoomDataManager] there is no picture of room ", roomNumber));
        return nullptr;
    }
    // Inactive sprites are left out. Several may bear one name: they are copies of the same thing.
    for (Sprite* piece : picture->findAll<Sprite>())
        if (piece->object().isActive()) pieces[piece->object().name()].emplace_back(piece);
    // Each placed entry switches on the next hidden copy, so two placed entries of a thing with
    // three copies leave the third one hidden.
    for (const RoomAssetsData& group : room.roomAssets)
        for (const RoomAsset& thing : group.assets)
            if (thing.status) showAsset(thing.id);
    return picture;
}

// Boxes

std::vector<RoomAsset>& RoomDataManager::currentGroup() {
    // Static, because a reference to it is returned.
    static std::vector<RoomAsset> none;
    const int last = rooms::lastBoxOpened(data());
    return last < 0 ? none : data().roomAssets[last].assets;
}

void RoomDataManager::addStarToRoom() { ++data().stars; }
// Also true for an empty group, so before the first box nothing is waiting to be placed.
bool RoomDataManager::isPreviousStarFullUsed() { return std::ranges::all_of(currentGroup(), &RoomAsset::status); }
bool RoomDataManager::isAllStarsUsed() { return data().stars >= std::ssize(data().roomAssets); }

// Things

// Large things have a small picture: that of a wall or a floor shows a piece, that of things far apart has them side by side.
const Picture* RoomDataManager::getPicture(const std::string& id) const {
    if (const Picture* icon = resources::picture(concat("Textures/", id, "_icon"))) return icon;
    const auto found = pieces.find(id);
    return found == pieces.end() ? nullptr : found->second.front()->picture;
}

Sprite* RoomDataManager::pieceToShow(const std::string& id) const {
    const auto found = pieces.find(id);
    if (found == pieces.end()) return nullptr;
    // A single piece is returned whether it is seen or not; of copies only a hidden one will do,
    // and none is left once all are shown.
    if (found->second.size() == 1) return found->second.front().get();
    const auto hidden =
        std::ranges::find_if(found->second, [](const Ref<Sprite>& piece) { return piece && !piece->isEnabled(); });
    return hidden == found->second.end() ? nullptr : hidden->get();
}

Object* RoomDataManager::getObjectBySpriteId(const std::string& id) const {
    const Sprite* piece = pieceToShow(id);
    return piece ? &piece->object() : nullptr;
}

// Marks the first unplaced entry with this id, so another call takes the next copy's entry. The
// sprite stays off until showAsset(). Ask for the object first: both pick the first hidden copy,
// and mean the same one only while it is hidden.
Object* RoomDataManager::getOpenAssetObject(const std::string& assetId) {
    std::vector<RoomAsset>& group = currentGroup();
    const auto thing = std::ranges::find_if(group, [&](const RoomAsset& one) { return one.id == assetId && !one.status; });
    if (thing == group.end()) return nullptr;
    thing->status = true;
    return getObjectBySpriteId(assetId);
}

void RoomDataManager::showAsset(const std::string& id) {
    if (Sprite* piece = pieceToShow(id)) piece->setEnabled(true);
}
