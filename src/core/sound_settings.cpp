/*
 * Stores the two mute switches as numbers in the engine's preferences and answers each question
 * from there, without a copy of its own; any number other than 1 reads as not muted.
 */
#include "core/sound_settings.h"
#include "engine/services.h"

namespace {
constexpr const char *SOUND_MUTE = "SOUND_MUTE", *MUSIC_MUTE = "MUSIC_MUTE";

void keep(const char* key, bool mute) {
    engine().preferences.set(key, int{mute});
    engine().preferences.save(); // at once: the game may be killed without a pause
}
}

void SoundSettings::setSoundsMute(bool mute) { keep(SOUND_MUTE, mute); }
void SoundSettings::setMusicMute(bool mute) { keep(MUSIC_MUTE, mute); }
bool SoundSettings::soundsMute() const { return engine().preferences.number(SOUND_MUTE) == 1; }
bool SoundSettings::musicMute() const { return engine().preferences.number(MUSIC_MUTE) == 1; }
