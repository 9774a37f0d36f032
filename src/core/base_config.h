// The named documents that hold the game's tunable rules. A record is never changed once it has been read. One that lacks its
// main members is never read: the game would go by their defaults, and end with level 0.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>

struct BaseConfig {
    virtual ~BaseConfig() = default;
    std::string name;
    int version = 0; // newer is greater
    template <class J> void json(J& j) { j("name", name), j("version", version); }
};

// Letters only: the names of cached files are taken apart again.
namespace ConfigNames {
constexpr std::string_view SHOP_CONFIG = "shop", STARTER_PACK_CONFIG = "starterPack", REWARDS_CONFIG = "rewards",
                           WEEKLY_OFFER_CONFIG = "weeklyOffer", RTBA_CONFIG = "rtba", LEVELS_COMPLETE_CONFIG = "levelsComplete",
                           LEVELS_RTBA_CONFIG = "levelsRtba", CHEST_CONFIG = "chest", LEVELS_CONFIG = "levels",
                           ECONOMY_CONFIG = "economy", INITIAL_INVENTORY_CONFIG = "initialInventory";
}

// A document as the record that its name selects; none when it can't be read or has no known name.
std::shared_ptr<const BaseConfig> readConfig(std::string_view text);
