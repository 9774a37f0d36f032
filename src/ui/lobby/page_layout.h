// Pages reach from one side of the screen to the other, and phones leave them little height.
#pragma once

#include "engine/widgets.h"

class FollowsScreen : public Component { // told again whenever the window of a desktop changes
protected:
    void created() override;
    virtual void fit() = 0;
};

class RowsFillWidth : public FollowsScreen { // of their grid
public:
    static void describe(Description<RowsFillWidth>& d);

protected:
    void enabled() override { fit(); }
    void fit() override;
};

class ShowsWholeRows : public FollowsScreen { // of a list that fills its parent: low ones have it smaller
public:
    static void describe(Description<ShowsWholeRows>& d);
    float row = 0; // what one needs, in canvas units

protected:
    void fit() override;
};

class PlaceOnPhones : public FollowsScreen { // in place of that of its Rect, where the screen is low
public:
    static void describe(Description<PlaceOnPhones>& d);
    Vec2 anchorMin{.5f, .5f}, anchorMax{.5f, .5f}, position, sizeDelta;
    float scale = 1;

protected:
    void fit() override;

private:
    void swapPlaces();
    bool isOnPhone = false;
};
