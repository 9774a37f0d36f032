// Where widgets stand. They live in the world of the board; everything is worked out when it is read.
#pragma once

#include "drawing.h"

class Canvas;

class Rect : public Component, public Placer { // its object's place on the canvas
public:
    static void describe(Description<Rect>& d);
    Rect() { parts = RECT; }
    Vec2 anchorMin{.5f, .5f}, anchorMax{.5f, .5f}, pivot{.5f, .5f}, position, sizeDelta;
    bool insideSafeArea = false;                 // anchored to what the screen's cut-outs leave of its canvas
    static const Rect* of(const Object* object); // as quick as it gets: drawing asks for it all the time
    Vec2 size() const;
    Area area() const;      // in its object's own units
    void fill(float scale); // what it is anchored to, its object being shown at that scale
    Canvas* canvas() const; // the nearest one at or above it
    Vec3 place() const override;
    void setPlace(Vec3 localPosition) override;
    float unit() const override;
private:
    struct Frame { // what a rectangle is anchored to, in the parent's own units
        Area area;
        bool isPlaced = false; // by a grid
    };
    Frame frame() const;
    Vec2 measured() const;
    float z = 0;
    mutable std::uint64_t moment = 0; // of a Standstill
    mutable Vec2 sizeThen;
};

class Canvas : public Component { // fills the screen and follows the main camera; one inside another has its own order only
public:
    static void describe(Description<Canvas>& d);
    Canvas() { parts = CANVAS; }
    Layer layer = Layer::UI;
    int order = 0;
    bool isRoot() const;
    static float scale(); // pixels per canvas unit
    static float unit();  // of the world per canvas unit
    static Vec2 size();   // canvas units of the whole screen
    static Area safe();   // likewise, from the middle
};

// Places the active children of its object, row by row from the upper left. In a ClipArea what lies outside by more than its own
// size isn't even looked at: long lists cost little.
class Grid : public Component {
public:
    static void describe(Description<Grid>& d);
    Grid() { parts = GRID; }
    int columns = 1;            // 0: all in one row
    Vec2 cellSize, gap, margin; // without a height of cells each row is as high as the highest Rect in it
    bool centred = false;       // each row in the middle
    bool fits = true;           // its object's Rect grows with them
    Vec2 needed() const;
    Area cell(const Object& child) const; // from the Rect's upper left corner, y up
private:
    struct Cell {
        const Object* child;
        Area area;
        float rowWidth;
    };
    struct Plan {
        std::uint64_t moment = 0;
        std::vector<Cell> cells;
        Vec2 needed;
        std::size_t last = 0; // that was asked for: the next one is near it
    };
    const Plan& plan() const;
    mutable Plan made;
};

class ClipArea : public Component { // nothing in or below this object is seen, or touched, outside its Rect
public:
    static void describe(Description<ClipArea>& d);
    ClipArea() { parts = CLIP; }
    const Picture* shape = nullptr; // seen only within its outline, which fills the Rect (art/pictures.txt: "outline")
protected:
    void created() override;
};

class Standstill { // while there is one, nothing moves: sizes and lists are worked out once. Drawing and touches look around so
public:
    Standstill();
    ~Standstill();
    Standstill(const Standstill&) = delete;
    Standstill& operator=(const Standstill&) = delete;
    static std::uint64_t moment(); // a number of its own; 0: things may move
};
