// Tell the refill, while a step still destroys, which cells will be empty at its end: new pieces are chosen before they fall.
#pragma once

#include <span>

class Cell;
class LevelModel;

struct GFF_BasePredictor {
    static void predict(std::span<Cell* const> cells); // marks those whose piece has just been destroyed
    static void sendPrediction(LevelModel& model);     // raises weHaveDestroyedGems if any was marked since the last time
};

struct GFF_SimplePredictor { // marks cells that one more hit will empty
    static void predict(Cell& cell);
    static void predict(std::span<Cell* const> cells);
};
