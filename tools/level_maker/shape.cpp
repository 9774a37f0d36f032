/*
 * Turns drawn board outlines into sets of cells and answers where things may lie and where gems
 * can fall. readShapes cuts the file into blocks and readShape makes cells and portals of each;
 * Shape::faults then judges the result, using spread to see whether it hangs together and dry to
 * see whether gems reach it. placeOn resolves a placing by joining the cells of its words, which
 * Word picks by named rules. Text that can't be read throws BadPlan, while a readable but poor
 * shape is described in sentences. Cells must stay sorted by column and then from the top, as tops
 * relies on it.
 */
#include "level_maker/shape.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <functional>
#include <sstream>
#include <utility>

namespace {

// The first two also stand as figures in a sentence of faults(), which has to change with them.
constexpr int MAX_COLUMNS = 11, MAX_ROWS = 9, FEWEST_CELLS = 35;

// Everything that can be reached from the start.
Cells spread(Cells seen, const std::function<Cells(GridPosition)>& steps) {
    std::vector<GridPosition> open(seen.begin(), seen.end());
    while (!open.empty()) {
        const GridPosition cell = open.back();
        open.pop_back();
        // Only a cell that is new to the set is opened, so each is visited once and the search
        // ends even where steps lead in a circle. The start cells are part of the result.
        for (const GridPosition next : steps(cell))
            if (seen.insert(next).second) open.push_back(next);
    }
    return seen;
}

// The cells of one placing word. Distances are from the middle of the drawing.
class Word {
public:
    // Splits at the first digit: "row5" becomes "row" and 5. Without a digit the number stays 0,
    // so a bare "top" finds no cell.
    Word(const Shape& shape, std::string_view word) : shape(shape) {
        const std::size_t figures = word.find_first_of("0123456789");
        name = word.substr(0, figures);
        if (figures != std::string_view::npos) number = std::stoi(std::string(word.substr(figures)));
    }

    Cells cells(const Cells& lesson) const {
        // The rules know nothing of a lesson, so this word is answered here. Taught cells outside
        // the shape drop out, because the filter goes through the shape's own cells.
        if (name == "lesson") return filter([&](GridPosition cell) { return lesson.contains(cell); });
        const auto rule = RULES.find(name);
        if (rule == RULES.end()) throw BadPlan{"There is no place \"" + name + "\"."};
        return filter([&](GridPosition cell) { return rule->second(*this, cell); });
    }

private:
    Cells filter(const std::function<bool(GridPosition)>& isIn) const {
        Cells found;
        std::ranges::copy_if(shape.cells, std::inserter(found, found.end()), isIn);
        return found;
    }
    // The middle may lie between two columns: in a width of 8 it is 3.5, and columns 3 and 4 are
    // both 0.5 away. So mirrored cells get the same distance.
    double aside(GridPosition cell) const { return std::abs(cell.x - (shape.width - 1) / 2.0); }
    double upOrDown(GridPosition cell) const { return std::abs(cell.y - (shape.height - 1) / 2.0); }
    // A hole inside the shape makes an edge as well as the outline does.
    bool isAtEdge(GridPosition cell) const {
        return std::ranges::any_of(besides(cell), [&](GridPosition next) { return !shape.cells.contains(next); });
    }
    // The rules ask this only of cells that are not at the edge themselves, so all four neighbours
    // belong to the shape.
    bool isBesideEdge(GridPosition cell) const {
        return std::ranges::any_of(besides(cell), [&](GridPosition next) { return isAtEdge(next); });
    }
    // Counts cells and not rows, so "top2" takes the two highest cells of each column, however low
    // the column begins.
    int inColumn(GridPosition cell, bool above) const { // how many of its column's cells lie above it, or below
        return static_cast<int>(std::ranges::count_if(
            shape.cells, [&](GridPosition other) { return other.x == cell.x && (above ? other.y < cell.y : other.y > cell.y); }));
    }

    using Rule = bool (*)(const Word&, GridPosition);
    static const std::map<std::string, Rule, std::less<>> RULES;
    const Shape& shape;
    std::string name;
    int number = 0;
};

// Limits on distances are halved because they count from the middle: in a width of 9, "middle3"
// takes what is less than 1.5 away, columns 3 to 5. "at" holds column and row in one number: 47 is
// column 4, row 7, and 107 is column 10, row 7.
const std::map<std::string, Word::Rule, std::less<>> Word::RULES{
    {"all", [](const Word&, GridPosition) { return true; }},
    {"border", [](const Word& w, GridPosition c) { return w.isAtEdge(c); }},
    {"inner", [](const Word& w, GridPosition c) { return !w.isAtEdge(c); }},
    {"ring", [](const Word& w, GridPosition c) { return !w.isAtEdge(c) && w.isBesideEdge(c); }},
    {"core", [](const Word& w, GridPosition c) { return !w.isAtEdge(c) && !w.isBesideEdge(c); }},
    {"top", [](const Word& w, GridPosition c) { return w.inColumn(c, true) < w.number; }},
    {"bottom", [](const Word& w, GridPosition c) { return w.inColumn(c, false) < w.number; }},
    {"row", [](const Word& w, GridPosition c) { return c.y == w.number; }},
    {"below", [](const Word& w, GridPosition c) { return c.y >= w.number; }},
    {"column", [](const Word& w, GridPosition c) { return c.x == w.number; }},
    {"sides", [](const Word& w, GridPosition c) { return std::min(c.x, w.shape.width - 1 - c.x) < w.number; }},
    {"middle", [](const Word& w, GridPosition c) { return w.aside(c) < w.number / 2.0; }},
    {"block", [](const Word& w, GridPosition c) { return std::max(w.aside(c), w.upOrDown(c)) < w.number / 2.0; }},
    {"diamond", [](const Word& w, GridPosition c) { return w.aside(c) + w.upOrDown(c) <= w.number; }},
    {"cross", [](const Word& w, GridPosition c) { return std::min(w.aside(c), w.upOrDown(c)) < 1; }},
    {"diagonals", [](const Word& w, GridPosition c) { return std::abs(w.aside(c) - w.upOrDown(c)) < 1; }},
    {"corners",
     [](const Word& w, GridPosition c) {
         // In a width of 9 the limit is 8 / 4 = 2, which leaves columns 0, 1, 7 and 8; rows go the
         // same way.
         return w.aside(c) > (w.shape.width - 1) / 4.0 && w.upOrDown(c) > (w.shape.height - 1) / 4.0;
     }},
    {"checker", [](const Word& w, GridPosition c) { return (c.y + static_cast<int>(w.aside(c))) % 2 == 0; }},
    {"stripes", [](const Word&, GridPosition c) { return c.y % 2 == 1; }},
    {"bars", [](const Word& w, GridPosition c) { return static_cast<int>(w.aside(c)) % 2 == 1; }},
    {"patches", [](const Word& w, GridPosition c) { return (static_cast<int>(w.aside(c) + 0.5) / 2 + c.y / 2) % 2 == 0; }},
    {"vee",
     [](const Word& w, GridPosition c) {
         // A band two cells thick that rises to both sides. In 9 by 9 it takes rows 6 and 7 in the
         // middle column and rows 5 and 6 in the next ones; the lowest row stays free.
         const double above = w.shape.height - 2 - c.y - w.aside(c);
         return above >= 0 && above < 2;
     }},
    {"roof",
     [](const Word& w, GridPosition c) {
         // The band turned over: rows 2 and 3 in the middle column, one row lower with each step
         // aside.
         const double below = c.y - 2 - w.aside(c);
         return below >= 0 && below < 2;
     }},
    {"at", [](const Word& w, GridPosition c) { return c == GridPosition{w.number / 10, w.number % 10}; }},
};

// The name ends at the first space of the title. There must be at least one row, as the first
// gives the width.
Shape readShape(const std::string& title, const std::vector<std::string>& rows) {
    Shape shape;
    shape.name = title.substr(0, title.find(' '));
    shape.width = static_cast<int>(rows.front().size()), shape.height = static_cast<int>(rows.size());
    std::map<char, GridPosition> letters;
    for (int y = 0; y < shape.height; ++y)
        for (int x = 0; x < static_cast<int>(rows[y].size()); ++x) {
            // A dot is a hole; any other character makes a cell, and one other than '#' also marks
            // an end of a portal.
            if (rows[y][x] == '.') continue;
            shape.cells.insert({x, y});
            if (rows[y][x] != '#') letters[rows[y][x]] = {x, y};
        }
    for (const auto& [letter, cell] : letters)
        if (letter >= 'a') {
            // A small letter is the entry and its capital the exit: what goes in at 'a' comes out
            // at 'A'.
            const auto exit = letters.find(static_cast<char>(letter - 'a' + 'A'));
            if (exit == letters.end()) throw BadPlan{"Shape " + shape.name + " has an entry without its exit."};
            shape.portals[cell] = exit->second;
        }
    return shape;
}

}

// Some of these may lie outside the shape, so callers have to test them.
std::array<GridPosition, 4> besides(GridPosition cell) {
    return {cell + GridPosition{-1, 0}, cell + GridPosition{1, 0}, cell + GridPosition{0, -1}, cell + GridPosition{0, 1}};
}

Cells Shape::tops() const {
    Cells found;
    // No column has this number, so the first cell always counts as the start of a new one. Cells
    // below a hole are no tops, since their column has begun already.
    int column = -1;
    for (const GridPosition cell : cells) // column by column, from the top
        if (std::exchange(column, cell.x) != cell.x) found.insert(cell);
    return found;
}

// Gems fall, slide down sideways and pass portals.
Cells Shape::dry(const Cells& shut) const {
    // An exit is fed by its portal alone: gems neither start there nor fall into it from the cells
    // above.
    Cells exits;
    for (const auto& [entry, exit] : portals) exits.insert(exit);
    const auto isOpen = [&](GridPosition cell) { return cells.contains(cell) && !shut.contains(cell); };

    Cells start;
    for (const GridPosition top : tops())
        if (isOpen(top) && !exits.contains(top)) start.insert(top);
    const Cells reached = spread(start, [&](GridPosition cell) {
        Cells onward;
        // An entry sends gems to its exit and never further down. If the exit is shut, they go
        // nowhere.
        if (const auto portal = portals.find(cell); portal != portals.end()) {
            if (isOpen(portal->second)) onward.insert(portal->second);
            return onward;
        }
        // Because of the slides, a shut cell doesn't dry out what lies below it: with 4,3 shut,
        // 4,4 can still be reached from 3,3 or 5,3.
        for (const int aside : {-1, 0, 1})
            if (const GridPosition next = cell + GridPosition{aside, 1}; isOpen(next) && !exits.contains(next))
                onward.insert(next);
        return onward;
    });

    // Shut cells are never part of the answer, only open ones that no gem reaches.
    Cells left;
    for (const GridPosition cell : cells)
        if (isOpen(cell) && !reached.contains(cell)) left.insert(cell);
    return left;
}

std::vector<std::string> Shape::faults() const {
    std::vector<std::string> found;
    const auto tell = [&](const std::string& text) { found.push_back("shape " + name + " " + text); };
    const auto at = [](GridPosition cell) { return std::to_string(cell.x) + "," + std::to_string(cell.y); };
    if (width > MAX_COLUMNS || height > MAX_ROWS) tell("is larger than 11 x 9");
    if (static_cast<int>(cells.size()) < FEWEST_CELLS) tell("has only " + std::to_string(cells.size()) + " cells");

    for (int x = 0; x < width; ++x) {
        // An empty column is allowed where there are portals; a column with a single cell never
        // is.
        const auto count = std::ranges::count(cells, x, &GridPosition::x);
        if (count == 1 || (count == 0 && portals.empty()))
            tell("has an empty column " + std::to_string(x) + ", or a single cell there");
    }
    for (const GridPosition cell : cells) {
        if (!cells.contains(cell + GridPosition{0, -1}) && !cells.contains(cell + GridPosition{0, 1}))
            tell("lets " + at(cell) + " stand alone in its column");
        bool isInLine = false;
        // Tries the three lines that hold the cell in each direction: for column 4 these are
        // columns 2 to 4, 3 to 5 and 4 to 6.
        for (const GridPosition way : {GridPosition{1, 0}, GridPosition{0, 1}})
            for (int first = -2; first <= 0; ++first) {
                bool isLine = true;
                for (int i = first; i < first + 3; ++i) isLine &= cells.contains(cell + GridPosition{way.x * i, way.y * i});
                isInLine |= isLine;
            }
        if (!isInLine) tell("has " + at(cell) + " in no line of three");
    }

    const Cells whole = spread({*cells.begin()}, [&](GridPosition cell) {
        Cells next;
        for (const GridPosition beside : besides(cell))
            if (cells.contains(beside)) next.insert(beside);
        // Portals join both ways here, since this asks only whether the parts belong together; in
        // dry gems pass them one way.
        for (const auto& [entry, exit] : portals) {
            if (entry == cell) next.insert(exit);
            if (exit == cell) next.insert(entry);
        }
        return next;
    });
    if (whole != cells) tell("falls apart");
    if (const Cells left = dry({}); !left.empty()) tell("has cells that nothing falls into, such as " + at(*left.begin()));
    return found;
}

std::map<std::string, Shape> readShapes(const std::string& path) {
    std::ifstream file(path);
    if (!file) throw BadPlan{"There is no file " + path + "."};
    std::map<std::string, Shape> shapes;
    std::string title;
    std::vector<std::string> rows;
    // Runs at each empty line and once more at the end, as the last block may have none after it.
    // Without rows it does nothing, so several empty lines in a row do no harm.
    const auto finish = [&] {
        if (rows.empty()) return;
        Shape shape = readShape(title, rows);
        // A later shape of the same name replaces the earlier one.
        shapes[shape.name] = std::move(shape);
        title.clear(), rows.clear();
    };
    for (std::string line; std::getline(file, line);) {
        if (line.starts_with(';')) continue;
        if (line.empty())
            finish();
        else if (title.empty())
            title = line;
        else
            rows.push_back(line);
    }
    finish();
    return shapes;
}

// Two characters for each cell, column and then row, with A for column 10: "A3" is 10,3. Order and
// repeats are kept. Whether a shape has the cell is not asked here.
std::vector<GridPosition> readCellList(std::string_view text) {
    std::vector<GridPosition> found;
    std::istringstream words{std::string(text)};
    for (std::string word; words >> word;) {
        const bool isLetter = !word.empty() && word[0] == 'A';
        if (word.size() != 2 || (!isLetter && !std::isdigit(word[0])) || !std::isdigit(word[1]))
            throw BadPlan{"\"" + word + "\" is no cell."};
        found.push_back({isLetter ? 10 : word[0] - '0', word[1] - '0'});
    }
    return found;
}

Cells readCells(std::string_view text) {
    const auto list = readCellList(text);
    return {list.begin(), list.end()};
}

// Works strictly from left to right: "all-border&top2" takes all cells, removes the border and
// keeps what is left within the two highest of each column.
Cells placeOn(const Shape& shape, std::string_view words, const Cells& lesson) {
    Cells found;
    char sign = '+';
    // The end itself is still allowed, so an empty text or one that ends in a sign gives an empty
    // word, which is refused as an unknown place.
    for (std::size_t begin = 0; begin <= words.size();) {
        const std::size_t end = std::min(words.find_first_of("&-", begin), words.size());
        const Cells named = Word(shape, words.substr(begin, end - begin)).cells(lesson);
        if (sign == '+')
            found = named;
        else
            std::erase_if(found, [&](GridPosition cell) { return named.contains(cell) == (sign == '-'); });
        // After the last word the sign no longer matters, and begin moves past the end, which
        // stops the loop.
        sign = end < words.size() ? words[end] : '.';
        begin = end + 1;
    }
    return found;
}
