// The box that a star opens, and the star on its way there.
#pragma once

#include "engine/widgets.h"

class RoomBox : public Component {
public:
    static void describe(Description<RoomBox>& d);
    Event<void()> onBoxClickedAction, onShowPopupAction;
    void show();
    void openBox();
    void onBoxClicked(); // the first tap counts

    // Called by its opening.
    void onShowItemsPopup() { onShowPopupAction(); }
    void onHideBox();

private:
    bool clickStatus = false;
};

class RoomStar : public Component {
public:
    static void describe(Description<RoomStar>& d);
    Routine startFly(Vec3 startPos); // into the box
};
