// What is seen. Everything here also has its place and size while inactive and without a screen.
#pragma once

#include "animator.h"
#include "names.h"
#include "object.h"

#include <memory>
#include <optional>
#include <vector>

struct BakedPicture;

struct Picture {
    std::string name;
    Vec2 size;            // whole, in pixels
    Vec2 pivot{.5f, .5f}; // share of the size, from the lower left corner
    float pixelsPerUnit = 100;
    const BakedPicture* baked = nullptr; // its place on the atlas pages (pages.h)
};

struct Area { // in an object's own units, y up
    Vec2 from, size;
    bool has(Vec2 p) const { return p.x >= from.x && p.y >= from.y && p.x < from.x + size.x && p.y < from.y + size.y; }
};
enum class Layer { FLOOR, DEFAULT, MIDDLE, TOP, UI }; // back to front
template <>
inline constexpr std::array<std::string_view, 5> DATA_NAMES<Layer>{"Floor", "Default", "MiddleLayer", "TopLayer", "UI"};

class Painter;

class Graphic : public Component {
public:
    static void describe(Description<Graphic>& d);
    Graphic() { parts = GRAPHIC; }
    const Picture* picture = nullptr;
    Colour colour;
    bool additive = false;
    bool soft = false; // without an edge that the eye could follow: thirty pictures a second are enough for it
    Layer layer = Layer::DEFAULT;
    int order = 0;
    bool catchesTouches = false;
    Bounds bounds() const;     // in the world, also while inactive
    virtual Area area() const; // the Rect of its object, else what it draws
    virtual void paint(Painter& painter) const = 0;
    struct Drawn { // where its quads lie in the painter's last frame
        std::uint32_t frame = 0, first = 0, end = 0;
    };
    mutable Drawn drawn;
protected:
    virtual Area ownArea() const { return {}; }
};

class Sprite : public Graphic { // fills the Rect of its object, if there is one; without a picture it is a plain rectangle
public:
    static void describe(Description<Sprite>& d);
    enum class Mode { PLAIN, TILED, SLICED, KEEP_ASPECT, COVER }; // COVER: all of the Rect, cut around the pivot
    Mode mode = Mode::PLAIN;
    Vec2 size; // without a Rect, in place of the picture's own size
    // Progress: only this share of it is drawn. A SLICED one grows with round ends, others are cut.
    float filled = 1;
    enum class From { LEFT, RIGHT, BELOW, ABOVE };
    From filledFrom = From::LEFT;
    void paint(Painter& painter) const override;
protected:
    Area ownArea() const override;
private:
    Area filledPart(Area all) const;
    void paintSliced(Painter& painter, Area all, float unit) const; // unit: of a pixel of the picture
};

class Text : public Graphic {
public:
    static void describe(Description<Text>& d);
    enum class Font { TEXT, DISPLAY };
    enum class Side { LEFT, CENTRE, RIGHT };
    enum class Height { TOP, MIDDLE, BOTTOM };
    std::string text;
    bool markup = false; // <color=#ff7a1e>, <color=red>, <b> and <size=60> are tags; what is no tag is shown
    static std::string plain(std::string_view words); // for a text with markup: shown letter by letter, tags and all
    float size = 40;                                  // canvas units; without a Rect, 100 are one unit of the world
    bool shrinks = false;
    bool wraps = true; // breaks lines at the width of its Rect
    Font font = Font::TEXT;
    Side side = Side::CENTRE;
    Height height = Height::MIDDLE;
    Colour under{0, 0, 0, 0}; // the dark text beneath that lifts it off a picture; none while clear
    Text();
    ~Text() override;
    Vec2 measured() const; // what it takes up, in its own units
    bool isWhole() const;  // nothing of it is cut off, or hangs out of its Rect
    // For fields: letters are counted as typed.
    float scrolled = 0;                   // how far it has gone out to the left
    Vec2 penAt(std::size_t letter) const; // on the base line, where that letter begins or the text ends
    std::size_t letterAt(float x) const;  // before which a touch there belongs
    float capital() const;                // height of a capital letter
    void paint(Painter& painter) const override;
protected:
    Area ownArea() const override;
private:
    struct Layout;
    const Layout& layout() const;
    mutable std::unique_ptr<Layout> made; // kept until something it depends on changes
};

class Line : public Graphic {
public:
    static void describe(Description<Line>& d);
    Vec3 from, to; // in the world
    float startWidth = 1, endWidth = 1;
    Colour endColour; // multiplies the colour at its end
    Area area() const override;
    void paint(Painter& painter) const override;
};

class Trail : public Graphic { // what the object leaves behind while it moves
public:
    static void describe(Description<Trail>& d);
    float life = .4f; // seconds until a point of it is gone
    float startWidth = .3f, endWidth = 0;
    Colour endColour{1, 1, 1, 0};
    Trail();
    ~Trail() override;
    void clear() { points.clear(); }
    void follow(float time); // once a frame, when everything has moved
    void paint(Painter& painter) const override;
protected:
    void enabled() override { clear(); }
private:
    struct Point {
        Vec2 at;
        float age;
    };
    std::vector<Point> points;
};

class Particles : public Graphic { // plays whenever it is activated
public:
    static void describe(Description<Particles>& d);
    struct Range { // of random values; both ends are met
        float low = 0, high = 0;
    };
    // What comes out, and when.
    int burst = 0;                        // at once
    float rate = 0;                       // a second, while it lasts
    float lasts = 1;                      // seconds during which they come
    bool loops = false;                   // and begins again
    float after = 0;                      // seconds before the first one
    std::vector<const Picture*> pictures; // in place of `picture`: one of them each

    // Where, and which way.
    Vec2 box;                                        // they start inside it,
    float radius = 0;                                // so far ahead on their way
    float towards = 90, spread = 360;                // degrees; 90 is up
    Range speed{1, 2}, life{.5f, 1}, size{.2f, .4f}; // size: width

    // How they go on.
    Vec2 gravity;
    float drag = 0;              // share of the speed lost in a second
    Range spin;                  // degrees a second
    float startAngle = 0;        // radians, the same for all ...
    bool anyAngle = false;       // ... or any angle on top of it
    bool facing = false;         // turned along their way
    float stretch = 0;           // longer by this share of their speed
    std::vector<float> sizes{1}; // over life, evenly spaced: shares of the size
    std::vector<Colour> colours; // likewise; multiplied with `colour`
    bool follows = false;        // they move with the object; else they stay where they came out

    Particles();
    ~Particles() override;
    float duration() const; // from its start until the last one is gone; of a loop, one round
    bool isPlaying() const;
    void restart();
    void advance(float seconds);
    void paint(Painter& painter) const override;
protected:
    void enabled() override { restart(); }
private:
    struct Grain;
    float random(Range range);
    void emit(float age);
    void step(float seconds);
    std::vector<Grain> grains;
    std::uint32_t emitted = 0;
    float time = 0, owed = 0;
    bool hasBurst = false;
    std::uint64_t dice = 1; // its own: looking at it changes nothing for others
};

class SortingGroup : public Component { // what is in and below this object draws as one unit
public:
    static void describe(Description<SortingGroup>& d);
    SortingGroup() { parts = GROUP; }
    Layer layer = Layer::DEFAULT;
    int order = 0;
};

class Fade : public Component { // how everything in and below this object is seen
public:
    static void describe(Description<Fade>& d);
    Fade() { parts = FADE; }
    float alpha = 1;
    bool catchesTouches = true; // off: touches pass through all of it
    // The picture alone: nobody who asks for places or sizes notices.
    Vec2 shift; // in this object's own units
    float size = 1;
};

class Camera : public Component { // orthographic; "Main Camera" is the one that draws
public:
    static void describe(Description<Camera>& d);
    float size = 5; // half the visible height
    Colour background{.106f, .071f, .22f, 1};
    Vec3 toWorld(Vec2 screen) const; // pixels, y up
    Vec2 toScreen(Vec3 world) const;
    Vec3 fromViewport(Vec2 share) const; // 0,0 lower left, 1,1 upper right
    Vec2 toViewport(Vec3 world) const;
    static Camera* main();
};
