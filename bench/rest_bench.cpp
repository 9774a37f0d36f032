// A second in which the player only looks, as on a display of sixty pictures: what it costs before the graphics driver takes
// over, and how many pictures it makes.
#include "thread_seconds.h"

#include "app/level_start.h"
#include "app/registration.h"
#include "app/show.h"
#include "core/session.h"
#include "engine/frame.h"
#include "engine/headless.h"
#include "engine/screen.h"
#include "ui/rooms/room_manager.h"

#include <benchmark/benchmark.h>

namespace {
constexpr int FRAMES = 30;

constexpr int SECONDS = 3; // a hint comes soon after

// Small, as a driver that draws with the processor empties its caches: at 2048 x 1536 most of the time would be that.
constexpr Vec2 SCREEN{512, 384};

template <class Begin> void rest(benchmark::State& state, float before, const Begin& begin) {
    HeadlessApp app({.screen = SCREEN});
    const auto screen = Screen::open(Screen::Kind::PICTURE, "");
    if (!screen) return state.SkipWithError("nothing can be drawn here");
    registerGame();
    begin();
    app.draw = [&] { screen->draw(.5f); };
    int pictures = 0;
    const auto frame = [&] {
        double took = 0;
        for (const bool isNew : {true, false}) {
            const double from = threadSeconds();
            isNew ? app.step(1.f / FRAMES) : screen->drawBetween(1);
            took += threadSeconds() - from;
            pictures += screen->show();
        }
        return took;
    };
    for (int i = 0; i < static_cast<int>(before * FRAMES); ++i) frame();
    pictures = 0;
    for (auto _ : state) {
        double took = 0;
        for (int i = 0; i < FRAMES; ++i) took += frame();
        state.SetIterationTime(took);
    }
    state.counters["pictures"] = benchmark::Counter(pictures, benchmark::Counter::kAvgIterations);
    app.draw = nullptr;
}
template <class Enter> void restOnceEntered(benchmark::State& state, float before, const Enter& enter) {
    rest(state, before, [&] {
        GameSession::createInstance();
        startWithLevel(readLevelChoice("40"));
        enter();
    });
}
void lobby_at_rest(benchmark::State& state) {
    restOnceEntered(state, 6, [] { scene::load("TransitionScene"); });
}
void level_at_rest(benchmark::State& state) {
    restOnceEntered(state, 3.4f, [] { scene::load("GameScene"); });
}
void level_with_a_hint(benchmark::State& state) {
    restOnceEntered(state, 8, [] { scene::load("GameScene"); });
}
void room_at_rest(benchmark::State& state) {
    restOnceEntered(state, 6, [] { rooms::enter(1); });
}
void popup_at_rest(benchmark::State& state) {
    rest(state, 2, [] { showAlone("Prefabs/UI/Popups/NoInternetConnectionPopup"); });
}
BENCHMARK(lobby_at_rest)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(SECONDS);
BENCHMARK(level_at_rest)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(SECONDS);
BENCHMARK(level_with_a_hint)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(SECONDS);
BENCHMARK(room_at_rest)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(SECONDS);
BENCHMARK(popup_at_rest)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(SECONDS);
}
