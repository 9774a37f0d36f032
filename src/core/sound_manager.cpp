/*
 * Plays sound effects and the looping background music. Each play() turns its key into a clip name
 * and ends in playNamed(), which limits how many copies of a sound overlap and lowers those that
 * begin together. The scene's manager holds the effect players, while the music player sits on the
 * session's object and so outlasts the scene. Music starts once the sign-in is complete.
 */
#include "core/sound_manager.h"
#include "core/session.h"
#include "engine/audio.h"
#include "engine/names.h"
#include "engine/resources.h"
#include "engine/services.h"
#include "engine/sound.h"
#include "engine/templates.h"
#include "engine/text.h"
#include "engine/widgets.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr std::string_view SOUNDS_FOLDER = "Sounds/"; // a clip is named after its key
constexpr float MUSIC_VOLUME = 0.4f;
constexpr int MOST_AT_ONCE = 3, MOST_HEARD = 6; // of one sound: begun in one frame, in all; more would only make it louder

Ref<SoundManager> instance; // of the current scene

// Equal waves that begin together add up to far more than different ones do: three would be as loud as nine.
float shareBeside(float others) { return std::sqrt(others + 1) - std::sqrt(others); }

}

void SoundManager::describe(Description<SoundManager>& description) {
    using S = SoundManager;
    description.fields<&S::volume, &S::backgroundMusic, &S::delayBeforePlayingBGMusic>()
        .operations<&S::onButtonClick, &S::onToggleClick, &S::onLiveLost, &S::onMoment, &S::onToggleSound, &S::onToggleMusic>();
}

void SoundManager::play(SoundKeys soundKey) { playNamed(nameOf(soundKey)); }
void SoundManager::play(UISoundKeys soundKey) { playNamed(nameOf(soundKey)); }
void SoundManager::play(ComboSoundKeys soundKey) { playNamed(nameOf(soundKey)); }
void SoundManager::play(ScreenSoundKeys soundKey) { playNamed(nameOf(soundKey)); }
void SoundManager::play(TouchSoundKeys soundKey) { playNamed(nameOf(soundKey)); }

void SoundManager::playNamed(std::string_view name) {
    const GameSession* session = GameSession::Instance();
    if (!session || session->soundsMute()) return;

    // Without a manager in the scene nothing plays, and the same line is logged as for a missing
    // clip.
    const Sound* clip = instance ? resources::sound(concat(SOUNDS_FOLDER, name)) : nullptr;
    if (!clip) {
        engine().log.info(concat("Can't find ", name, " sound"));
        return;
    }
    const double now = engine().clock.realTime;
    std::vector<double>& begun = instance->begun[name];
    // Forgets the starts whose clip has run its full length, leaving those that still sound.
    std::erase_if(begun, [&](double time) { return time + clip->length <= now; });
    // Comparing for equality works because starts within one frame carry the same clock value.
    const auto others = std::ranges::count(begun, now);
    if (begun.size() >= MOST_HEARD || others >= MOST_AT_ONCE) return;
    begun.push_back(now);
    AudioPlayer& player = instance->getFreeSFXSource();
    // The first start gets the full volume, a second in the same frame 0.41 of it and a third
    // 0.32; together 1.73, the square root of three.
    player.volume = instance->volume * shareBeside(static_cast<float>(others));
    player.playOnce(clip);
}

// A share of 0.5 sets the volume to 0.2; without a manager or a music player nothing happens.
void SoundManager::setMusicShare(float share) {
    if (instance && instance->backgroundMusicSource) instance->backgroundMusicSource->volume = MUSIC_VOLUME * share;
}

// Adds a player only when all are busy, so the pool grows to the most sounds ever heard at once
// and doesn't shrink.
AudioPlayer& SoundManager::getFreeSFXSource() {
    for (AudioPlayer* player : sfxSourcePull)
        if (!player->isPlaying()) return *player;
    return *sfxSourcePull.emplace_back(&object().add<AudioPlayer>());
}

void SoundManager::created() {
    // The first manager stays; a later one removes its own object, and its destroyed() leaves
    // instance alone.
    if (instance)
        object().destroy();
    else
        instance = this;
}

void SoundManager::enabled() {
    GameSession* session = GameSession::Instance();
    if (instance.get() != this || !session) return;
    Pressable::anyClicked.add(this, &SoundManager::onClick);
    backgroundMusicSource = session->object().get<AudioPlayer>();
    if (!backgroundMusicSource) {
        backgroundMusicSource = &session->object().add<AudioPlayer>();
        // Silent until startMusic() has read the player's setting.
        backgroundMusicSource->muted = true;
    }
    setMusicShare(1);
    if (session->isAuthProcessComplete())
        startMusic();
    else
        session->OnAuthProcessComplete.add(this, &SoundManager::startMusic);
}

void SoundManager::disabled() {
    Pressable::anyClicked.remove(this, &SoundManager::onClick);
    if (GameSession* session = GameSession::Instance()) session->OnAuthProcessComplete.remove(this, &SoundManager::startMusic);
}

void SoundManager::destroyed() {
    if (instance.get() == this) instance = nullptr;
}

void SoundManager::startMusic() {
    backgroundMusicSource->muted = GameSession::Instance()->musicMute();
    // The clip already looping is left to run, so a new scene with the same music doesn't restart
    // it.
    if (backgroundMusic == backgroundMusicSource->loops()) return;
    backgroundMusic ? backgroundMusicSource->loop(backgroundMusic, delayBeforePlayingBGMusic) : backgroundMusicSource->stop();
}

void SoundManager::onClick(Pressable& clicked) { dynamic_cast<Toggle*>(&clicked) ? onToggleClick() : onButtonClick(); }
void SoundManager::onButtonClick() { play(UISoundKeys::BUTTON_PRESSED); }
void SoundManager::onLiveLost() { play(UISoundKeys::LIVE_LOST); }
void SoundManager::onToggleClick() { play(UISoundKeys::SELECT); }

// The setting must change before the click is played, because playNamed() returns early while it
// says muted. That early return also means new players are made only while sound is on.
void SoundManager::onToggleSound(bool isMuted) {
    for (AudioPlayer* player : sfxSourcePull) player->muted = isMuted;
    GameSession::Instance()->setSoundsMute(isMuted);
    if (!isMuted) onToggleClick(); // the click came while nothing could be heard
}
void SoundManager::onToggleMusic(bool isMuted) {
    if (backgroundMusicSource) backgroundMusicSource->muted = isMuted;
    GameSession::Instance()->setMusicMute(isMuted);
}
