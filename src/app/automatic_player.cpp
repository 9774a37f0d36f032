/*
 * Plays a level by giving each move it finds a worth and making the best one. play() first notes
 * the cells that unfinished goals wait for, then lists bonuses to fire and swaps to make, rates
 * them and passes the highest on to the level. A rating adds up what the match, blast or rainbow
 * would hit at once; falling gems count only through a small allowance. Moves already tried are
 * remembered until the number of moves changes, so one that the level turned down isn't chosen
 * again.
 */
#include "app/automatic_player.h"

#include "board/engine/swap_rules.h"
#include "board/model/level_model.h"
#include "board/model/obstacle_rules.h"

#include <algorithm>

namespace {

// What things are worth to one who wants to win, measured in gems of a goal.
constexpr double OBSTACLE_OF_GOAL = 1.6, PATH_OF_INGREDIENT = 1.2, BONUS_OF_GOAL = 2;
// Small enough to decide mostly between moves that are otherwise alike: in row 8, LOW_CELL adds 8
// * 0.003 = 0.024 to a hit, less than half of ANY_CELL.
constexpr double OBSTACLE_IN_THE_WAY = 0.25, ANY_CELL = 0.05, ANY_MATCH = 0.3, LOW_CELL = 0.003, STIRRED = 0.05;
constexpr int MOST_STIRRED = 6;
constexpr double FLIGHT_OF_GLIDER = 1.8, PAIR = 3, PAIR_FACTOR = 1.7, RAINBOW_IN_PAIR = 12;
constexpr double NEW_RAINBOW = 5, NEW_BOMB = 3, NEW_ROCKET = 2, NEW_GLIDER = 1.5;

// The order counts: worthOfMatch() takes them by index as right, left, down and up. y grows
// downwards.
constexpr std::array SIDES{GridPosition{1, 0}, GridPosition{-1, 0}, GridPosition{0, 1}, GridPosition{0, -1}};

bool isOfUse(const Cell* cell) { return isContainGem(cell) || isContainBonus(cell); }
// NONE as the colour stands for a blast, which suits any obstacle it reaches. A match beside the
// cell needs an obstacle that can be hit from there, and then a fitting colour: a red match does
// nothing to a blue one.
bool wearsObstacle(const Cell& cell, GemColors colour, bool isBeside) { // the highest one keeps the hit from the others
    const Modifier* highest = cell.getHigestModifier();
    if (!highest || (isBeside && !(rulesOf(highest->cellModifierType()).reach & MATCH_BESIDE))) return false;
    if (colour == GemColors::NONE) return true;
    if (highest->cellModifierType() == CellModifierTypes::PIE) return highest->hasSlice(colour);
    return highest->color == GemColors::NONE || highest->color == GemColors::MULTICOLOR || highest->color == colour;
}
// A goal for rockets takes both directions, so a caller that doesn't know which one will come may
// ask with either.
bool asksFor(const Target& goal, BonusTypes bonus) {
    if (!goal.isBonusCollect()) return false;
    const bool isRocket = bonus == BonusTypes::ROCKET_V || bonus == BonusTypes::ROCKET_H;
    return goal.collectGoal == Target::CollectTypes::BONUS || (isRocket ? goal.isRocketCollect() : goal.getBonusType() == bonus);
}
bool isRainbow(const Cell& cell) { return isContainBonus(&cell) && cell.entity->bonusType() == BonusTypes::RAINBOW; }

}

bool AutomaticPlayer::play() {
    // The exchange stores the new count and returns the old one: if they differ, a move was spent,
    // the board is another and the refusals no longer hold.
    if (std::exchange(movesBefore, level.moves()) != level.moves()) refused.clear();
    findWhatIsLeft();
    std::vector<Move> moves = findMoves();
    std::erase_if(moves, [&](const Move& move) { return std::ranges::find(refused, move) != refused.end(); });
    // With nothing left to try, the level's own choice is made, and its answer is returned.
    if (moves.empty()) return level.playBestMove();

    const Move best = *std::ranges::max_element(moves, {}, &Move::worth);
    refused.push_back(best); // forgotten as soon as it has spent a move
    // Equal ends mark a bonus that is fired where it lies instead of being swapped.
    if (best.from != best.to)
        level.swap(best.from, best.to);
    else {
        level.tap(best.from);
        level.tap(best.from);
    }
    return true;
}

// Gem goals are left out, as gems come anew. The rest is asked as for a blast, without a colour,
// so a cell counts if a direct hit of whatever colour would help a goal.
void AutomaticPlayer::findWhatIsLeft() {
    waiting.clear();
    for (const auto& [key, goal] : level.board().targets.levelTargets)
        for (const Cell* cell : level.board().getAllCells())
            if (!goal.isCompleted() && !goal.isGemCollect() && worthForGoal(goal, *cell, GemColors::NONE, false) > 0)
                waiting.insert(cell->positionInModel);
}

std::vector<AutomaticPlayer::Move> AutomaticPlayer::findMoves() const {
    std::vector<Move> moves;
    for (const Cell* cell : level.board().getAllCells()) {
        if (!isOfUse(cell) || isBlockByCellModifier(*cell) || isHaveAnyModifier(*cell->entity)) continue;
        const GridPosition at = cell->positionInModel;
        // A rainbow has no blast of its own here and is rated only as part of a swap.
        if (isContainBonus(cell) && !isRainbow(*cell)) moves.push_back({at, at, worthOfFiring(at, cell->entity->bonusType())});
        // Right and down are enough: the pair to the left or above was looked at from the other
        // cell.
        for (const GridPosition way : {GridPosition{1, 0}, GridPosition{0, 1}})
            if (const Cell* other = level.board().getCell(at + way);
                isOfUse(other) && whyNotSwap(*cell, other) == SwapRefusal::NONE)
                if (const double worth = worthOfSwap(*cell, *other); worth > 0) moves.push_back({at, at + way, worth});
    }
    return moves;
}

double AutomaticPlayer::worthOfSwap(const Cell& first, const Cell& second) const {
    const GridPosition from = first.positionInModel, to = second.positionInModel;
    const bool isFirstBonus = isContainBonus(&first), isSecondBonus = isContainBonus(&second);
    // Has to come before the checks for a single rainbow, which expect a gem on the other side.
    // Two rainbows are worth 3 + 2 * 12 = 27, as firing one alone counts 0.
    if (isFirstBonus && isSecondBonus)
        return PAIR + (isRainbow(first) + isRainbow(second)) * RAINBOW_IN_PAIR +
               PAIR_FACTOR * (worthOfFiring(to, first.entity->bonusType()) + worthOfFiring(to, second.entity->bonusType()));
    if (isRainbow(first)) return worthOfRainbow(second);
    if (isRainbow(second)) return worthOfRainbow(first);

    // A swap can make a match at both ends, so both are rated.
    double worth = worthOfMatch(from, from, to) + worthOfMatch(to, from, to);
    if (isFirstBonus) worth += worthOfFiring(to, first.entity->bonusType()); // it fires where it is swapped to
    if (isSecondBonus) worth += worthOfFiring(from, second.entity->bonusType());
    return worth;
}

// Of the gem that comes to lie there.
double AutomaticPlayer::worthOfMatch(GridPosition at, GridPosition from, GridPosition to) const {
    const GemColors colour = colourAfter(at, from, to);
    // Also keeps run() finite: it stops at the edge because there is no colour there, which would
    // be the same as NONE.
    if (colour == GemColors::NONE) return 0;
    const auto isSame = [&](GridPosition other) { return colourAfter(other, from, to) == colour; };
    const auto run = [&](GridPosition way) {
        int length = 0;
        for (GridPosition next = at + way; isSame(next); next = next + way) ++length;
        return length;
    };
    const int right = run(SIDES[0]), left = run(SIDES[1]), down = run(SIDES[2]), up = run(SIDES[3]);
    // The gem itself isn't counted, so 2 means three in a row and 4 means five.
    const int across = left + right, upright = up + down;

    Cells cells;
    if (across >= 2)
        for (int x = -left; x <= right; ++x) cells.insert(at + GridPosition{x, 0});
    if (upright >= 2)
        for (int y = -up; y <= down; ++y) cells.insert(at + GridPosition{0, y});
    bool isSquare = false;
    // Tries the four squares of two by two that have this gem in a corner. Cells shared with a row
    // are held once, as the positions are kept in a set.
    for (const int x : {-1, 1})
        for (const int y : {-1, 1}) {
            const std::array others{at + GridPosition{x, 0}, at + GridPosition{0, y}, at + GridPosition{x, y}};
            if (!std::ranges::all_of(others, isSame)) continue;
            isSquare = true;
            cells.insert(at), cells.insert(others.begin(), others.end());
        }
    if (cells.empty()) return 0;

    double worth = ANY_MATCH + worthOfHits(cells, colour);
    // Only the first that fits is added, so the order goes from the most valuable down. With
    // across 4 and upright 2 it is a rainbow, not a bomb; four in a row, across 3, adds 2 for the
    // rocket and 2 more if a goal asks for one.
    if (across >= 4 || upright >= 4)
        worth += NEW_RAINBOW + worthForGoals(BonusTypes::RAINBOW);
    else if (across >= 2 && upright >= 2)
        worth += NEW_BOMB + worthForGoals(BonusTypes::BOMB);
    else if (across == 3 || upright == 3)
        worth += NEW_ROCKET + worthForGoals(BonusTypes::ROCKET_V);
    else if (isSquare)
        worth += NEW_GLIDER + worthForGoals(BonusTypes::GLIDER);
    return worth;
}

double AutomaticPlayer::worthForGoals(BonusTypes bonus) const {
    return std::ranges::any_of(level.board().targets.levelTargets,
                               [&](const auto& entry) { return !entry.second.isCompleted() && asksFor(entry.second, bonus); })
               ? BONUS_OF_GOAL
               : 0;
}

double AutomaticPlayer::worthOfRainbow(const Cell& other) const {
    // Worth 0 keeps the swap out of the list in findMoves().
    if (!isContainGem(&other)) return 0;
    Cells cells;
    for (const Cell* cell : level.board().getAllCells())
        if (isContainGem(cell) && cell->entity->gemColor() == other.entity->gemColor()) cells.insert(cell->positionInModel);
    return worthOfHits(cells, other.entity->gemColor());
}

double AutomaticPlayer::worthOfFiring(GridPosition at, BonusTypes bonus) const {
    // Where the glider flies to isn't worked out; a fixed amount stands for it.
    return worthOfHits(blastOf(at, bonus), GemColors::NONE) + (bonus == BonusTypes::GLIDER ? FLIGHT_OF_GLIDER : 0);
}

// Adds up direct hits and, for a match, hits on the cells around it. A neighbour of several
// matched cells counts once.
double AutomaticPlayer::worthOfHits(const Cells& cells, GemColors colour) const {
    double worth = 0;
    Cells beside;
    for (const GridPosition at : cells) {
        if (const Cell* cell = level.board().getCell(at)) worth += worthOfHit(*cell, colour, false) + at.y * LOW_CELL;
        // A blast has no colour and doesn't reach beyond its own cells.
        if (colour == GemColors::NONE) continue;
        for (const GridPosition side : SIDES)
            if (!cells.contains(at + side)) beside.insert(at + side);
    }
    for (const GridPosition at : beside)
        if (const Cell* cell = level.board().getCell(at)) worth += worthOfHit(*cell, colour, true);

    // Other gems come to lie beside what is left when a match near it, or below it, lets them fall.
    const auto isStirred = [&](GridPosition goal) {
        // A hit stirs a goal if it is at most one column away and no higher than the row above it.
        // For a goal at (4, 5), hits at (5, 4) and (4, 8) count, one at (5, 3) doesn't.
        return std::ranges::any_of(cells, [&](GridPosition at) { return std::abs(at.x - goal.x) <= 1 && at.y >= goal.y - 1; });
    };
    // The cap holds this part at 6 * 0.05 = 0.3, as much as ANY_MATCH.
    return worth + std::min(MOST_STIRRED, static_cast<int>(std::ranges::count_if(waiting, isStirred))) * STIRRED;
}

// An obstacle has some worth even if no goal asks for it. A direct hit on a blocked cell whose
// obstacle one goal wants gives 0.05 + 1.6 + 0.25 = 1.9.
double AutomaticPlayer::worthOfHit(const Cell& cell, GemColors colour, bool isBeside) const {
    double worth = isBeside ? 0 : ANY_CELL;
    for (const auto& [key, goal] : level.board().targets.levelTargets)
        if (!goal.isCompleted()) worth += worthForGoal(goal, cell, colour, isBeside);
    const bool isBroken = isBeside ? wearsObstacle(cell, colour, true) : isBlockByCellModifier(cell) || isHaveAnyModifier(&cell);
    return worth + (isBroken ? OBSTACLE_IN_THE_WAY : 0);
}

double AutomaticPlayer::worthForGoal(const Target& goal, const Cell& cell, GemColors colour, bool isBeside) const {
    // The type may lie anywhere in the stack, but the topmost modifier has to take the hit:
    // clearing what covers the wanted one counts as progress too.
    const auto breaks = [&](CellModifierTypes type) {
        return cell.modifiers.find(type) && wearsObstacle(cell, colour, isBeside);
    };
    if (goal.isCandle()) return breaks(CellModifierTypes::BASKET) ? 1 : 0;
    if (goal.isApple()) return breaks(CellModifierTypes::HAT) ? OBSTACLE_OF_GOAL : 0;
    if (goal.isHiddenStatueTarget()) {
        // The statue itself is one of the modifiers, so more than one means that something still
        // covers it.
        const bool isCovered =
            !isBeside && isContainModifier(cell, CellModifierTypes::HIDDEN_STATUE) && cell.modifiers.count() > 1;
        return isCovered ? OBSTACLE_OF_GOAL : 0;
    }
    if (goal.isCellModifier()) return breaks(goal.getCellModifierType()) ? OBSTACLE_OF_GOAL : 0;
    if (goal.isCookie()) return cell.entity && isCookie(*cell.entity) ? OBSTACLE_OF_GOAL : 0;
    // The goals above may be helped from beside, each by its own rule; those below need a direct
    // hit, so the order of these checks matters.
    if (isBeside) return 0;

    if (goal.isGemCollect()) return isContainGem(&cell) && cell.entity->gemColor() == goal.getGemColor() ? 1 : 0;
    if (goal.isEntityModifier() || goal.isTulip()) return isHaveAnyModifier(&cell) ? OBSTACLE_OF_GOAL : 0;
    if (goal.isIngredient()) return liesBelowIngredient(cell) ? PATH_OF_INGREDIENT : 0;
    return isContainBonus(&cell) && asksFor(goal, cell.entity->bonusType()) ? BONUS_OF_GOAL : 0;
}

bool AutomaticPlayer::liesBelowIngredient(const Cell& cell) const {
    // Starts one row above the cell and goes up to row 0, whatever lies between. The cell that
    // holds the ingredient doesn't count for itself.
    for (GridPosition above = cell.positionInModel; --above.y >= 0;)
        if (isContainIngredient(level.board().getCell(above))) return true;
    return false;
}

GemColors AutomaticPlayer::colourAfter(GridPosition at, GridPosition from, GridPosition to) const {
    // Looks at the board as if the swap were made, without touching it: each end is read from the
    // other. Bonuses and blocked gems give NONE and so break a row.
    const Cell* cell = level.board().getCell(at == from ? to : at == to ? from : at);
    return isContainGem(cell) && !isBlockByCellModifier(*cell) ? cell->entity->gemColor() : GemColors::NONE;
}

AutomaticPlayer::Cells AutomaticPlayer::blastOf(GridPosition at, BonusTypes bonus) const {
    Cells cells;
    // Drops what isn't on the board: of the 25 cells of a bomb at (0, 0), nine at most remain.
    const auto add = [&](GridPosition cell) {
        if (level.board().isCellExist(cell)) cells.insert(cell);
    };
    const LevelSize size = level.board().levelSize;
    switch (bonus) {
    case BonusTypes::ROCKET_H:
        for (int x = 0; x < size.x; ++x) add({x, at.y});
        break;
    case BonusTypes::ROCKET_V:
        for (int y = 0; y < size.y; ++y) add({at.x, y});
        break;
    case BonusTypes::BOMB:
        for (int x = -2; x <= 2; ++x)
            for (int y = -2; y <= 2; ++y) add(at + GridPosition{x, y});
        break;
    case BonusTypes::GLIDER:
        add(at);
        for (const GridPosition side : SIDES) add(at + side);
        break;
    // Other bonuses, the rainbow among them, get an empty blast, which worthOfHits() rates 0.
    default: break;
    }
    return cells;
}
