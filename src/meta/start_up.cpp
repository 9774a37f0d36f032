/*
 * Hands registerIfAbsent a factory for each service around the player's profile, and connects some
 * of them by callbacks. A factory fetches the services it builds on, so those must be registered
 * by the time it runs: the profile before the lives, the progression before the booster locks. Two
 * steps need more than registered services, namely a profile that is already in memory:
 * currentPlayer, which passes on a pointer to its coins, and rewards, which looks for unopened
 * chests.
 */
#include "app/start_up.h"
#include "core/analytics.h"
#include "core/application_constants.h"
#include "core/config_provider.h"
#include "core/player_data.h"
#include "core/reward_configs.h"
#include "engine/services.h"
#include "engine/text.h"
#include "meta/booster_locker.h"
#include "meta/level_progression.h"
#include "meta/level_reward_manager.h"
#include "meta/lives_manager.h"
#include "meta/lives_shop_manager.h"
#include "meta/player_coins_manager.h"
#include "meta/player_persistence_manager.h"
#include "meta/reward_manager.h"

namespace {
constexpr std::string_view PLAYER_DATA = "Player.json";
}

void startUp::wallet() {
    registerIfAbsent<IPlayerCoinsManager>([] { return std::make_unique<PlayerCoinsManager>(); });
}

// Looks only for the file, so it can be asked before the profile service exists.
bool startUp::isGameSaved() { return engine().files.has(concat(engine().files.dataFolder, '/', PLAYER_DATA)); }

// A profile that exists is read when the sign-in starts.
void startUp::profile() {
    registerIfAbsent<IPlayerPersistenceManager>([] {
        engine().preferences.set(std::string(ApplicationConstants::TRAKING_INSTALL_PREFS_KEY), 1);
        engine().preferences.save();
        auto profile =
            std::make_unique<PlayerPersistenceManager>(PLAYER_DATA, service<IFileEncryption>(), service<IConfigProvider>());
        // Only where no file exists: otherwise a blank game would stand in the place of the saved
        // one.
        if (!profile->localDataExist()) profile->setInitialData();
        // The reference outlives the return below, since moving a unique_ptr leaves the object
        // where it is.
        service<IApplicationActions>().onUpdate.add(profile.get(), [&manager = *profile](float) {
            // Until the sign-in is complete it may still put another game in the place of this
            // one.
            if (GameSession::Instance()->isAuthProcessComplete()) manager.saveWhatChangedHands();
        });
        return profile;
    });
    registerIfAbsent<ILivesManager>([] {
        auto& profile = service<IPlayerPersistenceManager>();
        auto lives = std::make_unique<LivesManager>(profile, ApplicationConstants::TIME_TO_REGENERATE_LIFE,
                                                    service<IApplicationActions>(), service<ISceneDataManager>());
        if (!profile.localDataExist()) lives->setDefaultValues();
        return lives;
    });
}

void startUp::livesShop() {
    registerIfAbsent<ILivesShopManager>([] {
        return std::make_unique<LivesShopManager>(service<ILivesManager>(), service<IPlayerCoinsManager>(),
                                                  service<IConfigProvider>());
    });
    // The level and the event sender are looked up at the purchase, not here, so the event names
    // the level the player has reached by then. The price is reported as coins spent.
    service<ILivesShopManager>().onItemBought.add([](int price) {
        const LevelID level = service<ILevelProgression>().getCurrentLevelId();
        service<IGameAnalyticsManager>().eventSender().addResourceEvent(GAResourceFlowType::SINK, GACurrencyTypes::COINS,
                                                                        static_cast<float>(price), GAItemTypes::EXTRA_LIFE,
                                                                        GAItemIds::of(level));
    });
}

void startUp::currentPlayer() {
    auto& profile = service<IPlayerPersistenceManager>();
    auto& coins = service<IPlayerCoinsManager>();
    service<ILivesManager>().start();
    // The coins manager gets a pointer into the profile. So player() mustn't be null here, and the
    // pointer has to be given anew when another profile takes its place, as the callback below
    // does.
    coins.setCoins(&profile.player()->coins);
    profile.onSetPlayerData.add(GameSession::Instance(), [&coins](PlayerData& player) {
        coins.setCoins(&player.coins);
        service<ILivesManager>().onBecameActive();                       // its lives have come back since it was saved
        // Comes last, when the coins and lives already belong to the new profile.
        service<ISceneDataManager>().LoadScene(Scenes::TransitionScene); // all that is seen belongs to the other game
    });
}

void startUp::levelProgression() {
    registerIfAbsent<ILevelProgression>([] {
        return std::make_unique<LevelProgression>(service<IPlayerPersistenceManager>(), service<ILevelPersistenceMetadata>());
    });
}

void startUp::boosterLocks() {
    registerIfAbsent<IBoosterLocker>([] { return std::make_unique<BoosterLocker>(service<ILevelProgression>()); });
}

// The game may have been ended between a won level and the gifts of its chests.
static void giveForgottenChests() {
    const int reward = service<IConfigProvider>().getConfig<ChestConfig>()->rewardId;
    // The count leaves the profile before the first gift, so a second call finds none and gives
    // nothing twice. With 2 chests left, the loop runs for 2 and 1; without a count it doesn't
    // run.
    const auto forgotten = std::exchange(service<IPlayerPersistenceManager>().player()->chestsToOpen, std::nullopt);
    for (int left = forgotten.value_or(0); left > 0; --left) service<IRewardManager>().applyReward(reward);
    // Tests whether there was a count, not how high it was: a 0 brings no gift, but its removal is
    // uploaded too.
    if (forgotten) GameSession::Instance()->uploadUserData(); // the server counts them as closed, too
}

void startUp::rewards() {
    registerIfAbsent<IRewardManager>([] {
        return std::make_unique<RewardManager>(service<IConfigProvider>(), service<IPlayerCoinsManager>(),
                                               service<ILivesManager>(), service<IPlayerPersistenceManager>());
    });
    registerIfAbsent<ILevelRewardManager>([] {
        return std::make_unique<LevelRewardManager>(service<IConfigProvider>(), service<IPlayerPersistenceManager>(),
                                                    service<ILevelProgression>(), service<IRewardManager>());
    });
    // Needs the reward manager from above, so it can't move ahead of the registrations.
    giveForgottenChests();
}
