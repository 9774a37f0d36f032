/*
 * Builds the outline of the board one cell at a time from four kinds of piece. The constructor
 * measures the pieces and the cell, and addBorders goes through the table of sides, skips those
 * with a neighbour, and chooses a piece for each end of the others. Positions are counted from the
 * middle of the cell, because place hangs every piece under the cell's view. Two cells that touch
 * draw nothing between them.
 */
#include "board/view/borders_helper.h"

#include "board/model/level_model.h"
#include "board/view/cell_view.h"
#include "engine/resources.h"
#include "engine/templates.h"

#include <string_view>

namespace {

constexpr const char* BORDER = "View/Textures/GameField/Cells/Borders/Border";
constexpr const char* BORDER_SHEET = "View/Textures/GameField/Cells/Borders/BorderSheet";
constexpr const char* CELL_SPRITES = "View/Textures/GameField/Cells/CellSprites";

using Neighbour = NeigbourCellPosition;

struct Corner {                    // one end of a side's line
    Neighbour diagonal;            // the cell across this corner
    Neighbour side;                // the cell that the line would lead on to
    float end;                     // which way along the side: 1 is right or up
    Vec3 innerAngles, outerAngles; // 180 about x or y mirrors
};

struct Side {
    Neighbour neighbour;
    Vec2 outwards, along;
    float angle; // of its line
    Corner corners[2];
};

// The rows use the same layout turned about: corners run along the side with end 1 first, and
// their angles turn or mirror one picture of each kind to fit. For left and right the line itself
// is turned upright by 90 or 270.
constexpr Side SIDES[] = {
    {Neighbour::left,
     {-1, 0},
     {0, 1},
     90,
     {{Neighbour::left_up, Neighbour::up, 1, {0, 180, 0}, {0, 0, 0}},
      {Neighbour::left_down, Neighbour::down, -1, {180, 180, 0}, {180, 0, 0}}}},
    {Neighbour::right,
     {1, 0},
     {0, 1},
     270,
     {{Neighbour::right_up, Neighbour::up, 1, {0, 0, 0}, {0, 180, 0}},
      {Neighbour::right_down, Neighbour::down, -1, {180, 0, 0}, {180, 180, 0}}}},
    {Neighbour::up,
     {0, 1},
     {1, 0},
     0,
     {{Neighbour::right_up, Neighbour::right, 1, {0, 180, 90}, {0, 0, -90}},
      {Neighbour::left_up, Neighbour::left, -1, {0, 0, 90}, {0, 180, -90}}}},
    {Neighbour::down,
     {0, -1},
     {1, 0},
     180,
     {{Neighbour::right_down, Neighbour::right, 1, {0, 0, -90}, {0, 180, 90}},
      {Neighbour::left_down, Neighbour::left, -1, {0, 180, -90}, {0, 0, 90}}}},
};

}

BordersHelper::BordersHelper() {
    const auto sheet = resources::sheet(BORDER_SHEET);
    // Half sizes, since pieces are placed by their middles: 100 pixels at 100 pixels per unit give
    // 0.5. A name that the sheet lacks gives a piece without a picture.
    const auto piece = [&](std::string_view name) -> Piece {
        for (const Picture* picture : sheet)
            if (picture->name == name) return {picture, picture->size * (0.5f / picture->pixelsPerUnit)};
        return {};
    };
    line = piece("line"), flat = piece("flat"), inner = piece("inner"), outer = piece("outer");
    if (const Picture* cell = resources::picture(CELL_SPRITES)) halfCell = cell->size.x / cell->pixelsPerUnit / 2;
}

void BordersHelper::addBorders(const Cell& cell) const {
    const auto neighbours = cell.model->getAllNeighbourCells(cell);
    // The array has a slot for each position, indexed by the enum's value, and holds null where
    // the board has no cell.
    const auto exists = [&](Neighbour position) { return neighbours[static_cast<int>(position)] != nullptr; };
    for (const Side& side : SIDES) {
        if (exists(side.neighbour)) continue;
        // Counts outwards from the cell's edge, and along from the middle of the side. With
        // halfCell 0.5 and line.half {0.4, 0.05}, the line on the left lies at (-0.55, 0).
        const auto at = [&](float outwards, float along) { return side.outwards * (halfCell + outwards) + side.along * along; };
        place(cell, line, {0, 0, side.angle}, at(line.half.y, 0));
        for (const Corner& corner : side.corners) {
            // Where the line stops, signed by direction. With the line above and outer.half {0.1,
            // 0.1}, the upper outer corner on the left lies at (-0.6, 0.5). Corner pieces take
            // half.x as outwards and half.y as along; line and flat take them the other way round.
            const float end = line.half.x * corner.end;
            // The diagonal cell is asked first, as it makes a notch whether or not the side cell
            // exists. Without it, a missing side cell means that the outline turns round this
            // cell, and an existing one that it runs straight on.
            if (exists(corner.diagonal))
                place(cell, inner, corner.innerAngles, at(inner.half.x, end + inner.half.y * corner.end));
            else if (!exists(corner.side))
                place(cell, outer, corner.outerAngles, at(outer.half.x, end + outer.half.y * corner.end));
            else
                place(cell, flat, {0, 0, side.angle}, at(flat.half.y, end + flat.half.x * corner.end));
        }
    }
}

void BordersHelper::place(const Cell& cell, const Piece& piece, Vec3 angles, Vec2 position) {
    Object* border = cell.view ? instantiate(BORDER, &cell.view->object()) : nullptr;
    if (!border) return;
    border->get<Sprite>()->picture = piece.picture;
    border->setLocalAngles(angles);
    border->setLocalPosition(position);
}
