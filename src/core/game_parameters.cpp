/*
 * Keeps named parameters in one map per value type and fills them with the board's timings. The
 * overload of setValue() picks the map, and the getter must ask for the same type.
 * fillParameters() can run only once on a table, because its first key would then be set twice.
 */
#include "core/game_parameters.h"
#include "core/session.h"
#include "engine/fail.h"
#include "engine/text.h"

#include <cmath>

namespace {

// emplace() leaves an existing value alone and says so, which is how a repeated key is noticed.
// Only the map of the same type is checked.
template <class T> void add(std::map<std::string, T, std::less<>>& values, std::string_view key, T value) {
    if (!values.emplace(key, std::move(value)).second) fail(concat("The game parameter ", key, " is set twice"));
}
// A key stored as another type counts as never set: STEPS_TO_ACTIVATE_BONUS is an int, so
// getFloatValue() fails on it.
template <class T> const T& find(const std::map<std::string, T, std::less<>>& values, std::string_view key) {
    const auto found = values.find(key);
    if (found == values.end()) fail(concat("The game parameter ", key, " was never set"));
    return found->second;
}

}

// The type of the argument decides: 0 is stored as an int and 0.2f as a float, while 0.2 without
// the f is ambiguous and doesn't compile.
void GameParametersProvider::setValue(std::string_view key, int value) { add(integerValues, key, value); }
void GameParametersProvider::setValue(std::string_view key, float value) { add(floatValues, key, value); }
void GameParametersProvider::setValue(std::string_view key, std::string value) { add(stringValues, key, std::move(value)); }
int GameParametersProvider::getIntValue(std::string_view key) const { return find(integerValues, key); }
float GameParametersProvider::getFloatValue(std::string_view key) const { return find(floatValues, key); }
const std::string& GameParametersProvider::getStringValue(std::string_view key) const { return find(stringValues, key); }

void GameSession::fillParameters(IGameParametersProvider& table) {
    using Keys = GameParametersKeys;
    constexpr float SWAP_TIME = 0.24499999f;

    // Has to come before the division below, which reads it back from the table.
    table.setValue(Keys::STEP_TIME, 0.051000003f);
    table.setValue(Keys::STEPS_TO_ACTIVATE_BONUS, 0);
    // Rounded up so that the steps last at least as long as the swap: 0.245 / 0.051 is about 4.8,
    // which gives 5 steps or 0.255 s.
    const float stepsOfASwap = std::ceil(SWAP_TIME / table.getFloatValue(Keys::STEP_TIME));
    // Without the cast the value would land among the floats, where getIntValue() doesn't look.
    table.setValue(Keys::STEPS_TO_ACTIVATE_SWITCHED_BONUS, static_cast<int>(stepsOfASwap));
    table.setValue(Keys::STEPS_TO_ACTIVATE_BONUS_BY_ANOTHER_BONUS, 1);
    table.setValue(Keys::STEPS_TO_ACTIVATE_BONUS_DURING_WIN_COMMAND, 4);
    table.setValue(Keys::CELL_BLOCK_AFTER_EXPLOSION_TIME, 0.2f);
    table.setValue(Keys::CELL_BLOCK_AFTER_RAINBOW_EXPLOSION_TIME, 0.3f);
    table.setValue(Keys::SWITCH_ANIMATION_TIME, SWAP_TIME);
    table.setValue(Keys::GEM_EXPLOSION_TIME, 0.2f);
    table.setValue(Keys::RAINBOW_TARGETING_TIME, 1.7f);
    table.setValue(Keys::STEPS_TO_ACTIVATE_BONUS_SPAWNED_BY_RAINBOW, 2);
    table.setValue(Keys::BONUS_MODIFY_TIME, 0.2f);
    table.setValue(Keys::GEM_CONVERT_TIME, 0.3f);
    table.setValue(Keys::BOMB_EXPLOSION_CELL_LOCK_TIME, 0.4f);
    table.setValue(Keys::ROCKET_EXPLOSION_CELL_LOCK_TIME, 0.5f);
    table.setValue(Keys::IMMUNE_TO_DAMAGE_AFTER_CONVERT_TIME, 1.6f);
    table.setValue(Keys::BOMB_LAUNCH_DELAY, 0.25f);
    table.setValue(Keys::GLIDER_LAUNCH_DELAY, 0.5f);
    table.setValue(Keys::BOMB_WAVE_EXPLOSTION_DELAY_COEF, 0.1f);
    table.setValue(Keys::TRAIN_WAVE_EXPLOSTION_DELAY_COEF, 0.75f);
    table.setValue(Keys::FIREWORK_WAVE_EXPLOSTION_DELAY_COEF, 0.75f);
}
