/*
 * Typed characters and key codes become edits of a UTF-8 text, shown with a blinking line as the
 * cursor. One shared reference names the field being edited, so starting in one ends the other.
 * type() cuts input into characters and act() applies them; update() then copies the text to the
 * shown Text and lets showCursor() scroll it and place the line. The cursor is a byte offset while
 * Text counts letters, so clicked() and showCursor() convert.
 */
#include "letters.h"
#include "services.h"
#include "widgets.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float HINT_ALPHA = .55f;
constexpr double CURSOR_BLINK = .5;                        // seconds
constexpr float CURSOR_HEIGHT = 1.6f, CURSOR_WIDTH = .08f; // of a capital letter's height, of its own

bool startsLetter(char byte) { return (byte & 0xc0) != 0x80; }

char32_t letterAt(std::string_view text, std::size_t place) {
    text.remove_prefix(place);
    return nextLetter(text);
}

// Whether a place is inside what is seen as one: flags are two letters, and other emoji may be joined of many.
bool isWithin(std::string_view text, std::size_t place) {
    if (place == 0 || place >= text.size()) return false;
    if (!startsLetter(text[place])) return true;
    std::size_t before = place - 1;
    while (before > 0 && !startsLetter(text[before])) --before;
    const char32_t last = letterAt(text, before), next = letterAt(text, place);
    const auto isHalfFlag = [](char32_t c) { return c >= 0x1f1e6 && c <= 0x1f1ff; };
    // Flags pair up from the first of a run, so this asks about the letter before. With four
    // halves at bytes 0, 4, 8 and 12, place 4 is inside the first flag, 8 is a border because 4
    // was inside, and 12 is inside the second.
    if (isHalfFlag(next)) return isHalfFlag(last) && !isWithin(text, before);
    constexpr char32_t JOINER = 0x200d, COLOURFUL = 0xfe0f, ON_A_KEY = 0x20e3, FIRST_SIGN = 0x2190;
    const bool isSkinTone = next >= 0x1f3fb && next <= 0x1f3ff, isRegion = next >= 0xe0020 && next <= 0xe007f;
    return next == JOINER || next == COLOURFUL || next == ON_A_KEY || isSkinTone || isRegion ||
           (last == JOINER && next >= FIRST_SIGN);
}

Ref<InputField>& editedField() {
    static Ref<InputField> field;
    return field;
}
}

InputField* InputField::edited() { return editedField().get(); }
bool InputField::isEditing() const { return edited() == this; }

void InputField::edit() {
    if (isEditing()) return;
    // The other field must end while the reference still names it: endEditing() does nothing for a
    // field that isn't edited.
    if (editedField()) editedField()->endEditing();
    editedField() = this;
    cursor = text.size();
    editingSince = engine().clock.realTime;
}

void InputField::endEditing() {
    if (!isEditing()) return;
    // Cleared before ended() is called, so code reached from there can call endEditing() again
    // without a second ended().
    editedField() = nullptr;
    ended(text);
}
void InputField::disabled() {
    Pressable::disabled();
    endEditing();
}

void InputField::created() {
    Text* shown = object().find<Text>();
    // Without a Text that has a Rect there is no line, and update() then skips showCursor(), which
    // relies on both.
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
    // Compared once for the whole input: many letters at once give one changed(), mere cursor
    // moves give none.
    if (text != before) changed(text);
    if (!isDone) return;
    endEditing();
    if (done) done->clicked({});
}

void InputField::act(std::string_view character) {
    // Goes back by bytes to the nearest border, so a joined emoji is crossed or erased as one; at
    // 0 it stays.
    const auto before = [&](std::size_t at) {
        while (at > 0 && isWithin(text, --at)) {}
        return at;
    };
    const auto after = [&](std::size_t at) {
        while (at < text.size() && isWithin(text, ++at)) {}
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
    // The limit counts encoded letters, not what is seen as one, so a flag uses up two. Zero means
    // no limit.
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
    // The bytes passed so far. A click between the halves of a leading flag gives 4, which the
    // loop moves on to 8.
    cursor = text.size() - rest.size();
    while (isWithin(text, cursor)) ++cursor;
}

void InputField::update(float) {
    Text* shown = object().find<Text>();
    if (!shown) return;
    const bool isHint = text.empty() && !isEditing();
    shown->text = isHint ? hint : text;
    shown->colour.a = isHint ? HINT_ALPHA : 1;
    if (!line) return;
    // Seen in the first half of each second: 1.2 s after editingSince it shows, at 1.7 s it
    // doesn't.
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
    // Asked for after scrolled is set, since the pen moves with it.
    const Vec2 pen = shown.penAt(before);
    Rect& rect = *line->get<Rect>();
    rect.sizeDelta = {wide, high};
    line->setLocalPosition({pen.x + wide / 2, pen.y + shown.capital() / 2});
}
