// One run of the engine, from its start to its end. Programs and tests make one App, and step it.
#pragma once

#include "services.h"

#include <functional>
#include <memory>

struct Setup {
    std::uint64_t seed = 1;
    Vec2 screen{1366, 1024}; // pixels
};

class App {
public:
    explicit App(Services services, const Setup& setup = {});
    ~App(); // tells all components that the game is quitting; then the scene goes, then what survives scenes
    App(const App&) = delete;
    App& operator=(const App&) = delete;
    void step(float frameTime); // one frame; nothing happens while the game is paused
    void run(float seconds, float frameTime = 1 / 30.f);
    void pause(bool paused); // the game goes to the background, or comes back
    bool isPaused() const;
    void setCalendar(std::int64_t utcTicks, std::int64_t localOffset = 0); // from there it goes on with the frames
    std::function<void()> draw;                                            // a window or a picture; none: headless
private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};
