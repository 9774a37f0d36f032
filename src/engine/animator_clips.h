// What a controller file says, ready to be played. animator_file.cpp reads it, animator.cpp plays it.
#pragma once

#include "drawing.h"
#include "templates.h"
#include "tween.h"

#include <algorithm>

namespace animation {

inline constexpr double TOLERANCE = 1e-4; // seconds

enum class Property {
    POSITION,
    X,
    Y,
    ANGLE,
    ANGLES,
    SCALE,
    SCALE_X,
    SCALE_Y,
    SIZE,
    WIDTH,
    HEIGHT,
    COLOUR,
    ALPHA,
    FILLED,
    SPRITE,
    ACTIVE,
    TOUCHES,
    COMPONENT
};

constexpr std::array<std::string_view, 17> PROPERTIES{"position", "x",      "y",      "angle",  "angles", "scale",
                                                      "scaleX",   "scaleY", "size",   "width",  "height", "colour",
                                                      "alpha",    "filled", "sprite", "active", "touches"};

inline bool isSize(Property property) { return property >= Property::SIZE && property <= Property::HEIGHT; }

struct Value {
    std::array<float, 4> numbers{};
    const Picture* picture = nullptr;
};

struct Key {
    float time;
    Value value;
    Easing easing; // on the way to it
};

struct Track {
    int target;
    std::vector<Key> keys;
};
struct Call {
    float time;
    OperationCall operation;
};

struct Clip {
    std::string name;
    float length = 0;
    bool loops = false;
    std::vector<Track> tracks;
    std::vector<Call> calls;
};

struct Relation {
    std::string_view sign;
    bool (*holds)(int now, int value);
};
constexpr Relation RELATIONS[] = { // "<=" before "<", or that would be found in it
    {"<=", [](int now, int value) { return now <= value; }}, {">=", [](int now, int value) { return now >= value; }},
    {"!=", [](int now, int value) { return now != value; }}, {"=", [](int now, int value) { return now == value; }},
    {"<", [](int now, int value) { return now < value; }},   {">", [](int now, int value) { return now > value; }}};

struct Condition {
    int parameter;
    bool (*holds)(int now, int value);
    int value;
};

struct Transition {
    std::vector<Condition> conditions;
    int state;
    bool usesTrigger = false;
};

struct State {
    std::string name;
    int clip = -1;
    std::vector<Transition> when, then;
};

struct StateMachine { // a layer of the file
    std::string name;
    int start = 0;
    std::vector<Transition> when;
    std::vector<State> states;
};

struct Parameter {
    std::string name;
    bool isTrigger;
    int start;
};

struct Target {
    std::string path;
    Property property;
    const ComponentClass* component; // to be switched
    std::string where;
    mutable bool isMissed = false; // told once
};

template <class List> int indexOf(const List& list, std::string_view name) {
    const auto found = std::ranges::find(list, name, [](auto& item) -> std::string_view { return item.name; });
    return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}

}

struct Controller { // shared by all animators that play it
    std::string path;
    std::vector<animation::Parameter> parameters;
    std::vector<animation::StateMachine> layers;
    std::vector<animation::Clip> clips;
    std::vector<animation::Target> targets; // everything that any of its clips writes
};

const Controller* controllerAt(std::string_view path); // read once; none when there is no such file
void read(const DataPlace& from, const Controller*& into);
