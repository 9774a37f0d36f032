// A busy screen: 600 sprites that move, turn and fade, 60 of them by tweens.
#include "allocations.h"
#include "thread_seconds.h"

#include "engine/engine.h"
#include "engine/headless.h"
#include "engine/screen.h"

#include <benchmark/benchmark.h>

#include <cmath>

namespace {
// Flock sways the sprite at i * 10 for each i below TWEENED, so SPRITES has to stay above 10 *
// (TWEENED - 1): here the last one swayed is number 590 of 0 to 599.
constexpr int SPRITES = 600, TWEENED = 60;
constexpr float FRAME = 1 / 30.f;

class Flock : public Component {
public:
    std::vector<Sprite*> sprites;
protected:
    void created() override {
        for (int i = 0; i < SPRITES; ++i) {
            Object& one = Object::create("one", &object());
            // Thirty columns .4 apart and twenty rows .45 apart: x goes from -6 to 5.6, y from
            // -4.5 to 4.05.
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
            // These are the ones that sway() turns; angles set here as well would compete with the
            // tween.
            if (i % 10 == 0) continue;
            Object& one = sprites[i]->object();
            const float phase = time + static_cast<float>(i);
            // The position gains a small step each frame, while angle and alpha are set afresh
            // from the phase; alpha stays between .2 and 1.
            one.setLocalPosition(one.localPosition() + Vec3{std::sin(phase) * .01f, std::cos(phase) * .01f, 0});
            one.setLocalAngles({0, 0, phase * 40});
            sprites[i]->colour.a = .6f + .4f * std::sin(phase);
        }
    }
private:
    static void sway(Object& one) { turnTo(one, {0, 0, 170}, 2).loops(0); }
    float time = 0;
};

void frame_of_drawn_sprites(benchmark::State& state) {
    HeadlessApp app;
    const auto screen = Screen::open(Screen::Kind::PICTURE, "");
    if (!screen) return state.SkipWithError("nothing can be drawn here");
    app.draw = [&] { screen->draw(); };
    Object::create("Main Camera").add<Camera>();
    Object::create("Flock").add<Flock>();
    for (int i = 0; i < 30; ++i) {
        app.step(FRAME);
        screen->show();
    }
    // Spans the whole loop, so what show() allocates is in this count although its time isn't
    // measured.
    const std::int64_t before = allocations;
    for (auto _ : state) {
        const double begin = threadSeconds();
        app.step(FRAME);
        state.SetIterationTime(threadSeconds() - begin);
        screen->show(); // not counted: there the graphics driver works
    }
    state.counters["allocations"] =
        benchmark::Counter(static_cast<double>(allocations - before), benchmark::Counter::kAvgIterations);
    state.counters["drawCalls"] = screen->drawCalls();
    // The lambda refers to screen, which is destroyed before app, so it is taken away while both
    // are still alive.
    app.draw = nullptr;
}
BENCHMARK(frame_of_drawn_sprites)->UseManualTime()->Unit(benchmark::kMicrosecond);
}
