#include "core/sound_settings.h"
#include "engine/services.h"

namespace {
constexpr const char *SOUND_MUTE = "SOUND_MUTE", *MUSIC_MUTE = "MUSIC_MUTE";
}

void SoundSettings::setSoundsMute(bool mute) { engine().preferences.set(SOUND_MUTE, int{mute}); }
void SoundSettings::setMusicMute(bool mute) { engine().preferences.set(MUSIC_MUTE, int{mute}); }
bool SoundSettings::soundsMute() const { return engine().preferences.number(SOUND_MUTE) == 1; }
bool SoundSettings::musicMute() const { return engine().preferences.number(MUSIC_MUTE) == 1; }
