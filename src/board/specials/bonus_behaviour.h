// What a special piece does. One behaviour serves one activation: it is made when the piece begins to count down, holds the
// cells that it will reach from then on, and runs when the piece fires. A glider makes one for the bomb or rocket it brings.
#pragma once

#include "board/attempt.h"
#include "board/matching/explosion_patterns.h"

#include <memory>

// Whatever is still to come of it, such as a wave or the end of a flight, keeps it alive by shared_from_this().
class BaseBonusBehaviour : public std::enable_shared_from_this<BaseBonusBehaviour> {
public:
    // Without a piece of its own it has come with a glider.
    BaseBonusBehaviour(Attempt& attempt, Cell& cell, Entity* piece);
    virtual ~BaseBonusBehaviour() = default;

    virtual void prepareToRun() {} // once, right after its making: takes its locks
    virtual void run() = 0;        // once

    Cell& cell; // where it fires
    bool isPieceInPlace() const { return piece && cell.entity == piece; }

protected:
    // The turn can't end between these two. Each comes once.
    void holdBoard() { model.activeBonusCounter++; }
    void complete();
    void forgetPiece() { piece = nullptr; } // once it is gone: it may come back to the cell as another one

    void blockTargets(BlockPurpose purpose);                    // until a timed lock of the same purpose ends
    void removeInnerWalls(const IExplosionPattern& area) const; // between the places of its shape, centre included
    void shakeAroundBlast() const;                              // a bomb's, and two cells beyond
    CellList openNeighbours(const Cell& target) const;          // side by side with it, no wall between
    // Of a rocket's line: the gems that go to pieces are felt beside it, and its start even through walls.
    void hitBesideLine(const Cell& target, bool isVertical, bool isStart) const;

    Routine waitForFalling(std::vector<Cell*> cells) const; // what falls can't be hit; cells that are locked have it in a moment

    // Also locks it for a moment. The firing piece takes the hit itself.
    void strike(Cell& target, EntityExplosionTypes type);

    static float gameTime(std::string_view parameter); // one of GameParametersKeys, in seconds

    Attempt& attempt;
    LevelModel& model;
    const IExplosionPattern* pattern; // of the piece
    std::vector<Cell*> targets;
    CellBlockInitiatorInfo blockInitiator;

private:
    const Entity* piece;
};
