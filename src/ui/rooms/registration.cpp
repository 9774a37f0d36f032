#include "app/registration.h"

#include "engine/templates.h"
#include "ui/rooms/lamp_lighting.h"
#include "ui/rooms/pets.h"
#include "ui/rooms/room_box.h"
#include "ui/rooms/room_data_manager.h"
#include "ui/rooms/room_effects.h"
#include "ui/rooms/room_move.h"
#include "ui/rooms/room_popups.h"
#include "ui/rooms/room_scene_manager.h"
#include "ui/rooms/room_ui.h"
#include "ui/rooms/rooms_choose.h"

void registerUiRooms() {
    registerComponent<RoomSceneManager>("RoomSceneManager");
    registerComponent<RoomDataManager>("RoomDataManager");
    registerComponent<RoomMoveRestrictions>("RoomMoveRestrictions");
    registerComponent<RoomMoveDragComponent>("RoomMoveDragComponent");
    registerComponent<ShowsRoom>("ShowsRoom");
    registerComponent<RoomMoveManager>("RoomMoveManager");
    registerComponent<FairyDust>("FairyDust");
    registerComponent<RoomThing>("RoomThing");
    registerComponent<LampLighting>("LampLighting");
    registerComponent<RoomEffectsManager>("RoomEffectsManager");
    registerComponent<RoomUIManager>("RoomUIManager");
    registerComponent<RoomBox>("RoomBox");
    registerComponent<RoomStar>("RoomStar");
    registerComponent<Room_Popup_Manager>("Room_Popup_Manager");
    registerComponent<NotEnoughStarsPopup>("NotEnoughStarsPopup");
    registerComponent<SetItemsPopupItem>("SetItemsPopupItem");
    registerComponent<SetItemsPopup>("SetItemsPopup");
    registerComponent<BoxUnpackedPopup>("BoxUnpackedPopup");
    registerComponent<RoomView>("RoomView");
    registerComponent<RoomsChooseGrid>("RoomsChooseGrid");
    registerComponent<RoomsChooseManager>("RoomsChooseManager");
    registerComponent<PetController>("PetController");
    registerComponent<SmartInteractComponent>("SmartInteractComponent");
}
