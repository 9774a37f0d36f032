// Keeps the effects that are played all the time, so that none of them is built anew in the middle of a blast.
#pragma once

#include "engine/maths.h"
#include "engine/object.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace EffectNames { // templates in "Prefabs/Effects"
inline constexpr std::string_view BOMB_DESTROY_NAME = "bomb_destroy_effect";
inline constexpr std::string_view DOUBLE_BOMB_DESTROY_NAME = "bomb_bomb_destroy_effect";
inline constexpr std::string_view ROCKET_INIT_EXPLOSION_NAME = "rocket_initial_explosion_effect";
inline constexpr std::string_view ROCKET_MEET_OBSTACLE_NAME = "rocket_meets_obstacle_effect";
inline constexpr std::string_view ROCKET_TO_LAUNCH_NAME = "rocket_to_launch";
inline constexpr std::string_view TRAIL_EFFECT_NAME = "trail_effect";
inline constexpr std::string_view PREGAME_TRAIL_EFFECT_NAME = "pregame_trail_effect";
}

class EffectsPool : public Component {
public:
    void initDefaultCachsedEffects();

    // Inactive and out of the board's way; the caller places it and switches it on, which plays it.
    Object& getEffectInstanceByName(std::string_view name);
    void returnEffectToPool(std::string_view name, Object& effect);
    void returnEffectToPool(std::string_view name, Object& effect, float afterSeconds);

    // All of that in one: played at a place, and back in the pool after its time.
    Object& show(std::string_view name, Vec3 position, float lifetime);

protected:
    void destroyed() override; // with all effects, those under way too

private:
    Object& createInstantEffectByName(std::string_view name);

    Ref<Object> parentObj; // "Effects Holder", which outlives each attempt's board
    std::map<std::string, std::vector<Ref<Object>>, std::less<>> cashedEffectInstances;
};
