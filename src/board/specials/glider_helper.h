// Where gliders fly: to what the level wants gone, else to what is hardest to reach. Two of them never aim at one cell.
#pragma once

#include <span>
#include <vector>

class Cell;
class LevelModel;

class GliderHelper { // one for each attempt
public:
    explicit GliderHelper(const LevelModel& model) : model(model) {}

    // The cells for one glider, reserved until they are cleared; none when nothing on the board is worth a flight. What its
    // launch hits anyway is left out. Of the first two goals of the level the selected one is tried first.
    std::vector<Cell*> getGliderTargets(Cell& jetCell, std::span<Cell* const> gliderExplodeArea, int selectedTargetIndex);
    void clearReservedCell(Cell& cell) { std::erase(reservedCellsAsTargets, &cell); }

    static inline int numberOfTargets = 1; // of each glider; developers try others

private:
    const LevelModel& model;
    std::vector<Cell*> reservedCellsAsTargets;
};
