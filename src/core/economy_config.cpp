/*
 * Looks up booster prices and amounts in the economy document. A price class fetches the document
 * anew for each question and asks it for the entry of a type; the type is turned into a text key,
 * and find() searches the table of that family.
 */
#include "core/economy_config.h"
#include "core/app_services.h"
#include "core/booster_rules.h"
#include "engine/services.h"
#include "engine/text.h"

namespace {

// Returns a copy, since a missing entry has nothing in the table to refer to; the empty Entry has
// all its numbers at zero. An empty key is reported as an unknown type and then still looked up.
template <class Entry, class Type>
Entry find(const std::map<std::string, Entry>& table, std::string_view tableName, const std::string& key, std::string_view kind,
           Type type) {
    if (key.empty()) engine().log.error(concat("[EconomyConfig] Unknown ", kind, " booster type : ", static_cast<int>(type)));

    const auto found = table.find(key);
    if (found != table.end()) return found->second;
    engine().log.error(concat("[EconomyConfig] key : ", key, " is not present in ", tableName));
    return {};
}

}

EconomyConfig::LevelBooster EconomyConfig::getLevelBooster(InGameBoosterTypes type) const {
    return find(levelBoosters, "levelBoosters", std::string(rulesOf(type).key), "ingame", type);
}
EconomyConfig::PreLevelBooster EconomyConfig::getPreLevelBooster(PreGameBoosterTypes type) const {
    return find(preLevelBoosters, "preLevelBoosters", std::string(rulesOf(type).key), "pregame", type);
}
EconomyConfig::EndLevelBooster EconomyConfig::getEndLevelBooster(EndGameBoosterTypes type) const {
    // COUNT is the end of the range and not a type itself.
    const bool isKnown = type >= EndGameBoosterTypes::MOVES && type < EndGameBoosterTypes::COUNT;
    // Keys count from one: the type with value 0 is found under booster1, the one with value 2
    // under booster3.
    const std::string key = isKnown ? concat("booster", static_cast<int>(type) + 1) : "";
    return find(endLevelBoosters, "endLevelBoosters", key, "endgame", type);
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
