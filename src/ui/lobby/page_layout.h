// Pages reach from one side of the screen to the other, and phones leave them little height.
#pragma once

#include "engine/widgets.h"

class FollowsScreen : public Component { // told again whenever the window of a desktop changes
protected:
    void created() override;
    void enabled() override { fit(); } // what is around it may have changed since
    virtual void fit() = 0;
};

class RowsFillWidth : public FollowsScreen { // of their grid
public:
    static void describe(Description<RowsFillWidth>& d);

protected:
    void fit() override;
};

class NeedsRoom : public FollowsScreen { // fills its parent, and is shown smaller where that is too small for it
public:
    static void describe(Description<NeedsRoom>& d);
    Vec2 size, onPhones; // canvas units; without the second phones have no other needs

protected:
    void fit() override;
};

class OtherPlace : public FollowsScreen { // in place of that of its Rect, on some screens
public:
    static void describe(Description<OtherPlace>& d);
    Vec2 anchorMin{.5f, .5f}, anchorMax{.5f, .5f}, position, sizeDelta;
    float scale = 1;

protected:
    void fit() override;
    virtual bool isMeant() const = 0;

private:
    void swapPlaces();
    bool isThere = false;
};
class PlaceOnPhones : public OtherPlace { // which are low
    bool isMeant() const override;
};
class PlaceOnUnfolded : public OtherPlace { // phones, which are nearly as high as wide
    bool isMeant() const override;
};
