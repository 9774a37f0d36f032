#include "core/player_data.h"
#include "core/economy_config.h"
#include "core/services.h"

PlayerData::PlayerData(const IConfigProvider& configProvider) {
    if (!configProvider.hasConfig(InitialInventoryConfig::NAME)) return;
    const auto inventory = configProvider.getConfig<InitialInventoryConfig>();
    coins.setFreeCoins(inventory->coins);
    preGameBoosters.addInitialInventory(*inventory);
    inGameBoosters.addInitialInventory(*inventory);
}

std::unique_ptr<PlayerData> PlayerData::createCopy() const {
    auto copy = std::make_unique<PlayerData>();
    readJson(writeJson(*this), *copy);
    return copy;
}

void PlayerData::wasRead(const JsonValue& from) {
    const auto old = from.find("HammerBooster");
    const auto count = old ? old->find("count") : std::nullopt;
    if (count) inGameBoosters.addBoostersByType(InGameBoosterTypes::HAMMER, std::max(count->as<int>(), 0), true);
}
