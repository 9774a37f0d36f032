// Deals the loose gems of the board anew: first a group that gives the player a move, then the rest so that few match. What
// comes of it follows from the board, and is another board. Reshuffles and the dice use it.
#pragma once

#include "board/attempt.h"
#include "board/component.h"
#include "board/matching/possible_patterns.h"
#include "board/refill/ready_patterns.h"

#include <deque>
#include <functional>
#include <optional>

class GFF_Shuffler : public BaseComponent {
public:
    explicit GFF_Shuffler(Attempt& attempt) : BaseComponent(attempt.board), attempt(attempt) {}
    CellBlockInitiatorInfo blockInitiator; // holds each cell until its gem is there

    // The gems have their new cells at once and fly there; `landed` is called when the last one has arrived, at once if
    // there is none. Without success no group could be made.
    void shuffle(std::function<void(bool isSucess)> landed);

private:
    bool deal(); // returns whether it has made a group
    void getAllEntitiesSuitableForShuffleOnField();
    bool tryToCreateCombination();
    const PossibleCombination* tryToCreatePotentialCombination(const Cell& start) const;
    bool fits(const Cell& start, const PossibleCombination& move) const;
    bool isFree(GridPosition position) const;
    std::optional<GemColors> findColor(int gemsCount) const; // the first one with so many gems
    void createCombination(const Cell& start, const Offsets& neighbors, GemColors color);
    void shuffleLeftUnusedEntities();
    GemColors getNeededColor(const Cell& cell) const;
    void place(Cell& cell, GemColors color);
    Routine fly(std::function<void(bool)> landed, bool isSucess);

    Attempt& attempt;
    std::vector<Cell*> freeCells, filledCells;
    OrderedMap<GemColors, std::deque<Entity*>> gems; // in an order that the next deal goes on with
};
