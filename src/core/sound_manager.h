// Effects by name, and the background music. Every scene that is heard has one on an object of its own.
#pragma once

#include "engine/object.h"

#include <map>
#include <string_view>
#include <vector>

enum class SoundKeys {
    ENTITY_MATCH1ST,
    ENTITY_MATCH2ND,
    ENTITY_MATCH3RD,
    ENTITY_MATCH4TH,
    ENTITY_MATCH5,
    BONUS_CREATION,
    ENTITY_DROPPED_DOWN,
    GOAL_INCREMENTED2,
    GOAL_INCREMENTED3,
    PLACEHOLDER4,
    SHUFFLE,
    GEM_SELECT,
    ROCKET_SELECT,
    BOMB_SELECT,
    GLIDER_SELECT,
    RAINBOW_SELECT,
    INGREDIENT_SELECT,
    TULIP_SELECT,
    COOKIE_SELECT,
    MULTICOLOR_GEM_SELECT,
    ICE_SELECT,
    CHAIN_SELECT,
    JELLY_SELECT,
    SUGAR_SELECT,
    HIDDEN_STATUE_SELECT,
    PORTAL_SELECT,
    WALL_SELECT,
    WALLPAPER_SELECT,
    STONE_SELECT,
    WOOD_BOX_SELECT,
    BOTTLE_SELECT,
    BASKET_SELECT,
    GEM_DESTROY,
    ROCKET_DESTROY,
    BOMB_DESTROY,
    GLIDER_DESTROY,
    RAINBOW_DESTROY,
    INGREDIENT_DESTROY,
    TULIP_DESTROY,
    COOKIE_DESTROY,
    MULTICOLOR_GEM_DESTROY,
    ICE_DESTROY,
    CHAIN_DESTROY,
    JELLY_DESTROY,
    SUGAR_DESTROY,
    HIDDEN_STATUE_DESTROY,
    PORTAL_DESTROY,
    WALL_DESTROY,
    WALLPAPER_DESTROY,
    STONE_DESTROY,
    WOOD_BOX_DESTROY,
    BOTTLE_DESTROY,
    BASKET_DESTROY,
    GEM_ACTION,
    ROCKET_ACTION,
    BOMB_ACTION,
    GLIDER_ACTION,
    RAINBOW_ACTION,
    INGREDIENT_ACTION,
    TULIP_ACTION,
    COOKIE_ACTION,
    MULTICOLOR_GEM_ACTION,
    ICE_ACTION,
    CHAIN_ACTION,
    JELLY_ACTION,
    SUGAR_ACTION,
    HIDDEN_STATUE_ACTION,
    PORTAL_ACTION,
    WALL_ACTION,
    WALLPAPER_ACTION,
    STONE_ACTION,
    WOOD_BOX_ACTION,
    BOTTLE_ACTION,
    BASKET_ACTION,
    HAT_ACTION,
    GOAL_INCREMENTED1,
    GLIDER_HITS_TARGET,
    COIN_HITS_TARGET,
    PIE_ACTION,
    PIE_DESTROY,
    CHEST_DESTROY
};
enum class UISoundKeys {
    SELECT,
    TAP_NOTHING,
    BUTTON_PRESSED,
    POP_UP_OPEN,
    POP_UP_CLOSE,
    LEVEL_START,
    LEVEL_END_LOSE,
    LEVEL_END_WIN,
    LEVEL_WIN_POPUP,
    LEVEL_LOSE_POPUP,
    LIVE_LOST
};
enum class ComboSoundKeys { COMBO_1, COMBO_2, COMBO_3, COMBO_4, COMBO_5 };
enum class ScreenSoundKeys { // around levels
    MARKER_HOPS,             // to the next step of the reward bar
    GIFT_SHAKES,
    GIFT_OPENS,
    REWARD_JUMPS_OUT,
    STAR_HITS_TARGET,
    LIFE_GAINED,   // bought or sent
    COINS_COUNTED, // many at once; a single one has COIN_HITS_TARGET
    MESSAGE_ARRIVES,
    BUBBLE_APPEARS,
    TICK_SET
};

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

    float volume = 1; // of the effects
    const Sound* backgroundMusic = nullptr;
    float delayBeforePlayingBGMusic = 0.5f; // seconds

    // For the controls of a scene; each button and toggle sounds by itself. A toggle that is on means muted.
    void onButtonClick();
    void onToggleClick();
    void onLevelStart();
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
    AudioPlayer* backgroundMusicSource = nullptr;
};
