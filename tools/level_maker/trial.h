// What automatic play says of a level, and the number of moves that follows from it.
#pragma once

#include "app/level_start.h"
#include "level_maker/compose.h"

struct TrialPlay {
    int attempts = 0, wins = 0, reshuffles = 0;
    int movesLeft = 0;                                       // in the middle of the won attempts
    double missing = 0, secondsPerMove = 0, slowestMove = 0; // missing: of the goals, on average of lost attempts
    std::string fault;                                       // such as a board that never came to rest
    double winRate() const { return attempts ? 100.0 * wins / attempts : 0; }
    template <class J> void json(J& j) {
        j("attempts", attempts), j("wins", wins), j("reshuffles", reshuffles), j("movesLeft", movesLeft), j("missing", missing);
        j("secondsPerMove", secondsPerMove), j("slowestMove", slowestMove), j("fault", fault);
    }
};
TrialPlay tryLevel(const LevelPlan& plan, const std::string& file); // by the hundred

struct Tuned {
    int moves = 0;
    std::vector<int> amounts; // of the plan's goals, which may have changed
    TrialPlay play;           // with that number of moves
    template <class J> void json(J& j) { j("moves", moves), j("amounts", amounts), j("play", play); }
};
// The wished share of wins decides on the moves. Where they come out too few or too many, more or fewer gems are asked for.
Tuned tune(LevelPlan plan, const Shape& shape);

std::string tenths(double value); // "2.8"
std::vector<std::string> faultsOf(const TrialPlay& play, const LevelPlan& plan, int moves);
