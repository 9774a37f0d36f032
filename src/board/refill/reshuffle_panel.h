// The level's words to a board without moves. Its animation decides when the gems fly, and when play goes on.
#pragma once

#include "engine/object.h"

class Animator;

class ReshufflePanel : public Component {
public:
    static void describe(Description<ReshufflePanel>& d);
    inline static Event<void()> needToStartLogicReshuffle, reshuffleAnimationEnded;
    Ref<Object> noMovesText, reshuffleText, noPossibleMovesText;

    // Called by the animation
    void showReshuffleText();
    void onShowReshuffleText() { needToStartLogicReshuffle(); } // once
    void hideReshuffleText();
    void hideReshuffleEnded(); // when the gems have landed
    void noPossibleMovesEnded() { endAnimationSequence(); }

protected:
    void created() override;
    void enabled() override;
    void disabled() override;

private:
    void showNoMovesText();
    void onEndReshuffle(bool isSucess) { isSucessReshuffle = isSucess; }
    void showNoPossibleMoves();
    void endAnimationSequence();
    void reset();

    Animator* animator = nullptr;
    bool isSucessReshuffle = false;
};
