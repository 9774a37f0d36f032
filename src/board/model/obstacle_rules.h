// What each obstacle on a cell is like, a row for each: whoever asks how obstacles differ asks here. What only one of them
// does is code, in a file named after it.
#pragma once

#include "board/model/targets.h"
#include "core/sound_keys.h"
#include "engine/names.h"

#include <algorithm>
#include <array>
#include <optional>
#include <string_view>

// How much of its cell an obstacle takes up, each more than the one before.
enum class Bulk {
    MARK,   // belongs to the cell itself
    BURIED, // lies below all others, which hide it
    FLOOR,  // gems lie loose on it
    GROUND, // a gem there stays when the board is dealt anew
    FULL    // no piece falls, stands or is swapped there
};

// The hits that reach it, added up.
using Reach = unsigned;
constexpr Reach ON_CELL = 1, MATCH_BESIDE = 2, BLAST_BESIDE = 4, KEY_ON_CELL = 8;

enum class Counts { NEVER, EACH_HIT, WHEN_GONE }; // for the goal of removing it

struct CellHit {
    GemColors destroyColor;
    EntityExplosionTypes type;
    bool asNeighbour;
};

struct ObstacleRules {
    ModifierLayers layer = ModifierLayers::UNDEFINED;
    Bulk bulk = Bulk::MARK;
    Reach reach = 0;
    bool isPermanent = false;  // nothing that the player does removes it
    bool startsEmpty = false;  // the board is filled without a piece there
    bool leavesAtOnce = false; // rather than after a clip of its breaking

    void (*whenHit)(Cell&, Modifier&, const CellHit&) = nullptr; // in place of losing a hit point
    void (*whenWorn)(Cell&, int hpLeft) = nullptr;               // in place of sound and count

    Counts counts = Counts::NEVER;
    Target::RemoveTypes goal = Target::RemoveTypes::NONE;
    std::string_view goalPicture = {};

    SoundKeys selectSound = SoundKeys::GEM_SELECT;
    std::optional<SoundKeys> hitSound = {}, destroySound = {}; // the first while it stays

    std::string_view text = {}; // its letter on boards as text, then "*" for its colour, "#" hit points, "xy" columns and rows
};

void hitBottle(Cell& cell, Modifier& bottle, const CellHit& hit);
void hitColoredWoodBox(Cell& cell, Modifier& box, const CellHit& hit);
void hitHat(Cell& cell, Modifier& hat, const CellHit& hit);
void hitPie(Cell& cell, Modifier& pie, const CellHit& hit);
void hitChest(Cell& cell, Modifier& chest, const CellHit& hit);
void shareCandles(Cell& cell, int hpLeft);

constexpr ObstacleRules describeObstacle(CellModifierTypes type) {
    using enum CellModifierTypes;
    using enum SoundKeys;
    using Layer = ModifierLayers;
    using Goal = Target::RemoveTypes;
    switch (type) { // without a default, so that the compiler names whoever is missing
    case NONE: return {};

    // Marks
    case PORTAL: return {.layer = Layer::PORTAL};
    case FALL_DOOR: return {.text = "D"};
    case INGREDIENT_CATCH: return {.text = "E"};
    case INITIAL_GENERATION_BLOCKER: return {.bulk = Bulk::GROUND, .startsEmpty = true, .text = "X"};
    case WALL: return {.layer = Layer::TOP, .bulk = Bulk::GROUND, .isPermanent = true};

    // Under the pieces
    case HIDDEN_STATUE:
        return {.layer = Layer::HIDDEN_STATUE,
                .bulk = Bulk::BURIED,
                .leavesAtOnce = true,
                .counts = Counts::WHEN_GONE,
                .goal = Goal::HIDDEN_STATUE,
                .goalPicture = "cat_goal",
                .text = "Sxy"};
    case PARQUET:
        return {.layer = Layer::BOTTOM,
                .bulk = Bulk::FLOOR,
                .reach = ON_CELL,
                .counts = Counts::EACH_HIT,
                .goal = Goal::PARQUET,
                .goalPicture = "mod_21",
                .destroySound = SUGAR_DESTROY,
                .text = "q#"};
    case TILES:
        return {.layer = Layer::BOTTOM,
                .bulk = Bulk::FLOOR,
                .reach = ON_CELL,
                .counts = Counts::EACH_HIT,
                .destroySound = SUGAR_DESTROY,
                .text = "t#"};
    case STONE:
        return {.layer = Layer::MIDDLE, .bulk = Bulk::GROUND, .isPermanent = true, .selectSound = STONE_SELECT, .text = "s"};

    // In place of a piece
    case WALLPAPER:
        return {.layer = Layer::MIDDLE,
                .bulk = Bulk::FULL,
                .reach = ON_CELL | MATCH_BESIDE | BLAST_BESIDE,
                .counts = Counts::EACH_HIT,
                .goal = Goal::WALLPAPER,
                .goalPicture = "mod_31",
                .selectSound = WALLPAPER_SELECT,
                .destroySound = WALLPAPER_DESTROY,
                .text = "w#"};
    case WOOD_BOX:
        return {.layer = Layer::MIDDLE,
                .bulk = Bulk::FULL,
                .reach = ON_CELL | MATCH_BESIDE,
                .counts = Counts::WHEN_GONE,
                .goal = Goal::WOOD_BOX,
                .goalPicture = "mod_41",
                .selectSound = WOOD_BOX_SELECT,
                .destroySound = WOOD_BOX_DESTROY,
                .text = "W#"};
    case COLORED_WOOD_BOX:
        return {.layer = Layer::MIDDLE,
                .bulk = Bulk::FULL,
                .reach = ON_CELL | MATCH_BESIDE,
                .whenHit = hitColoredWoodBox,
                .counts = Counts::WHEN_GONE,
                .goal = Goal::COLORED_WOOD_BOX,
                .goalPicture = "colorBox",
                .text = "C*#"};
    case BOTTLE:
        return {.layer = Layer::MIDDLE,
                .bulk = Bulk::FULL,
                .reach = ON_CELL | MATCH_BESIDE,
                .whenHit = hitBottle,
                .counts = Counts::WHEN_GONE,
                .goal = Goal::BOTTLE,
                .goalPicture = "bottle_full",
                .selectSound = BOTTLE_SELECT,
                .hitSound = BOTTLE_ACTION,
                .destroySound = BOTTLE_DESTROY,
                .text = "B*#"};
    case BASKET: // its candles are a goal of their own
        return {.layer = Layer::MIDDLE,
                .bulk = Bulk::FULL,
                .reach = ON_CELL | MATCH_BESIDE,
                .whenWorn = shareCandles,
                .goal = Goal::BASKET,
                .goalPicture = "mod_91",
                .selectSound = BASKET_SELECT,
                .hitSound = BASKET_ACTION,
                .destroySound = BASKET_DESTROY,
                .text = "A#"};
    case HAT: // and its apples
        return {.layer = Layer::MIDDLE,
                .bulk = Bulk::FULL,
                .reach = ON_CELL | MATCH_BESIDE,
                .isPermanent = true,
                .startsEmpty = true,
                .whenHit = hitHat,
                .hitSound = HAT_ACTION,
                .text = "H"};
    case PIE:
        return {.layer = Layer::MIDDLE,
                .bulk = Bulk::FULL,
                .reach = MATCH_BESIDE,
                .leavesAtOnce = true,
                .whenHit = hitPie,
                .counts = Counts::WHEN_GONE,
                .goal = Goal::PIE,
                .goalPicture = "pie",
                .hitSound = PIE_ACTION,
                .destroySound = PIE_DESTROY,
                .text = "P#"};
    case CHEST:
        return {.bulk = Bulk::FULL, .reach = KEY_ON_CELL, .whenHit = hitChest, .destroySound = CHEST_DESTROY, .text = "K#"};
    }
    return {};
}

inline constexpr auto OBSTACLES = [] {
    std::array<ObstacleRules, VALUES<CellModifierTypes>.size()> all;
    std::ranges::transform(VALUES<CellModifierTypes>, all.begin(), describeObstacle);
    return all;
}();

constexpr const ObstacleRules& rulesOf(CellModifierTypes type) {
    const auto place = static_cast<std::size_t>(type);
    return OBSTACLES[place < OBSTACLES.size() ? place : 0];
}

// What an obstacle of so many hit points adds to the goal of removing it.
constexpr int countForGoal(CellModifierTypes type, int hp) {
    switch (rulesOf(type).counts) {
    case Counts::NEVER: return 0;
    case Counts::EACH_HIT: return hp;
    case Counts::WHEN_GONE: return hp > 0;
    }
    return 0;
}

// All types that have something in common.
template <auto HAS> constexpr auto obstaclesThat() {
    std::array<CellModifierTypes, std::ranges::count_if(OBSTACLES, HAS)> found{};
    for (std::size_t type = 0, i = 0; type < OBSTACLES.size(); ++type)
        if (HAS(OBSTACLES[type])) found[i++] = static_cast<CellModifierTypes>(type);
    return found;
}
template <Bulk MOST>
inline constexpr auto OBSTACLES_UP_TO = obstaclesThat<[](const ObstacleRules& it) { return it.bulk <= MOST; }>();
