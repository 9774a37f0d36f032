// The plan of all levels (levels/plan.tsv), a row for each, and where its things come to stand on the board.
#pragma once

#include "level_maker/shape.h"

#include <optional>

inline constexpr std::string_view COLOUR_LETTERS = "rybmgp";

struct Thing { // "wood_box:2=ry 8 of row5": boxes of two hits, red and yellow in turn, eight of them in row 5
    std::string name, colours, place;
    int hits = 1;
    GridPosition size{1, 1};  // a larger thing is named by its upper left cell
    std::optional<int> count; // none: on every cell of the place

    static Thing read(const std::string& text);
    Cells area(GridPosition at) const;
};

struct Goal {
    std::string name;
    int amount = 0;        // 0: all that there is on the board
    GemColors gem() const; // NONE: it asks for something else
};

struct Lesson {
    Cells pointedOut;
    struct Move { // the first gem goes to the place, the others wait for it there
        GridPosition from, to;
        std::vector<GridPosition> waiting;
        bool isOfNewPiece() const { return waiting.empty(); } // which the move before has made; it meets a gem of a goal
    };
    std::vector<Move> moves;
    Cells gems;                   // of all moves
    std::optional<int> keptClear; // from this column on no gem of a goal lies
    int laying = 1;               // another number lays its gems in another way
};

struct LevelPlan {
    int level = 0, colours = 0, wins = 0; // wins: wished, in percent
    std::string shape, difficulty, idea, note, things;
    std::vector<Goal> goals;
    std::vector<Thing> laid;
    std::map<std::string, std::string> refill; // "cookie" to "10:2"
    std::optional<Lesson> lesson;

    int complexity() const; // 0 easy to 3 very hard
};

std::vector<LevelPlan> readPlan(const std::string& folder);
void writeGoalAmounts(const std::string& folder, const std::vector<LevelPlan>& plan); // the rest of the file stays as it is

struct Placed {
    const Thing* thing;
    std::vector<GridPosition> at;
    Cells area() const;
};
// Things that need their cell for themselves: who is named first keeps it. Only floor lies below the gems of a lesson.
std::vector<Placed> lay(const LevelPlan& plan, const Shape& shape);
std::map<GridPosition, char> paint(const Placed& placed, const LevelPlan& plan, const Shape& shape); // mirrored cells alike

// One sentence for every rule that the plan breaks.
std::vector<std::string> checkPlan(const std::vector<LevelPlan>& plan, const std::map<std::string, Shape>& shapes);
