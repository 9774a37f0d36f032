// What a frame costs before anything is drawn, and whether it takes new memory.
#include "allocations.h"

#include "engine/drawing.h"
#include "engine/headless.h"
#include "engine/tween.h"

#include <benchmark/benchmark.h>

namespace {
constexpr float FRAME = 1 / 60.f;

// Whoever adds one has to set sprite before the first update, which writes to it.
struct Spinner : Component { // moves, turns and fades
    Sprite* sprite = nullptr;
protected:
    void update(float seconds) override {
        const Vec3 angles = object().localAngles(), at = object().localPosition();
        object().setLocalAngles({0, 0, angles.z + 90 * seconds});
        // Climbs one unit a second and starts again at -5 once it is past 5, so a round takes
        // about ten seconds, or 600 frames.
        object().setLocalPosition({at.x, at.y > 5 ? -5 : at.y + seconds});
        sprite->colour.a = at.y > 0 ? .5f : 1;
    }
};

void measure(benchmark::State& state, HeadlessApp& app) {
    // Goes ahead of the first reading of the counter, so that what is allocated only at the start
    // doesn't weigh on the average per frame.
    app.run(2, FRAME);
    const std::int64_t before = allocations;
    std::int64_t frames = 0;
    for (auto _ : state) {
        app.step(FRAME);
        ++frames;
    }
    state.counters["allocations"] = static_cast<double>(allocations - before) / static_cast<double>(frames);
}

void frame_of_moving_sprites(benchmark::State& state) {
    HeadlessApp app;
    for (int i = 0; i < 600; ++i) {
        Object& object = Object::create("sprite", &Object::create("cell"));
        Sprite& sprite = object.add<Sprite>();
        // 540 sprites get a Spinner and the other 60 two tweens each, so the two ways of moving
        // don't meet on one object.
        if (i % 10 != 0)
            object.add<Spinner>().sprite = &sprite;
        else {
            moveTo(object, {5, 5}, 1).loops(0);
            turnTo(object, {0, 0, 90}, .7f).loops(0);
        }
    }
    measure(state, app);
}
BENCHMARK(frame_of_moving_sprites)->Unit(benchmark::kMicrosecond);

void frame_of_tweens(benchmark::State& state) { // each sprite is moved, turned and scaled by one
    HeadlessApp app;
    // Makes 1800 tweens, three to a sprite; as they last 1, .7 and .6, those of one sprite seldom
    // end in the same frame.
    for (int i = 0; i < 600; ++i) {
        Object& object = Object::create("sprite", &Object::create("cell"));
        object.add<Sprite>();
        moveTo(object, {5, 5}, 1).loops(0);
        turnTo(object, {0, 0, 90}, .7f).loops(0);
        scaleTo(object, 2, .6f).loops(0);
    }
    measure(state, app);
}
BENCHMARK(frame_of_tweens)->Unit(benchmark::kMicrosecond);

void frame_of_waiting_routines(benchmark::State& state) {
    HeadlessApp app;
    Component& owner = Object::create("owner").add<Sprite>();
    for (int i = 0; i < 600; ++i)
        owner.start([i]() -> Routine {
            // Routine i is held by the second wait until the clock has passed i, and from then on
            // only by the half second. At a time of 2.5, routines 0 to 2 are through and the other
            // 597 still have their condition to wait for.
            for (;;) {
                co_await seconds(.5f);
                co_await until([i] { return engine().clock.time > i; });
            }
        });
    measure(state, app);
}
BENCHMARK(frame_of_waiting_routines)->Unit(benchmark::kMicrosecond);
}
