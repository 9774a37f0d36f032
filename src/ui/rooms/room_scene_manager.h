// Furnishing a room. A star opens a box; what is in it takes its place, one thing after the other: the camera travels there, the
// fairy's dust flies to it, and it lands out of a puff.
#pragma once

#include "engine/object.h"

class LampLighting;
class PetController;
class RoomDataManager;
class RoomEffectsManager;
class RoomMoveManager;
class RoomUIManager;

class RoomSceneManager : public Component {
public:
    static void describe(Description<RoomSceneManager>& d);
    Ref<Object> uiRoot; // its widgets show the game's data

    void loadLobbyScene();

protected:
    void created() override;
    void started() override { start(enterRoom()); }

private:
    Routine enterRoom();
    void changeUIElementsStatus(bool isUsable);

    void onAddItemClicked();
    Routine openBox();
    void goOnWithBox(const Object* justPlaced = nullptr); // shows what is still in it, or ends
    Routine placeNextItem();
    Routine tellThatBoxIsUnpacked(); // and of a finished room
    Routine endStory(PetController* pet);

    RoomUIManager* ui = nullptr; // all below this object
    RoomMoveManager* movement = nullptr;
    RoomDataManager* data = nullptr;
    RoomEffectsManager* effects = nullptr;
    LampLighting* lamps = nullptr;
};
