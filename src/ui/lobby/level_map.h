// The path through the garden with a button for each level. It goes on for ever: the pieces of it that have left one side of the
// screen come back on the other.
#pragma once

#include "engine/widgets.h"

class MapLevel : public Component {
public:
    static void describe(Description<MapLevel>& d);
    Ref<Object> done, current, locked; // one of them is shown, with the level's number
    Ref<Fade> sign;                    // stands on the current one

    void show(int level, int currentLevel);
    void letSignHopFrom(Vec2 wonLevel); // seen from this one
    void clicked();                     // the current level is played, the others only look good
};

class LevelMap : public Component {
public:
    static void describe(Description<LevelMap>& d);
    void show(int currentLevel, int maxLevel); // the map opens there

protected:
    void created() override;
    void update(float) override;

private:
    Rect& way() const;
    Vec2 placeOf(int level) const;
    void showCurrentLevel();
    int stepAtLeftEdge() const; // there is about one level on each
    void layPieces();

    std::vector<Object*> pieces; // as many as are ever seen at once
    int firstStep = 0;           // for which they were laid
    int currentLevel = 1, lastLevel = 1;
};
