/*
 * Draws two overlays: a log console and a frame time label. The console listens to the engine's
 * log while enabled, stores entries in a bounded queue and only marks itself changed; update
 * rebuilds the visible text at most once a frame, however many messages arrived. The frame view
 * keeps a smoothed frame time going even while its label is hidden.
 */
#include "ui/debug/overlays.h"

#include "engine/templates.h"
#include "engine/text.h"
#include "ui/debug/entry_buttons.h"

#include <cstdio>

namespace {

struct Kind {
    LogLevel level;
    std::string_view filter, colour;
};
constexpr std::string_view ALL_STATES = "All Log";
// kindOf uses the level as an index, so the rows must stay in the order of LogLevel's values.
constexpr Kind KINDS[]{{LogLevel::INFORMATION, "Log", "<color=white>"},
                       {LogLevel::WARNING, "Warnings", "<color=yellow>"},
                       {LogLevel::ERROR, "Errors", "<color=red>"}};

const Kind& kindOf(LogLevel level) { return KINDS[static_cast<int>(level)]; }

}

// The console

void LogConsole::describe(Description<LogConsole>& d) {
    d.fields<&LogConsole::window, &LogConsole::shownLog>().operations<&LogConsole::showHide, &LogConsole::show>();
}

void LogConsole::created() { // each scene brings one, the first one stays
    // Leaves itself out of the search, or every console would find a rival and destroy itself.
    const auto isOther = [this](const Object* top) { return top != &object() && top->get<LogConsole>(); };
    if (!DeveloperAccess::isOpen || std::ranges::any_of(scene::tops(), isOther))
        object().setActive(false), object().destroy();
    else
        object().surviveScenes();
}

void LogConsole::enabled() { engine().log.written.add(this, &LogConsole::handleLog); }
void LogConsole::disabled() { engine().log.written.remove(this, &LogConsole::handleLog); }

void LogConsole::handleLog(LogLevel level, std::string_view message) {
    constexpr std::size_t TOO_MANY = 20;
    // Trims in batches rather than at each message: the queue grows to 71 entries, then the next
    // message cuts it to the newest 49 and becomes the 50th.
    if (logs.size() > LOG_COUNT + TOO_MANY) logs.erase(logs.begin(), logs.end() - (LOG_COUNT - 1));
    logs.push_back({level, std::string(message)});
    isChanged = true;
}

void LogConsole::showHide() {
    window->setActive(!window->isActiveItself());
    isChanged = true;
}

// The filter must match a name in KINDS or ALL_STATES exactly; with other text the console shows
// no entries.
void LogConsole::show(std::string filter) {
    currentLogState = std::move(filter);
    isChanged = true;
}

void LogConsole::update(float) {
    // The mark stays set while the window is hidden, so what was logged meanwhile appears on the
    // first update after it opens.
    if (!isChanged || !window->isActive()) return;
    isChanged = false;
    std::string all;
    for (const auto& [level, message] : logs)
        if (currentLogState == ALL_STATES || currentLogState == kindOf(level).filter)
            all += concat(kindOf(level).colour, Text::plain(message), "</color>\n");
    shownLog->text = std::move(all);
    // Measured after the new text is in place, so the height fits what is shown now.
    shownLog->get<Rect>()->sizeDelta.y = shownLog->measured().y;
}

// The frame rate

void FPSView::describe(Description<FPSView>& d) { d.fields<&FPSView::label>().operations<&FPSView::showHide>(); }

// Restarts the measurement, so the time spent disabled doesn't count as one long frame.
void FPSView::enabled() { last = engine().clock.realTime; }

void FPSView::update(float) {
    constexpr double SHARE_OF_NEWEST = .1;
    const double now = engine().clock.realTime;
    // Moves the average a tenth of the way to the newest frame: from 0, a first frame of 20 ms
    // gives 2 ms, a second gives 3.8 ms.
    deltaTime += (now - std::exchange(last, now) - deltaTime) * SHARE_OF_NEWEST;
    // Until some time has passed there is no rate to show, and 1 / deltaTime would divide by zero.
    if (!label->isActive() || deltaTime <= 0) return;
    char text[40];
    std::snprintf(text, sizeof text, "%.1f ms (%.0f fps)", deltaTime * 1000, 1 / deltaTime);
    label->text = text;
}
