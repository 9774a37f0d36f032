// The bubble with a tutorial's words. It stands over the board, away from the cells that are taught.
#pragma once

#include "core/sound_manager.h"
#include "engine/widgets.h"
#include "ui/popups/base_popup.h"

#include <span>

class TutorialPopup : public BasePopup {
public:
    static void describe(Description<TutorialPopup>& d);
    enum class Layout { TOP, MIDDLE, BOTTOM };

    Ref<Text> description;
    Ref<Rect> messageTranform;
    Ref<Graphic> background; // over the whole screen
    Ref<Object> tail;        // points at the board
    Ref<Object> sideTail;    // or at something in the right panel
    Ref<Object> tappingHand; // when a tap anywhere leads on

    void setText(const std::string& text, Layout layout, bool raycast, std::function<void()> onClick, float gameFieldCenter);
    void pointAt(const Object& thing);            // after setText: beside the bubble
    void keepOff(std::span<const Bounds> things); // after setText: it goes where it covers least of them
    void OnClick() { clicked(); }

protected:
    void playAppearanceSoundEffect() override { SoundManager::play(ScreenSoundKeys::BUBBLE_APPEARS); }

private:
    void fitWords();
    void place(Layout layout);
    float covered(std::span<const Bounds> things) const; // in the world

    Layout placed = Layout::BOTTOM;
    float centre = 0;
    Event<void()> clicked;
};
