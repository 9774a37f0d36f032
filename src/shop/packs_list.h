#pragma once

#include "engine/pointer.h"
#include "engine/ref.h"

// The shop's packs as a list to scroll. It shows that there is more: by a part of the next row on low screens, and when it opens
// for the first time it goes down a little and back. Nothing can be bought while it moves by itself; a finger may drag it on.
class PacksList : public Component, public DragTarget {
public:
    static void describe(Description<PacksList>& d);
    Ref<Object> guard; // above the packs while they move
    bool drags(Vec2) const override { return false; }
    void dragBegan(Touch) override { guard->setActive(false); }

protected:
    void enabled() override {
        guard->setActive(false); // it may have been closed while it moved
        start(glanceBelow());
    }

private:
    Routine glanceBelow();
    float hidden() const; // canvas units of the list
};
