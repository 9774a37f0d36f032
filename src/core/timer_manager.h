// Countdowns by name: offers, cooldowns, the next sync. They live as long as the run.
#pragma once

#include "core/app_services.h"
#include "engine/ref.h"

class TimerManager : public ITimerManager {
public:
    std::shared_ptr<ITimer> scheduleTimer(std::string_view timerKey, int seconds) override;
    std::shared_ptr<ITimer> getTimer(std::string_view timerKey) const override;
    bool hasTimer(std::string_view timerKey) const override { return getTimer(timerKey) != nullptr; }
    void removeTimer(std::string_view timerKey) override { timersToRemove.emplace_back(timerKey); }
    void update(float dt) override;
    void onSuspend(int timestamp) override { suspendTimestamp = timestamp; }
    void onBecameActive(int timestamp) override { update(static_cast<float>(timestamp - suspendTimestamp)); }

private:
    class Timer;
    struct Entry {
        std::string key;
        std::shared_ptr<Timer> timer;
    };
    std::vector<Entry> timers;
    std::vector<std::string> timersToRemove;
    int suspendTimestamp = 0;
};

// Feeds the timers with the time of every frame, and with the time away.
class TimerManagerUpdater : public Tracked {
public:
    TimerManagerUpdater(ITimerManager& timerManager, IApplicationActions& applicationActions);
};
