/*
 * Colours the gems around the moves of a lesson so that chance neighbours don't join in. The
 * constructor finds the cells whose gem is open, gives the moves their colours and notes which
 * cells must avoid which colours. run() then tries random colourings until one fits, writes it
 * into the level's cells, and throws BadPlan if none of its tries does. A lesson without moves
 * leaves the level as it is.
 */
#include "board/model/obstacle_rules.h"
#include "level_maker/compose.h"

#include <algorithm>
#include <random>

namespace {

constexpr int TRIES = 4000;

class LessonLayer {
public:
    // The seed comes from the plan: level 12 with laying 1 starts from 1012, with laying 2 from
    // 2012, so another laying gives another colouring.
    LessonLayer(LevelVO& level, const LevelPlan& plan, const Shape& shape)
        : plan(plan), shape(shape), random(1000 * plan.lesson->laying + plan.level) {
        // These pointers lead into gameField, which must exist and must not grow while this object
        // lives.
        for (LevelCell& cell : *level.gameField) cells[cell.position] = &cell;
        // The order counts: findCellsToLay() needs the free cells, the goals and the order of
        // colours from the two calls before it.
        findFreeCells();
        chooseColours();
        findCellsToLay();
    }

    void run() {
        for (int i = 0; i < TRIES; ++i)
            if (tryToColour()) return write();
        throw BadPlan{"Level " + std::to_string(plan.level) + ": no colours fit its lesson."};
    }

private:
    using Colour = int;

    static bool isWild(const LevelCell& cell) {
        return cell.entity && cell.entity->subtype == static_cast<int>(GemColors::MULTICOLOR);
    }

    // Where a gem stands whose colour is open, iced and chained ones too.
    void findFreeCells() {
        Cells filled;
        for (const auto& [at, cell] : cells)
            for (const Modifier& modifier : cell->modifiers) {
                if (rulesOf(modifier.cellModifierType()).bulk != Bulk::FULL) continue;
                filled.insert(at);
                // A basket is noted in one cell but covers four: at 3,4 it also fills 4,4 and 3,5
                // and 4,5.
                if (modifier.cellModifierType() == CellModifierTypes::BASKET)
                    filled.insert({at + GridPosition{1, 0}, at + GridPosition{0, 1}, at + GridPosition{1, 1}});
            }
        for (const auto& [at, cell] : cells)
            if (!filled.contains(at) && (!cell->entity || cell->entity->type == 0)) free.insert(at);
    }

    // Each move has a colour of its own: the one that breaks what lies beside it, else a goal's, else another.
    void chooseColours() {
        std::vector<Colour> hit, plain;
        for (const Thing& thing : plan.laid)
            if (thing.place == "lesson" && !thing.colours.empty())
                hit.push_back(static_cast<Colour>(COLOUR_LETTERS.find(thing.colours[0])) + 1);
        for (const Goal& goal : plan.goals)
            if (goal.gem() != GemColors::NONE) goals.push_back(static_cast<Colour>(goal.gem()));
        for (Colour colour = 1; colour <= plan.colours; ++colour)
            if (std::ranges::find(goals, colour) == goals.end()) plain.push_back(colour);

        // Here all moves share the first colour that no goal asks for, so the plan must leave one:
        // front() of an empty vector is undefined.
        if (plan.lesson->keptClear || std::ranges::any_of(plan.lesson->moves, &Lesson::Move::isOfNewPiece))
            order.assign(plan.lesson->moves.size(), plain.front());
        else {
            // Move i takes order[i]. With 3 as the colour to hit, 1 as the goal and four colours,
            // the first three moves get 3, 1 and 2.
            order = hit;
            order.insert(order.end(), goals.begin(), goals.end());
            order.insert(order.end(), plain.begin(), plain.end());
        }
    }

    void findCellsToLay() {
        for (std::size_t i = 0; i < plan.lesson->moves.size(); ++i) {
            const Lesson::Move& move = plan.lesson->moves[i];
            if (move.isOfNewPiece()) {
                // For a new piece only the target is laid, in the first goal's colour, so such a
                // lesson needs a goal that is a gem.
                taught[move.to] = goals.front();
                continue;
            }
            std::vector<GridPosition> same{move.from};
            same.insert(same.end(), move.waiting.begin(), move.waiting.end());
            for (const GridPosition gem : same) taught[gem] = order[i];
            same.push_back(move.to);
            // The move's colour is banned in the three by three cells around each of these, so
            // that no gem laid at random lengthens the taught match. A target at 4,4 bans it from
            // 3,3 to 5,5.
            for (const GridPosition gem : same)
                for (int x = -1; x <= 1; ++x)
                    for (int y = -1; y <= 1; ++y) banned[gem + GridPosition{x, y}].insert(order[i]);
        }
        if (plan.lesson->keptClear)
            for (const GridPosition cell : shape.cells)
                if (cell.x >= *plan.lesson->keptClear) banned[cell].insert(goals.begin(), goals.end());
        // Only cells with a ban are laid; the gems further off keep their open colour.
        for (const auto& [cell, colours] : banned)
            if (free.contains(cell)) toLay.push_back(cell);
    }

    bool has(GridPosition at, Colour colour) const { // a gem of every colour counts as each
        const auto cell = cells.find(at);
        if (cell == cells.end()) return false;
        const auto laid = colours.find(at);
        return isWild(*cell->second) || (laid != colours.end() && laid->second == colour);
    }
    // Counts both ways along each line: with the colour at x 2, 3 and 5, a gem at 4 makes 1 + 2 +
    // 1 = 4. Then come the four squares of two by two that have this cell as a corner.
    bool makesMatch(GridPosition at, Colour colour) const {
        for (const GridPosition way : {GridPosition{1, 0}, GridPosition{0, 1}}) {
            int length = 1;
            for (const int sign : {1, -1})
                for (int i = 1; has(at + GridPosition{way.x * i * sign, way.y * i * sign}, colour); ++i) ++length;
            if (length >= 3) return true;
        }
        for (const int x : {1, -1})
            for (const int y : {1, -1})
                if (has(at + GridPosition{x, 0}, colour) && has(at + GridPosition{0, y}, colour) &&
                    has(at + GridPosition{x, y}, colour))
                    return true;
        return false;
    }

    bool tryToColour() {
        colours.clear();
        // The taught gems go in first, so that makesMatch() sees them when the others are chosen.
        for (const auto& [gem, colour] : taught)
            if (free.contains(gem)) colours[gem] = colour;
        // std::shuffle may give different orders in different standard libraries, while the plain
        // numbers of mt19937 are fixed by the standard.
        for (std::size_t i = toLay.size(); i > 1; --i) std::swap(toLay[i - 1], toLay[random() % i]);
        for (const GridPosition cell : toLay) {
            if (taught.contains(cell)) continue;
            std::vector<Colour> open;
            for (Colour colour = 1; colour <= plan.colours; ++colour)
                if (!banned[cell].contains(colour) && !makesMatch(cell, colour)) open.push_back(colour);
            // A dead end gives up the whole try; run() starts the next one with further random
            // numbers.
            if (open.empty()) return false;
            colours[cell] = open[random() % open.size()];
        }
        return std::ranges::none_of(plan.lesson->moves, [&](const Lesson::Move& move) { return findsItsColour(move); });
    }
    // The gem that goes the other way must not match too.
    bool findsItsColour(const Lesson::Move& move) const {
        // After the swap this gem stands at move.from. One cell beside that in its colour is
        // enough to refuse the try, which is stricter than a match of three; move.to doesn't
        // count, as the gem has just left it.
        const auto other = colours.find(move.to);
        if (taught.contains(move.to) || other == colours.end()) return false;
        return std::ranges::any_of(besides(move.from),
                                   [&](GridPosition beside) { return beside != move.to && has(beside, other->second); });
    }

    void write() {
        for (const auto& [at, colour] : colours) {
            LevelCell& cell = *cells[at];
            // An open cell may have no entity yet. Where there is one, its ice or chain stays,
            // since only type and subtype are set.
            if (!cell.entity) cell.entity.emplace();
            cell.entity->type = static_cast<int>(EntityTypes::GEM), cell.entity->subtype = colour;
        }
    }

    const LevelPlan& plan;
    const Shape& shape;
    std::mt19937 random; // the same level every time
    std::map<GridPosition, LevelCell*> cells;
    Cells free;
    std::vector<Colour> goals, order;
    // taught is fixed by the constructor; colours starts anew with each try and takes in the
    // taught gems that are free.
    std::map<GridPosition, Colour> taught, colours;
    std::map<GridPosition, std::set<Colour>> banned;
    std::vector<GridPosition> toLay;
};

}

void layLesson(LevelVO& level, const LevelPlan& plan, const Shape& shape) {
    if (!plan.lesson->moves.empty()) LessonLayer(level, plan, shape).run();
}
