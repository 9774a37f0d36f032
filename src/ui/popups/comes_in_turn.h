#pragma once

#include "engine/drawing.h"

class ComesInTurn : public Component { // the children of its object pop up one after the other whenever it is shown
public:
    static void describe(Description<ComesInTurn>& d);
    float wait = .1f, pause = .04f; // seconds until the first one, and between two
    std::string after;              // the last child that is there at once; empty: none is

protected:
    void enabled() override;
};
