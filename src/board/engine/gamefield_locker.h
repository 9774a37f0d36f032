// Cells that the player may not touch for now; tutorials fill it.
#pragma once

#include <span>
#include <vector>

class Cell;
class LevelModel;

class IGamefieldLocker {
public:
    virtual ~IGamefieldLocker() = default;
    virtual void lockCells(std::span<Cell* const> cells) = 0;
    virtual void lockAllCells() = 0;
    // Lifts all locks at once; there's no way to free a single cell.
    virtual void unlockAllCells() = 0;
    virtual void lockAllCellsExcept(std::span<Cell* const> cells) = 0;
    virtual bool isCellLocked(const Cell& cell) const = 0;
};

class GamefieldLocker final : public IGamefieldLocker {
public:
    explicit GamefieldLocker(const LevelModel& levelModel) : levelModel(levelModel) {}
    void lockCells(std::span<Cell* const> cells) override;
    void lockAllCells() override;
    void unlockAllCells() override { lockedCells.clear(); }
    void lockAllCellsExcept(std::span<Cell* const> cells) override;
    bool isCellLocked(const Cell& cell) const override;

private:
    const LevelModel& levelModel;
    // Borrowed pointers, with duplicates allowed. They must be cleared before the cells are
    // destroyed, as LevelAttempt::end does, since isCellLocked compares addresses and a new cell
    // could get an old one's.
    std::vector<Cell*> lockedCells;
};
