// Sets a level document up as a board: its figures, its goals, its cells and the pieces that stand there at the start.
#pragma once

class LevelModel;
struct LevelVO;

void buildBoard(LevelModel& model, const LevelVO& level); // the document has passed checkLevel
