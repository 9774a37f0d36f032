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

RoomData* rooms::roomToFurnish(RoomsData& rooms) {
    const auto begun = std::ranges::find_if(rooms.roomsData, [](const auto& entry) { return !isFinished(entry.second); });
    if (begun != rooms.roomsData.end()) return &begun->second;
    const int last = rooms.roomsData.empty() ? 0 : rooms.roomsData.rbegin()->first;
    if (last >= std::ssize(names()) || boxesOf(last + 1).empty()) return nullptr;
    const int next = last + 1;
    return &(rooms.roomsData[next] = {.name = std::to_string(next), .number = next, .isOpen = true});
}

void rooms::enter(int number) {
    service<IRoomManager>().saveRoomData(number);
    scene::addPage(concat("room_", number));
    if (number < std::ssize(names())) scene::addPage(concat("rooms/posters/", number + 1)); // for its end
    service<ISceneDataManager>().LoadScene(Scenes::MapScene);
}
