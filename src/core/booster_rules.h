// What each booster is called, looks like and counts for, a row for each. What it does on the board is a command.
#pragma once

#include "core/application_constants.h"
#include "core/economy_config.h"
#include "core/reward_configs.h"
#include "core/tracking.h"
#include "engine/names.h"

// A row owns no text: its views point at literals and constants that last as long as the program,
// so it can be copied and kept. The rows below are designated initialisers, which must follow the
// order of these members; a new member has to take the same place in each row.
struct BoosterRules {
    // Key and name are the same word in all rows but that of TWO_GLIDERS, so mixing them up shows
    // with that booster alone.
    std::string_view key;                  // in the document with prices
    std::string_view name;                 // as special offers call it
    std::string_view picture, greyPicture; // grey while it is locked

    // Where it is sold
    std::string_view header, message = "Do you want to buy a booster ?";

    std::string_view purchase; // what its coins were spent for
    Tracking use;
    // Says which count of the document belongs to this booster, without holding a document. For
    // HAMMER, config.*rules.initial reads config.hammer.
    int InitialInventoryConfig::* initial; // what a new player gets
    // The same for a reward. The in-game boosters have fields of their own name there, the
    // pre-game ones numbered fields, so the pairing can be seen in these rows alone.
    int RewardItem::* gift;
};

// The type of the argument selects the table: this overload serves boosters used during a level,
// the one below those chosen before it. Being constexpr, a row can also be looked up at compile
// time.
constexpr BoosterRules rulesOf(InGameBoosterTypes type) {
    switch (type) { // without a default, so that the compiler names whoever is missing
    // The player reads "Mitten"; the keys, pictures and events say hammer. A change to the header
    // leaves stored data and prices alone, a change to the key doesn't.
    case InGameBoosterTypes::HAMMER:
        return {.key = "hammer",
                .name = "hammer",
                .picture = "View/Textures/UI/Game Scene Right Panel/InGameBoosters/hammer",
                .greyPicture = "View/Textures/UI/Game Scene Right Panel/InGameBoosters/Grayscale/hammer",
                .header = "Mitten",
                .message = "Mitten damages one game field Cell without using a move",
                .purchase = ApplicationConstants::BUY_HAMMER_EVENT,
                .use = Tracking::IN_GAME_BOOST_USE_1,
                .initial = &InitialInventoryConfig::hammer,
                .gift = &RewardItem::hammer};
    case InGameBoosterTypes::DICE:
        return {.key = "dice",
                .name = "dice",
                .picture = "View/Textures/UI/Game Scene Right Panel/InGameBoosters/dice",
                .greyPicture = "View/Textures/UI/Game Scene Right Panel/InGameBoosters/Grayscale/dice",
                .header = "Dices",
                .message = "Dices swaps every free Pieces without using a move",
                .purchase = ApplicationConstants::BUY_DICE_EVENT,
                .use = Tracking::IN_GAME_BOOST_USE_2,
                .initial = &InitialInventoryConfig::dice,
                .gift = &RewardItem::dice};
    case InGameBoosterTypes::TRAIN:
        return {.key = "train",
                .name = "train",
                .picture = "View/Textures/UI/Game Scene Right Panel/InGameBoosters/train",
                .greyPicture = "View/Textures/UI/Game Scene Right Panel/InGameBoosters/Grayscale/train",
                .header = "Train",
                .message = "Train damages one Row at game field without using a move",
                .purchase = ApplicationConstants::BUY_TRAIN_EVENT,
                .use = Tracking::IN_GAME_BOOST_USE_3,
                .initial = &InitialInventoryConfig::train,
                .gift = &RewardItem::train};
    // The enumerator is plural, but the key, the pictures and both fields are singular. The key
    // has to match the price document letter for letter.
    case InGameBoosterTypes::FIREWORKS:
        return {.key = "firework",
                .name = "firework",
                .picture = "View/Textures/UI/Game Scene Right Panel/InGameBoosters/firework",
                .greyPicture = "View/Textures/UI/Game Scene Right Panel/InGameBoosters/Grayscale/firework",
                .header = "Firework",
                .message = "Firework damages one Column at game field without using a move",
                .purchase = ApplicationConstants::BUY_FIREWORK_EVENT,
                .use = Tracking::IN_GAME_BOOST_USE_4,
                .initial = &InitialInventoryConfig::firework,
                .gift = &RewardItem::firework};
    }
    // Reached by a value that is none of the enumerators, such as a number cast to the type. The
    // row has empty texts and null member pointers, so initial and gift must not be applied to an
    // object.
    return {};
}

// These rows give no message and so keep the default question. Their grey pictures lie beside the
// coloured ones with _BW at the end, not in a Grayscale folder.
constexpr BoosterRules rulesOf(PreGameBoosterTypes type) {
    switch (type) {
    // The number in use and the one in gift agree in each row of this table: rocket 1, bomb 2,
    // gliders 3, rainbow 4. Swapping two would count or hand out the wrong booster.
    case PreGameBoosterTypes::ROCKET:
        return {.key = "rocket",
                .name = "rocket",
                .picture = "View/Textures/GameField/Boosters/rocket",
                .greyPicture = "View/Textures/GameField/Boosters/rocket_BW",
                .header = "Rocket",
                .purchase = ApplicationConstants::BUY_ROCKET_BOOSTER_EVENT,
                .use = Tracking::BOOST_USE_1,
                .initial = &InitialInventoryConfig::rocket,
                .gift = &RewardItem::preLevelBooster1};
    case PreGameBoosterTypes::BOMB:
        return {.key = "bomb",
                .name = "bomb",
                .picture = "View/Textures/GameField/Boosters/bomb",
                .greyPicture = "View/Textures/GameField/Boosters/bomb_BW",
                .header = "Bomb",
                .purchase = ApplicationConstants::BUY_BOMB_BOOSTER_EVENT,
                .use = Tracking::BOOST_USE_2,
                .initial = &InitialInventoryConfig::bomb,
                .gift = &RewardItem::preLevelBooster2};
    // One booster under several spellings: doubleGlider in the documents, double_glider in offers,
    // double_plane for the pictures and an airstrike event for the purchase. Each has its own
    // reader, so they can't be made alike here alone.
    case PreGameBoosterTypes::TWO_GLIDERS:
        return {.key = "doubleGlider",
                .name = "double_glider",
                .picture = "View/Textures/GameField/Boosters/double_plane",
                .greyPicture = "View/Textures/GameField/Boosters/double_plane_BW",
                .header = "Gliders",
                .purchase = ApplicationConstants::BUY_AIRSTIKE_BOOSTER_EVENT,
                .use = Tracking::BOOST_USE_3,
                .initial = &InitialInventoryConfig::doubleGlider,
                .gift = &RewardItem::preLevelBooster3};
    case PreGameBoosterTypes::RAINBOW:
        return {.key = "rainbow",
                .name = "rainbow",
                .picture = "View/Textures/GameField/Boosters/rainbow",
                .greyPicture = "View/Textures/GameField/Boosters/rainbow_BW",
                .header = "Rainbow",
                .purchase = ApplicationConstants::BUY_RAINBOW_BOOSTER_EVENT,
                .use = Tracking::BOOST_USE_4,
                .initial = &InitialInventoryConfig::rainbow,
                .gift = &RewardItem::preLevelBooster4};
    }
    // As above: an empty row with null member pointers, though its message still holds the default
    // question.
    return {};
}
