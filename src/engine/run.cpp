#include "run.h"

#include "frame.h"
#include "frame_clock.h"
#include "resources.h"
#include "screen.h"
#include "text.h"

#include <SDL.h>
#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <ctime>
#include <sstream>
#include <utility>

namespace {
constexpr float FRAME = 1.f / FrameClock::FRAMES;
constexpr float TOLERANCE = 1e-4f;
constexpr int IDLE = 50; // ms between two looks at a minimised window
constexpr int TAPPING_FINGER = 99;
constexpr std::int64_t TICKS = 10'000'000; // a second
constexpr std::int64_t DRIFT = 2 * TICKS;  // frames keep the display's pace, not the clock's, and stalls drop some
constexpr std::int64_t LONGEST_HALT = 10 * TICKS;

Input newTime() {
    const TimeOfDay now = timeOfDay();
    return {Input::Kind::TIME, 0, {}, concat(now.utcTicks, ' ', now.localOffset)};
}

// A phone that has told a game to leave the screen may give it no more time, and end it there. So it is saved within the event.
int pauseAtOnce(void* app, SDL_Event* event) {
    const bool leaves = event->type == SDL_WINDOWEVENT && event->window.event == SDL_WINDOWEVENT_MINIMIZED;
    if (leaves) static_cast<App*>(app)->pause(true);
    return 0;
}

FrameClock::Time realTime() {
    return {[] { return static_cast<double>(SDL_GetPerformanceCounter()) / static_cast<double>(SDL_GetPerformanceFrequency()); },
            [](double seconds) { SDL_Delay(static_cast<Uint32>(seconds * 1000) + 1); }};
}

class Run {
public:
    Run(App& app, RunPlan& plan) : app(app), plan(plan) {
        for (const std::string& moment : plan.moments) moments.push_back({moment, std::strtof(moment.c_str(), nullptr)});
        std::ranges::sort(moments, {}, &Moment::time);
    }
    int go() {
        if (plan.kind != RunPlan::Kind::HEADLESS) {
            screen = plan.kind == RunPlan::Kind::WINDOW ? Screen::open(Screen::Kind::WINDOW, plan.title)
                                                        : Screen::open(Screen::Kind::PICTURE, plan.title, largestPicture());
            if (!screen) return EXIT_FAILURE;
            app.draw = [this] { draw(); };
        }
        if (!plan.record.empty()) {
            recorder.emplace(plan.record, plan.recordStart);
            if (!*recorder) engine().log.error(concat("The touches can't be recorded: ", plan.record, " can't be written."));
        }
        const Listener arrival = scene::changed.add([this](const std::string&, const std::string& next) { checkScene(next); });
        if (plan.kind == RunPlan::Kind::WINDOW && !plan.replay) SDL_AddEventWatch(pauseAtOnce, &app);
        while (!isOver) {
            auto frame = nextFrame();
            if (!frame) break;
            if (plan.kind == RunPlan::Kind::PICTURE) addTaps(*frame);
            if (recorder) recorder->add(*frame);
            step(*frame);
        }
        SDL_DelEventWatch(pauseAtOnce, &app);
        app.draw = nullptr;
        scene::changed.remove(arrival);
        return status;
    }
private:
    Vec2 largestPicture() const { // of a window that changed its size
        Vec2 largest;
        if (!plan.replay) return largest;
        for (const FrameRecord& frame : plan.replay->frames)
            for (const Input& input : frame.inputs)
                if (input.kind == Input::Kind::SIZE)
                    largest = {std::max(largest.x, input.position.x), std::max(largest.y, input.position.y)};
        return largest;
    }
    void checkScene(const std::string& name) { // nothing comes after a scene that isn't there
        if (resources::text("Scenes/" + name)) return;
        engine().log.error(concat("There is no scene ", name, '.'));
        status = EXIT_FAILURE;
        isOver = true;
    }
    struct Moment {
        std::string name;
        float time;
    };
    std::optional<FrameRecord> nextFrame() {
        if (plan.replay) return replayed();
        if (plan.kind == RunPlan::Kind::HEADLESS) return std::nullopt; // without a screen there is only what was recorded
        const bool isFirst = !std::exchange(hasFrames, true);
        if (plan.kind == RunPlan::Kind::WINDOW) return played(isFirst);
        FrameRecord frame{FRAME, {}};
        if (isFirst) add(frame, newTime());
        return frame;
    }
    void addTaps(FrameRecord& frame) {
        const auto isDue = [&](const Tap& tap) { return hasBegun && time + frame.length >= tap.time - TOLERANCE; };
        for (const Tap& tap : plan.taps)
            if (isDue(tap))
                for (const Input::Kind kind : {Input::Kind::DOWN, Input::Kind::UP})
                    frame.inputs.push_back({kind, TAPPING_FINGER, screen->fromPicture(tap.at)});
        std::erase_if(plan.taps, isDue);
    }
    void add(FrameRecord& frame, Input input) {
        apply(input);
        frame.inputs.push_back(std::move(input));
    }
    void apply(const Input& input) { // what doesn't wait for the frame
        if (input.kind == Input::Kind::PAUSE || input.kind == Input::Kind::RESUME) app.pause(input.kind == Input::Kind::PAUSE);
        if (input.kind == Input::Kind::TIME) {
            std::int64_t ticks = 0, offset = 0;
            std::istringstream(input.text) >> ticks >> offset;
            app.setCalendar(ticks, offset);
        }
    }
    std::optional<FrameRecord> played(bool isFirst) {
        FrameRecord frame;
        if (isFirst) frame.inputs.push_back({Input::Kind::LOADING});
        if (screen->fetchPages() && scene::isEnding()) frame.inputs.push_back({Input::Kind::LOADED});
        do {
            Screen::Arrivals arrivals = screen->poll();
            if (arrivals.isClosed) {
                app.pause(true); // as on a phone, where a game goes to the background before it ends
                return std::nullopt;
            }
            for (Input& input : arrivals.inputs) {
                if (input.kind == Input::Kind::RESUME) {
                    add(frame, newTime()); // first, so that the game knows how long it was away
                    clock.restart();
                }
                add(frame, std::move(input));
            }
            if (app.isPaused()) SDL_Delay(IDLE);
        } while (app.isPaused());
        frame.length = static_cast<float>(wait()) * FRAME;
        // No event tells that the computer slept, that its clock was set, or that a dark display took hardly any pictures. The
        // last is told once they come at their pace again, not all night long.
        const std::int64_t missed = clock.hasDropped ? 0 : std::abs(timeOfDay().utcTicks - engine().clock.utcTicks());
        const bool wasAway = !isFirst && missed > LONGEST_HALT;
        if (wasAway) add(frame, {Input::Kind::PAUSE});
        if (isFirst || missed > DRIFT) add(frame, newTime());
        if (wasAway) add(frame, {Input::Kind::RESUME});
        return frame;
    }
    std::optional<FrameRecord> replayed() {
        if (next == plan.replay->frames.size()) {
            if (plan.kind != RunPlan::Kind::PICTURE) return std::nullopt;
            return FrameRecord{FRAME, {}}; // moments after the last touch
        }
        const FrameRecord& frame = plan.replay->frames[next++];
        if (plan.kind == RunPlan::Kind::WINDOW) {
            if (screen->poll().isClosed) return std::nullopt;
            for (float shown = 0; shown < frame.length - TOLERANCE;) shown += static_cast<float>(wait()) * FRAME;
        }
        for (const Input& input : frame.inputs) {
            apply(input);
            if (input.kind == Input::Kind::SIZE && screen) screen->resize(input.position);
        }
        return frame;
    }
    int wait() {
        clock.period = 1. / screen->picturesASecond();
        return clock.wait([this](float share) {
            screen->drawBetween(share);
            screen->show();
        });
    }
    void step(const FrameRecord& frame) {
        for (const Input& input : frame.inputs) take(input);
        if (hasBegun) time += frame.length;
        app.step(frame.length);
    }
    void draw() {
        if (!hasBegun && (plan.scene.empty() || scene::name() == plan.scene)) hasBegun = true;
        const bool isWindow = plan.kind == RunPlan::Kind::WINDOW;
        const auto isDue = [&] {
            return hasBegun && !plan.picture.empty() && !moments.empty() && time >= moments.front().time - TOLERANCE;
        };
        // Letters lie on their pages in the order in which they were first seen, and that can change a pixel by a hair. So a
        // replay draws every frame, as the window did.
        const bool isDrawn = isWindow || plan.replay || isDue();
        if (isDrawn) screen->draw(isWindow && !isDue() ? clock.nextShare() : 1);
        for (; isDue(); moments.erase(moments.begin())) write(fileOf(moments.front().name));
        if (isDrawn) screen->show();
        if (isWindow) clock.shownNow();
        isOver = !isWindow && moments.empty();
    }
    std::string fileOf(const std::string& moment) const {
        if (plan.moments.size() < 2) return plan.picture;
        const std::size_t end = plan.picture.ends_with(".png") ? plan.picture.size() - 4 : plan.picture.size();
        return concat(plan.picture.substr(0, end), '-', moment, ".png");
    }
    void write(const std::string& file) {
        if (writePng(file, screen->picture())) return;
        engine().log.error(concat("The picture can't be written to ", file, '.'));
        status = EXIT_FAILURE;
    }

    App& app;
    RunPlan& plan;
    std::unique_ptr<Screen> screen;
    FrameClock clock{realTime()};
    std::optional<Recorder> recorder;
    std::vector<Moment> moments; // still to come
    std::size_t next = 0;
    float time = 0;
    bool hasBegun = false, isOver = false, hasFrames = false;
    int status = EXIT_SUCCESS;
};
}

TimeOfDay timeOfDay() {
    constexpr std::int64_t UNIX_BEGIN = 62'135'596'800; // seconds since the year 1
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    return {(now + UNIX_BEGIN) * TICKS, local.tm_gmtoff * TICKS};
}

Vec2 fittingWindow(Vec2 size) {
    constexpr float TITLE = 40; // SDL centres the window without it
    SDL_Rect room{};
    // Video stays on for the run: a display that no other program uses starts anew once it is left, and can't be reached then.
    const bool isKnown = startVideo() && SDL_GetDisplayUsableBounds(0, &room) == 0;
    const float share = std::min(static_cast<float>(room.w) / size.x, (static_cast<float>(room.h) - 2 * TITLE) / size.y);
    return isKnown && share > 0 && share < 1 ? Vec2{std::floor(size.x * share), std::floor(size.y * share)} : size;
}

int run(App& app, RunPlan plan) { return Run(app, plan).go(); }
