// What the player touches: buttons, switches, fields and lists.
#pragma once

#include "layout.h"
#include "pointer.h"

class Pressable : public Component, public PressTarget { // sinks under the finger
public:
    static void describe(Description<Pressable>& d);
    static inline Event<void(Pressable&)> anyClicked; // told before the one concerned answers
    Event<void()> pressBegan;                         // before it is known whether a click comes of it
    bool usable = true;
    bool sinks = true;
    static constexpr float SUNK = .94f; // of its size
    bool isSunk() const { return rest.has_value(); }
    void pressed(Touch touch) override;
    void released(Touch touch) override;
    void exited(Touch touch) override;
    void clicked(Touch touch) override;
protected:
    virtual void click() = 0;
    void disabled() override;
private:
    void sink(bool down);
    std::optional<Vec3> rest; // the object's scale before it sank
};

class Button : public Pressable {
public:
    static void describe(Description<Button>& d);
    Event<void()> clicked;
    const Picture* offPicture = nullptr; // shown while it is not usable; without one it is drawn paler
    void update(float) override;
protected:
    void click() override { clicked(); }
private:
    bool looksUsable = true;
    const Picture* onPicture = nullptr;
    Colour onColour;
};

class Toggle : public Pressable { // tells of touches, not of being set by code
public:
    static void describe(Description<Toggle>& d);
    Ref<Object> on, off; // shown while it is on, or off
    Event<void(bool)> changed;
    bool isOn() const { return state; }
    void setOn(bool on);
protected:
    void created() override { setOn(state); }
    void click() override;
private:
    bool state = false;
};

class InputField : public Pressable { // shows its text in the first Text below it, which scrolls if it doesn't wrap or shrink
public:
    static void describe(Description<InputField>& d);
    std::string text;
    std::string hint;    // shown while it is empty
    int limit = 0;       // characters; 0: any number
    bool digits = false; // takes no others
    Ref<Pressable> done; // pressed by Return
    Event<void(std::string)> changed, ended;
    static InputField* edited(); // the one that is being typed into
    bool isEditing() const;
    void edit();
    void endEditing();
    void type(std::string_view typed); // characters and keys (pointer.h)
    void clicked(Touch touch) override;
protected:
    void created() override;
    void click() override { edit(); }
    void update(float) override;
    void disabled() override;
private:
    void act(std::string_view character);
    void showCursor(Text& shown);
    std::size_t cursor = 0; // bytes of the text before it
    double editingSince = 0;
    Ref<Object> line; // the cursor, as it is seen
};

class ScrollView : public ClipArea, public DragTarget { // moves its first child
public:
    static void describe(Description<ScrollView>& d);
    bool across = false, upright = true;
    // 0,0 shows the lower left end of the content, 1,1 the upper right; beyond that while it is pulled over the edge.
    Vec2 place() const;
    void setPlace(Vec2 share);
    Event<void(Vec2)> changed;
    bool drags(Vec2 way) const override;
    void touched() override { speed = {}; }
    void dragBegan(Touch touch) override;
    void dragged(Touch touch) override;
    void dragEnded(Touch touch) override;
protected:
    void update(float seconds) override;
private:
    Rect* content() const;
    struct Span { // from the content's lower left corner to the view's, and its limits
        Vec2 at, low, high;
    };
    Span span() const;
    Vec2 beyond() const; // how far it is pulled over an edge
    void move(Vec2 by);
    bool isHeld = false;
    Vec2 speed, pulled, told;
    Vec2 hidden; // how far it could be moved in the last frame
};
