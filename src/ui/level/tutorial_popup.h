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
    Ref<Object> tail;        // points at something beside the board
    Ref<Object> tapHint;     // when a tap anywhere leads on

    void setText(const std::string& text, Layout layout, bool raycast, std::function<void()> onClick, float gameFieldCenter);
    void pointAt(const Object& thing);            // after setText: it goes beside that
    void keepOff(std::span<const Bounds> things); // after setText: it moves up or down until they are seen
    void OnClick() { clicked(); }

protected:
    void playAppearanceSoundEffect() override { SoundManager::play(ScreenSoundKeys::BUBBLE_APPEARS); }

private:
    void fitWords();
    void place(float atHeight);
    float covered(std::span<const Bounds> things) const; // in the world

    float height = 0; // 0 at the foot of the screen, 1 at its top
    float centre = 0;
    Event<void()> clicked;
};
