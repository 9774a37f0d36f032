// The end of the game's story. Under the puff out of which the great lantern comes, the lane goes dark. Its lamps light one after
// the other, towards the lantern, which then shines over everything.
#pragma once

#include "engine/drawing.h"

#include <vector>

class RoomThing;

class LampLighting : public Component {
public:
    static void describe(Description<LampLighting>& d);
    Ref<Object> shine;       // of the great lantern
    Ref<Object> skyLanterns; // that people then let fly
    std::vector<Ref<Fade>> bars;

    static bool fits(const Object& room); // there are lamps in it
    void goDark(const Object& room, const Object& greatLantern);
    bool isDark() const { return !pieces.empty(); }
    Routine lightUp();
    void clearStage(bool isClear); // bars and music leave the room alone, or return

private:
    struct Piece { // of the room's picture
        Ref<Sprite> sprite;
        Colour colour; // by light
        float away;    // from the great lantern
        Ref<RoomThing> lamp;
    };
    void light(const Piece& lamp);
    void lightEverything();

    std::vector<Piece> pieces; // those farthest from the great lantern first
    std::vector<Ref<Sprite>> glows;
};
