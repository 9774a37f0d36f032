#include "board_game.h"

#include "board/refill/fall_down_calculator.h"
#include "full_board.h"

#include <benchmark/benchmark.h>

#include <random>

namespace {

void whole_fall(benchmark::State& state) { // six rows of new pieces on a full board, and the board as before
    auto game = play(FULL_BOARD);
    LevelModel& model = game->model();
    FullFallDownCalculatorComponent calculator(model);
    std::vector<Entity*> pieces;
    for (Cell* cell : model.getAllCells()) {
        if (cell->positionInModel.y > 2) cell->entity = nullptr;
        pieces.push_back(cell->entity);
    }
    for (auto _ : state) {
        const FallGameFieldVO fall = calculator.executeFallCalculation();
        for (const auto& record : fall.entityFallPositionData)
            if (record.isEntityNew) game->controller->entityPool().addToPool(*record.entity);
        for (std::size_t i = 0; i < pieces.size(); ++i) model.getAllCells()[i]->entity = pieces[i];
    }
}
BENCHMARK(whole_fall)->Unit(benchmark::kMicrosecond);

void headless_frame(benchmark::State& state) { // somebody swaps whatever can be swapped, all over a full board
    LevelVO level = readLevelText(FULL_BOARD);
    level.countOfMoves = 1'000'000;
    for (LevelCell& cell : *level.gameField) cell.entity.reset(); // dealt anew
    BoardGame game(level, {.reshuffles = true});
    std::mt19937 random(1);
    int frame = 0;
    for (auto _ : state) {
        game.frames(1, 1 / 30.f);
        if (++frame % 600 > 540) continue; // now and then the board comes to rest, and is dealt anew if it has no move
        const bool isDown = random() % 2;
        const GridPosition from{static_cast<int>(random() % (isDown ? 9 : 8)), static_cast<int>(random() % (isDown ? 8 : 9))};
        game.swap(from, from + step(isDown ? Directions::DOWN : Directions::RIGHT));
    }
    state.counters["moves"] = 1'000'000 - game.moves();
}
BENCHMARK(headless_frame)->Unit(benchmark::kMicrosecond);

}
