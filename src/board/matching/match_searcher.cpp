/*
 * Finds moves by testing prepared swap templates against a flat copy of the board. Both public
 * searches call readBoard first, which refreshes that copy and rebuilds the templates when the
 * column step has changed; the tests then read colours and walls from the copy alone. For a start
 * cell, a cheap look at the colours nearby narrows down the templates, and the first that fits
 * becomes a Combination. Both searches clear and refill the same list, so the result of one is
 * lost with the next.
 */
#include "board/matching/match_searcher.h"

#include "board/matching/combination_comparer.h"

#include <algorithm>

namespace {

// The rim lets a template step off the board without bounds checks: there it meets default places,
// which have no colour and cannot swap.
constexpr int RIM = 4; // the farthest that a template reaches
// The first template that fits is the only one reported for a start, so a cell that could make
// both a bomb and a plain three yields the bomb.
constexpr auto ORDER_OF_CHECK = std::to_array(
    {BonusTypes::RAINBOW, BonusTypes::BOMB, BonusTypes::ROCKET_H, BonusTypes::ROCKET_V, BonusTypes::GLIDER, BonusTypes::SIMPLE});

// Cells of the start's colour close by tell which templates are worth a try. One bit each.
constexpr std::array<GridPosition, 12> LOOKED_AT_FIRST{
    {{-1, 0}, {1, 0}, {0, -1}, {0, 1}, {-1, 1}, {-1, -1}, {1, 1}, {1, -1}, {0, 2}, {0, -2}, {2, 0}, {-2, 0}}};
// The bits follow the order above: 0 to 3 are the sides, 4 to 7 the diagonals, 8 to 11 the cells
// two away.
constexpr std::uint16_t AROUND = 0x0ff, DIAGONALS = 0x0f0, TWO_AWAY = 0xf00;
constexpr std::uint16_t SELECTING = 0x7ff; // the one two columns to the left never narrows the choice
// Written for the diagonal (1, 1) and mirrored for the others: for (1, -1) the shift {1, 2}
// becomes (1, -2).
constexpr GridPosition NEXT_DIAGONAL_SHIFTS[] = {{0, 2}, {1, 2}, {2, 0}, {2, 1}};

constexpr int MULTICOLOR = static_cast<int>(GemColors::MULTICOLOR);

} // namespace

const std::vector<Combination>& MatchSearcher::findAllPossiblesCombinationsOnField(bool keepAllCombinations) {
    readBoard();
    combinations.clear();
    for (const Cell* cell : model->getAllCells()) searchAt(cell->positionInModel);

    // The first look passes over a few rare moves. Before a board counts as dead, everything is tried everywhere.
    if (combinations.empty())
        for (const Cell* cell : model->getAllCells())
            if (const Place& place = places[indexOf(cell->positionInModel)]; place.isStart)
                getAllPossCombinationsAtCell(cell->positionInModel, place.color, 0, PossSearchType::All);

    sendAllPossibleCombinations(combinations);
    if (!keepAllCombinations) CombinationComparer::removeCombinationsWithSameCells(combinations);
    return combinations;
}

// No event is sent here, and the list from the last full search is cleared.
const Combination* MatchSearcher::findCombinationByCell(GridPosition position) {
    readBoard();
    combinations.clear();
    const int start = indexOf(position), color = places[start].color;
    if (color == NOTHING) return nullptr;
    // With no such colour around, near is 0 and every template is tried.
    const auto near = findNeededNeighbWithColors(start, color, AROUND);
    return getAllPossCombinationsAtCell(position, color, near, PossSearchType::All) ? &combinations.front() : nullptr;
}

void MatchSearcher::readBoard() {
    // With 9 rows a column takes 9 + 8 = 17 places, so cell (0, 0) sits at 4 * 17 + 4 = 72.
    const int step = model->levelSize.y + 2 * RIM;
    places.assign(static_cast<std::size_t>((model->levelSize.x + 2 * RIM) * step), Place{});
    // The steps in the templates depend on the height of the board, not on its width. columnStep
    // must be set before they are computed, since step() reads it.
    if (columnStep != step) {
        columnStep = step;
        prepareTemplates();
    }
    for (const Cell* cell : model->getAllCells()) {
        const Entity* entity = cell->entity;
        const bool isBlocked = !cell->modifiers.isEmpty() && isBlockByCellModifier(*cell);
        Place& place = places[indexOf(cell->positionInModel)];
        place.walls = cell->walls;
        // An empty cell can swap too, so a piece may move into a gap with nothing coming back.
        place.canSwap = !isBlocked && (!entity || canBeSwiched(*entity));
        if (!entity) continue;
        place.color = static_cast<std::int8_t>(entity->gemColor());
        place.isStart = place.color > 0 && canBeMached(*entity);
        // A gem under a blocking modifier may still start a search, but no template can use it as
        // a neighbour.
        if (place.isStart && !isBlocked) place.matchingColor = place.color;
    }
}

void MatchSearcher::prepareTemplates() {
    templates.clear();
    for (const BonusTypes type : ORDER_OF_CHECK)
        for (const PossibleCombination& combination : PossiblePatternsHolder::getPatterns(type)) {
            const int mover = combination.indexOfNeibourSwitch;
            const GridPosition gap = combination.switchPosition,
                               moving = mover < 0 ? GridPosition{} : combination.neighbors[mover];
            // The fields not given here start at zero, which near and neighborCount rely on below.
            Template& made = templates.emplace_back(&combination);
            made.gap = static_cast<std::int16_t>(step(gap));
            made.moving = static_cast<std::int16_t>(step(moving));
            made.wayOut = sideTowards(moving - gap);
            made.wayIn = sideTowards(gap - moving);
            for (const GridPosition neighbour : combination.neighbors) {
                made.neighbors[made.neighborCount++] = static_cast<std::int16_t>(step(neighbour));
                const auto known = std::ranges::find(LOOKED_AT_FIRST, neighbour);
                if (known != LOOKED_AT_FIRST.end()) made.near |= 1 << (known - LOOKED_AT_FIRST.begin());
            }
        }
}

int MatchSearcher::indexOf(GridPosition position) const { return step(position + GridPosition{RIM, RIM}); }

void MatchSearcher::searchAt(GridPosition position) {
    const int start = indexOf(position);
    if (!places[start].isStart) return;
    const int color = places[start].color;
    // Once a diagonal was seen, the distant templates are not tried from this start, even when
    // nothing diagonal fits.
    if (const auto diagonal = findNeededNeighbWithColors(start, color, DIAGONALS); diagonal || color == MULTICOLOR) {
        if (checkNextDiagonalCells(start, color))
            getAllPossCombinationsAtCell(position, color, diagonal, PossSearchType::Diagonal);
    } else if (const auto distant = findNeededNeighbWithColors(start, color, TWO_AWAY))
        getAllPossCombinationsAtCell(position, color, distant, PossSearchType::Distant);
}

std::uint16_t MatchSearcher::findNeededNeighbWithColors(int start, int color, std::uint16_t lookAt) const {
    std::uint16_t found = 0;
    for (std::size_t i = 0; i < LOOKED_AT_FIRST.size(); i++) {
        if (!(lookAt >> i & 1)) continue;
        const int there = places[start + step(LOOKED_AT_FIRST[i])].color;
        if (there == color || there == MULTICOLOR) found |= 1 << i;
    }
    return found;
}

// A shape with a diagonal neighbour in it has one more cell a little farther that way.
bool MatchSearcher::checkNextDiagonalCells(int start, int color) const {
    return std::ranges::any_of(DIAGONAL_NEIGHBOURS, [&](GridPosition diagonal) {
        return places[start + step(diagonal)].color != NOTHING &&
               std::ranges::any_of(NEXT_DIAGONAL_SHIFTS, [&](GridPosition shift) {
                   // Only the exact colour counts, not a multicolour gem, which is one way for the
                   // first look to miss a move.
                   return places[start + step({shift.x * diagonal.x, shift.y * diagonal.y})].color == color;
               });
    });
}

bool MatchSearcher::getAllPossCombinationsAtCell(GridPosition position, int color, std::uint16_t near,
                                                 PossSearchType searchType) {
    const int start = indexOf(position);
    // If only the cell two columns to the left was seen, near is 0x800 and selecting is 0, so no
    // template is ruled out by its near cells.
    const std::uint16_t selecting = near & SELECTING;
    for (const Template& pattern : templates) {
        if (selecting && !(pattern.near & selecting)) continue;
        if (searchType != PossSearchType::All && searchType != pattern.combination->searchType) continue;
        if (!testCombinationPattern(pattern, start, color)) continue;

        const PossibleCombination& shape = *pattern.combination;
        Combination& found = combinations.emplace_back();
        found.type = shape.type;
        // The test has shown that the gap can swap, so it is not in the rim and this cell exists.
        found.cellToSwitch = model->getCell(position + shape.switchPosition);
        found.targetCell = shape.getTargetCell(*model, position);
        found.cellsForConvertation.reserve(1 + shape.neighbors.size());
        found.cellsForConvertation.push_back(model->getCell(position));
        for (const GridPosition neighbour : shape.neighbors)
            found.cellsForConvertation.push_back(model->getCell(position + neighbour));
        return true;
    }
    return false;
}

bool MatchSearcher::testCombinationPattern(const Template& pattern, int start, int color) const {
    for (int i = 0; i < pattern.neighborCount; i++) {
        const int there = places[start + pattern.neighbors[i]].matchingColor;
        if (there != color && there != MULTICOLOR) return false;
    }
    const Place &gap = places[start + pattern.gap], &moving = places[start + pattern.moving];
    // A wall stops the move whichever of the two cells holds it.
    return gap.canSwap && moving.canSwap && !gap.walls.has(pattern.wayOut) && !moving.walls.has(pattern.wayIn);
}
