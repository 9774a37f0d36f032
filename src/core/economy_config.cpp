#include "core/app_services.h"
#include "core/economy_config.h"
#include "engine/services.h"
#include "engine/text.h"

#include <array>

namespace {

constexpr std::array<std::string_view, 4> IN_GAME_BOOSTER_KEYS{"hammer", "dice", "train", "firework"};
constexpr std::array<std::string_view, 4> PRE_GAME_BOOSTER_KEYS{"rocket", "bomb", "doubleGlider", "rainbow"};
constexpr std::array<std::string_view, 6> END_GAME_BOOSTER_KEYS{"booster1", "booster2", "booster3",
                                                                "booster4", "booster5", "booster6"};

template <class Entry, class Type, std::size_t N>
Entry find(const std::map<std::string, Entry>& table, std::string_view tableName, const std::array<std::string_view, N>& keys,
           Type type, std::string_view kind) {
    const auto number = static_cast<std::size_t>(type);
    const std::string key(number < N ? keys[number] : "");
    if (key.empty()) engine().log.error(concat("[EconomyConfig] Unknown ", kind, " booster type : ", static_cast<int>(type)));

    const auto found = table.find(key);
    if (found != table.end()) return found->second;
    engine().log.error(concat("[EconomyConfig] key : ", key, " is not present in ", tableName));
    return {};
}

}

EconomyConfig::LevelBooster EconomyConfig::getLevelBooster(InGameBoosterTypes type) const {
    return find(levelBoosters, "levelBoosters", IN_GAME_BOOSTER_KEYS, type, "ingame");
}
EconomyConfig::PreLevelBooster EconomyConfig::getPreLevelBooster(PreGameBoosterTypes type) const {
    return find(preLevelBoosters, "preLevelBoosters", PRE_GAME_BOOSTER_KEYS, type, "pregame");
}
EconomyConfig::EndLevelBooster EconomyConfig::getEndLevelBooster(EndGameBoosterTypes type) const {
    return find(endLevelBoosters, "endLevelBoosters", END_GAME_BOOSTER_KEYS, type, "endgame");
}

int InGameBoostersPriceConfig::getPrice(InGameBoosterTypes type) const {
    return configProvider.getConfig<EconomyConfig>()->getLevelBooster(type).coins;
}
int InGameBoostersPriceConfig::getAmmount(InGameBoosterTypes type) const {
    return configProvider.getConfig<EconomyConfig>()->getLevelBooster(type).amount;
}
int PreGameBoostersPriceConfig::getPrice(PreGameBoosterTypes type) const {
    return configProvider.getConfig<EconomyConfig>()->getPreLevelBooster(type).coins;
}
int PreGameBoostersPriceConfig::getAmmount(PreGameBoosterTypes type) const {
    return configProvider.getConfig<EconomyConfig>()->getPreLevelBooster(type).amount;
}
