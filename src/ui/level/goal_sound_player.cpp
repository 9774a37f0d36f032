/*
 * Plays a sound for pieces that reach their goals, one step higher for each that follows soon, and
 * stays on the third. update() measures the time since the last sound: up to .15 seconds further
 * calls are dropped, and after .7 the row begins anew.
 */
#include "ui/level/goal_sound_player.h"

#include "core/sound_manager.h"

#include <algorithm>
#include <array>

namespace {
constexpr std::array SOUNDS{SoundKeys::GOAL_INCREMENTED1, SoundKeys::GOAL_INCREMENTED2, SoundKeys::GOAL_INCREMENTED3};
constexpr float DELAY_TO_RESET_SOUND = .7f, DELAY_TO_ALLOW_PLAY_SOUND = .15f;
}

void GoalSoundPlayer::play(int, std::string) {
    if (!allowToPlay) return;
    SoundManager::play(SOUNDS[static_cast<std::size_t>(indexToPlay)]);
    indexToPlay = std::min(indexToPlay + 1, static_cast<int>(SOUNDS.size()) - 1);
    // Only a sound that was played restarts the clock; dropped calls don't lengthen the silence.
    currentTimer = 0;
    allowToPlay = false;
}

void GoalSoundPlayer::update(float seconds) {
    currentTimer += seconds;
    if (currentTimer > DELAY_TO_ALLOW_PLAY_SOUND) allowToPlay = true;
    if (currentTimer > DELAY_TO_RESET_SOUND) indexToPlay = 0;
}
