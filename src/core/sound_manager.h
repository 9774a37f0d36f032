// Effects by name, and the background music. Every scene that is heard has one on an object of its own.
#pragma once

#include "core/sound_keys.h"
#include "engine/object.h"

#include <map>
#include <string_view>
#include <vector>

class AudioPlayer;
class Pressable;
class Sound;
template <class T> class Description;

class SoundManager : public Component {
public:
    // Sounds once, over whatever else is heard; nothing while sounds are muted.
    static void play(SoundKeys soundKey);
    static void play(UISoundKeys soundKey);
    static void play(ComboSoundKeys soundKey);
    static void play(ScreenSoundKeys soundKey);
    static void play(TouchSoundKeys soundKey);
    static void setMusicShare(float share); // of its volume, until the scene ends: for moments that have music of their own

    float volume = 1; // of the effects
    const Sound* backgroundMusic = nullptr;
    float delayBeforePlayingBGMusic = 0.5f; // seconds

    // For the controls of a scene; each button and toggle sounds by itself. A toggle that is on means muted.
    void onButtonClick();
    void onToggleClick();
    void onLiveLost();
    void onMoment(ScreenSoundKeys soundKey) { play(soundKey); } // of a clip
    void onToggleSound(bool isMuted);
    void onToggleMusic(bool isMuted);

    static void describe(Description<SoundManager>& description);

protected:
    void created() override;
    void enabled() override;
    void disabled() override;
    void destroyed() override; // the next scene's manager takes over

private:
    static void playNamed(std::string_view name);
    void onClick(Pressable& clicked);
    AudioPlayer& getFreeSFXSource();
    void startMusic();

    std::map<std::string_view, std::vector<double>> begun; // when each of those began that are still heard
    std::vector<AudioPlayer*> sfxSourcePull;               // on this object; it grows to the most sounds heard at once
    Ref<AudioPlayer> backgroundMusicSource;                // on the session's: music goes on where the next scene has the same
};
