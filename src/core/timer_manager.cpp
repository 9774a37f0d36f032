#include "core/timer_manager.h"
#include "core/time_utils.h"

#include <algorithm>
#include <cmath>

class TimerManager::Timer : public ITimer {
public:
    explicit Timer(double seconds) { set(seconds); }
    double value() const override { return left; }
    void setValue(double seconds) override {
        left = seconds;
        isArmedAnew = true;
    }
    void set(double seconds) override {
        initialValue = seconds;
        setValue(seconds);
    }
    bool isExpired() const override { return left <= 0; }
    void rewind() override { setValue(initialValue); }

    void advance(double dt) {
        const double before = left, after = std::ceil(before - dt);
        isArmedAnew = false;
        if (after < std::ceil(before)) {
            const int seconds = static_cast<int>(std::max(0.0, after));
            onTick(seconds);
            if (seconds == 0) onExpire();
        }
        // A repeating timer counts on from its new start, but a long time away must not end that at once.
        // One that ended meanwhile stops at 0: far below it, every frame could pass a full second and end it once more.
        if (before > 0 && !(isArmedAnew && left > 0 && left <= dt)) left = std::max(left - dt, 0.0);
        if (dt < 0) left = std::min(left, initialValue); // the clock was set back: nobody waits longer than from the start
    }

private:
    double left = 0, initialValue = 0;
    bool isArmedAnew = false;
};

std::shared_ptr<ITimer> TimerManager::scheduleTimer(std::string_view timerKey, int seconds) {
    auto timer = std::make_shared<Timer>(seconds);
    const auto held = std::ranges::find(timers, timerKey, &Entry::key);
    if (held == timers.end())
        timers.push_back({std::string(timerKey), timer});
    else
        held->timer = timer;
    return timer;
}

std::shared_ptr<ITimer> TimerManager::getTimer(std::string_view timerKey) const {
    const auto held = std::ranges::find(timers, timerKey, &Entry::key);
    return held == timers.end() ? nullptr : held->timer;
}

void TimerManager::update(float dt) {
    // Listeners may schedule timers: new ones start with the next update.
    const std::size_t count = timers.size();
    for (std::size_t i = 0; i < count; ++i) {
        const std::shared_ptr<Timer> timer = timers[i].timer;
        timer->advance(dt);
    }
    for (const std::string& key : timersToRemove) std::erase_if(timers, [&](const Entry& entry) { return entry.key == key; });
    timersToRemove.clear();
}

TimerManagerUpdater::TimerManagerUpdater(ITimerManager& timerManager, IApplicationActions& applicationActions) {
    applicationActions.onUpdate.add(this, [&](float seconds) { timerManager.update(seconds); });
    applicationActions.onPause.add(this, [&] { timerManager.onSuspend(TimeUtils::getUnixTimestamp()); });
    applicationActions.onResume.add(this, [&] { timerManager.onBecameActive(TimeUtils::getUnixTimestamp()); });
}
