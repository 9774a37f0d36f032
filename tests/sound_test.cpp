#include "app/registration.h"
#include "core/session.h"
#include "core/sound_manager.h"
#include "engine/app.h"
#include "engine/audio.h"
#include "engine/limiter.h"
#include "engine/names.h"
#include "engine/resources.h"
#include "engine/scripted.h"
#include "engine/sound.h"
#include "engine/text.h"
#include "engine/widgets.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <set>
#include <vector>

namespace {

struct Sounds : testing::Test {
    ScriptedServices machine;
    App app{machine.services()};
    Sounds() {
        registerGame();
        GameSession::createInstance();
    }
    static int players(const SoundManager& manager) { return static_cast<int>(manager.object().findAll<AudioPlayer>().size()); }
};

}

TEST_F(Sounds, AllThatCanBeHeardExist) {
    const std::set<std::string_view> never{
        "PLACEHOLDER4",   "INGREDIENT_SELECT",     "TULIP_SELECT",  "COOKIE_SELECT",     "MULTICOLOR_GEM_SELECT",
        "SUGAR_SELECT",   "HIDDEN_STATUE_SELECT",  "PORTAL_SELECT", "WALL_SELECT",       "GEM_DESTROY",
        "ROCKET_DESTROY", "BOMB_DESTROY",          "TULIP_DESTROY", "RAINBOW_DESTROY",   "MULTICOLOR_GEM_DESTROY",
        "PORTAL_DESTROY", "STONE_DESTROY",         "GEM_ACTION",    "INGREDIENT_ACTION", "TULIP_ACTION",
        "COOKIE_ACTION",  "MULTICOLOR_GEM_ACTION", "ICE_ACTION",    "CHAIN_ACTION",      "JELLY_ACTION",
        "SUGAR_ACTION",   "HIDDEN_STATUE_ACTION",  "WALL_ACTION",   "STONE_ACTION",      "WOOD_BOX_ACTION",
        "TAP_NOTHING"};
    for (const auto& keys : {names::ALL<SoundKeys>, names::ALL<UISoundKeys>, names::ALL<ComboSoundKeys>,
                             names::ALL<ScreenSoundKeys>, names::ALL<TouchSoundKeys>})
        for (const std::string_view name : keys) {
            const Sound* sound = name.empty() || never.contains(name) ? nullptr : resources::sound(concat("Sounds/", name));
            EXPECT_TRUE(name.empty() || never.contains(name) || (sound && sound->length > 0)) << name;
        }
}

TEST_F(Sounds, PlayersAreUsedAgainOnceTheyAreSilent) {
    auto& manager = Object::create("Sounds").add<SoundManager>();
    const int before = players(manager);
    SoundManager::play(SoundKeys::BOMB_ACTION);
    SoundManager::play(SoundKeys::BOMB_ACTION);
    EXPECT_EQ(players(manager), before + 2) << "both are heard";
    app.run(10, 1 / 30.f);
    SoundManager::play(UISoundKeys::SELECT);
    EXPECT_EQ(players(manager), before + 2);
    for (int i = 0; i < 20; ++i) SoundManager::play(SoundKeys::WOOD_BOX_DESTROY);
    EXPECT_EQ(players(manager), before + 4) << "a whole row of boxes is no louder than three";

    manager.onToggleSound(true);
    SoundManager::play(SoundKeys::BOMB_ACTION);
    SoundManager::play(SoundKeys::BOMB_ACTION);
    SoundManager::play(SoundKeys::BOMB_ACTION);
    EXPECT_EQ(players(manager), before + 4);
    EXPECT_EQ(machine.preferences.numbers["SOUND_MUTE"], 1);
}

TEST_F(Sounds, EqualSoundsAtOnceAreAsLoudAsDifferentOnes) {
    auto& manager = Object::create("Sounds").add<SoundManager>();
    for (int i = 0; i < 3; ++i) SoundManager::play(SoundKeys::ENTITY_DROPPED_DOWN);
    float sum = 0; // their waves are the same
    for (const AudioPlayer* player : manager.object().findAll<AudioPlayer>()) sum += player->volume;
    EXPECT_NEAR(sum, std::sqrt(3.f), .01f);
}

TEST_F(Sounds, TheSwitchesAreKeptAtOnce) { // the game may be killed next
    auto& manager = Object::create("Sounds").add<SoundManager>();
    const int before = machine.preferences.saves;
    manager.onToggleSound(true);
    EXPECT_EQ(machine.preferences.saves, before + 1);
    manager.onToggleMusic(true);
    EXPECT_EQ(machine.preferences.saves, before + 2);
}

TEST_F(Sounds, EveryButtonSounds) {
    auto& manager = Object::create("Sounds").add<SoundManager>();
    const int before = players(manager);
    Pressable& button = Object::create("Button").add<Button>();
    button.clicked(Touch{});
    Object::create("Switch").add<Toggle>().clicked(Touch{});
    EXPECT_EQ(players(manager), before + 2);
    button.usable = false;
    button.clicked(Touch{});
    EXPECT_EQ(players(manager), before + 2);
}

TEST_F(Sounds, TheNextScenesManagerTakesOver) {
    Ref<SoundManager> first = &Object::create("first").add<SoundManager>();
    Ref<SoundManager> tooMany = &Object::create("second").add<SoundManager>();
    app.step(1 / 30.f);
    EXPECT_TRUE(first);
    EXPECT_FALSE(tooMany);
    first->object().destroyNow();
    SoundManager::play(UISoundKeys::SELECT);
    EXPECT_TRUE(machine.log.has("Can't find SELECT sound"));
    Ref<SoundManager> next = &Object::create("next").add<SoundManager>();
    app.step(1 / 30.f);
    EXPECT_TRUE(next);
}

TEST_F(Sounds, MusicBeginsOnceThePlayerIsSignedIn) {
    auto& manager = Object::create("Sounds").add<SoundManager>();
    const AudioPlayer& music = *GameSession::Instance()->object().get<AudioPlayer>();
    manager.backgroundMusic = resources::sound("Sounds/MUSIC_LEVEL");
    EXPECT_TRUE(music.muted && !music.isPlaying());
    app.run(0.2f);
    EXPECT_TRUE(!music.muted && music.isPlaying());

    manager.onToggleMusic(true);
    EXPECT_TRUE(music.muted);
    manager.object().destroyNow();
    Object::create("the next scene's").add<SoundManager>();
    EXPECT_TRUE(music.muted) << "the switch is remembered";
}

TEST_F(Sounds, MusicGoesOnWhereTheNextSceneHasTheSame) {
    std::vector<std::string> begun;
    const Listener listener = AudioPlayer::anyBegan.add([&](const Sound& sound) { begun.push_back(sound.file); });
    const auto enter = [&](const char* music) {
        if (auto* last = scene::first<SoundManager>()) last->object().destroyNow();
        Object& object = Object::create("Sounds");
        object.setActive(false);
        object.add<SoundManager>().backgroundMusic = music ? resources::sound(music) : nullptr;
        object.setActive(true);
        app.run(1);
    };
    app.run(0.2f); // signed in
    enter("Sounds/MUSIC_HOME");
    enter("Sounds/MUSIC_HOME");
    EXPECT_EQ(begun.size(), 1u);
    enter("Sounds/MUSIC_LEVEL");
    EXPECT_EQ(begun.size(), 2u);
    enter(nullptr);
    EXPECT_FALSE(GameSession::Instance()->object().get<AudioPlayer>()->isPlaying());
    AudioPlayer::anyBegan.remove(listener);
}

TEST(SoundDevice, NothingIsCutOffHoweverMuchSoundsAtOnce) {
    const auto heard = [](Limiter& limiter, int level) { // the loudest of a second of a deep note
        std::vector<std::int16_t> mixed(88'200);
        for (std::size_t i = 0; i < mixed.size(); ++i)
            mixed[i] = static_cast<std::int16_t>(level * std::sin(static_cast<double>(i / 2) * .02));
        limiter.pass(mixed);
        return static_cast<float>(*std::ranges::max_element(mixed));
    };
    Limiter limiter;
    EXPECT_NEAR(heard(limiter, 8'000), 8'000 * Limiter::LOUDER, 10);
    EXPECT_NEAR(heard(limiter, 32'767), 32'767 * Limiter::CEILING, 10);
    EXPECT_NEAR(heard(limiter, 8'000), 8'000 * Limiter::LOUDER, 10) << "it comes back";
}

TEST(SoundDevice, MayCloseBeforeTheMusicEnds) {
    setenv("SDL_AUDIODRIVER", "dummy", true);
    ScriptedServices machine;
    App app{machine.services()};
    registerEngine();
    audio::open();
    auto& player = Object::create("Sounds").add<AudioPlayer>();
    player.loop(resources::sound("Sounds/MUSIC_LEVEL"));
    for (const char* effect : {"SELECT", "SELECT", "SWAP"}) player.playOnce(resources::sound(concat("Sounds/", effect)));
    app.run(0.1f);
    audio::close();
    player.stop();
}
