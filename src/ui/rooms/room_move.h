// Looking around in a room: its picture is wider than most screens, and the camera pans across it.
#pragma once

#include "engine/pointer.h"
#include "engine/tween.h"
#include "ui/lobby/page_layout.h"

class RoomMoveRestrictions : public Component { // of the room's picture
public:
    static void describe(Description<RoomMoveRestrictions>& d);
    float leftEdgeX = 0, rightEgdeX = 0; // where the picture ends

    // How far the camera goes on this screen. Where all of the picture is seen, it rests in the middle.
    float getLeftEdgePoint() const { return edge(leftEdgeX, 1); }
    float getRightEdgePoint() const { return edge(rightEgdeX, -1); }

private:
    float edge(float end, float inwards) const;
};

class RoomMoveDragComponent : public Component, public PressTarget, public DragTarget { // above everything that can be dragged
public:
    static constexpr float EDGE_SLOW_DISTANCE = 1.5f; // how far the room stretches past its edge
    static constexpr float MIN_ALLOW_SPEED = .003f, SPEED_SLOW_COEF = .95f, TIME_TO_SLOW = 10; // in thirtieths of a second
    static void describe(Description<RoomMoveDragComponent>& d);
    Ref<Object> camera;
    Ref<const RoomMoveRestrictions> restrictions; // none before the room is there
    float dragSpeed = 0;                          // units in a thirtieth of a second; the room follows the finger

    void setBlocked(bool blocked); // either way it stands still
    void onStopDragging() { dragSpeed = 0; }

    void pressed(Touch touch) override;
    void released(Touch touch) override;
    void dragBegan(Touch touch) override;
    void dragged(Touch touch) override;
    void dragEnded(Touch touch) override;

protected:
    void update(float seconds) override;

private:
    void glide();
    void pullBack(float overshoot);
    void move();
    void moveCameraTo(float x);

    bool isBlockDragging = true, isDragging = false;
    double pressedAt = 0, movedAt = 0;
    float lastMovement = 0; // pixels
};

class ShowsRoom : public FollowsScreen { // of a camera
public:
    enum class View {
        ABOVE_BAR, // the room ends where the bar begins
        ALL,       // from end to end, also on narrow screens
        FILLING    // without anything around it
    };
    static void describe(Description<ShowsRoom>& d);
    Ref<const Rect> bar; // at the screen's lower edge
    void changeView(View next, float seconds);

protected:
    void fit() override { place(wanted()); }

private:
    Vec2 wanted() const; // the camera's size, and how high it stands
    void place(Vec2 camera);
    View view = View::ABOVE_BAR;
};

class RoomMoveManager : public Component { // travels to a thing that takes its place
public:
    static constexpr float MOVE_TO_ASSET_SPEED = 5, TIME_TO_BLOCK_DRAG = .5f; // units a second; seconds
    static void describe(Description<RoomMoveManager>& d);
    Ref<RoomMoveDragComponent> dragComponent;
    Ref<Object> camera;

    void initRoomTransform(Object& roomInstance);
    Tween moveToAssset(const Object& asset); // from now on the player can't look around
    Routine unblockDragging();               // soon he can
    Tween moveToSpeaker(const Object& pet);  // until all of it is seen, and its bubble

private:
    Tween moveCamera(float x);
};
