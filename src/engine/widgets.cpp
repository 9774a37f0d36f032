#include "widgets.h"

#include "services.h"
#include "tween.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {
constexpr float SINK_TIME = .05f, SPRING_TIME = .18f;
constexpr float PALE = .55f;        // an unusable button without a picture of its own for it
constexpr float PULL = .4f;         // of a finger's way, once a list is pulled over its edge
constexpr float SPRING = 12;        // how fast it comes back, a second
constexpr float GLIDE_KEPT = .135f; // of a list's speed after a second
constexpr float GLIDE_END = 8;      // canvas units a second
}

void Pressable::sink(bool down) {
    if (!sinks || !usable || down == rest.has_value()) return;
    if (down) {
        object().completeTweens(); // it may still be growing, or springing back
        rest = object().localScale();
        scaleTo(object(), *rest * SUNK, SINK_TIME);
    } else {
        scaleTo(object(), *rest, SPRING_TIME).ease(Easing::OUT_BACK);
        rest.reset();
    }
}

void Pressable::pressed(Touch) {
    sink(true);
    pressBegan();
}
void Pressable::released(Touch) { sink(false); }
void Pressable::exited(Touch) { sink(false); }
void Pressable::clicked(Touch) {
    if (!usable) return;
    anyClicked(*this);
    click();
}

void Pressable::disabled() {
    if (!rest) return;
    object().stopTweens();
    object().setLocalScale(*rest);
    rest.reset();
}

void Button::update(float) {
    if (usable == looksUsable) return;
    looksUsable = usable;
    Sprite* sprite = object().find<Sprite>();
    if (!sprite) return;
    if (!usable) {
        onPicture = sprite->picture;
        onColour = sprite->colour;
        if (offPicture)
            sprite->picture = offPicture;
        else
            sprite->colour = onColour * Colour{PALE, PALE, PALE};
    } else {
        sprite->picture = onPicture;
        sprite->colour = {onColour.r, onColour.g, onColour.b, sprite->colour.a}; // it may have faded in or out meanwhile
    }
}

void Toggle::setOn(bool on) {
    state = on;
    if (this->on) this->on->setActive(state);
    if (off) off->setActive(!state);
}
void Toggle::click() {
    setOn(!state);
    changed(state);
}

Rect* ScrollView::content() const {
    for (const Object* child : object().children())
        if (const Rect* rect = Rect::of(child)) return const_cast<Rect*>(rect);
    return nullptr;
}

ScrollView::Span ScrollView::span() const {
    const Rect *inner = content(), *view = Rect::of(&object());
    if (!inner || !view) return {};
    const Vec3 at = inner->place();
    const Area area = inner->area(), seen = view->area();
    const Vec2 hidden = area.size - seen.size;
    // What is shorter than the view stays at its upper left.
    return {seen.from - area.from - Vec2{at.x, at.y}, {0, std::min(0.f, hidden.y)}, {std::max(0.f, hidden.x), hidden.y}};
}

Vec2 ScrollView::beyond() const {
    const Span now = span();
    const auto over = [](float at, float low, float high) { return at < low ? at - low : std::max(0.f, at - high); };
    return {over(now.at.x, now.low.x, now.high.x), over(now.at.y, now.low.y, now.high.y)};
}
Vec2 ScrollView::place() const {
    const Span now = span();
    return {now.high.x > 0 ? now.at.x / now.high.x : 0, now.high.y > 0 ? now.at.y / now.high.y : 1};
}
void ScrollView::setPlace(Vec2 share) {
    const Span now = span();
    speed = {};
    move(now.at - Vec2{std::max(0.f, now.high.x) * share.x, now.high.y > 0 ? now.high.y * share.y : now.high.y});
}
void ScrollView::move(Vec2 by) {
    if (Rect* inner = content()) inner->position = inner->position + by;
}
bool ScrollView::drags(Vec2 way) const { return std::abs(way.x) > std::abs(way.y) ? across : upright; }
void ScrollView::dragBegan(Touch) {
    isHeld = true;
    speed = {};
}

void ScrollView::dragged(Touch touch) {
    Vec2 by = touch.moved * (1 / Canvas::scale());
    by = {across ? by.x : 0, upright ? by.y : 0};
    pulled = pulled + by;
    const Vec2 over = beyond();
    if (over.x * by.x < 0) by.x *= PULL;
    if (over.y * by.y < 0) by.y *= PULL;
    move(by);
}

void ScrollView::dragEnded(Touch) { isHeld = false; }

void ScrollView::update(float seconds) {
    // A list that has become shorter doesn't fly in from afar.
    const Vec2 room = std::exchange(hidden, span().high);
    if (!isHeld && (hidden.x < room.x || hidden.y < room.y)) move(beyond());
    if (seconds > 0) {
        if (isHeld || pulled != Vec2{}) {                   // also in the frame in which it was let go: it moves once
            speed = (speed + pulled * (1 / seconds)) * .5f; // steadier than the last frame alone
            pulled = {};
        } else {
            const Vec2 over = beyond();
            const float back = 1 - std::exp(-SPRING * seconds), kept = std::pow(GLIDE_KEPT, seconds);
            speed = {over.x != 0 ? 0 : speed.x * kept, over.y != 0 ? 0 : speed.y * kept};
            if (std::hypot(speed.x, speed.y) < GLIDE_END) speed = {};
            if (over != Vec2{} || speed != Vec2{}) move(over * back + speed * seconds);
        }
    }
    const Vec2 now = place();
    if (now == told) return;
    told = now;
    changed(now);
}
