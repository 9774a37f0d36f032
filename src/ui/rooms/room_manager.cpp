/*
 * Reads from the game's data which rooms and boxes there are, and works out from a profile how far
 * the player has come. Progress rests on two values: the room's stars, which tell the last box
 * opened, and the status of the things in that box. roomToFurnish() builds on this to find or open
 * a room, and enter() stores the choice before the room's scene is loaded.
 */
#include "ui/rooms/room_manager.h"

#include "core/app_services.h"
#include "core/player_data.h"
#include "core/session.h"
#include "engine/json.h"
#include "engine/object.h"
#include "engine/resources.h"
#include "engine/services.h"
#include "engine/text.h"

#include <algorithm>

namespace {

template <class T> std::vector<T> readList(const std::string& path) {
    std::vector<T> list;
    // A missing file gives an empty list and no message; only text that can't be read is logged.
    // Callers take an empty list to mean that there is no such room.
    const auto text = resources::text(path);
    if (const auto fault = text ? readJson(*text, list) : std::nullopt)
        engine().log.error(concat(path, ':', fault->line, ": ", fault->text));
    return list;
}

}

std::vector<std::string> rooms::names() { return readList<std::string>("Data/RoomNames"); }
std::vector<RoomAssetsData> rooms::boxesOf(int number) { return readList<RoomAssetsData>(concat("Data/Rooms/", number)); }

int rooms::lastBoxOpened(const RoomData& room) {
    const auto isIt = [&](const RoomAssetsData& box) {
        std::int64_t star = 0;
        return JsonValue::number(box.star, star) && star == room.stars;
    };
    const auto found = std::find_if(room.roomAssets.rbegin(), room.roomAssets.rend(), isIt);
    // The search runs backwards, so of boxes with the same star the last one counts. With five
    // boxes and a match at index 3, rend - found is 4, which gives 3; without a match it is 0,
    // which gives -1.
    return static_cast<int>(room.roomAssets.rend() - found) - 1;
}

bool rooms::isFinished(const RoomData& room) {
    if (room.roomAssets.empty() || room.stars < std::ssize(room.roomAssets)) return false;
    const int last = lastBoxOpened(room); // not all boxes: old profiles have some that no star ever opens
    // With enough stars but no box for exactly that number, nothing is left to place.
    return last < 0 || std::ranges::all_of(room.roomAssets[last].assets, &RoomAsset::status);
}

RoomData* rooms::roomToFurnish(RoomsData& rooms) {
    const int count = static_cast<int>(names().size()); // a profile from elsewhere may hold others
    // A room that is already open and unfinished goes before opening another.
    for (auto& [number, room] : rooms.roomsData)
        if (number > 0 && number <= count && room.isOpen && !isFinished(room)) return &room;
    for (int number = 1; number <= count && !boxesOf(number).empty(); ++number) {
        const RoomData closed{.name = std::to_string(number), .number = number};
        // An existing record keeps its progress. A new one has no boxes yet, so it doesn't count
        // as finished and is returned.
        RoomData& room = rooms.roomsData.try_emplace(number, closed).first->second;
        if (isFinished(room)) continue;
        room.isOpen = true;
        room.isLocked = false;
        return &room;
    }
    return nullptr;
}

void rooms::enter(int number) {
    service<IRoomManager>().saveRoomData(number);
    scene::addPage(concat("room_", number));
    // The last room has no next one, so no poster is added for it.
    if (number < std::ssize(names())) scene::addPage(concat("rooms/posters/", number + 1)); // for its end
    service<ISceneDataManager>().LoadScene(Scenes::MapScene);
}
