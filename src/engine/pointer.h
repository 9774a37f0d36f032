// A component that wants touches also derives from one of the two targets.
#pragma once

#include "object.h"

#include <optional>

struct Touch {
    int finger = 0;
    Vec2 position, moved;
}; // screen pixels, y up; moved since this finger's last event
struct PressTarget {
    virtual void pressed(Touch) {}
    virtual void released(Touch) {}
    virtual void exited(Touch) {}
    virtual void clicked(Touch) {}
};
struct DragTarget {
    virtual void dragBegan(Touch) {}
    virtual void dragged(Touch) {}
    virtual void dragEnded(Touch) {}
};
class Collider : public Component {
public:
    Vec2 size;
};
namespace pointer {
std::optional<Vec2> pressBegan();
Collider* at(Vec3 world);
} // pressBegan: in this frame
