// Compares a board with a drawing of it; the failure shows both. For everything that has a model().
#pragma once

#include "board/model/board_text.h"

#include <gtest/gtest.h>

#define EXPECT_BOARD(board, expected) EXPECT_EQ("", compareBoard((board).model(), expected))
