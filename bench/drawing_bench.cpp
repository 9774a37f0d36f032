// A busy screen: 600 sprites that move, turn and fade, 60 of them by tweens.
#include "engine/engine.h"
#include "engine/headless.h"
#include "engine/screen.h"

#include <benchmark/benchmark.h>

#include <atomic>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <new>

static std::atomic<long> allocations = 0;
void* operator new(std::size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }

namespace {
constexpr int SPRITES = 600, TWEENED = 60;
constexpr float FRAME = 1 / 30.f;

class Flock : public Component {
public:
    std::vector<Sprite*> sprites;
protected:
    void created() override {
        for (int i = 0; i < SPRITES; ++i) {
            Object& one = Object::create("one", &object());
            one.setLocalPosition({static_cast<float>(i % 30) * .4f - 6, static_cast<float>(i / 30) * .45f - 4.5f, 0});
            Sprite& sprite = one.add<Sprite>();
            sprite.picture = resources::picture("View/Textures/GameField/Entities/entity_1" + std::to_string(1 + i % 6));
            sprite.order = i % 5;
            sprites.push_back(&sprite);
        }
        for (int i = 0; i < TWEENED; ++i) sway(sprites[static_cast<std::size_t>(i * 10)]->object());
    }
    void update(float seconds) override {
        time += seconds;
        for (std::size_t i = 0; i < sprites.size(); ++i) {
            if (i % 10 == 0) continue;
            Object& one = sprites[i]->object();
            const float phase = time + static_cast<float>(i);
            one.setLocalPosition(one.localPosition() + Vec3{std::sin(phase) * .01f, std::cos(phase) * .01f, 0});
            one.setLocalAngles({0, 0, phase * 40});
            sprites[i]->colour.a = .6f + .4f * std::sin(phase);
        }
    }
private:
    static void sway(Object& one) { turnTo(one, {0, 0, 170}, 2).loops(0); }
    float time = 0;
};

void frame(benchmark::State& state, bool isDrawn) {
    HeadlessApp app;
    std::unique_ptr<Screen> screen = isDrawn ? Screen::open(Screen::Kind::PICTURE, "") : nullptr;
    if (isDrawn && !screen) return state.SkipWithError("nothing can be drawn here");
    if (screen) app.draw = [&] { screen->draw(); };
    Object::create("Main Camera").add<Camera>();
    Object::create("Flock").add<Flock>();
    for (int i = 0; i < 30; ++i) {
        app.step(FRAME);
        if (screen) screen->show();
    }
    const long before = allocations;
    for (auto _ : state) {
        const auto begin = std::chrono::steady_clock::now();
        app.step(FRAME);
        state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count());
        if (screen) screen->show(); // not counted: there the graphics driver works
    }
    state.counters["allocations"] =
        benchmark::Counter(static_cast<double>(allocations - before), benchmark::Counter::kAvgIterations);
    if (screen) state.counters["drawCalls"] = screen->drawCalls();
    app.draw = nullptr;
}
void frame_600_sprites(benchmark::State& state) { frame(state, true); }
void headless_600_sprites(benchmark::State& state) { frame(state, false); }
}
BENCHMARK(frame_600_sprites)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(headless_600_sprites)->UseManualTime()->Unit(benchmark::kMillisecond);
