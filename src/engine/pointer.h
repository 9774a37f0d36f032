// A component that wants touches also derives from one of the two targets.
// A touch goes to the topmost graphic that catches touches, and there to the nearest object at or above it that has a taker;
// with no such graphic to the collider under the finger. Widgets smaller than a finger are also pressed beside their picture, where
// no other one is.
#pragma once

#include "object.h"

#include <optional>
#include <string_view>

struct Touch {
    int finger = 0;
    Vec2 position, moved; // screen pixels, y up; moved since this finger's last event
};

struct PressTarget {
    virtual ~PressTarget() = default;
    virtual void pressed(Touch) {}
    virtual void moved(Touch) {}    // while pressed, wherever the finger is
    virtual void released(Touch) {} // to the one that was pressed, wherever the finger is
    virtual void exited(Touch) {}   // while pressed, also when something opens under a resting finger
    virtual void clicked(Touch) {}  // after `released`: let go over the same object, with no drag since
};

struct DragTarget {
    virtual ~DragTarget() = default;
    virtual bool drags(Vec2) const { return true; } // which way: a list that doesn't run that way leaves it to one around it
    virtual void touched() {}                       // a finger went down on it, or on what it could drag
    virtual void dragBegan(Touch) {}                // after 20 canvas units
    virtual void dragged(Touch) {}                  // also for the movement that began it
    virtual void dragEnded(Touch) {}
};

class Collider : public Component {
public:
    static void describe(Description<Collider>& d);
    Collider() { parts = COLLIDER; }
    Vec2 size; // around its object's place; none: as large as the graphic beside it
    bool has(Vec3 world) const;
};
namespace pointer {
constexpr int MOUSE = -1;
std::optional<Vec2> pressBegan(); // in this frame, and where
Collider* at(Vec3 world);
bool isPressed();                 // some finger is down
Object* pressedAt(Vec2 position); // who takes a press there

// Where touches come in: from the window, a recording, the level player or a test. They are handed on in the next frame.
void down(int finger, Vec2 position);
void move(int finger, Vec2 position);
void up(int finger, Vec2 position);
void type(std::string_view text); // to the field that is being edited; with keys in it
}
namespace keys { // as they stand in typed text
constexpr char BACK = '\b', DONE = '\n', DELETE = '\x7f', LEFT = '\x11', RIGHT = '\x12', FIRST = '\x13', LAST = '\x14';
}
