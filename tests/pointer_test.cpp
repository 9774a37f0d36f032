// Touches as fingers make them. In the scripts a line of frames is parted by "|"; "d", "m" and "u" put the finger down, move and
// lift it, at one of the places below.
#include "engine/engine.h"
#include "engine/headless.h"

#include <gtest/gtest.h>

#include <map>
#include <sstream>

namespace {
const std::map<char, Vec2> PLACES{// pixels on the screen of 1366 x 1024, whose middle is the world's
                                  {'a', {683, 512}},
                                  {'b', {693, 512}},
                                  {'c', {713, 512}},
                                  {'o', {1100, 512}}};

std::string told;
void tell(const Component& who, std::string_view what) {
    told += (told.empty() || told.back() == '|' ? "" : " ") + who.object().name() + ":" + std::string(what);
}
struct Pressed : Component, PressTarget {
    void pressed(Touch) override { tell(*this, "down"); }
    void released(Touch) override { tell(*this, "up"); }
    void exited(Touch) override { tell(*this, "exit"); }
    void clicked(Touch) override { tell(*this, "click"); }
};
struct Dragged : Component, DragTarget {
    void dragBegan(Touch) override { tell(*this, "begin"); }
    void dragged(Touch touch) override { tell(*this, "drag" + std::to_string(static_cast<int>(touch.moved.x))); }
    void dragEnded(Touch) override { tell(*this, "end"); }
};

class Pointer : public testing::Test {
protected:
    Pointer() {
        told.clear();
        Object::create("Main Camera").add<Camera>();
    }
    Object& cell() { // as on the board: one unit wide, in the middle
        Object& cell = Object::create("cell");
        cell.add<Collider>().size = {1, 1};
        cell.add<Pressed>();
        return cell;
    }
    Object& panel(const char* name, Object* parent = nullptr) { // a picture above the board, catching touches
        if (!parent) {
            parent = &Object::create("UI");
            parent->add<Rect>();
            parent->add<Canvas>();
        }
        Object& panel = Object::create(name, parent);
        panel.add<Rect>().sizeDelta = {100, 100};
        panel.add<Sprite>().catchesTouches = true;
        return panel;
    }
    std::string play(const std::string& script, int finger = 0) {
        told.clear();
        std::istringstream frames(script + ' '); // the last frame may be empty too
        for (std::string frame; std::getline(frames, frame, '|');) {
            std::istringstream events(frame);
            for (std::string event; events >> event;) {
                const Vec2 place = PLACES.at(event[1]);
                (event[0] == 'd' ? pointer::down : event[0] == 'm' ? pointer::move : pointer::up)(finger, place);
            }
            app.step(1 / 30.f);
            told += '|';
        }
        return told;
    }
    HeadlessApp app;
};
}

TEST_F(Pointer, SmallWidgetsArePressedBesideTheirPicture) {
    cell();
    Object& list = panel("list");
    list.get<Rect>()->sizeDelta = {600, 600};
    list.add<Pressed>();
    const auto button = [&](const char* name, Vec2 place, Vec2 size) {
        Object& made = panel(name, &list);
        made.get<Rect>()->position = place, made.get<Rect>()->sizeDelta = size;
        made.add<Button>();
    };
    button("small", {0, 0}, {40, 40});
    button("near", {80, 0}, {40, 40});
    button("large", {0, 200}, {300, 150});
    const std::pair<Vec2, std::string_view> CASES[] = {
        {{0, 0}, "small"}, {{-60, -60}, "small"}, {{-75, 0}, "list"},  {{38, 0}, "small"}, {{42, 0}, "near"},
        {{62, 0}, "near"}, {{140, 60}, "near"},   {{0, 126}, "large"}, {{0, 120}, "list"}, {{160, 200}, "list"},
    };
    for (const auto& [place, pressed] : CASES)
        EXPECT_EQ(pointer::pressedAt(place * Canvas::scale() + app.device.screen * .5f)->name(), pressed)
            << place.x << ' ' << place.y;
}

TEST_F(Pointer, AButtonThatSinksStaysUnderItsFinger) {
    Object& made = panel("button");
    made.get<Rect>()->sizeDelta = {400, 200};
    int clicks = 0;
    made.add<Button>().clicked.add([&] { ++clicks; });
    const Vec2 rim = Vec2{196, 0} * Canvas::scale() + app.device.screen * .5f;
    for (int frames = 1; frames <= 8; ++frames) { // for which it is held
        pointer::down(0, rim);
        app.run(static_cast<float>(frames) / 30);
        pointer::up(0, rim);
        app.run(1);
        EXPECT_EQ(clicks, frames);
    }
}

TEST_F(Pointer, PressesOfOneFinger) {
    cell();
    const std::pair<const char*, const char*> cases[] = {
        {"da|ua", "cell:down|cell:up cell:click|"},
        {"da ua|", "cell:down|cell:up cell:click|"},                                    // never both in one frame
        {"da|ua da|ua|", "cell:down|cell:up cell:click|cell:down|cell:up cell:click|"}, // nor up and down
        {"da|mb|ub", "cell:down||cell:up cell:click|"},
        {"da|mo|ma|mo|uo", "cell:down|cell:exit||cell:exit|cell:up|"}, // the up comes wherever the finger is
        {"da|mo|ma|ua", "cell:down|cell:exit||cell:up cell:click|"},
        {"do|ma|ua", "|||"}, // it went down elsewhere
        {"ma|mo", "||"},
        {"da|da|ua", "cell:down|cell:up cell:click cell:down|cell:up cell:click|"}, // an up got lost
    };
    for (const auto& [script, expected] : cases) EXPECT_EQ(play(script), expected) << script;
}

TEST_F(Pointer, FingersDontMeddle) {
    cell();
    pointer::down(1, PLACES.at('a'));
    app.step(.1f);
    pointer::down(2, PLACES.at('o'));
    app.step(.1f);
    EXPECT_EQ(pointer::pressBegan(), PLACES.at('o'));
    pointer::up(2, PLACES.at('o'));
    app.step(.1f);
    EXPECT_EQ(pointer::pressBegan(), std::nullopt);
    EXPECT_EQ(told, "cell:down");
    pointer::up(1, PLACES.at('a'));
    app.step(.1f);
    EXPECT_EQ(told, "cell:down cell:up cell:click");
}

TEST_F(Pointer, TheTopmostCatchingGraphicTakesTheTouch) {
    cell();
    Object& outer = panel("outer");
    Object& inner = panel("inner", &outer);
    EXPECT_EQ(play("da|ua"), "||"); // swallowed: nobody there takes it
    outer.add<Pressed>();
    EXPECT_EQ(play("da|ua"), "outer:down|outer:up outer:click|"); // the nearest above the picture that was hit
    inner.add<Pressed>();
    EXPECT_EQ(play("da|ua"), "inner:down|inner:up inner:click|");
    inner.get<Sprite>()->catchesTouches = false;
    EXPECT_EQ(play("da|ua"), "outer:down|outer:up outer:click|");
    outer.add<Fade>().catchesTouches = false; // all of it lets touches through
    EXPECT_EQ(play("da|ua"), "cell:down|cell:up cell:click|");
}

TEST_F(Pointer, WhatHasNoSizeTakesNoTouch) {
    Object& below = cell();
    Object& button = panel("button");
    button.add<Pressed>();
    button.setLocalScale({0, 0, 1}); // about to pop up
    EXPECT_EQ(play("do|uo"), "||");
    EXPECT_EQ(play("da|ua"), "cell:down|cell:up cell:click|");
    below.setLocalScale({0, 0, 1});
    EXPECT_EQ(play("da|ua"), "||");
    button.setLocalScale({1, 1, 1});
    EXPECT_EQ(play("da|ua"), "button:down|button:up button:click|");
}

TEST_F(Pointer, AListScrollsUnderAFingerOnItsButton) {
    Object& list = panel("list");
    list.add<Dragged>();
    panel("button", &list).add<Pressed>();
    EXPECT_EQ(play("da|mb|ub"), "button:down||button:up button:click|"); // less than 20 canvas units
    EXPECT_EQ(play("da|mb mc|mb|ub"), "button:down|list:begin list:drag30|list:drag-20|button:up list:end|"); // no click
}

TEST_F(Pointer, WhatOpensUnderARestingFingerIsAnExit) {
    cell();
    EXPECT_EQ(play("da|"), "cell:down||");
    Object& popup = panel("popup");
    EXPECT_EQ(play("|"), "cell:exit||");
    popup.destroyNow();
    EXPECT_EQ(play("|ua"), "|cell:up cell:click|");
}

TEST_F(Pointer, APressEndsSilentlyWithItsObject) {
    Object& pressed = cell();
    play("da");
    pressed.setActive(false);
    EXPECT_EQ(play("|ua"), "||");
    pressed.setActive(true);
    play("da");
    pressed.destroy();
    EXPECT_EQ(play("|ua"), "||");
}

TEST_F(Pointer, CollidersAreFoundAtWorldPoints) {
    Object& found = cell();
    found.setLocalScale({2, 2, 1});
    EXPECT_EQ(pointer::at({.9f, -.9f, 30}), found.get<Collider>());
    EXPECT_EQ(pointer::at({1.1f, 0, 0}), nullptr);
    found.setActive(false);
    EXPECT_EQ(pointer::at({}), nullptr);
}
