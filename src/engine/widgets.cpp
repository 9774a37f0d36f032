#include "widgets.h"

#include "letters.h"
#include "pages.h"
#include "services.h"
#include "tween.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {
constexpr Vec2 REFERENCE{2048, 1536}; // the screen on which a canvas unit is a pixel
constexpr float SUNK = .94f, SINK_TIME = .05f, SPRING_TIME = .18f;
constexpr float PALE = .55f;                               // an unusable button without a picture of its own for it
constexpr float PULL = .4f;                                // of a finger's way, once a list is pulled over its edge
constexpr float SPRING = 12;                               // how fast it comes back, a second
constexpr float GLIDE_KEPT = .135f;                        // of a list's speed after a second
constexpr float GLIDE_END = 8;                             // canvas units a second
constexpr double CURSOR_BLINK = .5;                        // seconds
constexpr float CURSOR_HEIGHT = 1.6f, CURSOR_WIDTH = .08f; // of a capital letter's height, of its own

template <class T> const T* partOf(const Object* object, Component::Part part) {
    if (object && object->hasParts(part))
        for (const auto& component : object->components())
            if (component->parts & part) return static_cast<const T*>(component.get());
    return nullptr;
}

const Canvas* canvasOf(const Object* object) { return partOf<Canvas>(object, Component::CANVAS); }
bool startsLetter(char byte) { return (byte & 0xc0) != 0x80; }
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
        const Vec2 half = Canvas::size() * .5f, end = area.from + area.size;
        const Vec2 low = back(safe.from), high = back(safe.from + safe.size), lowEdge = back(half * -1), highEdge = back(half);
        // No more than the cut-outs take: what slides in from beyond the edge brings its content along.
        const auto lost = [](float covered, float cutOut) { return std::clamp(covered, 0.f, std::max(cutOut, 0.f)); };
        area.from = area.from + Vec2{lost(low.x - area.from.x, low.x - lowEdge.x), lost(low.y - area.from.y, low.y - lowEdge.y)};
        area.size = end - Vec2{lost(end.x - high.x, highEdge.x - high.x), lost(end.y - high.y, highEdge.y - high.y)} - area.from;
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

namespace {
int standstills = 0;
std::uint64_t standstillsSoFar = 0;
}
Standstill::Standstill() {
    if (standstills++ == 0) ++standstillsSoFar;
}
Standstill::~Standstill() { --standstills; }
std::uint64_t Standstill::moment() { return standstills ? standstillsSoFar : 0; }

const Grid::Plan& Grid::plan() const {
    const std::uint64_t moment = Standstill::moment();
    if (moment && made.moment == moment) return made;
    made.moment = moment;
    made.last = 0;
    made.cells.clear();

    int count = 0;
    for (const Object* child : object().children()) count += child->isActiveItself();
    const int across = columns > 0 ? columns : std::max(count, 1);
    const auto height = [&](const Object& child) { // of its own
        const Rect* rect = cellSize.y > 0 ? nullptr : Rect::of(&child);
        const Grid* inner = rect ? partOf<Grid>(&child, Component::GRID) : nullptr;
        return inner && inner->fits ? inner->needed().y : rect ? rect->sizeDelta.y : cellSize.y;
    };
    int place = 0;
    float top = margin.y, high = 0, bottom = margin.y;
    std::size_t rowBegin = 0;
    const auto endRow = [&] {
        for (; rowBegin < made.cells.size(); ++rowBegin) {
            Area& area = made.cells[rowBegin].area;
            area.size.y = std::max(high, area.size.y);
            area.from.y = -top - area.size.y;
        }
    };
    for (const Object* child : object().children()) {
        if (place > 0 && place % across == 0 && made.cells.back().child->isActiveItself()) {
            endRow();
            top += high + gap.y;
            high = 0;
        }
        const int column = place % across, inRow = std::min(across, count - (place - column));
        const float own = height(*child), step = cellSize.x + gap.x;
        made.cells.push_back({child,
                              {{margin.x + static_cast<float>(column) * step, 0}, {cellSize.x, own}},
                              static_cast<float>(inRow) * step - gap.x});
        if (!child->isActiveItself()) continue;
        high = std::max(high, own);
        bottom = top + high;
        ++place;
    }
    endRow();
    const float columnsTaken = static_cast<float>(columns > 0 ? columns : count);
    made.needed = {columnsTaken * cellSize.x + std::max(0.f, columnsTaken - 1) * gap.x + 2 * margin.x, bottom + margin.y};
    return made;
}

Vec2 Grid::needed() const { return plan().needed; }

Area Grid::cell(const Object& child) const {
    const Plan& all = plan();
    const std::size_t count = all.cells.size();
    std::size_t at = made.last;
    for (std::size_t tries = 0; tries < count && all.cells[at].child != &child; ++tries) at = (at + 1) % count;
    made.last = at;
    Area area = all.cells[at].area;
    if (centred) area.from.x += (Rect::of(&object())->size().x - all.cells[at].rowWidth) / 2 - margin.x;
    return area;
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
    cursor = text.size();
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

void InputField::created() {
    Text* shown = object().find<Text>();
    if (!shown || !Rect::of(&shown->object())) return;
    if (!shown->wraps && !shown->object().get<ClipArea>()) shown->object().add<ClipArea>();
    line = &Object::create("Cursor", &shown->object());
    line->add<Rect>();
    Sprite& sprite = line->add<Sprite>();
    sprite.colour = shown->colour;
    sprite.layer = shown->layer;
    sprite.order = shown->order;
    line->setActive(false);
}

void InputField::type(std::string_view typed) {
    const std::string before = text;
    bool isDone = false;
    editingSince = engine().clock.realTime; // the cursor is seen while it moves
    while (!typed.empty()) {
        const std::string_view rest = typed;
        nextLetter(typed);
        isDone |= rest[0] == keys::DONE;
        act(rest.substr(0, rest.size() - typed.size()));
    }
    if (text != before) changed(text);
    if (isDone) endEditing();
}

void InputField::act(std::string_view character) {
    const auto before = [&](std::size_t at) {
        while (at > 0 && !startsLetter(text[--at])) {}
        return at;
    };
    const auto after = [&](std::size_t at) {
        while (at < text.size() && !startsLetter(text[++at])) {}
        return at;
    };
    cursor = std::min(cursor, text.size()); // code may have set another text
    switch (character[0]) {
    case keys::LEFT: cursor = before(cursor); return;
    case keys::RIGHT: cursor = after(cursor); return;
    case keys::FIRST: cursor = 0; return;
    case keys::LAST: cursor = text.size(); return;
    case keys::DELETE: text.erase(cursor, after(cursor) - cursor); return;
    case keys::BACK: {
        const std::size_t from = before(cursor);
        text.erase(from, cursor - from);
        cursor = from;
        return;
    }
    default: break;
    }
    const bool isKey = static_cast<unsigned char>(character[0]) < ' ', isDigit = character[0] >= '0' && character[0] <= '9';
    if (isKey || (digits && !isDigit) || (limit > 0 && std::ranges::count_if(text, startsLetter) >= limit)) return;
    text.insert(cursor, character);
    cursor += character.size();
}

void InputField::clicked(Touch touch) {
    Pressable::clicked(touch);
    const Text* shown = object().find<Text>();
    const Camera* camera = Camera::main();
    if (!isEditing() || !shown || !camera) return;
    const Vec3 world = camera->toWorld(touch.position);
    std::size_t letters = shown->text == text ? shown->letterAt(shown->object().toWorld().inverse()({world.x, world.y}).x) : 0;
    std::string_view rest = text;
    for (; letters > 0 && !rest.empty(); --letters) nextLetter(rest);
    cursor = text.size() - rest.size();
}

void InputField::update(float) {
    Text* shown = object().find<Text>();
    if (!shown) return;
    const bool isHint = text.empty() && !isEditing();
    shown->text = isHint ? hint : text;
    shown->colour.a = isHint ? PALE : 1;
    if (!line) return;
    line->setActive(isEditing() && std::fmod(engine().clock.realTime - editingSince, 2 * CURSOR_BLINK) < CURSOR_BLINK);
    showCursor(*shown);
}

void InputField::showCursor(Text& shown) {
    const Area room = Rect::of(&shown.object())->area();
    const auto count = [](std::string_view part) { return static_cast<std::size_t>(std::ranges::count_if(part, startsLetter)); };
    const std::size_t letters = count(shown.text), before = count(std::string_view(text).substr(0, cursor));
    const float high = shown.capital() * CURSOR_HEIGHT, wide = high * CURSOR_WIDTH;
    if (!shown.wraps) {
        // A long text shows its beginning, and while it is edited what is around the cursor.
        const auto place = [&](std::size_t letter) { return shown.penAt(letter).x + shown.scrolled - room.from.x; };
        const float first = std::min(place(0), place(letters)), last = std::max(place(0), place(letters)) + wide;
        const float at = place(before), most = std::max(0.f, last - room.size.x), least = std::min(first, most);
        const float wanted =
            isEditing() ? std::clamp(shown.scrolled, at + wide - room.size.x, std::max(at, at + wide - room.size.x)) : least;
        shown.scrolled = last - first > room.size.x ? std::clamp(wanted, least, most) : isEditing() ? most : 0;
    }
    const Vec2 pen = shown.penAt(before);
    Rect& rect = *line->get<Rect>();
    rect.sizeDelta = {wide, high};
    line->setLocalPosition({pen.x + wide / 2, pen.y + shown.capital() / 2});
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
