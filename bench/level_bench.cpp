// A level as it is felt: how long it takes to come, what its frames cost while the board falls, what memory it holds.
#include "allocations.h"
#include "full_board.h"
#include "thread_seconds.h"

#include "app/played_level.h"
#include "board/model/board_text.h"
#include "board/model/level_model.h"
#include "engine/json.h"
#include "engine/screen.h"

#include <benchmark/benchmark.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

namespace {

constexpr float FRAME = 1 / 60.f;

LevelChoice fullBoard() { // a minute of play and more
    LevelVO level = readLevelText(FULL_BOARD);
    level.countOfMoves = 1'000'000;
    level.levelTargets = {{.type = 1, .subtype = 1, .limit = 1'000'000}}; // red gems
    return {1, writeJson(level)};
}

void frame_busy_board(benchmark::State& state) { // up to where the graphics driver takes over
    PlayedLevel level(fullBoard(), 1, FRAME);
    const auto screen = Screen::open(Screen::Kind::PICTURE, "");
    if (!screen) return state.SkipWithError("nothing can be drawn here");
    level.game().draw = [&] { screen->draw(); };
    for (int i = 0; i < 120; ++i) { // the first frames take the atlas pages to the graphics card, behind the loading screen
        level.frame();
        screen->show();
    }
    double worst = 0;
    const std::int64_t before = allocations;
    for (auto _ : state) {
        if (level.isSettled()) level.playBestMove();
        const double begin = threadSeconds();
        level.frame();
        const double took = threadSeconds() - begin;
        worst = std::max(worst, took);
        state.SetIterationTime(took);
        screen->show();
    }
    state.counters["worst_ms"] = worst * 1000;
    state.counters["drawCalls"] = screen->drawCalls();
    state.counters["allocations"] =
        benchmark::Counter(static_cast<double>(allocations - before), benchmark::Counter::kAvgIterations);
    level.game().draw = nullptr;
}
BENCHMARK(frame_busy_board)->UseManualTime()->Unit(benchmark::kMicrosecond)->Iterations(5400);

void between_frames(benchmark::State& state) { // one more picture of the same frame, everything on its way
    PlayedLevel level(fullBoard(), 1, FRAME);
    const auto screen = Screen::open(Screen::Kind::PICTURE, "");
    if (!screen) return state.SkipWithError("nothing can be drawn here");
    level.game().draw = [&] { screen->draw(); };
    for (auto _ : state) {
        if (level.isSettled()) level.playBestMove();
        level.frame();
        screen->show();
        const double begin = threadSeconds();
        screen->drawBetween(.5f);
        state.SetIterationTime(threadSeconds() - begin);
        screen->show();
    }
    level.game().draw = nullptr;
}
BENCHMARK(between_frames)->UseManualTime()->Unit(benchmark::kMicrosecond)->Iterations(1800);

void auto_level(benchmark::State& state) { // one attempt of level 1, from loading to its end
    const LevelChoice choice = readLevelChoice("1");
    std::uint64_t seed = 0;
    for (auto _ : state) {
        PlayedLevel level(choice, ++seed);
        while (level.end() == PlayedLevel::End::NONE) {
            if (level.isSettled()) level.playBestMove();
            level.frame();
        }
    }
}
BENCHMARK(auto_level)->Unit(benchmark::kMillisecond);

// From the start of the process until the first frame is a picture.
void start(benchmark::State& state, const std::string& what) {
    const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "lantern-lane";
    const std::string picture = std::filesystem::temp_directory_path() / "first-frame.png";
    const std::string command = program.string() + what + " --size 2048x1536 --at 0 --picture " + picture + " > /dev/null 2>&1";
    for (auto _ : state)
        if (std::system(command.c_str()) != 0) return state.SkipWithError("the game doesn't start");
    std::filesystem::remove(picture);
}
void start_to_level(benchmark::State& state) { start(state, " --level 1"); }
void start_to_empty_scene(benchmark::State& state) { start(state, " --show Prefabs/UI/Label"); } // but for one word
BENCHMARK(start_to_level)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(start_to_empty_scene)->UseRealTime()->Unit(benchmark::kMillisecond);

}
