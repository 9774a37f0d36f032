// The interface's widgets. They stand in the world of the board; everything is worked out when it is read.
#pragma once

#include "drawing.h"
#include "pointer.h"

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
    float z = 0;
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

class ClipArea : public Component { // nothing in or below this object is seen, or touched, outside its Rect
public:
    static void describe(Description<ClipArea>& d);
    ClipArea() { parts = CLIP; }
    const Picture* shape = nullptr; // seen only within its outline, which fills the Rect (art/pictures.txt: "outline")
protected:
    void created() override;
};

class Pressable : public Component, public PressTarget { // sinks under the finger
public:
    static void describe(Description<Pressable>& d);
    static inline Event<void(Pressable&)> anyClicked; // told before the one concerned answers
    Event<void()> pressBegan; // before it is known whether a click comes of it
    bool usable = true;
    bool sinks = true;
    void pressed(Touch touch) override;
    void released(Touch touch) override;
    void exited(Touch touch) override;
    void clicked(Touch touch) override;
protected:
    virtual void click() = 0;
    void disabled() override;
private:
    void sink(bool down);
    std::optional<Vec3> rest; // the object's scale before it sank
};

class Button : public Pressable {
public:
    static void describe(Description<Button>& d);
    Event<void()> clicked;
    const Picture* offPicture = nullptr; // shown while it is not usable; without one it is drawn paler
    void update(float) override;
protected:
    void click() override { clicked(); }
private:
    bool looksUsable = true;
    const Picture* onPicture = nullptr;
    Colour onColour;
};

class Toggle : public Pressable { // tells of touches, not of being set by code
public:
    static void describe(Description<Toggle>& d);
    Ref<Object> on, off; // shown while it is on, or off
    Event<void(bool)> changed;
    bool isOn() const { return state; }
    void setOn(bool on);
protected:
    void created() override { setOn(state); }
    void click() override;
private:
    bool state = false;
};

class InputField : public Pressable { // shows its text in the first Text below it, which scrolls if it doesn't wrap or shrink
public:
    static void describe(Description<InputField>& d);
    std::string text;
    std::string hint;    // shown while it is empty
    int limit = 0;       // characters; 0: any number
    bool digits = false; // takes no others
    Event<void(std::string)> changed, ended;
    static InputField* edited(); // the one that is being typed into
    bool isEditing() const;
    void edit();
    void endEditing();
    void type(std::string_view typed); // characters and keys (pointer.h)
    void clicked(Touch touch) override;
protected:
    void created() override;
    void click() override { edit(); }
    void update(float) override;
    void disabled() override;
private:
    void act(std::string_view character);
    void showCursor(Text& shown);
    std::size_t cursor = 0; // bytes of the text before it
    double editingSince = 0;
    Ref<Object> line; // the cursor, as it is seen
};

class ScrollView : public ClipArea, public DragTarget { // moves its first child
public:
    static void describe(Description<ScrollView>& d);
    bool across = false, upright = true;
    Vec2
    place() const; // 0,0 shows the lower left end of the content, 1,1 the upper right; beyond that while pulled over the edge
    void setPlace(Vec2 share);
    Event<void(Vec2)> changed;
    bool drags(Vec2 way) const override;
    void touched() override { speed = {}; }
    void dragBegan(Touch touch) override;
    void dragged(Touch touch) override;
    void dragEnded(Touch touch) override;
protected:
    void update(float seconds) override;
private:
    Rect* content() const;
    struct Span { // from the content's lower left corner to the view's, and its limits
        Vec2 at, low, high;
    };
    Span span() const;
    Vec2 beyond() const; // how far it is pulled over an edge
    void move(Vec2 by);
    bool isHeld = false;
    Vec2 speed, pulled, told;
    Vec2 hidden; // how far it could be moved in the last frame
};

class Grid : public Component { // places the active children of its object, row by row from the upper left
    // In a ClipArea what lies outside by more than its own size isn't even looked at: long lists cost little.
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

class Standstill { // while there is one, nothing moves: what lists have worked out holds. Drawing and touches look around so
public:
    Standstill();
    ~Standstill();
    Standstill(const Standstill&) = delete;
    Standstill& operator=(const Standstill&) = delete;
    static std::uint64_t moment(); // a number of its own; 0: things may move
};
