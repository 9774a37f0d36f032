// Fixed values of the game, and those that a build was given.
#pragma once

#include "core/types.h"

#include <array>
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

// Board and screen
constexpr int MAX_MAP_SIZE = 11, MAX_ROW_SIZE = 9, MIN_COLORS_SIZE = 3, MAX_COLORS_SIZE = 6;
constexpr float INITIAL_SCREEN_WIDTH = 2048, INITIAL_SCREEN_HEIGHT = 1536, INITIAL_ASPECT_RATIO = 1.7777778f;

// Seconds, lives, coins
constexpr float TIME_TO_START_NEW_SESSION = 15; // in the background
constexpr int SECONDS_IN_MINUTE = 60, TIME_TO_REGENERATE_LIFE = 1800, LIVES_TO_STOP_TIMER = 5, CREATE_GROUP_PRICE = 500;

// Resources
constexpr std::string_view ENTITIES_FOLDER = "Entities", CELLS_FOLDER = "Cells", BONUSES_FOLDER = "Boosters",
                           CONTROLLERS_FOLDER = "Controllers", ANIMATION_FOLDER = "View/Animation",
                           MATERIAL_FOLDER = "View/Materials/", GAME_FIELD_GFX_PATH = "View/Textures/GameField",
                           MODIFIERS_FOLDER = "Modifiers", MATERIALS_FOLDER = "Material",
                           GAME_FIELD_EFFECTS_PATH = "Prefabs/Effects", BUTTONS_FOLDER_PATH = "View/Textures/ui/buttons",
                           BASKET_FOLDER = "Cells/Basket", APPLE_FOLDER = "Cells/Apple",
                           PORTAL_FOLDER = "View/Textures/GameField/Cells/Portal", PREFABS_FOLDER = "Prefabs",
                           BOOSTERS_GRAPHICS_PATH = "View/Textures/UI/Game Scene Right Panel/InGameBoosters/",
                           BOOSTERS_GRAYSCALE_GRAPHICS_PATH = "View/Textures/UI/Game Scene Right Panel/InGameBoosters/Grayscale/",
                           CELL_SPRITES_ATLAS_PATH = "View/Textures/GameField/Cells/CellSprites",
                           ENTITY_SPRITES_ATLAS_PATH = "View/Textures/GameField/Entities/Entities";

// Names of objects and sprites
constexpr std::string_view ENTITY_KEY = "Entity", ENTITY_SPRITE_KEY = "entity_", CELL_SPRITE_KEY = "cell_",
                           MODIF_SPRITE_KEY = "mod_", WALL_SPRITE_KEY = "wall_", CANDLE_SPRITE_KEY = "candle_goal",
                           APPLE_SPRITE_KEY = "apple_goal", BONUS_SPRITE_KEY = "bonus_goal", MIDDLE_LAYER = "MiddleLayer";

// Scenes as resources name them; ISceneDataManager loads them by Scenes
constexpr std::string_view GAME_SCENE_KEY = "GameScene", ROOT_SCENE_KEY = "Root", LOBBY_SCENE_KEY = "Lobby",
                           ROOM_SCENE_KEY = "RoomScene", ROOMS_SCENE_KEY = "RoomsChooseScene",
                           TRANSITION_SCENE_KEY = "TransitionScene";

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

// Worths that the refill begins with in the developer's panel
constexpr float MIN_SINGLE_CELL_WORTH = 0.3f, MAX_SINGLE_CELL_WORTH = 0.9f, POSSIBLE_MATCH_3_WORTH = 3,
                POSSIBLE_ROCKET_H_WORTH = 11, POSSIBLE_ROCKET_V_WORTH = 12, POSSIBLE_JET_WORTH = 13, POSSIBLE_BOMB_WORTH = 21,
                POSSIBLE_RAINBOW_WORTH = 24, READY_BONUS_ADD_WORTH = 15, PERCENTS_TO_AUTOFILL = 50, FORMULA_A_VALUE = 0.5f,
                FORMULA_B_VALUE = 1, FORMULA_M_VALUE = 1;

// What coins were gained or spent for
constexpr std::string_view BUY_HAMMER_EVENT = "BuyHammer", BUY_DICE_EVENT = "BuyDice", BUY_TRAIN_EVENT = "BuyTrain",
                           BUY_FIREWORK_EVENT = "BuyFirework", BUY_LIVES_EVENT = "BuyLives",
                           BUY_RAINBOW_BOOSTER_EVENT = "BuyRainbowBooster", BUY_ROCKET_BOOSTER_EVENT = "BuyRocketBooster",
                           BUY_AIRSTIKE_BOOSTER_EVENT = "BuyAirstrikeBooster", BUY_BOMB_BOOSTER_EVENT = "BuyBombBooster",
                           BUY_MOVES_BOOSTER_EVENT = "BuyMovesBooster", BUY_MOVES_ROCKET_BOOSTER_EVENT = "BuyMovesRocketBooster",
                           BUY_MOVES_BOMB_BOOSTER_EVENT = "BuyMovesBombBooster",
                           BUY_MOVES_RAINBOW_AND_GLIDER_BOOSTER_EVENT = "BuyMovesRainbowGliderBooster",
                           BUY_MOVES_PLUS_BONUSES_BOOSTER_EVENT = "BuyMovesAndBoostersBooster",
                           BUY_LOT_MOVES_PLUS_BONUSES_BOOSTER_EVENT = "BuyLotOfMovesAndBoostersBooster",
                           GAIN_PAID_COINS_PURCHASE_EVENT = "GainPaidCoinsByPurchase",
                           GAIN_FREE_COINS_LEVEL_COMPLETE_EVENT = "GainFreeCoinsByLevelComplete";

// The boosters chosen before a level, by PreGameBoosterTypes: as special offers name them, and their pictures, each of which has a
// grey one with "_BW" after its name
constexpr std::array<std::string_view, 4> PRE_GAME_BOOSTER_NAMES{"rocket", "bomb", "double_glider", "rainbow"};
constexpr std::array<std::string_view, 4> PRE_GAME_BOOSTER_IMAGES{
    "View/Textures/GameField/Boosters/rocket", "View/Textures/GameField/Boosters/bomb",
    "View/Textures/GameField/Boosters/double_plane", "View/Textures/GameField/Boosters/rainbow"};

// The boosters used inside a level, by InGameBoosterTypes: as special offers name them, and their pictures
constexpr std::array<std::string_view, 4> IN_GAME_BOOSTER_NAMES{"hammer", "dice", "train", "firework"};
constexpr std::array<std::string_view, 4> IN_GAME_BOOSTER_IMAGES{
    "View/Textures/UI/Game Scene Right Panel/InGameBoosters/hammer",
    "View/Textures/UI/Game Scene Right Panel/InGameBoosters/dice", "View/Textures/UI/Game Scene Right Panel/InGameBoosters/train",
    "View/Textures/UI/Game Scene Right Panel/InGameBoosters/firework"};
constexpr std::array<std::string_view, 4> IN_GAME_BOOSTER_GRAYSCALE_IMAGES{
    "View/Textures/UI/Game Scene Right Panel/InGameBoosters/Grayscale/hammer",
    "View/Textures/UI/Game Scene Right Panel/InGameBoosters/Grayscale/dice",
    "View/Textures/UI/Game Scene Right Panel/InGameBoosters/Grayscale/train",
    "View/Textures/UI/Game Scene Right Panel/InGameBoosters/Grayscale/firework"};

}

// Servers of this build's environment; a developer's own build uses the development one.
namespace EnvironmentLinks {
void useServer(std::string address); // for all of them, in place of the build's own
std::string API();
std::string TRACKING_SERVER();
std::string GEO_SERVICE();
std::string HOST_TO_PING(); // with a port: a game server of one's own, which is all the internet that such a game needs
}
