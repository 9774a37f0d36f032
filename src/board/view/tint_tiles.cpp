/*
 * Lays half-transparent dark tiles over the board and past its edges, leaving the given cells
 * clear. showTintAround() visits every grid position, gives a clear cell the tile that fits its
 * clear neighbours and any other cell a full one, then adds four large tiles around the board.
 * They all hang below one holder, which is returned so that the tint can be removed as a whole.
 */
#include "board/view/tint_tiles.h"

#include "board/model/cell.h"
#include "board/model/level_model.h"
#include "engine/drawing.h"
#include "engine/resources.h"

#include <algorithm>

namespace {

// The board shows through, so overlapping tiles would make a darker patch.
constexpr Colour DARK{0x12 / 255.f, 0x0A / 255.f, 0x2A / 255.f, 0.627f};
constexpr float BESIDE = 10, ABOVE = 5; // tiles by which the dark reaches beyond the board

struct Tile {
    const char* picture; // none: all clear
    float angle = 0;
};
constexpr const char *FULL = "fullSprite", *ONE_CORNER = "roundCornerOne", *TWO_CORNERS = "roundCornerTwo",
                     *FOUR_CORNERS = "roundCornerFour";

// A clear cell is rounded where it has no clear neighbours. The bits: left 8, right 4, up 2, down 1.
constexpr std::array<Tile, 16> TILES{{{FOUR_CORNERS},
                                      {TWO_CORNERS},
                                      {TWO_CORNERS, -180},
                                      {nullptr},
                                      {TWO_CORNERS, -270},
                                      {ONE_CORNER},
                                      {ONE_CORNER, -270},
                                      {nullptr},
                                      {TWO_CORNERS, -90},
                                      {ONE_CORNER, -90},
                                      {ONE_CORNER, -180},
                                      {nullptr},
                                      {nullptr},
                                      {nullptr},
                                      {nullptr},
                                      {nullptr}}};

void addTile(Object& holder, Tile tile, Vec3 position, Vec3 scale = {1, 1, 1}) {
    // Clear cells with clear neighbours on two opposite sides, or on three or more, have no corner
    // to round and need no object.
    if (!tile.picture) return;
    Object& object = Object::create("Tint", &holder);
    object.setLocalPosition(position);
    object.setLocalScale(scale);
    object.setLocalAngles({0, 0, tile.angle});
    Sprite& sprite = object.add<Sprite>();
    sprite.picture = resources::picture(std::string("View/Textures/GameField/Cells/Tint/") + tile.picture);
    sprite.colour = DARK;
    sprite.layer = Layer::UI; // over the side panels too
    sprite.order = TINT_ORDER;
}

}

Object* showTintAround(std::span<Cell* const> cells, const LevelModel& model) {
    Object* board = scene::find("LevelView");
    if (!board) return nullptr;
    Object& holder = Object::create("TintHolder", board);

    const auto isClear = [&](GridPosition position) {
        // Null entries are passed over. A position beyond the board matches none of the board's
        // cells, so a clear cell at the edge is rounded there too.
        return std::ranges::any_of(cells, [&](const Cell* cell) { return cell && cell->positionInModel == position; });
    };
    const int columns = model.levelSize.x, rows = model.levelSize.y;
    const Vec3 corner = calculateInitialPoint(1, columns, rows);
    for (int x = 0; x < columns; ++x)
        for (int y = 0; y < rows; ++y) {
            const GridPosition cell{x, y};
            const auto bit = [&](Directions side, unsigned value) { return isClear(cell + step(side)) ? value : 0; };
            // Clear cells on the left and above give 8 | 2 = 10: the tile with one round corner,
            // turned by -180.
            const unsigned beside =
                bit(Directions::LEFT, 8) | bit(Directions::RIGHT, 4) | bit(Directions::UP, 2) | bit(Directions::DOWN, 1);
            addTile(holder, isClear(cell) ? TILES[beside] : Tile{FULL}, corner + toWorld(cell));
        }

    const float width = static_cast<float>(columns), height = static_cast<float>(rows);
    for (const float side : {-1.f, 1.f}) {
        // With 9 columns the right tile is centred on 9.5 and reaches from 4.5, the board's edge,
        // to 14.5.
        addTile(holder, {FULL}, {side * (width + BESIDE) / 2, 0}, {BESIDE, BESIDE * height, 1});
        // Only as wide as the board, since the side tiles, ten times its height, already cover the
        // corners.
        addTile(holder, {FULL}, {0, side * (height + ABOVE) / 2}, {width, ABOVE, 1});
    }
    return &holder;
}
