// The board's timings (seconds) and step counts, filled once when the game starts.
#pragma once

#include "core/app_services.h"

struct GameParametersKeys {
#define KEY(name) static constexpr std::string_view name = #name
    KEY(STEP_TIME);                                  // one step of the board
    KEY(STEPS_TO_ACTIVATE_BONUS);                    // until a special piece fires: one that was tapped,
    KEY(STEPS_TO_ACTIVATE_SWITCHED_BONUS);           // swapped with a plain piece,
    KEY(STEPS_TO_ACTIVATE_BONUS_BY_ANOTHER_BONUS);   // hit by another one,
    KEY(STEPS_TO_ACTIVATE_BONUS_DURING_WIN_COMMAND); // fired by the win,
    KEY(STEPS_TO_ACTIVATE_BONUS_SPAWNED_BY_RAINBOW); // or made by a rainbow, which adds up to three steps
    KEY(CELL_BLOCK_AFTER_EXPLOSION_TIME);
    KEY(CELL_BLOCK_AFTER_RAINBOW_EXPLOSION_TIME);
    KEY(SWITCH_ANIMATION_TIME);
    KEY(GEM_EXPLOSION_TIME);
    KEY(RAINBOW_TARGETING_TIME);
    KEY(BONUS_MODIFY_TIME);
    KEY(GEM_CONVERT_TIME);
    KEY(BOMB_EXPLOSION_CELL_LOCK_TIME);
    KEY(ROCKET_EXPLOSION_CELL_LOCK_TIME);
    KEY(IMMUNE_TO_DAMAGE_AFTER_CONVERT_TIME);
    KEY(BOMB_LAUNCH_DELAY);
    KEY(GLIDER_LAUNCH_DELAY);
    KEY(BOMB_WAVE_EXPLOSTION_DELAY_COEF);
    KEY(TRAIN_WAVE_EXPLOSTION_DELAY_COEF);
    KEY(FIREWORK_WAVE_EXPLOSTION_DELAY_COEF);
#undef KEY
};

// Setting a key twice and reading one that was never set are programming errors.
class GameParametersProvider : public IGameParametersProvider {
public:
    void setValue(std::string_view key, int value) override;
    void setValue(std::string_view key, float value) override;
    void setValue(std::string_view key, std::string value) override;
    int getIntValue(std::string_view key) const override;
    float getFloatValue(std::string_view key) const override;
    const std::string& getStringValue(std::string_view key) const override;

private:
    std::map<std::string, int, std::less<>> integerValues;
    std::map<std::string, float, std::less<>> floatValues;
    std::map<std::string, std::string, std::less<>> stringValues;
};
