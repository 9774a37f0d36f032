#include "app/start_up.h"
#include "ui/rooms/room_manager.h"

void startUp::rooms() {
    registerIfAbsent<IRoomManager>([] { return std::make_unique<RoomManager>(); });
}
