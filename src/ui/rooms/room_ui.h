// A room's screen: its bars, the box and the star.
#pragma once

#include "ui/lobby/transition_ui.h"

class BottomLeftPartPanel;
class RoomBox;
class RoomStar;
class Room_Popup_Manager;

class RoomUIManager : public TransitionGUIManager {
public:
    static void describe(Description<RoomUIManager>& d);
    Ref<BottomLeftPartPanel> toolsPanel;
    Ref<Room_Popup_Manager> popupsManager;
    Ref<RoomBox> box;
    Ref<RoomStar> star;

    void changeEnableUIelementsStatus(bool newStatus);
    bool isFree() const { return isUsable; } // no box has the player's attention

protected:
    void created() override;
    void update(float) override; // Play needs a life, too, and the bar comes later than a box may be open

private:
    void onPlayButtonClicked();
    bool isUsable = false;
};
