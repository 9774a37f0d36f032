// Prices, and what a new player owns.
#pragma once

#include "core/amount.h"
#include "core/base_config.h"
#include "core/types.h"

#include <map>

// Declaring it is enough here, as the price classes below only keep references; their methods are
// defined where the full type is known.
class IConfigProvider;

// The tables are keyed by text as in the document, and the getters translate the enum types into
// those keys.
struct EconomyConfig : BaseConfig {
    static constexpr std::string_view NAME = ConfigNames::ECONOMY_CONFIG;
    // These names must match the ones given in json() below. Names beyond the stated size don't
    // compile, while too few would leave empty ones at the end.
    static constexpr std::array<std::string_view, 5> MAIN_MEMBERS{"levelBoosters", "preLevelBoosters", "endLevelBoosters",
                                                                  "levelComplete", "livesBooster"};

    struct LevelBooster { // how many one purchase gives, and its price
        int amount = 0, coins = 0;
        // One template names the members for whatever J is passed, so a new member has to be added
        // here as well.
        template <class J> void json(J& j) { j("amount", amount, Amount{}), j("coins", coins, Amount{}); }
    };
    using PreLevelBooster = LevelBooster;
    // The zeros matter: an entry that isn't found is returned in this state, with no moves, no
    // pieces and no price.
    struct EndLevelBooster { // one step of the offer when the moves have run out
        int moves = 0, coins = 0, rocket = 0, glider = 0, bomb = 0, rainbow = 0;
        template <class J> void json(J& j) {
            j("moves", moves, Amount{}), j("coins", coins, Amount{}), j("rocket", rocket, Amount{}),
                j("glider", glider, Amount{}), j("bomb", bomb, Amount{}), j("rainbow", rainbow, Amount{});
        }
    };
    struct LevelComplete { // coins for the level, and for each special piece that fires after it
        int levelReward = 0, rocketActivation = 0, gliderActivation = 0, bombActivation = 0, rainbowActivation = 0;
        template <class J> void json(J& j) {
            j("levelReward", levelReward, Amount{}), j("rocketActivation", rocketActivation, Amount{}),
                j("gliderActivation", gliderActivation, Amount{});
            j("bombActivation", bombActivation, Amount{}), j("rainbowActivation", rainbowActivation, Amount{});
        }
    };

    std::map<std::string, LevelBooster> levelBoosters;
    // Both tables have the same entry type, so the compiler won't notice when one is taken for the
    // other.
    std::map<std::string, PreLevelBooster> preLevelBoosters;
    // Keyed booster1, booster2 and so on, unlike the two tables above, whose keys come from the
    // booster rules.
    std::map<std::string, EndLevelBooster> endLevelBoosters;
    LevelComplete levelComplete;
    int livesBooster = 0; // the price of full lives

    // A missing entry is reported and costs and gives nothing.
    LevelBooster getLevelBooster(InGameBoosterTypes type) const;
    PreLevelBooster getPreLevelBooster(PreGameBoosterTypes type) const;
    EndLevelBooster getEndLevelBooster(EndGameBoosterTypes type) const;

    template <class J> void json(J& j) {
        // This json() hides the one of the base, which must be called by name or its members would
        // be left out.
        BaseConfig::json(j);
        j("levelBoosters", levelBoosters), j("preLevelBoosters", preLevelBoosters), j("endLevelBoosters", endLevelBoosters);
        j("levelComplete", levelComplete), j("livesBooster", livesBooster, Amount{});
    }
};

// PlayerData takes the coins from here directly, while the boosters are reached through the member
// pointers in the booster rules. Those fields therefore have to stay plain int members.
struct InitialInventoryConfig : BaseConfig {
    static constexpr std::string_view NAME = ConfigNames::INITIAL_INVENTORY_CONFIG;
    static constexpr std::array<std::string_view, 1> MAIN_MEMBERS{"coins"};
    int coins = 0, hammer = 0, dice = 0, firework = 0, train = 0, doubleGlider = 0, rocket = 0, bomb = 0, rainbow = 0;
    template <class J> void json(J& j) {
        BaseConfig::json(j);
        j("coins", coins, Amount{}), j("hammer", hammer, Amount{}), j("dice", dice, Amount{}), j("firework", firework, Amount{}),
            j("train", train, Amount{});
        j("doubleGlider", doubleGlider, Amount{}), j("rocket", rocket, Amount{}), j("bomb", bomb, Amount{}),
            j("rainbow", rainbow, Amount{});
    }
};

// What the booster inventories ask; answered from the document in force at that moment.
class InGameBoostersPriceConfig {
public:
    // Only a reference is kept, so the provider must outlive this object. The booster collections
    // make one for a single question and drop it.
    explicit InGameBoostersPriceConfig(const IConfigProvider& configProvider) : configProvider(configProvider) {}
    int getPrice(InGameBoosterTypes type) const;
    int getAmmount(InGameBoosterTypes type) const;

private:
    const IConfigProvider& configProvider;
};
// The same for the boosters chosen before a level, answered from preLevelBoosters.
class PreGameBoostersPriceConfig {
public:
    explicit PreGameBoostersPriceConfig(const IConfigProvider& configProvider) : configProvider(configProvider) {}
    int getPrice(PreGameBoosterTypes type) const;
    int getAmmount(PreGameBoosterTypes type) const;

private:
    const IConfigProvider& configProvider;
};
