/*
 * Tests colours by putting them on the real board and asking the match searchers what they see.
 * checkCombinationOnColors settles which colours come into question, and checkCombinationOnColor
 * tries one of them while a TrialColor holds the board in that state. The trial is undone when
 * that object goes out of scope, so the board is the same after each try, whether it succeeds or
 * not.
 */
#include "board/refill/color_checker.h"

#include "board/model/common_use_methods.h"
#include "board/model/entity_pool.h"
#include "board/refill/chance.h"

namespace {

// Colours what has none yet, gaps too, for as long as it lives.
class TrialColor {
public:
    TrialColor(EntityCreatorAndPool& pool, std::span<Cell* const> cells, GemColors color) : pool(pool) {
        for (Cell* cell : cells) {
            // A gap gets a colourless gem, which then passes the test below and is coloured like
            // the others. Pieces that have a colour already are left alone and not remembered.
            if (!cell->entity) {
                cell->entity = &pool.createEntity(GemColors::NONE);
                filled.push_back(cell);
            }
            if (!isCurrentColor(*cell->entity, GemColors::NONE)) continue;
            cell->entity->subtype = static_cast<int>(color);
            colored.push_back(cell->entity);
        }
    }
    ~TrialColor() {
        // Colours come off first, so that no piece is touched after it has gone back to the pool.
        for (Entity* entity : colored) entity->subtype = 0;
        for (Cell* cell : filled) pool.addToPool(*std::exchange(cell->entity, nullptr));
    }

private:
    EntityCreatorAndPool& pool;
    std::vector<Cell*> filled;
    std::vector<Entity*> colored;
};

}

GFF_ColorChecker::GFF_ColorChecker(LevelModel& board) : BaseComponent(board) {
    for (int color = 1; color <= model->colorLimit; ++color) allPossibleColors.push_back(static_cast<GemColors>(color));
}

GemColors GFF_ColorChecker::checkCombinationOnColors(std::span<Cell* const> cells, BonusTypes type, Swaps lastSwaps) {
    GemColors given = GemColors::NONE;
    for (const Cell* cell : cells) {
        // A bonus counts as a colour of its own: next to a gem of colour 2 it makes two colours,
        // and the group is refused. Gaps, colourless and multicoloured gems decide nothing.
        const GemColors color = isContainBonus(cell) ? GemColors::MAX : cell->entity ? cell->entity->gemColor() : GemColors::NONE;
        if (color == GemColors::NONE || color == GemColors::MULTICOLOR) continue;
        if (given != GemColors::NONE && color != given) return GemColors::NONE;
        given = color;
    }
    // A colour that is given is the only one tried, since any other would leave the group mixed.
    if (given != GemColors::NONE) {
        const bool isOfLevel = std::ranges::find(allPossibleColors, given) != allPossibleColors.end();
        return isOfLevel && checkCombinationOnColor(cells, type, lastSwaps, given) ? given : GemColors::NONE;
    }

    // The first colour that passes is taken, so the shuffle is what makes the choice random. The
    // search above doesn't depend on the order of the list.
    shuffleList(allPossibleColors);
    for (const GemColors color : allPossibleColors)
        if (checkCombinationOnColor(cells, type, lastSwaps, color)) return color;
    return GemColors::NONE;
}

bool GFF_ColorChecker::checkCombinationOnColor(std::span<Cell* const> cells, BonusTypes type, Swaps lastSwaps, GemColors color) {
    // Lives until the result below has been worked out, so every check sees the coloured board.
    // The group must have at least one cell.
    const TrialColor trial(*model->entityCreator, cells, color);
    const Combination* move = matchSearcher.findCombinationByCell(cells[0]->positionInModel);
    return move && move->type == type &&
           std::ranges::none_of(cells, [&](Cell* cell) { return isInMatch(*cell) || isInStrongerMove(*cell, type); }) &&
           std::ranges::none_of(lastSwaps, [&](const SwitchPair& swap) { return isMatchedBy(swap, color); });
}

// Beside another group of the colour, the two can make more than was planned.
bool GFF_ColorChecker::isInStrongerMove(const Cell& cell, BonusTypes type) {
    const Combination* move = matchSearcher.findCombinationByCell(cell.positionInModel);
    // A lower priority number means a stronger move.
    return move && CommonUseMethods::convertTypeToPriority(move->type) < CommonUseMethods::convertTypeToPriority(type);
}

bool GFF_ColorChecker::isMatchedBy(const SwitchPair& swap, GemColors color) {
    if (!isContainGem(swap.startCell) || !isContainGem(swap.destinationCell)) return false;
    // The pieces are exchanged for the test and put back before the only return that follows; a
    // return in between would leave the player's board changed. A match counts only if a swapped
    // gem of the tried colour is part of it.
    std::swap(swap.startCell->entity, swap.destinationCell->entity);
    const bool isMatched = std::ranges::any_of(std::array{swap.startCell, swap.destinationCell}, [&](Cell* cell) {
        return isCurrentColor(*cell->entity, color) && isInMatch(*cell);
    });
    std::swap(swap.startCell->entity, swap.destinationCell->entity);
    return isMatched;
}

bool GFF_ColorChecker::isInMatch(Cell& cell) {
    // The regions through the cell are only candidates; the comparer decides whether one is a real
    // match.
    return std::ranges::any_of(searcher.getRawCombinationsByColor(cell),
                               [&](const RawCombination& region) { return comparer.isMatch(region); });
}
