// From the lobby elsewhere and back, as in a window: the longest frame on the way, the longest wait
// for pages of pictures between two frames, and the most that all of them take.
#include "thread_seconds.h"

#include "app/level_start.h"
#include "app/registration.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "engine/frame.h"
#include "engine/headless.h"
#include "engine/screen.h"
#include "ui/rooms/room_manager.h"

#include <benchmark/benchmark.h>

namespace {
constexpr float FRAME = 1 / 30.f;

constexpr int LARGEST_ROOM = 12; // by its pages

// Measures the way to wherever leave() begins to go, and the way back. leave() only has to start
// the change; arrive() then steps until it is over.
template <class Leave> void changeScenes(benchmark::State& state, const Leave& leave) {
    HeadlessApp app({.screen = {2048, 1536}});
    const auto screen = Screen::open(Screen::Kind::PICTURE, "");
    if (!screen) return state.SkipWithError("nothing can be drawn here");
    registerGame();
    GameSession::createInstance();
    startWithLevel(readLevelChoice("40"));
    take({Input::Kind::LOADING});
    double worst = 0, worstFetch = 0, frames = 0;
    std::size_t most = 0;
    const auto step = [&] {
        const double begin = threadSeconds();
        // fetchPages() stands first so that it runs in each frame; behind isEnding() it would be
        // skipped whenever no scene is ending.
        if (screen->fetchPages() && scene::isEnding()) take({Input::Kind::LOADED});
        // One reading ends the fetch and begins the frame, so the two worst times don't overlap;
        // show() comes after both and is in neither.
        const double fetched = threadSeconds();
        app.step(FRAME);
        worstFetch = std::max(worstFetch, fetched - begin);
        worst = std::max(worst, threadSeconds() - fetched);
        most = std::max(most, screen->pageBytes());
        screen->show();
        ++frames;
    };
    app.draw = [&] { screen->draw(); };
    const auto arrive = [&] {
        // One step is taken before isEnding() is asked for the first time. The thirty frames
        // afterwards bring what the new scene does on arrival into the worst times.
        do step();
        while (scene::isEnding());
        for (int i = 0; i < 30; ++i) step();
    };
    const auto goHome = [&] {
        scene::load("TransitionScene");
        arrive();
    };
    goHome();
    // The first arrival in the lobby is no change from elsewhere, so its times are dropped; the
    // peak of page memory in most is kept.
    worst = worstFetch = 0;
    for (auto _ : state) {
        leave();
        arrive();
        goHome();
    }
    state.counters["worst_ms"] = worst * 1000;
    state.counters["worst_fetch_ms"] = worstFetch * 1000;
    state.counters["pages_MB"] = static_cast<double>(most) / 1e6;
    state.counters["frames_until_there"] = frames / static_cast<double>(state.iterations()) / 2 - 30;
    // The lambda refers to screen, which goes before app does.
    app.draw = nullptr;
}
void scene_change(benchmark::State& state) {
    changeScenes(state, [] { scene::load("GameScene"); });
}
BENCHMARK(scene_change)->Unit(benchmark::kMillisecond)->Iterations(5);

void room_change(benchmark::State& state) {
    changeScenes(state, [] {
        // Part of leave(), so it is written anew before each entry, with the same value.
        service<IPlayerPersistenceManager>().player()->roomsData.roomsData[LARGEST_ROOM].number = LARGEST_ROOM;
        rooms::enter(LARGEST_ROOM);
    });
}
BENCHMARK(room_change)->Unit(benchmark::kMillisecond)->Iterations(5);
}
