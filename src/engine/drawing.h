#pragma once

#include "object.h"

struct BakedPicture;
struct Picture { // known without a screen too
    std::string name;
    Vec2 size;            // whole, in pixels
    Vec2 pivot{.5f, .5f}; // share of the size, from the lower left corner
    float pixelsPerUnit = 100;
    const BakedPicture* baked = nullptr; // its place on the atlas pages (pages.h)
};
enum class Layer { FLOOR, DEFAULT, MIDDLE, TOP, UI }; // back to front; in data Floor, Default, MiddleLayer, TopLayer, UI
class Graphic : public Component {
public:
    const Picture* picture = nullptr;
    Colour colour;
    bool additive = false;
    Layer layer = Layer::DEFAULT;
    int order = 0;
    bool catchesTouches = false;
    Bounds bounds() const; // in the world, also while inactive
};
class Sprite : public Graphic { // fills the Rect of its object, if there is one
public:
    enum class Mode { PLAIN, TILED, SLICED, KEEP_ASPECT };
    Mode mode = Mode::PLAIN;
    Vec2 size;
};
class Text : public Graphic {
public:
    std::string text;
    float size = 40;
    bool shrinks = false;
};
class Line : public Graphic {
public:
    Vec3 from, to;
    float startWidth = 1, endWidth = 1;
};
class Trail : public Graphic {
public:
    void clear();
};
class Particles : public Graphic {
public:
    float startAngle = 0;
    float duration() const;
    void restart();
};
class SortingGroup : public Component {
public:
    Layer layer = Layer::DEFAULT;
    int order = 0;
};
class Camera : public Component {
public:
    float size = 5;
    Vec3 toWorld(Vec2 screen) const;
    Vec2 toScreen(Vec3 world) const;
};
class Animator : public Component { // what is set while it doesn't run is dropped
public:
    void setTrigger(std::string_view name);
    void resetTrigger(std::string_view name);
    void set(std::string_view name, int value); // whole numbers and switches
    void setController(std::string_view path);
    std::string_view state(std::string_view layer) const;
    std::string_view clip(int layer) const; // empty when the state has none
};
