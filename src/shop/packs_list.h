#pragma once

#include "engine/object.h"

// The shop's packs as a list to scroll. It shows that there is more: by a part of the next row on low screens, and when it has
// opened it goes down a little and back.
class PacksList : public Component {
public:
    static void describe(Description<PacksList>& d);

protected:
    void enabled() override { start(glanceBelow()); }

private:
    Routine glanceBelow();
    float hidden() const; // canvas units of the list
};
