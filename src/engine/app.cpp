/*
 * Runs the game frame by frame and owns the clock, the random numbers and the Engine that engine()
 * hands out while an App lives. Each step advances time, updates everything, removes what is
 * doomed, then starts and poses what is new before it draws. A change of scene waits until after
 * the drawing.
 */
#include "app.h"

#include "animator.h"
#include "audio.h"
#include "frame.h"
#include "pointer.h"
#include "random.h"

#include <cmath>
#include <stdexcept>

namespace {
constexpr double TICKS = 1e7;                                      // a second
constexpr std::int64_t FIRST_OF_JANUARY = 638'397'504'000'000'000; // 2024, noon

Engine* current = nullptr;

struct GameClock : Clock {
    std::int64_t calendar = FIRST_OF_JANUARY, offset = 0;
    std::int64_t utcTicks() const override { return calendar; }
    std::int64_t localOffset() const override { return offset; }
    // The game's time follows the scale, real time and calendar don't: 0.05 s at scale 0.5 adds
    // 0.025 to time, but 0.05 to realTime and 500,000 ticks to the calendar.
    void advance(float seconds) {
        frameTime = seconds * scale;
        time += double{frameTime};
        realTime += double{seconds};
        calendar += std::llround(double{seconds} * TICKS);
    }
};
}

Engine& engine() {
    if (!current) throw std::logic_error("the engine is asked for outside of an app's life");
    return *current;
}

// The engine refers to the clock and both generators, so they are declared before it.
struct App::Parts {
    GameClock clock;
    SeededRandom random, effectsRandom;
    Engine engine;
    bool isPaused = false;
    Parts(Services services, const Setup& setup)
        : random(setup.seed), effectsRandom(~setup.seed), engine{services, clock, random, effectsRandom} {}
};

App::App(Services services, const Setup& setup) : parts(std::make_unique<Parts>(services, setup)) {
    if (current) fail("there is one app at a time");
    services.device.fill(setup.screen);
    current = &parts->engine;
}

App::~App() {
    objects::end();
    tweens::forget();
    routines::free();
    objects::free();
    pointer::reset();
    // Comes last, as what is torn down above may still ask for engine().
    current = nullptr;
}

void App::step(float frameTime) {
    if (parts->isPaused) return;
    Engine& engine = parts->engine;
    parts->clock.advance(frameTime);
    const float seconds = engine.clock.frameTime;
    routines::beginFrame();

    engine.http.update();
    engine.reachability.update();
    pointer::update();
    objects::update(seconds);
    tweens::update();
    routines::resume();
    animators::update();
    particles::update(seconds);
    routines::endFrame();
    objects::removeDoomed();
    routines::free();
    objects::free();

    objects::start();
    do animators::pose();
    while (objects::start()); // a first pose may activate more
    if (draw) draw();

    objects::changeScene();
    animators::pose(); // the new scene's count from this frame, like all that begins in it
    routines::free();
    objects::free();
}

void App::run(float seconds, float frameTime) {
    // Counts real time, so a scale of 0 can't keep it going forever. It also has to stop at a
    // pause, in which step() no longer advances the clock.
    for (const double end = parts->clock.realTime + double{seconds} - TIME_TOLERANCE; parts->clock.realTime < end && !isPaused();)
        step(frameTime);
}

void App::pause(bool paused) {
    if (paused == parts->isPaused) return;
    parts->isPaused = paused;
    audio::pause(paused);
    // Comes before the saving, so that preferences which components set in reply are saved too.
    objects::tellPaused(paused);
    if (!paused) return;
    parts->engine.preferences.save();
    parts->engine.files.finish();
}

bool App::isPaused() const { return parts->isPaused; }
void App::setCalendar(std::int64_t utcTicks, std::int64_t localOffset) {
    parts->clock.calendar = utcTicks;
    parts->clock.offset = localOffset;
}
