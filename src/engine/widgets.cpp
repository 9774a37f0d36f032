#include "widgets.h"

#include "pages.h"
#include "services.h"
#include "tween.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr Vec2 REFERENCE{2048, 1536}; // the screen on which a canvas unit is a pixel
constexpr float SUNK = .94f, SINK_TIME = .05f, SPRING_TIME = .18f;
constexpr float PALE = .55f;        // an unusable button without a picture of its own for it
constexpr float PULL = .4f;         // of a finger's way, once a list is pulled over its edge
constexpr float SPRING = 12;        // how fast it comes back, a second
constexpr float GLIDE_KEPT = .135f; // of a list's speed after a second
constexpr float GLIDE_END = 8;      // canvas units a second
constexpr double CARET_BLINK = .5;

template <class T> const T* partOf(const Object* object, Component::Part part) {
    if (object)
        for (const auto& component : object->components())
            if (component->parts & part) return static_cast<const T*>(component.get());
    return nullptr;
}
const Canvas* canvasOf(const Object* object) { return partOf<Canvas>(object, Component::CANVAS); }
Ref<InputField>& editedField() {
    static Ref<InputField> field;
    return field;
}
}

float Canvas::scale() {
    const Vec2 screen = engine().device.screen;
    return std::sqrt(screen.x / REFERENCE.x) * std::sqrt(screen.y / REFERENCE.y);
}
float Canvas::unit() {
    const Camera* camera = Camera::main();
    return scale() * 2 * (camera ? camera->size : 5) / engine().device.screen.y;
}
Vec2 Canvas::size() { return engine().device.screen * (1 / scale()); }
Area Canvas::safe() {
    const Device& device = engine().device;
    if (device.safeSize == Vec2{}) return {size() * -.5f, size()};
    return {(device.safeFrom - device.screen * .5f) * (1 / scale()), device.safeSize * (1 / scale())};
}
bool Canvas::isRoot() const {
    for (const Object* above = object().parent(); above; above = above->parent())
        if (canvasOf(above)) return false;
    return true;
}

const Rect* Rect::of(const Object* object) { return partOf<Rect>(object, Component::RECT); }
Canvas* Rect::canvas() const {
    for (const Object* at = &object(); at; at = at->parent())
        if (const Canvas* canvas = canvasOf(at)) return const_cast<Canvas*>(canvas);
    return nullptr;
}

Rect::Frame Rect::frame() const {
    const Object* parent = object().parent();
    const Rect* outer = Rect::of(parent);
    if (!outer) return {};
    Area area = outer->area();
    if (const Grid* grid = partOf<Grid>(parent, Component::GRID)) {
        const Area cell = grid->cell(object());
        return {{{area.from.x + cell.from.x, area.from.y + area.size.y + cell.from.y}, cell.size}, true};
    }
    if (insideSafeArea) {
        const Object* root = parent;
        while (root->parent() && !(canvasOf(root) && canvasOf(root)->isRoot())) root = root->parent();
        const Affine back = parent->toWorld().inverse() * root->toWorld();
        const Area safe = Canvas::safe();
        const Vec2 low = back(safe.from), high = back(safe.from + safe.size), end = area.from + area.size;
        area.from = {std::max(area.from.x, low.x), std::max(area.from.y, low.y)};
        area.size = Vec2{std::min(end.x, high.x), std::min(end.y, high.y)} - area.from;
    }
    return {area, false};
}

Vec2 Rect::size() const {
    if (const Canvas* own = canvasOf(&object()); own && own->isRoot()) return Canvas::size();
    const Frame frame = this->frame();
    if (frame.isPlaced) return frame.area.size;
    Vec2 size = frame.area.size * (anchorMax - anchorMin) + sizeDelta;
    if (const Grid* grid = partOf<Grid>(&object(), Component::GRID); grid && grid->fits) {
        const Vec2 needed = grid->needed();
        (grid->columns > 0 ? size.y : size.x) = grid->columns > 0 ? needed.y : needed.x;
    }
    return size;
}
Area Rect::area() const {
    const Vec2 all = size(); // asks its parent, which asks its own
    return {pivot * all * -1, all};
}

Vec3 Rect::place() const {
    const Object* parent = object().parent();
    if (const Canvas* own = canvasOf(&object()); own && own->isRoot()) {
        const Camera* camera = Camera::main();
        const Vec3 eye = camera ? camera->object().position() : Vec3{};
        const Vec2 at = parent ? parent->toWorld().inverse()({eye.x, eye.y}) : Vec2{eye.x, eye.y};
        return {at.x, at.y, z};
    }
    const Frame frame = this->frame();
    if (frame.isPlaced) {
        const Vec2 at = frame.area.from + frame.area.size * pivot;
        return {at.x, at.y, z};
    }
    const Vec2 at = frame.area.from + frame.area.size * (anchorMin + (anchorMax - anchorMin) * pivot) + position;
    return {at.x, at.y, z};
}
void Rect::setPlace(Vec3 local) {
    const Vec3 now = place();
    position = position + Vec2{local.x - now.x, local.y - now.y};
    z = local.z;
}
float Rect::unit() const {
    const Canvas* own = canvasOf(&object());
    if (!own || !own->isRoot()) return 1;
    const Object* parent = object().parent();
    if (!parent) return Canvas::unit();
    const Affine outer = parent->toWorld();
    return Canvas::unit() / std::hypot(outer.xx, outer.xy);
}

Vec2 Grid::needed() const {
    int count = 0;
    for (const Object* child : object().children()) count += child->isActiveItself();
    const int across = columns > 0 ? columns : count, rows = columns > 0 ? (count + columns - 1) / columns : 1;
    const Vec2 cells{static_cast<float>(across), static_cast<float>(rows)};
    return cells * cellSize + Vec2{std::max(0.f, cells.x - 1), std::max(0.f, cells.y - 1)} * gap + margin * 2;
}
Area Grid::cell(const Object& child) const {
    int place = 0, count = 0;
    for (const Object* one : object().children()) {
        if (one == &child) place = count;
        count += one->isActiveItself();
    }
    const int across = columns > 0 ? columns : std::max(count, 1), column = place % across, row = place / across;
    float left = margin.x;
    if (centred) {
        const int inRow = std::min(across, count - row * across);
        const float taken = static_cast<float>(inRow) * (cellSize.x + gap.x) - gap.x;
        left = (Rect::of(&object())->size().x - taken) / 2;
    }
    const Vec2 step = cellSize + gap;
    return {{left + static_cast<float>(column) * step.x, -margin.y - cellSize.y - static_cast<float>(row) * step.y}, cellSize};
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
void Pressable::pressed(Touch) { sink(true); }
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
            sprite->colour = {onColour.r * PALE, onColour.g * PALE, onColour.b * PALE, onColour.a};
    } else {
        sprite->picture = onPicture;
        sprite->colour = onColour;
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

InputField* InputField::edited() { return editedField().get(); }
bool InputField::isEditing() const { return edited() == this; }
void InputField::edit() {
    if (isEditing()) return;
    if (editedField()) editedField()->endEditing();
    editedField() = this;
    editingSince = engine().clock.realTime;
}
void InputField::endEditing() {
    if (!isEditing()) return;
    editedField() = nullptr;
    ended(text);
}
void InputField::disabled() {
    Pressable::disabled();
    endEditing();
}
void InputField::type(std::string_view typed) {
    const std::string before = text;
    const auto startsLetter = [](char c) { return (c & 0xc0) != 0x80; };
    bool isDone = false;
    for (const char c : typed) {
        if (c == '\n') {
            isDone = true;
        } else if (c == '\b') {
            while (!text.empty() && !startsLetter(text.back())) text.pop_back();
            if (!text.empty()) text.pop_back();
        } else if (!startsLetter(c) || limit == 0 || std::ranges::count_if(text, startsLetter) < limit) {
            text += c;
        }
    }
    if (text != before) changed(text);
    if (isDone) endEditing();
}
void InputField::update(float) {
    Text* shown = object().find<Text>();
    if (!shown) return;
    const bool hasCaret = isEditing() && std::fmod(engine().clock.realTime - editingSince, 2 * CARET_BLINK) < CARET_BLINK;
    const char* const caret = hasCaret ? "|" : "<color=#00000000>|</color>"; // its room stays while it blinks
    shown->markup = isEditing();
    shown->text = isEditing() ? Text::plain(text) + caret : text.empty() ? hint : text;
}

void ClipArea::created() {
    if (shape && shape->baked && shape->baked->outline.empty())
        engine().log.error("Nothing can be cut to " + shape->name + ": art/pictures.txt gives it no outline");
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
    if (seconds > 0) {
        if (isHeld) {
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
