// A board without a game around it: cells, pieces and goals, drawn as text.
//     Board board("r y b");
//     EXPECT_BOARD(board, "r ? b");
#pragma once

#include "board/model/board_builder.h"
#include "board/model/board_text.h"
#include "board/model/entity_pool.h"
#include "board/model/level_model.h"
#include "engine/headless.h"

#include <gtest/gtest.h>

struct Board {
    Board() { model.entityCreator = &pool; }
    explicit Board(std::string_view text) : Board() { readBoardText(model, text); }
    explicit Board(const LevelVO& level) : Board() { buildBoard(model, level); }

    Cell& at(int column, int row) { return *model.getCell(column, row); }
    Entity& piece(int column, int row) { return *at(column, row).entity; }

    HeadlessApp app;
    EntityCreatorAndPool pool;
    LevelModel model;
};

inline const LevelModel& modelOf(const Board& board) { return board.model; }
#define EXPECT_BOARD(board, expected) EXPECT_EQ(compareBoard(modelOf(board), expected), "")
