#include "board/matching/combination_comparer.h"
#include "board/matching/field_combination_searcher.h"
#include "board/matching/match_searcher.h"
#include "board/model/board_text.h"
#include "board/model/entity_pool.h"
#include "full_board.h"

#include <benchmark/benchmark.h>

namespace {

struct FullBoard {
    FullBoard() {
        model.entityCreator = &pool;
        readBoardText(model, FULL_BOARD);
    }
    ~FullBoard() { model.destroyModel(); }

    EntityCreatorAndPool pool;
    LevelModel model;
};

void find_matches(benchmark::State& state) {
    FullBoard board;
    FieldCombinationSearcher searcher(board.model);
    CombinationComparer comparer(board.model);
    for (auto _ : state) benchmark::DoNotOptimize(comparer.compareAndNormalizeRawCombination(searcher.findAllRawCombinations()));
}
BENCHMARK(find_matches)->Unit(benchmark::kMicrosecond);

void possible_moves(benchmark::State& state) {
    FullBoard board;
    MatchSearcher searcher(board.model);
    for (auto _ : state) benchmark::DoNotOptimize(searcher.findAllPossiblesCombinationsOnField(false).size());
}
BENCHMARK(possible_moves)->Unit(benchmark::kMicrosecond);

} // namespace
