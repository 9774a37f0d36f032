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
    const auto text = resources::text(path);
    if (const auto fault = text ? readJson(*text, list) : std::nullopt)
        engine().log.error(concat(path, ':', fault->line, ": ", fault->text));
    return list;
}

}

std::vector<std::string> rooms::names() { return readList<std::string>("Data/RoomNames"); }
std::vector<RoomAssetsData> rooms::boxesOf(int number) { return readList<RoomAssetsData>(concat("Data/Rooms/", number)); }

bool rooms::isFinished(const RoomData& room) {
    const auto isPlaced = [](const RoomAssetsData& box) { return std::ranges::all_of(box.assets, &RoomAsset::status); };
    return !room.roomAssets.empty() && room.stars >= std::ssize(room.roomAssets) &&
           std::ranges::all_of(room.roomAssets, isPlaced);
}

bool rooms::openNextRoom(RoomsData& rooms) {
    if (!std::ranges::all_of(rooms.roomsData, [](const auto& entry) { return isFinished(entry.second); })) return true;
    const int next = rooms.roomsData.empty() ? 1 : rooms.roomsData.rbegin()->first + 1;
    if (boxesOf(next).empty()) return false;
    rooms.roomsData[next] = {.name = std::to_string(next), .number = next, .isOpen = true};
    return true;
}

void rooms::enter(int number) {
    service<IRoomManager>().saveRoomData(number);
    scene::addPage(concat("room_", number));
    service<ISceneDataManager>().LoadScene(Scenes::MapScene);
}
