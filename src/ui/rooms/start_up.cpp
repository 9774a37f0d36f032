/*
 * Registers the room manager unless there is one already, and has the stars that can be spent on
 * rooms published to the data bindings whenever the lobby's scene reports that it was entered.
 */
#include "app/start_up.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "ui/binding/data_bind_context.h"
#include "ui/lobby/transition_scene_manager.h"
#include "ui/rooms/room_manager.h"

namespace {

void showStarsToSpend(TransitionUIManager&) { // at the lobby's button that leads to the rooms
    PlayerData& player = *service<IPlayerPersistenceManager>().player();
    const RoomData* room = rooms::roomToFurnish(player.roomsData);
    const int stars = room ? player.playerStarsManager.stars() : 0;
    auto shown = std::make_shared<DataContext>();
    shown->set("starsToSpend", stars);
    shown->set("hasStars", stars > 0);
    // stars is 0 when there is no room to furnish, so stars > 0 also guards the use of room.
    shown->set("isFirstStar", stars > 0 && room->number == 1 && room->stars == 0);
    service<IModel>().getRootContext().set("rooms", std::move(shown));
}

}

void startUp::rooms() {
    registerIfAbsent<IRoomManager>([] { return std::make_unique<RoomManager>(); });
    TransitionSceneManager::entered.add(GameSession::Instance(), showStarsToSpend);
}
