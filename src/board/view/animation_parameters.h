// How long things on the board take, how far they go and in what order they are drawn. Times in seconds, ways in units.
#pragma once

#include "engine/tween.h"

struct ShakeParameters { // of the pieces around an explosion
    float tweenTime;     // on the way out, and again on the way back
    float delayCoef;     // later by this for each unit from the middle
    float delay;
    float damping; // how fast it fades with the distance: its exponent
    float rangeCoef;
};

struct AnimationParameters {
    // Swaps and falls
    static constexpr float SWITCH_ANIM_TIME = 0.24499999f;
    static constexpr float FALLING_TIME = 0.204f; // for one cell or one portal
    static constexpr float FALLING_SPAN = 0.05f;  // how far below its cell a piece lands
    static constexpr Easing FALLING_EASE = Easing::LINEAR;
    static constexpr float SHUFFLE_ANIM_TIME = 0.7f; // each piece's flight to its new cell

    // A landing: squash and dip, recover, then again, smaller
    static constexpr float SHAKING_TIME = 0.1f, SHAKING_SPAN = -0.1f, SECOND_WAVE_SHAKING_COEF = 0.2f;
    static constexpr Easing SHAKING_EASE = Easing::OUT_CUBIC;
    static constexpr float NORMALIZE_TIME = 0.2f, SECOND_WAVE_NORMALIZE_TIME = 0.14f;
    static constexpr Easing NORMALIZE_EASE = Easing::OUT_SINE;

    // Shakes
    static constexpr ShakeParameters EXPLOSION_SHAKING{0.2f, 0.1f, 0.1f, 2, 2}; // a bomb
    static constexpr ShakeParameters ROCKET_SHAKING{0.2f, 0.1f, 0, 0, 1};
    static constexpr ShakeParameters JET_SHAKING{0.2f, 0.1f, 0, 2, 0.5f}; // where a glider strikes
    static constexpr ShakeParameters RR_SHAKING{0.2f, 0.1f, 0, 1, 2};     // two rainbows, and a pie

    // How long the effects stay
    static constexpr float APPEAR_EFFECT_LIFETIME = 1, BOMB_DESTROY_EFFECT_LIFETIME = 2.1f, JET_DESTROY_EFFECT_LIFETIME = 3,
                           RAINBOW_DESTROY_EFFECT_LIFETIME = 3.1f, RAINBOW_RAINBOW_DESTROY_EFFECT_LIFETIME = 4,
                           BLAST_EFFECT_LIFETIME = 2.5f;
    static constexpr float SIMPLE_EFFECT_CALLBACK_DELAY = 0.5f;

    // Special pieces
    static constexpr float GLIDER_FLIGHT_SPEED = 7; // units a second
    static constexpr float RAINBOW_BEAM_STARTING_DELAY = 0.6f, RAINBOW_BEAM_MAX_DELAY = 1, RAINBOW_BEAM_FLY_TIME = 0.15f,
                           RAINBOW_BEAM_STAY_ON_ENTITY_TIME = 1.4f, RAINBOW_BLAST_ADDITIONAL_DELAY = 0.2f;
    static constexpr int RAINBOW_EFFECT_ENTITY_SO = 8; // a rainbow that fires, above its beams

    // Waves of damage: later by this for each cell
    static constexpr float ROCKET_WAVE_EXPLOSTION_DELAY_COEF = 0.025f, TRAIN_WAVE_EXPLOSTION_DELAY_COEF = 0.12f,
                           FIREWORK_WAVE_EXPLOSTION_DELAY_COEF = 0.08f;
};
