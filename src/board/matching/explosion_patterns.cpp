/*
 * Works out which cells a special piece hits. PatternsOfExplosions picks one of the shared
 * constant patterns by what the cell holds, and that pattern then gives the area for the cell.
 * Areas are lists of cells on the board that may be hit, while getPatternCoords gives bare
 * positions, for patterns of fixed shape only. The pattern for swapped pairs builds on the simple
 * ones and on the same line tracing as the rocket.
 */
#include "board/matching/explosion_patterns.h"

#include "board/model/common_use_methods.h"

#include <algorithm>

namespace {

using Area = std::vector<Cell*>;

void addOnce(Area& area, Cell* cell) {
    // Null is dropped, and the order of first finds is kept.
    if (cell && std::ranges::find(area, cell) == area.end()) area.push_back(cell);
}
void addOnce(Area& area, const auto& cells) {
    for (Cell* cell : cells) addOnce(area, cell);
}

// Both ways from the place to the edges, over holes and walls; a bare cookie or extra moves end it, and are hit themselves.
void addLine(Area& area, const LevelModel& model, GridPosition from, bool isVertical) {
    Cell* centre = model.getCell(from);
    addOnce(area, centre);
    // The starting cell is in the area by now, so a stopper there is hit alone.
    if (isStopRocketPatternSearch(centre)) return;
    for (const Directions way :
         {isVertical ? Directions::UP : Directions::LEFT, isVertical ? Directions::DOWN : Directions::RIGHT})
        for (GridPosition p = from + step(way); !model.isPositionOutOfBounds(p.x, p.y); p = p + step(way)) {
            Cell* cell = model.getCell(p);
            if (isExplodedForBonus(cell)) addOnce(area, cell);
            // Comes after the adding, so that the stopper itself is hit: from column 3 with a
            // stopper in column 5, the way right takes 4 and 5 but not 6.
            if (isStopRocketPatternSearch(cell)) break;
        }
}

// Offsets count from the piece's own cell, which neither the bomb's twenty nor the glider's four
// include.
class ShapeExplosionPattern : public IExplosionPattern {
public:
    explicit ShapeExplosionPattern(std::vector<GridPosition> offsets) : pattern(std::move(offsets)) {}
    Area getExplodeAreaByPattern(Cell& cellForExplosion, PatternParameter = {}) const override {
        Area area;
        // The area may be shorter than the pattern, as cells that a bonus can't hit are left out.
        for (const GridPosition position : getPatternCoords(cellForExplosion))
            if (Cell* cell = cellForExplosion.model->getCell(position); isExplodedForBonus(cell)) area.push_back(cell);
        return area;
    }
    std::vector<GridPosition> getPatternCoords(const Cell& cellWithBonus) const override {
        std::vector<GridPosition> positions = pattern;
        // Nothing is clipped here: a bomb in the corner {0, 0} also yields {-1, -2}, so callers
        // must expect positions off the board.
        for (GridPosition& position : positions) position = position + cellWithBonus.positionInModel;
        return positions;
    }

private:
    const std::vector<GridPosition> pattern;
};

class RocketExplosionPattern : public IExplosionPattern {
public:
    Area getExplodeAreaByPattern(Cell& cellForExplosion, PatternParameter isVertical) const override {
        Area area;
        // Only a parameter that holds true gives a column; none at all, or a colour, gives a row.
        addLine(area, *cellForExplosion.model, cellForExplosion.positionInModel, isVertical == PatternParameter{true});
        return area;
    }
};

class RainbowExplosionPattern : public IExplosionPattern {
public:
    Area getExplodeAreaByPattern(Cell& cellForExplosion, PatternParameter parameter = {}) const override {
        const LevelModel& model = *cellForExplosion.model;
        // A colour that finds no cells falls through to the prevalent one, just as no colour does.
        if (const auto* color = std::get_if<GemColors>(&parameter); color && *color != GemColors::NONE)
            if (Area area = model.getAllCellsExceptJelly(*color); !area.empty()) return area;
        return model.getPrevalentColorOnField();
    }
};

// clang-format off
const ShapeExplosionPattern BOMB{{
             {-1, -2}, {0, -2}, {1, -2},
    {-2, -1}, {-1, -1}, {0, -1}, {1, -1}, {2, -1},
    {-2,  0}, {-1,  0},          {1,  0}, {2,  0},
    {-2,  1}, {-1,  1}, {0,  1}, {1,  1}, {2,  1},
             {-1,  2}, {0,  2}, {1,  2}}};
// clang-format on
const ShapeExplosionPattern GLIDER{{{0, -1}, {-1, 0}, {1, 0}, {0, 1}}};
const RocketExplosionPattern ROCKET;
const RainbowExplosionPattern RAINBOW;

class SuperExplosionPattern : public IExplosionPattern { // two special pieces swapped together
public:
    Area getExplodeAreaByPattern(Cell& centre, PatternParameter = {}) const override;
    std::vector<GridPosition> getPatternCoords(const Cell& cellWithBonus) const override;

private:
    static Area collectRocketBomb(const Cell& centre);
} const SUPER;

Area SuperExplosionPattern::getExplodeAreaByPattern(Cell& centre, PatternParameter) const {
    const LevelModel& model = *centre.model;
    const GridPosition at = centre.positionInModel;
    Area area;
    // The cell must hold a piece here; getExplodePatternByType gives out this pattern only for
    // such cells.
    switch (centre.entity->doubleBonusType) {
    case DoubleBonusTypes::RAINBOW_RAINBOW:
        std::ranges::copy_if(model.getAllCells(), std::back_inserter(area), [](const Cell* cell) {
            // A bare ingredient is spared, but one under a cover is taken. Cells without a piece
            // count only if they can take damage themselves.
            return cell->entity ? !isIngredient(*cell->entity) || isHaveAnyModifier(*cell->entity)
                                : isCanTakeDamage(*cell, false, false);
        });
        break;
    case DoubleBonusTypes::RAINBOW_ROCKET:
    case DoubleBonusTypes::RAINBOW_JET:
    // No colour is passed on, so the prevalent one is taken.
    case DoubleBonusTypes::RAINBOW_BOMB: return RAINBOW.getExplodeAreaByPattern(centre);
    case DoubleBonusTypes::JET_BOMB:
    case DoubleBonusTypes::JET_ROCKET_H:
    // The partner adds nothing to this area, which is only what lies beside the centre.
    case DoubleBonusTypes::JET_ROCKET_V: addOnce(area, model.getNeighborCells(at)); break;
    case DoubleBonusTypes::JET_JET: addOnce(area, model.getNeighborCells(at, ALL_NEIGHBOURS)); break;
    case DoubleBonusTypes::ROCKET_ROCKET:
        // Both lines start at the centre, which still enters the area once.
        addLine(area, model, at, false);
        addLine(area, model, at, true);
        break;
    case DoubleBonusTypes::ROCKET_BOMB: return collectRocketBomb(centre);
    case DoubleBonusTypes::BOMB_BOMB:
        // Bombs are laid around the neighbours, not the centre. The centre is reached all the
        // same: from the right neighbour it is the offset {-1, 0}.
        for (Cell* neighbour : model.getNeighborCells(at)) addOnce(area, BOMB.getExplodeAreaByPattern(*neighbour));
        break;
    case DoubleBonusTypes::NONE: break;
    }
    return area;
}

// Nine starting places give three rows and three columns. In the corner {0, 0} four of them lie on
// the board, which leaves two rows and two columns.
Area SuperExplosionPattern::collectRocketBomb(const Cell& centre) {
    const LevelModel& model = *centre.model;
    Area area;
    for (int row = -1; row <= 1; row++)
        for (int column = -1; column <= 1; column++) {
            const GridPosition at = centre.positionInModel + GridPosition{column, row};
            if (model.isPositionOutOfBounds(at.x, at.y)) continue;
            // Places in one row trace it again on purpose of reach: if the middle one is a
            // stopper, its own line ends at once, but those beside it still run outwards to the
            // edges.
            addLine(area, model, at, false);
            addLine(area, model, at, true);
        }
    return area;
}

std::vector<GridPosition> SuperExplosionPattern::getPatternCoords(const Cell& cellWithBonus) const {
    if (!cellWithBonus.entity) return {}; // it was destroyed before it could fire
    switch (cellWithBonus.entity->doubleBonusType) {
    case DoubleBonusTypes::BOMB_BOMB: {
        const std::vector<GridPosition> bomb = BOMB.getPatternCoords(cellWithBonus);
        // A copy, because the loop below walks the first list while this one grows. The shifts
        // also fill the hole in the middle: {-1, 0} moved right by one is the centre.
        std::vector<GridPosition> positions = bomb;
        for (const GridPosition position : bomb)
            for (const GridPosition shift : SIDE_NEIGHBOURS)
                if (std::ranges::find(positions, position + shift) == positions.end()) positions.push_back(position + shift);
        return positions;
    }
    case DoubleBonusTypes::JET_BOMB:
    case DoubleBonusTypes::JET_ROCKET_H:
    case DoubleBonusTypes::JET_ROCKET_V: return GLIDER.getPatternCoords(cellWithBonus);
    case DoubleBonusTypes::JET_JET: {
        std::vector<GridPosition> positions = GLIDER.getPatternCoords(cellWithBonus);
        // Needs no search for doubles, since the glider's shape has only the four sides.
        for (const GridPosition diagonal : DIAGONAL_NEIGHBOURS) positions.push_back(cellWithBonus.positionInModel + diagonal);
        return positions;
    }
    // Lines and rainbows depend on what stands on the board, so they have no fixed positions to
    // give.
    default: return {};
    }
}

} // namespace

// Patterns without a fixed shape keep this empty answer.
std::vector<GridPosition> IExplosionPattern::getPatternCoords(const Cell&) const { return {}; }

const IExplosionPattern* PatternsOfExplosions::getExplodePatternByType(const Cell& cell) {
    if (!cell.entity) return nullptr;
    // Asked first, so a swapped pair outranks the piece's own type.
    if (cell.entity->doubleBonusType != DoubleBonusTypes::NONE) return &SUPER;
    return getSimpleExplodePatternByType(cell.entity->bonusType());
}

// The pointers lead to constants that live as long as the program; callers don't own them. Null
// means that this type doesn't explode by a pattern.
const IExplosionPattern* PatternsOfExplosions::getSimpleExplodePatternByType(BonusTypes bonusType) {
    switch (bonusType) {
    case BonusTypes::ROCKET_V:
    // Both rockets share one pattern, so the type is lost here and the caller must pass the
    // direction as the parameter.
    case BonusTypes::ROCKET_H: return &ROCKET;
    case BonusTypes::GLIDER: return &GLIDER;
    case BonusTypes::BOMB: return &BOMB;
    case BonusTypes::RAINBOW: return &RAINBOW;
    default: return nullptr;
    }
}
