#include "core/config_provider.h"
#include "core/economy_config.h"
#include "core/reward_configs.h"
#include "core/rtba_config.h"
#include "core/serialised_text.h"
#include "data_files.h"
#include "engine/app.h"
#include "engine/json.h"
#include "engine/resources.h"
#include "engine/scripted.h"
#include "shop/offer_rules.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <set>

namespace {

struct Configs : testing::Test {
    ScriptedServices machine;
    App app{machine.services()};

    void cache(const std::string& file, std::string_view document) {
        machine.files.contents["/cache/Configs/" + file] = wrapText(document);
    }
    CacheConfigProvider load() { return CacheConfigProvider(ConfigCache(), EmbeddedConfigProvider()); }
};

}

TEST_F(DataFileTest, ABuiltInDocumentSaysWhatIsWrongWithIt) {
    file("Data/Configs/chest", "{ \"name\": \"chest\",\n\"version\": 1,\n\"rewardId\": \"ten\" }");
    EXPECT_FALSE(EmbeddedConfigProvider().hasConfig("chest"));
    EXPECT_TRUE(app.log.has("Data/Configs/chest:3: \"rewardId\""));
}

TEST_F(Configs, TheNewestReadableDocumentIsUsed) {
    struct Case {
        const char *file, *document;
        int rewardId;
    };
    const int builtIn = load().getConfig<ChestConfig>()->rewardId;
    for (const auto& [file, document, rewardId] : {
             Case{"chest_5.cache", R"({"name":"chest","version":5,"rewardId":77})", 77},
             Case{"chest_1.cache", R"({"name":"chest","version":1,"rewardId":77})", builtIn},
             Case{"chest_6.cache", R"({"name":"chest","version":6,"rewardId":)", builtIn},
             Case{"chest_6.cache", R"({"name":"chest","version":6,"rewardId":null})", builtIn},
             Case{"chest_7.cache", R"({"name":"shop","version":7,"items":[]})", builtIn},
             Case{"chest_v2_3.cache", R"({"name":"chest","version":9,"rewardId":77})", builtIn},
             Case{"_9.cache", "{}", builtIn},
             Case{"notes.cache", "", builtIn},
         }) {
        machine.files.contents.clear();
        cache(file, document);
        EXPECT_EQ(load().getConfig<ChestConfig>()->rewardId, rewardId) << file;
    }
    machine.files.contents = {{"/cache/Configs/chest_8.cache", "not wrapped at all"}};
    EXPECT_EQ(load().getConfig<ChestConfig>()->rewardId, builtIn);

    // A kill may leave the old file beside its successor.
    cache("chest_1.cache", R"({"name":"chest","version":1,"rewardId":77})");
    cache("chest_2.cache", R"({"name":"chest","version":2,"rewardId":78})");
    machine.files.contents.erase("/cache/Configs/chest_8.cache");
    EXPECT_EQ(load().getConfig<ChestConfig>()->rewardId, 78);
}

TEST_F(Configs, WhatTheServerSendsIsKeptAsItCame) {
    struct Server : IConfigLoader {
        std::string answer;
        void loadConfigs(IConfigProvider&, Completion onComplete) override { onComplete(answer); }
    };
    auto server = std::make_unique<Server>();
    server->answer =
        R"([{"name":"shop","version":2,"items":[],"fromTheFuture":[1.50]},{"name":"../Player","version":3},{"version":9},)"
        R"({"name":"levels_v2","version":3},{"name":"levels","version":9},{"name":"shop","version":9,"items":7}])";
    cache("shop_4.cache", R"({"name":"shop","version":4})");

    ConfigManager manager(std::move(server), ConfigCache(), EmbeddedConfigProvider());
    bool isInited = false;
    manager.init([&] { isInited = true; });
    EXPECT_TRUE(isInited);
    ASSERT_EQ(machine.files.contents.size(), 1u) << "no odd names, one file a document";
    EXPECT_EQ(ConfigCache().loadFromCache("shop"), R"({"name":"shop","version":2,"items":[],"fromTheFuture":[1.50]})");

    machine.files.isFull = true;
    ConfigCache().storeToCache("shop", 5, "{}");
    EXPECT_EQ(ConfigCache().getConfigVersion("shop"), 2) << "the old one goes when the new one is safe";
}

TEST_F(Configs, AKeptDocumentOutlivesItsSuccessor) {
    ConfigProvider provider;
    const auto document = [](int rewardId) {
        auto config = std::make_shared<ChestConfig>();
        config->name = "chest", config->rewardId = rewardId;
        return config;
    };
    EXPECT_THROW(provider.getConfig<ChestConfig>(), std::logic_error);
    EXPECT_TRUE(machine.log.has("The requested config [chest] is not present"));
    provider.setConfig(document(1));
    const auto kept = provider.getConfig<ChestConfig>();
    provider.setConfig(document(2));
    EXPECT_EQ(kept->rewardId, 1);
    EXPECT_EQ(provider.getConfig<ChestConfig>()->rewardId, 2);
    EXPECT_EQ(provider.getConfigList().size(), 1u);
}

TEST_F(Configs, BoosterPrices) {
    EconomyConfig economy;
    ASSERT_FALSE(
        readJson(R"({"levelBoosters":{"firework":{"amount":3,"coins":70}},"preLevelBoosters":{"doubleGlider":{"amount":2}},
                              "endLevelBoosters":{"booster4":{"moves":5,"glider":1}}})",
                 economy));
    EXPECT_EQ(economy.getLevelBooster(InGameBoosterTypes::FIREWORKS).coins, 70);
    EXPECT_EQ(economy.getPreLevelBooster(PreGameBoosterTypes::TWO_GLIDERS).amount, 2);
    EXPECT_EQ(economy.getEndLevelBooster(EndGameBoosterTypes::MOVES_PLUS_RAINBOW_AND_GLIDER).glider, 1);
    EXPECT_EQ(economy.getEndLevelBooster(EndGameBoosterTypes::MOVES_PLUS_BOMB).moves, 0);
    EXPECT_TRUE(machine.log.has("[EconomyConfig] key : booster3 is not present in endLevelBoosters"));
}

TEST_F(Configs, StretchesBetweenRewardLevels) {
    LevelsCompleteConfig config;
    for (const int level : {1, 5, 10, 23, 28}) config.levels.push_back({level, level, level == 1 ? 1 : 2});
    using Pair = LevelsCompleteConfig::LevelPair;
    struct Case {
        int level;
        Pair current, previous;
    };
    for (const auto& [level, current, previous] :
         {Case{2, {1, 5}, {1, 1}}, Case{5, {1, 10}, {1, 1}}, Case{11, {10, 23}, {5, 10}}, Case{29, {28, 1}, {23, 28}}}) {
        EXPECT_EQ(config.getCurrentLevelPair(level), current) << level;
        EXPECT_EQ(config.getPreviousLevelPair(level), previous) << level;
    }
    EXPECT_EQ(config.getRewardForLevel(1), 1);
    EXPECT_EQ(config.getRewardForLevel(2), 0);
    EXPECT_EQ(LevelsCompleteConfig().getCurrentLevelPair(7), (Pair{1, 1}));
    EXPECT_EQ(LevelsCompleteConfig().getPreviousLevelPair(7), (Pair{1, 7}));
}

// The game's own documents: what would stop the shop or a reward in front of a player.
TEST_F(Configs, TheBuiltInOnesFitTogether) {
    const EmbeddedConfigProvider configs;
    const std::filesystem::directory_iterator files(resources::folder() + "/Data/Configs");
    ASSERT_EQ(std::ssize(configs.getConfigList()), std::distance(begin(files), end(files)));
    for (const auto& line : machine.log.lines) EXPECT_NE(line.level, LogLevel::ERROR) << line.text;

    const auto rewards = configs.getConfig<RewardsConfig>();
    const auto hasReward = [&](int id) { return rewards->getReward(id).has_value(); };
    std::set<std::string> productIds;
    const auto isNew = [&](const std::string& id) { return !id.empty() && productIds.insert(id).second; };
    const auto isOffered = [&](const OfferConfig& offer) {
        return hasReward(offer.rewardId) && isNew(offer.productId()) && isNew(offer.regularProductId());
    };
    for (const char* system : {"Linux", "Android", "iOS"}) {
        machine.device.systemFamily = system;
        productIds.clear();
        const auto& packs = configs.getConfig<ShopConfig>()->items;
        EXPECT_GE(packs.size(), 4u) << "as many stand side by side above the large ones";
        for (const ShopItem& item : packs)
            EXPECT_TRUE(hasReward(item.rewardId) && isNew(item.productId()) && item.iconId >= 1 && item.iconId <= 12)
                << item.header << " needs a reward, product ids of its own and an icon from 1 to 12";
        for (const OfferRules& offer : TIMED_OFFERS) EXPECT_TRUE(isOffered(*offer.config(configs))) << system << offer.document;
    }
    EXPECT_TRUE(hasReward(configs.getConfig<ChestConfig>()->rewardId));

    constexpr int STEPS_TO_A_GIFT = 5; // that the lobby's bar has room for
    const int maxLevel = configs.getConfig<LevelsConfig>()->maxLevel;
    EXPECT_GE(maxLevel, STEPS_TO_A_GIFT);
    for (int level = 1; level <= maxLevel; ++level) {
        const int gift = configs.getConfig<LevelsCompleteConfig>()->getRewardForLevel(level);
        EXPECT_EQ(hasReward(gift), level % STEPS_TO_A_GIFT == 0) << "levelsComplete.json, level " << level;
    }

    const auto economy = configs.getConfig<EconomyConfig>();
    EXPECT_GT(economy->levelComplete.levelReward, 0);
    float eightOfEach = 0;
    for (int type = 0; type < 4; ++type) {
        const auto inLevel = economy->getLevelBooster(static_cast<InGameBoosterTypes>(type));
        const auto before = economy->getPreLevelBooster(static_cast<PreGameBoosterTypes>(type));
        EXPECT_TRUE(inLevel.coins > 0 && inLevel.amount > 0 && before.coins > 0 && before.amount > 0) << type;
        eightOfEach += 8.0f * before.coins / before.amount;
    }
    EXPECT_LT(configs.getConfig<RtbaConfig>()->rtbaAdjustmentByBoosters.boostersInCoinsThreshold, 5 * eightOfEach);
    for (int step = 0, price = 0; step < 6; ++step) {
        const auto offer = economy->getEndLevelBooster(static_cast<EndGameBoosterTypes>(step));
        EXPECT_TRUE(offer.moves > 0 && offer.coins > price) << step;
        price = offer.coins;
    }
}
