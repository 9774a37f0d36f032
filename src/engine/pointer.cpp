#include "pointer.h"

#include "frame.h"
#include "services.h"
#include "stage.h"
#include "widgets.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace {
// Canvas units
constexpr float DRAG_BEGINS = 20;
constexpr float FINGER = 135; // 7 mm on a phone of 6 inches

enum class Kind { DOWN, MOVE, UP };
struct Arrival {
    int finger;
    Kind kind;
    Vec2 position;
};

struct Finger {
    Vec2 position, downAt;
    std::optional<Vec2> movedTo; // not handed on yet
    bool isDown = false;
    bool isInside = false;  // over what it pressed
    bool hasTurned = false; // went down or up in this frame
    bool isWaiting = false; // the rest of its events comes in a later frame
    Ref<Object> pressed, dragged;
    bool isDragging = false;
};

std::vector<Arrival> arrived;
std::string typed;
std::map<int, Finger> fingers;
std::optional<Vec2> began;
Stage stage;

Vec2 inWorld(Vec2 screen) {
    const Camera* camera = Camera::main();
    const Vec3 world = camera ? camera->toWorld(screen) : Vec3{};
    return {world.x, world.y};
}

template <class Target> std::vector<Ref<Target>> takers(const Object& object) {
    std::vector<Ref<Target>> found;
    for (const auto& component : object.components())
        if (auto* taker = dynamic_cast<Target*>(component.get()); taker && component->isActive()) found.emplace_back(taker);
    return found;
}

template <class Target> Object* taker(Object* object) {
    while (object && takers<Target>(*object).empty()) object = object->parent();
    return object;
}
template <class Target> void tell(const Ref<Object>& object, void (Target::*what)(Touch), Touch touch) {
    if (!object || !object->isActive()) return;
    for (const Ref<Target>& one : takers<Target>(*object))
        if (one) (one.get()->*what)(touch);
}

bool isAtOrAbove(const Object* above, const Object* object) {
    while (object && object != above) object = object->parent();
    return object != nullptr;
}

struct Beside { // the nearest widget that the finger has just missed
    Object* widget = nullptr;
    float distance = 0;

    void look(const Staged& one, Vec2 at) {
        const auto* pressable = one.graphic->object().get<Pressable>();
        if (!pressable) return;
        const Box box = boxAround(one.toWorld, one.graphic->area());
        const auto missedBy = [](float from, float to, float at) { return std::max({from - at, at - to, 0.f}); };
        const Vec2 missed{missedBy(box.from.x, box.to.x, at.x), missedBy(box.from.y, box.to.y, at.y)};
        const auto room = [&](float size) { // one that sinks stays under a finger on its rim
            const float whole = pressable->isSunk() ? size / Pressable::SUNK : size;
            return (std::max(FINGER * Canvas::unit(), whole) - size) / 2;
        };
        if (missed.x > room(box.to.x - box.from.x) || missed.y > room(box.to.y - box.from.y)) return;
        const float now = std::hypot(missed.x, missed.y);
        if (widget && distance <= now) return;
        widget = &one.graphic->object(), distance = now;
    }
};

Object* hit(Vec2 screen) {                 // the topmost graphic that catches touches, else the collider
    if (scene::isEnding()) return nullptr; // this one has ended for the player
    const Vec2 world = inWorld(screen);
    stage.look();
    const auto order = stage.backToFront();

    Object* under = nullptr;
    Beside beside;
    for (auto place = order.rbegin(); place != order.rend() && !under; ++place) {
        const Staged& one = stage.all()[*place];
        if (!one.isTouchable || !stage.isInside(one.clip, world)) continue;
        if (one.graphic->area().has(one.toWorld.inverse()(world)))
            under = &one.graphic->object();
        else
            beside.look(one, world);
    }
    const Object* taken = taker<PressTarget>(under);
    const bool isOther = taken && taken->get<Pressable>() && !isAtOrAbove(taken, beside.widget);
    if (beside.widget && !isOther) return beside.widget;
    if (under) return under;
    const Collider* collider = stage.colliderAt(world);
    return collider ? &collider->object() : nullptr;
}

// Who a drag that way is for: the nearest that runs so, or else the nearest.
Object* dragged(Object* nearest, Vec2 way) {
    for (Object* at = nearest; at; at = taker<DragTarget>(at->parent()))
        if (std::ranges::any_of(takers<DragTarget>(*at), [&](const auto& one) { return one->drags(way); })) return at;
    return nearest;
}

void goDown(int id, Finger& finger, Vec2 position) {
    finger = {};
    finger.position = finger.downAt = position;
    finger.isDown = finger.isInside = finger.hasTurned = true;
    began = position;
    Object* under = hit(position);
    finger.pressed = taker<PressTarget>(under);
    finger.dragged = taker<DragTarget>(under);
    for (Object* at = finger.dragged.get(); at; at = taker<DragTarget>(at->parent()))
        for (const Ref<DragTarget>& one : takers<DragTarget>(*at)) one->touched();
    // What was typed counts before whatever this touch will lead to.
    if (InputField* field = InputField::edited(); field && finger.pressed != Ref(&field->object())) field->endEditing();
    tell(finger.pressed, &PressTarget::pressed, {id, position, {}});
}

void checkExit(int id, Finger& finger, Vec2 moved) {
    if (!finger.pressed || !finger.pressed->isActive()) {
        finger.pressed = nullptr;
        return;
    }
    const bool wasInside = finger.isInside;
    finger.isInside = isAtOrAbove(finger.pressed.get(), hit(finger.position));
    if (wasInside && !finger.isInside) tell(finger.pressed, &PressTarget::exited, {id, finger.position, moved});
}

void goOn(int id, Finger& finger) {
    if (!finger.movedTo) return;
    const Touch touch{id, *finger.movedTo, *finger.movedTo - finger.position};
    finger.position = *finger.movedTo;
    finger.movedTo.reset();
    if (!finger.isDown || touch.moved == Vec2{}) return;
    checkExit(id, finger, touch.moved);
    tell(finger.pressed, &PressTarget::moved, touch);
    const Vec2 way = finger.position - finger.downAt;
    if (!finger.isDragging && finger.dragged && std::hypot(way.x, way.y) >= DRAG_BEGINS * Canvas::scale()) {
        finger.isDragging = true;
        finger.dragged = dragged(finger.dragged.get(), way);
        tell(finger.dragged, &DragTarget::dragBegan, touch);
    }
    if (finger.isDragging) tell(finger.dragged, &DragTarget::dragged, touch);
}

void goUp(int id, Finger& finger, Vec2 position) {
    finger.movedTo = position;
    goOn(id, finger);
    const Touch touch{id, position, {}};
    checkExit(id, finger, {});
    const bool isClick = finger.pressed && !finger.isDragging && taker<PressTarget>(hit(position)) == finger.pressed.get();
    const Finger ended = finger;
    finger = {};
    finger.position = position;
    finger.hasTurned = true;
    tell(ended.pressed, &PressTarget::released, touch);
    if (isClick) tell(ended.pressed, &PressTarget::clicked, touch);
    if (ended.isDragging) tell(ended.dragged, &DragTarget::dragEnded, touch);
}
}

bool Collider::has(Vec3 world) const {
    const Vec2 own = object().toWorld().inverse()({world.x, world.y});
    if (size != Vec2{}) return Area{size * -.5f, size}.has(own);
    const Graphic* graphic = object().get<Graphic>();
    return graphic && graphic->area().has(own);
}

namespace pointer {
std::optional<Vec2> pressBegan() { return began; }
bool isPressed() {
    return std::ranges::any_of(fingers, [](const auto& one) { return one.second.isDown; });
}
Object* pressedAt(Vec2 position) { return taker<PressTarget>(hit(position)); }
Collider* at(Vec3 world) {
    stage.look();
    return const_cast<Collider*>(stage.colliderAt({world.x, world.y}));
}
void down(int finger, Vec2 position) { arrived.push_back({finger, Kind::DOWN, position}); }
void move(int finger, Vec2 position) { arrived.push_back({finger, Kind::MOVE, position}); }
void up(int finger, Vec2 position) { arrived.push_back({finger, Kind::UP, position}); }
void type(std::string_view text) { typed += text; }

void update() {
    began.reset();
    const std::vector<Arrival> now = std::exchange(arrived, {});
    for (auto& [id, finger] : fingers) finger.hasTurned = finger.isWaiting = false;
    std::vector<Arrival> later;
    for (const Arrival& one : now) {
        Finger& finger = fingers[one.finger];
        finger.isWaiting |= one.kind != Kind::MOVE && finger.hasTurned;
        if (finger.isWaiting) {
            later.push_back(one);
        } else if (one.kind == Kind::MOVE) {
            finger.movedTo = one.position;
        } else if (one.kind == Kind::DOWN) {
            if (finger.isDown) goUp(one.finger, finger, finger.position); // its up got lost
            goDown(one.finger, finger, one.position);
        } else if (finger.isDown) {
            goUp(one.finger, finger, one.position);
        }
    }
    for (auto& [id, finger] : fingers) {
        const bool hasMoved = finger.movedTo.has_value();
        goOn(id, finger);
        if (finger.isDown && !hasMoved) checkExit(id, finger, {});
    }
    arrived.insert(arrived.begin(), later.begin(), later.end());

    if (InputField* field = InputField::edited(); field && !typed.empty()) field->type(std::exchange(typed, {}));
    typed.clear();
}

void reset() {
    arrived.clear();
    fingers.clear();
    began.reset();
    typed.clear();
}
}
