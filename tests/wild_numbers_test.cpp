// Profiles and documents whose numbers are as large and as small as they get: a server, or a damaged file, may say anything. The
// sanitised build ends at the first number that overflows.
#include "app/registration.h"
#include "core/app_services.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/reward_configs.h"
#include "core/serialised_text.h"
#include "core/session.h"
#include "engine/headless.h"
#include "engine/resources.h"
#include "engine/templates.h"
#include "engine/text.h"

#include <gtest/gtest.h>

#include <random>

namespace {

constexpr float FRAME = 1 / 15.f;

// All numbers but the version, which decides whether a document is used at all
std::string withWildNumbers(std::string_view text, unsigned share, std::mt19937& random) { // every second, third ...
    constexpr const char* WILD[] = {"2147483647", "-2147483648", "1", "0", "-1", "1000000000"};
    std::string wild;
    for (std::size_t at = 0; at < text.size();) {
        const std::size_t end = std::min(text.find_first_not_of("-.0123456789", at), text.size());
        const bool isValue = end > at && at > 0 && std::string_view(": [,\"").find(text[at - 1]) != std::string_view::npos;
        const bool isVersion = wild.ends_with("\"version\":") || wild.ends_with("\"version\": ");
        if (isValue && isVersion)
            wild += "1000";
        else if (isValue && random() % share == 0)
            wild += WILD[random() % std::size(WILD)];
        else
            wild += text.substr(at, std::max(end, at + 1) - at);
        at = std::max(end, at + 1);
    }
    return wild;
}

struct WildNumbers : testing::Test {
    ScriptedServices machine;
    std::unique_ptr<App> app;
    void start() {
        app = std::make_unique<App>(machine.services());
        registerGame();
        GameSession::createInstance();
        app->run(.5f, FRAME);
    }
    static void play() { // whatever counts
        GameSession& session = *GameSession::Instance();
        session.AddFreeCoins(900);
        service<ILivesShopManager>().initiatePurchase();
        PlayerData& player = *service<IPlayerPersistenceManager>().player();
        for (const InGameBoosterTypes type : VALUES<InGameBoosterTypes>) player.inGameBoosters.tryToBuy(type);
        for (const PreGameBoosterTypes type : VALUES<PreGameBoosterTypes>) player.preGameBoosters.tryToBuy(type);
        for (const RewardItem& reward : service<IConfigProvider>().getConfig<RewardsConfig>()->rewards)
            service<IRewardManager>().applyReward(reward.id);
        session.lostLive();
        session.uploadUserData();
        service<ILevelProgression>().gotoNextLevel();
    }
    void look(std::string scene) {
        scene::load(std::move(scene));
        app->run(2, FRAME);
    }
};

TEST_F(WildNumbers, OverflowNowhere) {
    start();
    look("MapScene"); // its room is kept, too
    app->pause(true); // saves
    const std::string player = machine.files.contents.at("/data/Player.json");
    const std::string tracking = machine.files.contents.at("/data/TrackingData.json");
    std::mt19937 random(1);
    for (int round = 0; round < 100; ++round) {
        const unsigned share = 1 + round % 12;
        GameSession::destroyInstance();
        app.reset();
        machine.files.contents = {{"/data/Player.json", withWildNumbers(player, share, random)},
                                  {"/data/TrackingData.json", withWildNumbers(tracking, share, random)}};
        for (const std::string& name : resources::list("Data/Configs"))
            if (random() % 4 == 0)
                machine.files.contents[concat("/cache/Configs/", name, "_1000.cache")] =
                    wrapText(withWildNumbers(*resources::text("Data/Configs/" + name), share, random));
        SCOPED_TRACE(machine.files.contents["/data/Player.json"]);
        start();
        for (const char* scene : {"TransitionScene", "MapScene", "RoomsChooseScene", "GameScene", "TransitionScene"}) {
            look(scene);
            play();
        }
    }
    GameSession::destroyInstance();
}

}
