#include "audio.h"

#include "limiter.h"
#include "resources.h"
#include "services.h"
#include "sound.h"
#include "text.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <array>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

namespace {

constexpr int CHANNELS = 64; // more at once are only noise; the surplus isn't heard
constexpr int RATE = 44'100, BUFFER = 512;
constexpr int SILENT = -1;
constexpr float EFFECTS_VOLUME = 0.4f; // that of the music, beside which they were made
constexpr int MUSIC_FADE = 300;        // milliseconds in which a loop that was ended goes
bool isOpen = false;

int loudness(float volume) { return static_cast<int>(std::clamp(volume, 0.f, 1.f) * MIX_MAX_VOLUME + .5f); }

// What is heard for the first time has to be unpacked, which takes up to 3 ms: too long for a frame. A thread does it and lets
// the sound begin.
std::mutex guard; // of `coming` and of each sound's `chunk`
std::condition_variable_any isComing;
std::array<const Sound*, CHANNELS> coming{}; // by channel
std::jthread unpacking;

void unpack(const std::stop_token& end) {
    std::unique_lock lock(guard);
    auto next = coming.end();
    const auto isAny = [&] { return (next = std::ranges::find_if(coming, std::identity{})) != coming.end(); };
    while (isComing.wait(lock, end, isAny)) {
        const Sound& sound = **next;
        lock.unlock(); // nobody waits for it
        const std::shared_ptr<Mix_Chunk> chunk(Mix_LoadWAV(sound.file.c_str()), Mix_FreeChunk);
        Mix_VolumeChunk(chunk.get(), loudness(EFFECTS_VOLUME));
        lock.lock();
        sound.chunk = chunk;
        for (int channel = 0; channel < CHANNELS; ++channel)
            if (coming[channel] == &sound) {
                coming[channel] = nullptr;
                Mix_PlayChannel(channel, chunk.get(), 0);
            }
    }
}

int play(const Sound& sound, float volume) {
    if (!isOpen) return SILENT;
    const std::lock_guard lock(guard);
    int channel = 0;
    while (channel < CHANNELS && (coming[channel] || Mix_Playing(channel))) ++channel;
    if (channel == CHANNELS) return SILENT;
    Mix_Volume(channel, loudness(volume)); // first, or it would begin as loud as the last sound there
    if (sound.chunk) {
        Mix_PlayChannel(channel, sound.chunk.get(), 0);
    } else {
        coming[channel] = &sound;
        isComing.notify_one();
    }
    return channel;
}

void setVolume(int channel, float volume) {
    if (channel != SILENT) Mix_Volume(channel, loudness(volume));
}
void halt(int channel) { // the last players go when the device has been closed
    if (!isOpen || channel == SILENT) return;
    const std::lock_guard lock(guard);
    coming[channel] = nullptr;
    Mix_HaltChannel(channel);
}

// Music is read while it plays: as a whole it is large, and the picture would stop for it.
std::unique_ptr<Mix_Music, decltype(&Mix_FreeMusic)> music(nullptr, Mix_FreeMusic);

void endMusic() {
    if (!isOpen) return;
    Mix_HaltMusic(); // else the game would wait for its fading
    music = nullptr;
}

void startMusic(const Sound& sound, float volume) {
    if (!isOpen) return;
    endMusic();
    Mix_VolumeMusic(loudness(volume)); // before it begins, or it would begin too loud
    music.reset(Mix_LoadMUS(sound.file.c_str()));
    if (!music || Mix_PlayMusic(music.get(), -1) != 0)
        engine().log.error(concat("Can't play ", sound.file, ": ", Mix_GetError()));
}

}

void AudioPlayer::playOnce(const Sound* sound) {
    if (!sound) return;
    voices.push_back({play(*sound, muted ? 0 : volume), engine().clock.time + sound->length});
    if (!muted) anyBegan(*sound);
}

void AudioPlayer::loop(const Sound* sound, float delay) {
    stopLoop();
    looped = sound;
    loopBegin = engine().clock.time + delay;
    if (delay <= 0) update(0);
}

void AudioPlayer::stop() {
    stopLoop();
    for (const Voice& voice : voices) halt(voice.channel);
    voices.clear();
}

void AudioPlayer::stopLoop() {
    if (hasLoopBegun && isOpen) Mix_FadeOutMusic(MUSIC_FADE);
    hasLoopBegun = false;
    looped = nullptr;
}

bool AudioPlayer::isPlaying() const {
    const double now = engine().clock.time;
    return looped || std::ranges::any_of(voices, [&](const Voice& voice) { return voice.end > now; });
}

void AudioPlayer::update(float) {
    const double now = engine().clock.time;
    std::erase_if(voices, [&](const Voice& voice) { return voice.end <= now; });
    const float heard = muted ? 0 : volume;
    if (hasLoopBegun && isOpen) Mix_VolumeMusic(loudness(heard));
    if (looped && !hasLoopBegun && now >= loopBegin) {
        hasLoopBegun = true;
        startMusic(*looped, heard);
        if (!muted) anyBegan(*looped);
    }
    for (const Voice& voice : voices) setVolume(voice.channel, heard);
}

namespace audio {

void open() {
    if (isOpen) return;
    // Without a device, opening one would fill the console with the driver's own complaints.
    const bool hasDevice = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && SDL_GetNumAudioDevices(false) != 0;
    isOpen = hasDevice && Mix_OpenAudioDevice(RATE, AUDIO_S16SYS, 2, BUFFER, nullptr, 0) == 0;
    if (!isOpen) return engine().log.warning("The game is silent: this computer has no sound device that can be used.");
    Mix_AllocateChannels(CHANNELS);
    Mix_Init(MIX_INIT_OGG); // here, as two threads will use it
    static Limiter limiter;
    Mix_SetPostMix([](void*, Uint8* mixed,
                      int bytes) { limiter.pass({reinterpret_cast<std::int16_t*>(mixed), bytes / sizeof(std::int16_t)}); },
                   nullptr);
    unpacking = std::jthread(unpack);
}

void pause(bool paused) {
    if (!isOpen) return;
    paused ? Mix_Pause(-1) : Mix_Resume(-1);
    paused ? Mix_PauseMusic() : Mix_ResumeMusic();
}

void close() {
    if (!isOpen) return;
    endMusic();
    unpacking = {};
    coming = {};
    isOpen = false;
    Mix_HaltChannel(-1);
    Mix_CloseAudio(); // sounds keep what they have read
}

}
