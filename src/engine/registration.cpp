/*
 * Describes the engine's component types and registers them under names. Each `describe` fills the
 * Description it is handed: `is` names the type it builds on, `needs` another component type,
 * `fields` takes members by pointer, and `field` a member together with a name. `registerEngine`
 * goes through the component types and gives each its text name. A new component therefore takes
 * both a description and a line there.
 */
#include "audio.h"
#include "drawing.h"
#include "templates.h"
#include "widgets.h"

// What these fields say holds for Sprite, Text, Line, Trail and Particles as well, which name
// Graphic as their base; a change here reaches all of them.
void Graphic::describe(Description<Graphic>& d) {
    d.fields<&Graphic::picture, &Graphic::colour, &Graphic::additive, &Graphic::soft, &Graphic::layer, &Graphic::order,
             &Graphic::catchesTouches>();
}
void Sprite::describe(Description<Sprite>& d) {
    d.is<Graphic>().fields<&Sprite::mode, &Sprite::size, &Sprite::filled, &Sprite::filledFrom>();
}
void Text::describe(Description<Text>& d) {
    d.is<Graphic>()
        .fields<&Text::text, &Text::markup, &Text::size, &Text::shrinks, &Text::wraps, &Text::font, &Text::side, &Text::height,
                &Text::under>();
}
void Line::describe(Description<Line>& d) {
    d.is<Graphic>().fields<&Line::from, &Line::to, &Line::startWidth, &Line::endWidth, &Line::endColour>();
}
void Trail::describe(Description<Trail>& d) {
    d.is<Graphic>().fields<&Trail::life, &Trail::startWidth, &Trail::endWidth, &Trail::endColour>();
}

// The pair is read as a Vec2, whose x becomes the first end and y the second. Nothing is sorted
// here: [2, 1] stays 2 and then 1.
void read(const DataPlace& from, Particles::Range& into) { // [1, 2], or one number for both ends
    const Vec2 ends = from.as<Vec2>();
    into = {ends.x, ends.y};
}

void Particles::describe(Description<Particles>& d) {
    using P = Particles;
    // The list is spread over several calls, which all add to the same description.
    d.is<Graphic>().fields<&P::burst, &P::rate, &P::lasts, &P::loops, &P::after, &P::pictures>();
    d.fields<&P::box, &P::radius, &P::towards, &P::spread, &P::speed, &P::life, &P::size>();
    d.fields<&P::gravity, &P::drag, &P::spin, &P::startAngle, &P::anyAngle, &P::facing, &P::stretch>();
    // `restart` is something to do and not a value, so it goes in as an operation.
    d.fields<&P::sizes, &P::colours, &P::follows>().operations<&P::restart>();
}

void SortingGroup::describe(Description<SortingGroup>& d) { d.fields<&SortingGroup::layer, &SortingGroup::order>(); }
void Fade::describe(Description<Fade>& d) { d.fields<&Fade::alpha, &Fade::catchesTouches>(); }
void ClipArea::describe(Description<ClipArea>& d) { d.fields<&ClipArea::shape>(); }
void Camera::describe(Description<Camera>& d) { d.fields<&Camera::size, &Camera::background>(); }

void Rect::describe(Description<Rect>& d) {
    d.fields<&Rect::anchorMin, &Rect::anchorMax, &Rect::pivot, &Rect::position, &Rect::sizeDelta, &Rect::insideSafeArea>();
}
void Canvas::describe(Description<Canvas>& d) { d.needs<Rect>().fields<&Canvas::layer, &Canvas::order>(); }
void Pressable::describe(Description<Pressable>& d) {
    // The name is given apart from the member, so renaming `pressBegan` leaves "press" as it is.
    // The same goes for "click", "change", "end" and "isOn" below.
    d.fields<&Pressable::usable, &Pressable::sinks>().field("press", &Pressable::pressBegan);
}
void Button::describe(Description<Button>& d) {
    // The base brings `usable`, `sinks` and "press" along, so they are not listed again.
    d.is<Pressable>().fields<&Button::offPicture>().field("click", &Button::clicked);
}
void Toggle::describe(Description<Toggle>& d) {
    // `on` and `off` are fields of their own beside the state, which is why that one is called
    // "isOn".
    d.is<Pressable>().fields<&Toggle::on, &Toggle::off>().field("change", &Toggle::changed).field("isOn", &Toggle::state);
}
void InputField::describe(Description<InputField>& d) {
    d.is<Pressable>().fields<&InputField::text, &InputField::hint, &InputField::limit, &InputField::digits, &InputField::done>();
    d.field("change", &InputField::changed).field("end", &InputField::ended);
}
void ScrollView::describe(Description<ScrollView>& d) {
    // Being a ClipArea it has `shape` too. It also needs a Rect, which ClipArea by itself doesn't
    // ask for.
    d.is<ClipArea>().needs<Rect>().fields<&ScrollView::across, &ScrollView::upright>().field("change", &ScrollView::changed);
}
void Grid::describe(Description<Grid>& d) {
    d.needs<Rect>().fields<&Grid::columns, &Grid::cellSize, &Grid::gap, &Grid::margin, &Grid::centred, &Grid::fits>();
}
void Collider::describe(Description<Collider>& d) { d.fields<&Collider::size>(); }
void AudioPlayer::describe(Description<AudioPlayer>& d) { d.fields<&AudioPlayer::volume, &AudioPlayer::muted>(); }

// The strings are separate from the type names, so renaming a class doesn't change them. Pressable
// is not in this list: it comes in as the base of Button, Toggle and InputField.
void registerEngine() {
    registerComponent<Graphic>("Graphic");
    registerComponent<Sprite>("Sprite");
    registerComponent<Text>("Text");
    registerComponent<Line>("Line");
    registerComponent<Trail>("Trail");
    registerComponent<Particles>("Particles");
    registerComponent<SortingGroup>("SortingGroup");
    registerComponent<Fade>("Fade");
    registerComponent<Camera>("Camera");
    registerComponent<Animator>("Animator");
    registerComponent<Rect>("Rect");
    registerComponent<Canvas>("Canvas");
    registerComponent<ClipArea>("ClipArea");
    registerComponent<Button>("Button");
    registerComponent<Toggle>("Toggle");
    registerComponent<InputField>("InputField");
    registerComponent<ScrollView>("ScrollView");
    registerComponent<Grid>("Grid");
    registerComponent<Collider>("Collider");
    registerComponent<AudioPlayer>("AudioPlayer");
}
