#pragma once

#include "drawing.h"

class Rect : public Component { // its object's place on the canvas; up to date whenever read
public:
    Vec2 anchorMin{.5f, .5f}, anchorMax{.5f, .5f}, pivot{.5f, .5f}, position, sizeDelta;
    Vec2 size() const;
};
class Canvas : public Component {
public:
    Layer layer = Layer::UI;
    int order = 0;
    float scale() const;
}; // pixels per canvas unit
class Button : public Component {
public:
    bool usable = true;
    Event<void()> clicked;
};
class Toggle : public Component {
public:
    bool isOn() const;
    void setOn(bool on);
    Event<void(bool)> changed;
};
class InputField : public Component {
public:
    std::string text;
    Event<void(std::string)> changed, ended;
};
class ScrollView : public Component {
public:
    Vec2 place() const;
    void setPlace(Vec2 share);
    Event<void(Vec2)> changed;
};
class Grid : public Component {
public:
    int columns = 1;
    Vec2 cellSize, gap;
};
