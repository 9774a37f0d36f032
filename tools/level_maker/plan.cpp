/*
 * Reads the planned levels from their tables and places their things on a shape. readPlan joins
 * each row of plan.tsv with the lesson of the same level, and writeGoalAmounts later puts tuned
 * amounts back into that table, relying on the order of rows that readPlan returned. lay goes
 * through the things of a level in their written order, so earlier ones take cells from later
 * ones, and asks pick where places have to be chosen. paint then gives a colour to each place of
 * one result of lay.
 */
#include "level_maker/plan.h"

#include <algorithm>
#include <climits>
#include <fstream>
#include <sstream>
#include <tuple>

namespace {

// The position is the number that complexity returns: "easy" is 0, "hard" is 2.
constexpr std::array DIFFICULTIES{"easy", "normal", "hard", "very hard"};

// Empty parts in the middle are kept, so columns don't shift, but a separator at the very end adds
// no empty part, and an empty text gives no parts.
std::vector<std::string> split(const std::string& text, std::string_view between) {
    std::vector<std::string> parts;
    for (std::size_t begin = 0; begin < text.size();) {
        const std::size_t end = std::min(text.find(between, begin), text.size());
        parts.push_back(text.substr(begin, end - begin));
        begin = end + between.size();
    }
    return parts;
}

int readNumber(const std::string& text) {
    // Refuses signs, blanks and empty text, so a number that gets through is never negative.
    if (text.empty() || text.find_first_not_of("0123456789") != std::string::npos)
        throw BadPlan{"\"" + text + "\" is no number."};
    return std::stoi(text);
}

// Rows of a table whose first line names the columns.
std::vector<std::map<std::string, std::string>> readTable(const std::string& path) {
    std::ifstream file(path);
    if (!file) throw BadPlan{"There is no file " + path + "."};
    std::vector<std::map<std::string, std::string>> rows;
    std::vector<std::string> columns;
    for (std::string line; std::getline(file, line);) {
        const auto values = split(line, "\t");
        if (columns.empty()) {
            columns = values;
            continue;
        }
        auto& row = rows.emplace_back();
        // A row may be shorter than the first line, as when its last cells are empty. Filling up
        // with "" lets row.at find each named column.
        for (std::size_t i = 0; i < columns.size(); ++i) row[columns[i]] = i < values.size() ? values[i] : "";
    }
    return rows;
}

Lesson readLesson(const std::map<std::string, std::string>& row) {
    Lesson lesson;
    lesson.pointedOut = readCells(row.at("points out"));
    // A copy, since the sign is replaced below.
    for (std::string move : split(row.at("moves"), ", ")) {
        // A move has '>' as its third character, after a cell of two characters. With a blank in
        // its place the whole entry reads as one list of cells. An entry without it only adds its
        // cells to gems.
        const bool isMove = move.size() > 2 && move[2] == '>';
        if (isMove) move[2] = ' ';
        const auto cells = readCellList(move);
        lesson.gems.insert(cells.begin(), cells.end());
        // The first two cells are the move itself and the rest go along with it, so a move needs
        // at least two.
        if (isMove) lesson.moves.push_back({cells[0], cells[1], {cells.begin() + 2, cells.end()}});
    }
    if (!row.at("kept clear").empty()) lesson.keptClear = readNumber(row.at("kept clear"));
    lesson.laying = readNumber(row.at("laying"));
    return lesson;
}

// Steps along rows and columns: (1,2) and (4,0) are 5 apart.
int apart(GridPosition a, GridPosition b) { return std::abs(a.x - b.x) + std::abs(a.y - b.y); }

// That many places as far from each other as can be, in mirrored pairs; an odd one stands in the middle.
std::vector<GridPosition> pick(const Thing& thing, int count, const Cells& places, const Shape& shape) {
    const bool isLonely = thing.name == "multicolor_gem"; // whatever lies between two of them would match
    // Mirrors the area, not just its corner: at width 9 a thing 2 wide at x 1 covers 1 and 2, and
    // its twin at 9 - 2 - 1 = 6 covers 6 and 7.
    const auto mirrored = [&](GridPosition c) { return GridPosition{shape.width - thing.size.x - c.x, c.y}; };
    const auto clash = [&](GridPosition a, GridPosition b) {
        if (isLonely && (a.x == b.x || a.y == b.y) && apart(a, b) < 3) return true;
        // Two areas overlap if they are closer than the size in both directions. For a thing of
        // one cell that means the same cell.
        return std::abs(a.x - b.x) < thing.size.x && std::abs(a.y - b.y) < thing.size.y;
    };

    std::vector<GridPosition> free, chosen;
    std::set<int> rows;
    for (const GridPosition place : places)
        if (std::ranges::includes(places, thing.area(place))) free.push_back(place), rows.insert(place.y);
    // The height of the first ones differs from shape to shape.
    const int height = rows.empty() ? 0 : *std::next(rows.begin(), static_cast<int>(shape.cells.size() % rows.size()));
    // Tuples compare from left to right. The first place should be near the chosen height, then
    // away from the middle, where the cap of 4 makes all far places equal, then to the left. A
    // later one should have its nearest neighbour as far off as possible; ties go to the greater
    // y, then the smaller x.
    const auto worth = [&](GridPosition c) {
        if (chosen.empty())
            return std::tuple(-std::abs(c.y - height), std::min(std::abs(2 * c.x + thing.size.x - shape.width), 4), -c.x);
        int nearest = INT_MAX;
        for (const GridPosition other : chosen) nearest = std::min(nearest, apart(c, other));
        return std::tuple(nearest, c.y, -c.x);
    };

    // May end with fewer than count when no place is left.
    while (static_cast<int>(chosen.size()) < count && !free.empty()) {
        // An odd remainder takes one place and an even one takes two, so count is never exceeded:
        // 5 becomes 1, 2 and 2.
        const bool isSingle = (count - chosen.size()) % 2 == 1;
        std::vector<GridPosition> pairs;
        std::ranges::copy_if(free, std::back_inserter(pairs), [&](GridPosition c) {
            const GridPosition other = mirrored(c);
            // A single place must be its own mirror image; the two of a pair must not clash with
            // each other.
            return std::ranges::find(free, other) != free.end() && (isSingle ? other == c : !clash(c, other));
        });
        // If nothing fits the symmetry, the best free place is taken alone.
        const GridPosition best = *std::ranges::max_element(pairs.empty() ? free : pairs, {}, worth);
        std::vector<GridPosition> fresh{best};
        if (!isSingle && !pairs.empty()) fresh.push_back(mirrored(best));
        for (const GridPosition one : fresh) {
            chosen.push_back(one);
            // A place clashes with itself, so free shrinks in each round and the loop ends.
            std::erase_if(free, [&](GridPosition c) { return clash(c, one); });
        }
    }
    return chosen;
}

}

// Takes "NAME PLACE" or "NAME 4 of PLACE", where NAME may carry figures and colours:
// "NAME:2x3=ABC" has size 2 by 3 and colours ABC, while "NAME:2" has 2 hits. Without a number the
// count stays unset, and lay then fills the place.
Thing Thing::read(const std::string& text) {
    const auto words = split(text, " ");
    if (words.size() != 2 && (words.size() != 4 || words[2] != "of")) throw BadPlan{"\"" + text + "\" can't be read."};
    Thing thing;
    thing.place = words.back();
    if (words.size() == 4) thing.count = readNumber(words[1]);

    std::string name = words.front();
    // The colours are cut off first, so that only figures are left behind the colon.
    if (const auto equals = name.find('='); equals != std::string::npos) {
        thing.colours = name.substr(equals + 1);
        name.resize(equals);
    }
    if (const auto colon = name.find(':'); colon != std::string::npos) {
        const auto figures = split(name.substr(colon + 1), "x");
        if (figures.size() == 2)
            thing.size = {readNumber(figures[0]), readNumber(figures[1])};
        else
            thing.hits = readNumber(figures.at(0));
        name.resize(colon);
    }
    thing.name = name;
    // Comes last, so a basket has this size whatever its text says.
    if (name == "basket") thing.size = {2, 2};
    return thing;
}

GemColors Goal::gem() const {
    constexpr std::array GEMS{"red_gem", "yellow_gem", "blue_gem", "magenta_gem", "green_gem", "pink_gem"};
    const auto found = std::ranges::find(GEMS, name);
    // Relies on GemColors counting in the order of GEMS from 1: "blue_gem" is third and gives 3.
    return found == GEMS.end() ? GemColors::NONE : static_cast<GemColors>(found - GEMS.begin() + 1);
}

// The position is the corner with the smallest x and y: size 2 by 2 at (3,4) covers (3,4), (4,4),
// (3,5) and (4,5).
Cells Thing::area(GridPosition at) const {
    Cells cells;
    for (int x = 0; x < size.x; ++x)
        for (int y = 0; y < size.y; ++y) cells.insert(at + GridPosition{x, y});
    return cells;
}

int LevelPlan::complexity() const {
    const auto found = std::ranges::find(DIFFICULTIES, difficulty);
    // An unknown word gives -1, the value that printLevel leaves out.
    return found == DIFFICULTIES.end() ? -1 : static_cast<int>(found - DIFFICULTIES.begin());
}

std::vector<LevelPlan> readPlan(const std::string& folder) {
    std::map<int, Lesson> lessons;
    for (const auto& row : readTable(folder + "/lessons.tsv")) lessons[readNumber(row.at("level"))] = readLesson(row);

    std::vector<LevelPlan> plan;
    for (auto& row : readTable(folder + "/plan.tsv")) {
        LevelPlan level;
        try {
            level.level = readNumber(row["level"]), level.colours = readNumber(row["colours"]),
            level.wins = readNumber(row["win"]);
            level.shape = row["shape"], level.difficulty = row["difficulty"], level.things = row["things"];
            level.idea = row["idea"], level.note = row["note"];
            for (const std::string column : {"goal 1", "goal 2"})
                if (const auto words = split(row[column], " "); words.size() == 2)
                    level.goals.push_back({words[0], words[1] == "all" ? 0 : readNumber(words[1])});
                else if (!words.empty())
                    throw BadPlan{"\"" + row[column] + "\" is no goal."};
            for (const std::string& thing : split(row["things"], "; ")) level.laid.push_back(Thing::read(thing));
            for (const std::string& entry : split(row["refill"], "; ")) {
                // Only the first blank divides, so the part behind it may hold blanks itself.
                const std::size_t blank = entry.find(' ');
                if (blank == std::string::npos) throw BadPlan{"\"" + entry + "\" can't be read."};
                level.refill[entry.substr(0, blank)] = entry.substr(blank + 1);
            }
            if (const auto lesson = lessons.find(level.level); lesson != lessons.end()) level.lesson = lesson->second;
        } catch (const BadPlan& wrong) { throw BadPlan{"Level " + row["level"] + " of the plan: " + wrong.sentence}; }
        plan.push_back(std::move(level));
    }
    return plan;
}

void writeGoalAmounts(const std::string& folder, const std::vector<LevelPlan>& plan) {
    const std::string path = folder + "/plan.tsv";
    std::ifstream before(path);
    std::ostringstream after;
    std::string line;
    std::getline(before, line);
    after << line << '\n';
    // Lines and levels advance together, so the plan must have the rows of the table in the same
    // order.
    for (auto level = plan.begin(); std::getline(before, line); ++level) {
        auto values = split(line, "\t");
        for (std::size_t i = 0; i < level->goals.size(); ++i)
            if (level->goals[i].amount) values[3 + i] = level->goals[i].name + " " + std::to_string(level->goals[i].amount);
        for (std::size_t i = 0; i < values.size(); ++i) after << (i ? "\t" : "") << values[i];
        after << '\n';
    }
    // The same path is written next, so the new text was gathered in memory first.
    before.close();
    std::ofstream(path) << after.str();
}

Cells Placed::area() const {
    Cells cells;
    for (const GridPosition place : at) cells.merge(thing->area(place));
    return cells;
}

// Each result points to its Thing inside plan.laid, so the plan must outlive what is returned.
std::vector<Placed> lay(const LevelPlan& plan, const Shape& shape) {
    // A floor shares cells with other things, but not with more of the same floor.
    static const std::set<std::string> FLOORS{"parquet", "tiles", "hidden_statue"};
    // Marks take no room: they neither avoid taken cells nor make cells taken.
    static const std::set<std::string> MARKS{"wall_side", "wall_down", "ingredient_catch", "initial_generation_blocker"};
    static const std::set<std::string> PARTS_OF_LESSONS{"ice", "chain", "multicolor_gem"};
    // Has a name of its own because the references below may refer to it until the end.
    const Cells none;
    const Cells& pointedOut = plan.lesson ? plan.lesson->pointedOut : none;
    const Cells& gems = plan.lesson ? plan.lesson->gems : none;

    Cells taken;
    std::map<std::string, Cells> floors;
    std::vector<Placed> placed;
    for (const Thing& thing : plan.laid) {
        const bool isFloor = FLOORS.contains(thing.name), fills = !isFloor && !MARKS.contains(thing.name);
        // Things placed by "at", and these parts when placed by "lesson", may lie on the gems of
        // the lesson. Others that fill cells have to keep off them.
        const bool isMeant = thing.place.starts_with("at") || (thing.place == "lesson" && PARTS_OF_LESSONS.contains(thing.name));
        Cells room = placeOn(shape, thing.place, pointedOut);
        std::erase_if(room, [&](GridPosition cell) {
            return (isFloor && floors[thing.name].contains(cell)) ||
                   (fills && (taken.contains(cell) || (!isMeant && gems.contains(cell))));
        });

        // Without a count, a thing of one cell takes all the room that is left.
        Placed one{&thing, {room.begin(), room.end()}};
        constexpr int AS_MANY_AS_FIT = 99;
        // Larger things go through pick even without a count, so that they don't overlap.
        if (thing.count || thing.size != GridPosition{1, 1})
            one.at = pick(thing, thing.count.value_or(AS_MANY_AS_FIT), room, shape);
        if (fills) taken.merge(one.area());
        if (isFloor) floors[thing.name].merge(one.area());
        placed.push_back(std::move(one));
    }
    return placed;
}

std::map<GridPosition, char> paint(const Placed& placed, const LevelPlan& plan, const Shape& shape) {
    // Colours written with the thing win over the first letters of the level's palette. The result
    // must not be empty, as its size divides below.
    const std::string_view palette =
        placed.thing->colours.empty() ? COLOUR_LETTERS.substr(0, plan.colours) : std::string_view(placed.thing->colours);
    // A cell and its mirror image share the smaller of the two, so both get the same colour.
    const auto half = [&](GridPosition cell) { return std::min(cell, shape.mirrored(cell)); };
    Cells turns;
    for (const GridPosition cell : placed.at) turns.insert(half(cell));
    std::map<GridPosition, char> colours;
    // The colours take turns over the sorted halves: with 3 letters the fourth half has index 3,
    // and 3 % 3 = 0 starts again at the first letter.
    for (const GridPosition cell : placed.at)
        colours[cell] = palette[std::distance(turns.begin(), turns.find(half(cell))) % palette.size()];
    return colours;
}
