// Every enumeration of the board, and the grid's coordinates: x is the column, y the row, row 0 on top. Level files hold pieces
// and obstacles as numbers: new ones go to the end.
#pragma once

#include "core/types.h"

#include <array>
#include <cstdint>
#include <initializer_list>

struct GridPosition {
    int x = 0, y = 0;
    template <class J> void json(J& j) { j.list(x, y); }
    bool operator==(const GridPosition&) const = default;
    auto operator<=>(const GridPosition&) const = default; // column by column, as every walk over the board goes
};
constexpr GridPosition operator+(GridPosition a, GridPosition b) { return {a.x + b.x, a.y + b.y}; }
constexpr GridPosition operator-(GridPosition a, GridPosition b) { return {a.x - b.x, a.y - b.y}; }

// Pieces

enum class EntityTypes { NONE, GEM, BONUS, INGREDIENT, COOKIE, TULIP, ADDITIONAL_MOVES, KEY };
enum class GemColors { NONE, RED, YELLOW, BLUE, MAGENTA, GREEN, PINK, MULTICOLOR, MAX };
enum class BonusTypes { SIMPLE = -1, NONE, ROCKET_V, ROCKET_H, GLIDER, BOMB, RAINBOW, MAX }; // SIMPLE: a plain match
enum class DoubleBonusTypes { // two special pieces swapped together; JET is the glider
    NONE,
    ROCKET_BOMB,
    RAINBOW_RAINBOW,
    JET_JET,
    ROCKET_ROCKET,
    BOMB_BOMB,
    JET_BOMB,
    JET_ROCKET_H,
    JET_ROCKET_V,
    RAINBOW_BOMB,
    RAINBOW_JET,
    RAINBOW_ROCKET
};
enum class IngredientTypes { NONE, INGREDIENT_1, INGREDIENT_2 };
enum class EntityModifierTypes { NONE, ICE, CHAIN, WINDOW };

// Cells

enum class CellModifierTypes {
    NONE,
    STONE,
    PARQUET,
    WALLPAPER,
    WOOD_BOX,
    HIDDEN_STATUE,
    PORTAL,
    WALL,
    BOTTLE,
    BASKET,
    INITIAL_GENERATION_BLOCKER,
    FALL_DOOR,
    TILES,
    INGREDIENT_CATCH,
    COLORED_WOOD_BOX,
    HAT,
    PIE,
    CHEST
};

enum class Directions { LEFT, RIGHT, DOWN, UP };
constexpr Directions opposite(Directions side) { return static_cast<Directions>(static_cast<int>(side) ^ 1); }
constexpr std::array WALL_ORDER{Directions::LEFT, Directions::RIGHT, Directions::UP, Directions::DOWN};
constexpr GridPosition step(Directions direction) {
    constexpr GridPosition STEPS[] = {{-1, 0}, {1, 0}, {0, 1}, {0, -1}};
    return STEPS[static_cast<int>(direction)];
}
constexpr Directions sideTowards(GridPosition way) { // that is not nowhere
    if (way.x != 0) return way.x < 0 ? Directions::LEFT : Directions::RIGHT;
    return way.y < 0 ? Directions::UP : Directions::DOWN;
}

// Some of a cell's four walls, as the level file's bits.
class Walls {
public:
    constexpr Walls(std::uint8_t bits = 0) : bits(bits) {}
    constexpr Walls(std::initializer_list<Directions> sides) : bits(0) {
        for (const Directions side : sides) set(side, true);
    }
    constexpr bool has(Directions side) const { return bits & bit(side); }
    constexpr void set(Directions side, bool stands) { bits = stands ? bits | bit(side) : bits & ~bit(side); }
    constexpr std::uint8_t value() const { return bits; }
    bool operator==(const Walls&) const = default;
private:
    static constexpr std::uint8_t bit(Directions side) {
        constexpr std::uint8_t BITS[] = {8, 4, 1, 2};
        return BITS[static_cast<int>(side)];
    }
    std::uint8_t bits;
};
constexpr Walls ALL_WALLS{Directions::LEFT, Directions::RIGHT, Directions::UP, Directions::DOWN};

enum class NeigbourCellPosition { left, right, up, down, left_up, left_down, right_up, right_down };

// Damage

enum class EntityExplosionTypes {
    NONE,
    GEM,
    RAINBOW_GEM,
    COMBINATION,
    BOMB,
    JET,
    JET_ACTION,
    ROCKET,
    ROCKET_V,
    ROCKET_H,
    RAINBOW,
    BOMB_BOMB,
    JET_JET,
    RAINBOW_RAINBOW,
    ROCKET_ROCKET,
    JET_BOMB,
    JET_ROCKET,
    ROCKET_BOMB,
    RAINBOW_BOMB,
    RAINBOW_ROCKET,
    RAINBOW_JET,
    KEY_CHEST
};
enum class DamageType {
    NONE,
    ENTITY_MODIFIER,
    CELL_MODIFIER,
    BONUS,
    GEM,
    INGREDIENT,
    COOKIE,
    TULIP,
    CANDLE,
    ADDITIONAL_MOVES,
    APPLE
};
enum class HammerDamageType {
    COOKIE,
    GEM,
    BONUS,
    MIDDLE_LAYER_MODIFIER,
    LOWER_LAYER_MODIFIER,
    ENTITY_MODIFIER,
    ADDITIONAL_MOVES
};

// Triggers of a piece's animator; each has its name in lower case.
enum class EntityAnimationTypes { APPEAR, TIP, RESET_TIP, DESTROY, RESET, PORTAL_IN, PORTAL_OUT };
