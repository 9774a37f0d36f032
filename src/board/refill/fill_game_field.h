// Prepares the board of a new attempt: its goals counted, its free cells filled, no match ready and some moves to make.
#pragma once

class LevelModel;
struct Attempt;

void countObstaclesInTargets(LevelModel& model);
void fillGameField(Attempt& attempt);
