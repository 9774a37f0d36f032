// What makes a plan good: known things only, room to play, and no level like its neighbours.
#include "board/model/targets.h"
#include "level_maker/compose.h"

#include <algorithm>

namespace {

using Names = std::set<std::string>;

// The level in which a thing is seen for the first time, alone and easy.
const std::map<std::string, int> FIRST{{"parquet", 7},
                                       {"ice", 9},
                                       {"wood_box", 14},
                                       {"parquet:2", 17},
                                       {"ingredient_1", 21},
                                       {"wood_box:2", 24},
                                       {"hidden_statue", 26},
                                       {"chain", 29},
                                       {"ingredient_2", 34},
                                       {"tiles", 38},
                                       {"cookie", 43},
                                       {"additional_moves", 46},
                                       {"portal", 49},
                                       {"refill ice", 55},
                                       {"wall_side", 60},
                                       {"wall_down", 66},
                                       {"window", 70},
                                       {"tulip", 76},
                                       {"ingredient_catch", 84},
                                       {"wood_box:3", 91},
                                       {"bottle", 101},
                                       {"colored_wood_box", 121},
                                       {"basket", 141},
                                       {"pie", 161},
                                       {"ice:2", 181},
                                       {"chest", 201},
                                       {"key", 201},
                                       {"refill double_ice", 212},
                                       {"window:2", 222},
                                       {"wallpaper", 242},
                                       {"initial_generation_blocker", 271},
                                       {"multicolor_gem", 310},
                                       {"hat", 351},
                                       {"rocket_h", 10},
                                       {"rocket_v", 10},
                                       {"glider", 10},
                                       {"bomb", 10},
                                       {"rainbow", 11}};
const Names HELD{"chain", "window", "tulip", "ice"}; // their gem can't be moved at first
// A goal on the left can be met only when the thing on the right is laid on the board. For
// "multicolor_gem" both are the same, so it has to lie there itself.
const std::map<std::string, std::string> BROUGHT_BY{{"candle", "basket"}, {"apple", "hat"}, {"multicolor_gem", "multicolor_gem"}};
// Width comes before height. checkThing builds the same text from a thing's size, so both must
// keep this form.
const Names DRAWN_STATUES{"1x2", "2x1", "2x3", "3x2"};
// Lowest and highest wished wins, with complexity() as the index, so the order of the pairs
// matters. Neighbouring ranges overlap: 78 fits the first pair and the second.
constexpr std::array<std::pair<int, int>, 4> RATES{{{75, 100}, {50, 80}, {30, 60}, {20, 35}}};
// CANDLES is reckoned for each basket; LONGEST_MEMORY is how many earlier rows a row is compared
// with. SIMILAR_FROM itself is still left out, so level 13 is the first whose outline is compared
// with the one before.
constexpr int FEWEST_PLAYABLE = 26, CANDLES = 8, LONGEST_MEMORY = 10, SIMILAR_FROM = 12;
constexpr double SAME_OUTLINE = 0.93;

// An unlisted name gives 0, and no level is below that. So "wood_box:1" raises no complaint, while
// a name that is missing altogether is reported by checkThing.
int firstLevelOf(const std::string& name) {
    const auto found = FIRST.find(name);
    return found == FIRST.end() ? 0 : found->second;
}

// Judges one row by itself. The things are laid once, in the constructor, so all checks see the
// same placement. Plan and shape are held by reference and must outlive the check.
class RowCheck {
public:
    RowCheck(const LevelPlan& plan, const Shape& shape) : plan(plan), shape(shape), placed(lay(plan, shape)) {}

    std::vector<std::string> run() {
        if (plan.colours < 4 || plan.colours > 6) tell("has not 4 to 6 colours");
        // The names have to be complete before checkGoals runs, which looks up in them whether the
        // thing that a goal asks for is on the board.
        for (const Thing& thing : plan.laid) names.insert(thing.name);
        checkGoals();
        for (const Thing& thing : plan.laid) checkThing(thing);
        for (const auto& [name, figure] : plan.refill) {
            // What falls in may have a later first level than what lies there: ice is listed with
            // 9, "refill ice" with 55. A cookie has no such entry and is judged by its own 43.
            const std::string falling = "refill " + name;
            if (plan.level < firstLevelOf(FIRST.contains(falling) ? falling : name))
                tell("the refill brings " + name + " too early");
        }
        if (!shape.portals.empty() && plan.level < firstLevelOf("portal")) tell("has portals too early");
        checkExits();
        checkBoard();
        // The list is a member, so a plain return would copy it. After this the object has given
        // its faults away; run it once.
        return std::move(faults);
    }

private:
    void tell(const std::string& text) { faults.push_back("level " + std::to_string(plan.level) + ": " + text); }

    void checkGoals() {
        Names goals;
        for (const Goal& goal : plan.goals) {
            const auto& [name, amount] = goal;
            goals.insert(name);
            const auto target = goalNamed(name);
            if (!target) tell(name + " is no goal that counts");
            // An unknown goal counts as not removed, so with an amount of 0 it is reported by the
            // next test as well.
            const bool isRemoved = target && target->type == static_cast<int>(Target::Types::REMOVE);
            // Catches both mismatches: a removal goal that names an amount, and a counted goal
            // that names none.
            if (isRemoved != (amount == 0)) tell(name + ": what is removed is removed whole");
            if (isRemoved && !names.contains(name)) tell("there is no " + name + " on the board");
            if (const auto by = BROUGHT_BY.find(name); by != BROUGHT_BY.end() && !names.contains(by->second))
                tell("nothing gives " + name);
            if (name == "cookie" || name.starts_with("ingredient")) {
                if (!plan.refill.contains(name)) tell("the refill brings no " + name);
                if (!names.contains(name)) tell("no " + name + " is seen at first");
            }
            if (name == "ice" && (plan.refill.contains("ice") || plan.refill.contains("double_ice")))
                tell("more ice falls in than it asks for");
            // Two baskets allow 2 * 8 = 16 candles; a goal of 17 is reported.
            if (name == "candle" && amount > CANDLES * standing("basket")) tell("has too few candles");
            if (name == "multicolor_gem" && amount > standing(name)) tell("has too few " + name);
            // The gem's number is held against the count of colours: with 4 colours, a gem
            // numbered 5 is reported.
            if (static_cast<int>(goal.gem()) > plan.colours) tell(name + " is not among its colours");
        }
        // The set drops repeats, so a goal that is named twice makes the two sizes differ.
        if (goals.empty() || goals.size() != plan.goals.size()) tell("needs one or two different goals");
    }
    // Counts the places that were really found, not the wished count: of "8 of row5" with room for
    // six, six are counted.
    int standing(const std::string& name) const {
        std::size_t count = 0;
        for (const Placed& one : placed)
            if (one.thing->name == name) count += one.at.size();
        return static_cast<int>(count);
    }

    void checkThing(const Thing& thing) {
        // Hits have entries of their own: a box of two hits becomes "wood_box:2", known from level
        // 24, though the plain box is known from 14. Both names are tested.
        const std::string strong = thing.name + ":" + std::to_string(thing.hits);
        const auto isAsked = [&](const std::string& goal) {
            return std::ranges::find(plan.goals, goal, &Goal::name) != plan.goals.end();
        };
        if (thing.name == "parquet" && !isAsked("parquet") && !isAsked("hidden_statue")) tell("no goal asks for its parquet");
        if (!FIRST.contains(thing.name)) tell(thing.name + " isn't among the things of plan_check.cpp");
        if (plan.level < firstLevelOf(thing.name)) tell(thing.name + " is not known yet");
        if (plan.level < firstLevelOf(strong)) tell(strong + " is not known yet");
        // The place in COLOUR_LETTERS decides: with 4 colours, 'm' at 3 passes and 'g' at 4 is
        // reported. A letter that isn't in the list gives npos, the largest value, and is reported
        // too.
        for (const char colour : thing.colours)
            if (colour != '*' && COLOUR_LETTERS.find(colour) >= static_cast<std::size_t>(plan.colours))
                tell(thing.name + " has a colour too many");
        if (thing.name == "hidden_statue" &&
            !DRAWN_STATUES.contains(std::to_string(thing.size.x) + "x" + std::to_string(thing.size.y)))
            tell("has a statue without a picture");
    }

    // An ingredient falls no further than to the next hole, and out only through an exit: catches, else the lowest cells.
    void checkExits() {
        // The walk below goes straight down and knows no portals, so shapes with portals are not
        // judged.
        if (!shape.portals.empty() ||
            std::ranges::none_of(plan.refill, [](const auto& it) { return it.first.starts_with("ingredient"); }))
            return;
        Cells exits;
        for (const Placed& one : placed)
            if (one.thing->name == "ingredient_catch") exits.insert(one.at.begin(), one.at.end());
        // Follows each column from its top cell to the last one before a hole, noting whether a
        // catch lies on the way.
        for (const GridPosition top : shape.tops()) {
            GridPosition cell = top;
            bool isOut = exits.contains(cell);
            while (shape.cells.contains(cell + GridPosition{0, 1})) isOut |= exits.contains(cell = cell + GridPosition{0, 1});
            // With cells in rows 0 to 3 and 5 to 8, the walk ends in row 3, which is not the
            // lowest. Such a column needs a catch in rows 0 to 3.
            const bool isLowest =
                std::ranges::none_of(shape.cells, [&](GridPosition c) { return c.x == cell.x && c.y > cell.y; });
            // As soon as one catch lies anywhere, the lowest cells no longer serve as exits and
            // each walk has to meet a catch. The first column that fails ends the check, so the
            // sentence comes once.
            if (!isOut && !(exits.empty() && isLowest)) return tell("ingredients get stuck above a hole");
        }
    }

    void checkBoard() {
        // A cell may be in several of these sets: ice, for one, goes into both held and iced.
        Cells covered, filled, held, iced, wild, keys, empty, baskets;
        for (const Placed& one : placed) {
            const std::string& name = one.thing->name;
            if (one.at.empty()) tell(name + " " + one.thing->place + ": no room");
            if (one.thing->count && static_cast<int>(one.at.size()) < *one.thing->count)
                tell(name + " " + one.thing->place + ": room for " + std::to_string(one.at.size()) + " only");
            // The area, not the upper left cells alone, so that a larger thing counts with all its
            // cells.
            const Cells area = one.area();
            const auto addTo = [&](Cells& cells) { cells.insert(area.begin(), area.end()); };
            // A hat fills its cell but doesn't count as a cover for a statue.
            if ((fillsCell(name) && name != "hat") || name == "parquet" || name == "tiles") addTo(covered);
            if (fillsCell(name)) addTo(filled);
            if (HELD.contains(name)) addTo(held);
            if (name == "ice") addTo(iced);
            if (name == "multicolor_gem") addTo(wild);
            if (name == "key") addTo(keys);
            if (name == "initial_generation_blocker") addTo(empty);
            if (name == "basket") addTo(baskets);
        }
        // A second pass, because a statue or chest may come before its covers or keys in the list;
        // the sets must be complete first.
        for (const Placed& one : placed) {
            if (one.thing->name == "hidden_statue" && !std::ranges::includes(covered, one.area())) tell("a statue lies open");
            if (one.thing->name != "chest") continue;
            // Rows are counted downwards, so a smaller y is higher. Any key higher up in the same
            // column will do.
            for (const GridPosition chest : one.at)
                if (std::ranges::none_of(keys, [&](GridPosition key) { return key.x == chest.x && key.y < chest.y; }))
                    tell("a chest has no key above it");
        }
        checkWildGems(wild, filled);

        // Neither a filled cell nor one whose gem is held counts. Exactly 26 playable cells are
        // enough.
        const auto playable =
            std::ranges::count_if(shape.cells, [&](GridPosition c) { return !filled.contains(c) && !held.contains(c); });
        if (playable < FEWEST_PLAYABLE) tell("only " + std::to_string(playable) + " cells can be played at first");
        // Only the baskets are shut here, whatever else lies on the board. In a shape that gems
        // can fill completely, each cell that stays dry is cut off by them.
        if (!shape.dry(baskets).empty()) tell("a basket keeps new gems from what lies below it");
        // The board of a lesson is spared the tests for shut columns and dry cells that follow.
        if (plan.lesson) return checkLesson(filled);
        const Cells tops = shape.tops();
        // More than a third is too many: of 9 top cells 3 may be filled, since 3 * 3 is not above
        // 9, but 4 may not.
        if (3 * std::ranges::count_if(tops, [&](GridPosition c) { return filled.contains(c); }) > static_cast<int>(tops.size()))
            tell("too many columns are shut at the top");
        // A held gem stops those above it like a filled cell does, except where ice lies: such
        // cells count as open to falling gems.
        Cells shut = filled;
        for (const GridPosition cell : held)
            if (!iced.contains(cell)) shut.insert(cell);
        Cells dry = shape.dry(shut);
        // A cell that starts empty must be shut itself or out of reach of falling gems. If it is
        // open and reached, it is reported.
        if (std::ranges::any_of(empty, [&](GridPosition cell) { return !shut.contains(cell) && !dry.contains(cell); }))
            tell("gems hang above cells that start empty, until the first move");
        // Has to come after the test above, which needs these cells in the dry set. They are meant
        // to be empty, so they don't count towards the limit below.
        std::erase_if(dry, [&](GridPosition cell) { return empty.contains(cell); });
        // A fifth of the cells may stay dry: 12 of 60 pass, 13 give 65 and are reported.
        if (5 * dry.size() > shape.cells.size()) tell(std::to_string(dry.size()) + " open cells get no new gems at first");
    }

    // A gem of every colour matches whatever lies between it and the next one.
    void checkWildGems(const Cells& wild, const Cells& filled) {
        // Each cell is tried as the left or upper end of a line of three, so no line is looked at
        // twice. Lines that leave the shape or meet a filled cell are passed over.
        for (const GridPosition cell : shape.cells)
            for (const GridPosition way : {GridPosition{1, 0}, GridPosition{0, 1}}) {
                const std::array line{cell, cell + way, cell + way + way};
                const bool isOpen =
                    std::ranges::all_of(line, [&](GridPosition c) { return shape.cells.contains(c) && !filled.contains(c); });
                // Two in a line of three are enough, side by side or with a gap between them, as
                // the third gem may then have any colour.
                if (isOpen && std::ranges::count_if(line, [&](GridPosition c) { return wild.contains(c); }) > 1)
                    tell("any gem matches between two of every colour");
            }
    }

    void checkLesson(const Cells& filled) {
        constexpr int PORTALS_ARE_THE_LESSON = 49;
        const auto isMissing = [&](GridPosition cell) { return !shape.cells.contains(cell); };
        if (std::ranges::any_of(plan.lesson->pointedOut, isMissing) || std::ranges::any_of(plan.lesson->gems, isMissing))
            tell("its shape lacks taught cells");
        if (std::ranges::any_of(plan.lesson->gems, [&](GridPosition cell) { return filled.contains(cell); }))
            tell("something fills the taught cells");
        // Portals belong to the shape and are not laid, so their lesson would fail this test. The
        // number is the one that FIRST gives for "portal"; both must change together.
        if (!plan.lesson->pointedOut.empty() && plan.level != PORTALS_ARE_THE_LESSON &&
            std::ranges::none_of(plan.laid, [](const Thing& thing) { return thing.place == "lesson"; }))
            tell("nothing lies on the cells that its lesson points out");
        if (plan.note.empty()) tell("doesn't say what its lesson needs");
    }

    const LevelPlan& plan;
    const Shape& shape;
    const std::vector<Placed> placed;
    Names names;
    std::vector<std::string> faults;
};

// Hits are left out, so a box of two hits is the same kind as a plain one. The prefix keeps ice
// that falls in apart from ice that lies there.
Names kindsIn(const LevelPlan& plan, const Shape& shape) { // what a player meets
    Names kinds;
    for (const Thing& thing : plan.laid) kinds.insert(thing.name);
    for (const auto& [name, figure] : plan.refill) kinds.insert("refill " + name);
    if (!shape.portals.empty()) kinds.insert("portal");
    return kinds;
}

// Amounts are left out, so two levels that ask for 20 and 40 of the same thing have equal goals.
Names goalsOf(const LevelPlan& plan) {
    Names goals;
    for (const Goal& goal : plan.goals) goals.insert(goal.name);
    return goals;
}

// Compares the shared cells with those that either shape has. Two shapes of 60 cells with 58 in
// common give 58 / 62 = 0.935 and look alike; with 57 it is 57 / 63 = 0.905, and they don't.
bool looksAlike(const Shape& a, const Shape& b) {
    Cells both;
    std::ranges::set_intersection(a.cells, b.cells, std::inserter(both, both.end()));
    return static_cast<double>(both.size()) / static_cast<double>(a.cells.size() + b.cells.size() - both.size()) > SAME_OUTLINE;
}

}

// Faults of the shapes come first, then those of the rows in their order. Nothing stops at the
// first fault. A row whose shape is not in the map makes at() throw, so shapes must hold every
// name that the plan uses.
std::vector<std::string> checkPlan(const std::vector<LevelPlan>& plan, const std::map<std::string, Shape>& shapes) {
    std::vector<std::string> faults;
    for (const auto& [name, shape] : shapes) std::ranges::move(shape.faults(), std::back_inserter(faults));

    Names known;
    std::map<std::string, int> ideas;
    for (std::size_t i = 0; i < plan.size(); ++i) {
        const LevelPlan& row = plan[i];
        const auto tell = [&](const std::string& text) { faults.push_back("level " + std::to_string(row.level) + ": " + text); };
        if (row.level != static_cast<int>(i) + 1) tell("stands in the place of level " + std::to_string(i + 1));
        const Shape& shape = shapes.at(row.shape);
        std::ranges::move(RowCheck(row, shape).run(), std::back_inserter(faults));

        // The test for a negative value must stay in front, as it keeps RATES from being read
        // before its start.
        if (row.complexity() < 0 || row.wins < RATES[row.complexity()].first || row.wins > RATES[row.complexity()].second)
            tell(std::to_string(row.wins) + " % is not " + row.difficulty);
        if (row.level <= 10 && row.wins < 90) tell("one of the first ten is lost too often");
        if (i && row.complexity() > 1 && plan[i - 1].complexity() > 1) tell("two hard levels follow each other");
        // The index is unsigned, so i - 2 would wrap round in the first two rows; i > 1 has to be
        // asked first.
        for (const Goal& goal : row.goals)
            if (i > 1 && goalsOf(plan[i - 1]).contains(goal.name) && goalsOf(plan[i - 2]).contains(goal.name))
                tell("asks for " + goal.name + " as the two before");
        const Names kinds = kindsIn(row, shape);
        // Both sets are sorted, as includes needs. The kinds join the known ones only afterwards,
        // or nothing would ever be new.
        const bool isNew = !std::ranges::includes(known, kinds);
        known.insert(kinds.begin(), kinds.end());
        if (isNew && row.complexity() > 0) tell("something is new in a level that is not easy");

        // Row 15 is compared with rows 5 to 14. The condition avoids a subtraction below zero,
        // which would wrap round and skip the loop for the early rows.
        for (std::size_t j = i > LONGEST_MEMORY ? i - LONGEST_MEMORY : 0; j < i; ++j) {
            const LevelPlan& other = plan[j];
            const std::string number = std::to_string(other.level);
            const Shape& otherShape = shapes.at(other.shape);
            if (other.shape == row.shape) tell("has the shape of level " + number);
            if (kindsIn(other, otherShape) == kinds && goalsOf(other) == goalsOf(row))
                tell("has the things and goals of level " + number);
            // Rows without things are not compared here, as they would all count as alike.
            if (!row.things.empty() && other.things == row.things) tell("is laid out as level " + number);
            if (j + 1 == i && row.level > SIMILAR_FROM && looksAlike(shape, otherShape)) tell("looks like the one before");
        }
        // Asks for exactly 2, so an idea that comes a third time is not reported again.
        if (++ideas[row.idea] == 2) faults.push_back("the idea \"" + row.idea + "\" comes twice");
    }
    return faults;
}
