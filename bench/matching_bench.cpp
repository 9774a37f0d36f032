/*
 * Times two searches on one full board: the matches that lie on it, brought into their normalised
 * form, and the moves that are possible. Board and searchers are built once, ahead of each loop,
 * so only the searching is measured.
 */
#include "board.h"
#include "board/matching/combination_comparer.h"
#include "board/matching/field_combination_searcher.h"
#include "board/matching/match_searcher.h"
#include "full_board.h"

#include <benchmark/benchmark.h>

namespace {

void find_matches(benchmark::State& state) {
    Board board(FULL_BOARD);
    FieldCombinationSearcher searcher(board.model());
    CombinationComparer comparer(board.model());
    for (auto _ : state) benchmark::DoNotOptimize(comparer.compareAndNormalizeRawCombination(searcher.findAllRawCombinations()));
}
BENCHMARK(find_matches)->Unit(benchmark::kMicrosecond);

void possible_moves(benchmark::State& state) {
    Board board(FULL_BOARD);
    MatchSearcher searcher(board.model());
    for (auto _ : state) benchmark::DoNotOptimize(searcher.findAllPossiblesCombinationsOnField(false).size());
}
BENCHMARK(possible_moves)->Unit(benchmark::kMicrosecond);

} // namespace
