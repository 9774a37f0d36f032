// What a board does while nobody plays: a gloss runs over its gems, and now and then one of them hops. A hint sways and rocks its
// pieces and never lifts them.
#pragma once

#include "engine/event.h"
#include "engine/object.h"

class Cell;
class LevelModel;

class RestingBoard : public Component { // on the board's root
public:
    Event<bool()> isAtRest, isTeaching; // teaching, by a hint or a tutorial: nothing hops then
    void watch(LevelModel& board);

protected:
    void update(float dt) override;

private:
    void gloss(float dt);
    void hopSomewhere() const;

    Ref<LevelModel> board;
    float timeToGloss = 0, timeToHop = 0; // seconds
    float glossed = 0;                    // cells that the gloss has come so far; 0: there is none
};
