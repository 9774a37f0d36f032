#include "board_game.h"

#include "full_board.h"

#include <benchmark/benchmark.h>

namespace {

void plan_refill(benchmark::State& state) { // half the moves are gone and no goal is nearer: as much help as can be
    auto game = play(FULL_BOARD);
    game->flow().stop();
    game->controller->levelHistory().setMovesCount(15);
    for (auto _ : state) {
        for (Cell* cell : game->model().getAllCells()) cell->isUseByAlgorithm = cell->positionInModel.y > 2;
        game->controller->commandRunner().runCommand<CommandTypes::P_PROCESS_ALGORITHM>();
    }
}
BENCHMARK(plan_refill)->Unit(benchmark::kMicrosecond);

}
