// Plays as a person would who looks at the goals: it wants what they ask for, opens what is in the way, and makes and uses
// special pieces. Levels are balanced by it.
#pragma once

#include "app/played_level.h"

#include <set>
#include <vector>

class AutomaticPlayer {
public:
    explicit AutomaticPlayer(PlayedLevel& level) : level(level) {}

    bool play(); // the best move that the game hasn't refused yet; false: it sees none

private:
    struct Move {
        GridPosition from, to; // the same: a special piece is fired by taps
        double worth = 0;
        bool operator==(const Move& other) const { return from == other.from && to == other.to; }
    };
    using Cells = std::set<GridPosition>;

    void findWhatIsLeft();
    std::vector<Move> findMoves() const;
    double worthOfSwap(const Cell& first, const Cell& second) const;
    double worthOfMatch(GridPosition at, GridPosition from, GridPosition to) const;
    double worthForGoals(BonusTypes bonus) const; // once it is fired
    double worthOfRainbow(const Cell& other) const;
    double worthOfFiring(GridPosition at, BonusTypes bonus) const;
    double worthOfHits(const Cells& cells, GemColors colour) const; // a match of that colour; NONE: a blast
    double worthOfHit(const Cell& cell, GemColors colour, bool isBeside) const;
    double worthForGoal(const Target& goal, const Cell& cell, GemColors colour, bool isBeside) const;
    bool liesBelowIngredient(const Cell& cell) const;
    GemColors colourAfter(GridPosition at, GridPosition from, GridPosition to) const;
    Cells blastOf(GridPosition at, BonusTypes bonus) const;

    PlayedLevel& level;
    std::vector<Move> refused; // on the board as it lies
    Cells waiting;             // where goals wait for hits
    int movesBefore = -1;
};
