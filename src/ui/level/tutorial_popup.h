// The bubble with a tutorial's words. It stands over the board, away from the cells that are taught.
#pragma once

#include "engine/widgets.h"
#include "ui/popups/base_popup.h"

class TutorialPopup : public BasePopup {
public:
    static void describe(Description<TutorialPopup>& d);
    enum class Layout { TOP, MIDDLE, BOTTOM };

    Ref<Text> description;
    Ref<Rect> messageTranform;
    Ref<Graphic> background; // over the whole screen
    Ref<Object> tail;        // points at the board
    Ref<Object> sideTail;    // or at something in the right panel

    void setText(const std::string& text, Layout layout, bool raycast, std::function<void()> onClick, float gameFieldCenter);
    void pointAt(const Object& thing); // after setText: beside the bubble
    void OnClick() { clicked(); }

private:
    Event<void()> clicked;
};
