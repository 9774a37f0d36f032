// Fixed values of the game, and those that a build was given.
#pragma once

#include <string>
#include <string_view>

enum class Environment { DEV, STAGE, LIVE, LOCAL };

namespace ApplicationConstants {

constexpr Environment GetEnvironment(std::string_view env) { // any other text is a developer's own build
    return env == "DEV"     ? Environment::DEV
           : env == "STAGE" ? Environment::STAGE
           : env == "LIVE"  ? Environment::LIVE
                            : Environment::LOCAL;
}
extern const Environment ENV;
extern const std::string_view PRODUCT_NAME, BUILD_NUMBER, GIT_COMMIT;
extern const std::string_view MARKET_URL, COMMUNITY_URL, SUPPORT_ADDRESS; // store page, players' page, mail

// Seconds, lives, coins
constexpr float TIME_TO_START_NEW_SESSION = 15; // in the background
constexpr int SECONDS_IN_MINUTE = 60, TIME_TO_REGENERATE_LIFE = 1800, LIVES_TO_STOP_TIMER = 5, CREATE_GROUP_PRICE = 500;

// Resources
constexpr std::string_view BOOSTERS_GRAPHICS_PATH = "View/Textures/UI/Game Scene Right Panel/InGameBoosters/",
                           BOOSTERS_GRAYSCALE_GRAPHICS_PATH = "View/Textures/UI/Game Scene Right Panel/InGameBoosters/Grayscale/";

// Scenes that a run begins with; later ones are loaded through ISceneDataManager
constexpr std::string_view GAME_SCENE_KEY = "GameScene", LOBBY_SCENE_KEY = "Lobby";

// On the level popups
constexpr std::string_view COLLECT_STRING = "Collect", REMOVE_STRING = "Remove";

// Preferences
constexpr std::string_view TRAKING_INSTALL_PREFS_KEY = "TrackingInstall", OPEN_LEVEL_PREFS_KEY = "OpenLevel",
                           OPEN_LEVEL_VERSION_PREFS_KEY = "LevelVersion",
                           SHOWN_LOCAL_NOTIFICATION_REGISTER_PREFS_KEY = "IsShowLocalNotifRegister",
                           MIN_CELL_WORTH_KEY_PLAYER_PREFS_KEY = "minCellWorthCount",
                           MAX_CELL_WORTH_KEY_PLAYER_PREFS_KEY = "maxCellWorthCount",
                           MATCH_3_WORTH_PLAYER_PREFS_KEY = "match3Worth", ROCKET_H_WORTH_PLAYER_PREFS_KEY = "rocketHWorth",
                           ROCKET_V_WORTH_PLAYER_PREFS_KEY = "rocketVWorth", JET_WORTH_PLAYER_PREFS_KEY = "jetWorth",
                           BOMB_WORTH_PLAYER_PREFS_KEY = "bombWorth", RAINBOW_WORTH_PLAYER_PREFS_KEY = "rainbowWorth";

// What coins were gained or spent for
constexpr std::string_view BUY_HAMMER_EVENT = "BuyHammer", BUY_DICE_EVENT = "BuyDice", BUY_TRAIN_EVENT = "BuyTrain",
                           BUY_FIREWORK_EVENT = "BuyFirework", BUY_RAINBOW_BOOSTER_EVENT = "BuyRainbowBooster",
                           BUY_ROCKET_BOOSTER_EVENT = "BuyRocketBooster", BUY_AIRSTIKE_BOOSTER_EVENT = "BuyAirstrikeBooster",
                           BUY_BOMB_BOOSTER_EVENT = "BuyBombBooster", BUY_MOVES_BOOSTER_EVENT = "BuyMovesBooster",
                           BUY_MOVES_ROCKET_BOOSTER_EVENT = "BuyMovesRocketBooster",
                           BUY_MOVES_BOMB_BOOSTER_EVENT = "BuyMovesBombBooster",
                           BUY_MOVES_RAINBOW_AND_GLIDER_BOOSTER_EVENT = "BuyMovesRainbowGliderBooster",
                           BUY_MOVES_PLUS_BONUSES_BOOSTER_EVENT = "BuyMovesAndBoostersBooster",
                           BUY_LOT_MOVES_PLUS_BONUSES_BOOSTER_EVENT = "BuyLotOfMovesAndBoostersBooster",
                           GAIN_PAID_COINS_PURCHASE_EVENT = "GainPaidCoinsByPurchase",
                           GAIN_FREE_COINS_LEVEL_COMPLETE_EVENT = "GainFreeCoinsByLevelComplete";

}

// Servers of this build's environment; a developer's own build uses the development one.
namespace EnvironmentLinks {
void useServer(std::string address); // for all of them, in place of the build's own
std::string API();
std::string TRACKING_SERVER();
std::string GEO_SERVICE();
std::string HOST_TO_PING(); // with a port: a game server of one's own, which is all the internet that such a game needs
}
