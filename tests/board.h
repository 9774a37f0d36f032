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

class Board {
public:
    explicit Board(std::string_view text) : Board() { readBoardText(ownModel, text); }
    explicit Board(const LevelVO& level) : Board() { buildBoard(ownModel, level); }

    LevelModel& model() { return ownModel; }
    Cell& at(int column, int row) { return *ownModel.getCell(column, row); }
    Entity& piece(int column, int row) { return *at(column, row).entity; }

    HeadlessApp app;
    EntityCreatorAndPool pool;

private:
    Board() { ownModel.entityCreator = &pool; }
    LevelModel ownModel;
};

// For everything that has a model(); the failure shows both boards.
#define EXPECT_BOARD(board, expected) EXPECT_EQ("", compareBoard((board).model(), expected))
