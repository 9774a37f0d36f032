// Boards the way a person draws them: rows from the top, one token a cell. The first block shows the pieces; after an
// empty line the second, left out when nothing is there, what lies on the cells.
//     r y b     gems r y b m g p, * for any colour; V H rockets, G glider, B bomb, R rainbow, H&B two merged
//     . c3 _    1 2 ingredients, c3 a cookie with its lives, t tulip, k key, +5 moves, o without a colour; . nothing, _ a hole
//     r'i2 o t  covers, the first one added first: i ice, c chain, w window
//
//     s t1 W2   s stone; t tiles, q parquet, w wallpaper, W wood box with hit points; Cy2 a box, Bb2 a bottle with its colour
//     A8 a _    a basket of four cells; H hat, P4 pie with slices, K1 chest, S12 statue with columns and rows
//     Ia Oa D/R Ia Oa a pair of portals; D fall door, E exit of ingredients, X starts empty; /LRUD walls; q1+w2 layers
#pragma once

#include "board/model/level_file.h"

#include <string>
#include <string_view>

class LevelModel;

// A level with that board, 30 moves and the goal to collect as many red gems as never come: change what a test needs.
LevelVO readLevelText(std::string_view text);
void readBoardText(LevelModel& model, std::string_view text); // a new board; its pieces come from the model's pool
std::string printBoard(const LevelModel& model);

// Empty when the board looks as expected, else both boards. ? stands for anything.
std::string compareBoard(const LevelModel& model, std::string_view expected);
