#include "core/time_utils.h"
#include "core/timer_manager.h"

#include <gtest/gtest.h>

namespace {

struct Countdown {
    TimerManager timers;
    std::vector<int> ticks;
    int expired = 0;
    std::shared_ptr<ITimer> schedule(const char* key, int seconds) {
        auto timer = timers.scheduleTimer(key, seconds);
        timer->onTick.add([this](int left) { ticks.push_back(left); });
        timer->onExpire.add([this] { ++expired; });
        return timer;
    }
    std::vector<int> after(std::initializer_list<float> updates) {
        ticks.clear();
        for (const float dt : updates) timers.update(dt);
        return ticks;
    }
};
using Ticks = std::vector<int>;

}

TEST(Timers, TickOnceAsEachFullSecondPasses) {
    Countdown countdown;
    countdown.schedule("offer", 5);
    EXPECT_EQ(countdown.after({.1f, .1f, .1f, .1f, .1f, .1f, .1f, .1f, .1f, .1f, .1f}), Ticks{4});
    EXPECT_EQ(countdown.after({1, 1}), (Ticks{3, 2}));
    EXPECT_EQ(countdown.after({.9f}), Ticks{});
    EXPECT_EQ(countdown.after({.1f}), Ticks{1});
    EXPECT_EQ(countdown.expired, 0);
    EXPECT_EQ(countdown.after({1}), Ticks{0});
    EXPECT_EQ(countdown.expired, 1);
    EXPECT_EQ(countdown.after({1.0f / 30, 1.0f / 30}), Ticks{});
    EXPECT_EQ(countdown.expired, 1);
}

TEST(Timers, CatchUpTheTimeAwayInOneStep) {
    Countdown countdown;
    countdown.schedule("offer", 100);
    EXPECT_EQ(countdown.after({1.1f, 1, 1}), (Ticks{99, 98, 97}));
    countdown.ticks.clear();
    countdown.timers.onSuspend(1000);
    countdown.timers.onBecameActive(1050);
    EXPECT_EQ(countdown.ticks, Ticks{47});
    countdown.timers.onSuspend(2000);
    countdown.timers.onBecameActive(2100);
    EXPECT_EQ(countdown.ticks, (Ticks{47, 0}));
    EXPECT_EQ(countdown.expired, 1);
}

TEST(Timers, OneThatEndedDuringALongTimeAwayEndsOnce) {
    for (int frames = 0; frames < 30; ++frames) {
        Countdown countdown;
        countdown.schedule("quest", 900);
        for (int frame = 0; frame < frames; ++frame) countdown.timers.update(1 / 30.f);
        countdown.timers.update(7200);
        for (int frame = 0; frame < 30; ++frame) countdown.timers.update(1 / 30.f);
        EXPECT_EQ(countdown.expired, 1) << "away after " << frames << " frames";
    }
}

TEST(Timers, ARepeatingOneSurvivesALongTimeAway) {
    Countdown countdown;
    ITimer* timer = countdown.schedule("sync", 30).get();
    timer->onExpire.add([timer] { timer->rewind(); });
    for (const float away : {95.0f, 29.0f, 3600.0f}) {
        countdown.timers.update(away);
        EXPECT_GT(timer->value(), 0) << away;
    }
    const int before = countdown.expired;
    for (int second = 0; second < 90; ++second) countdown.timers.update(1);
    EXPECT_EQ(countdown.expired - before, 3);
}

TEST(Timers, AClockSetBackMakesNoneLongerThanItBegan) {
    Countdown countdown;
    const auto offer = countdown.schedule("offer", 100), sync = countdown.schedule("sync", 30);
    sync->onExpire.add([&] { sync->rewind(); });
    const auto comeBack = [&](int after) {
        countdown.timers.onSuspend(1000);
        countdown.timers.onBecameActive(1000 + after);
    };
    comeBack(40), comeBack(-40); // who wants lives sets it forward, and then back
    EXPECT_EQ(offer->value(), 100);
    EXPECT_LE(sync->value(), 30);
    comeBack(-900);
    EXPECT_EQ(offer->value(), 100);
    EXPECT_LE(sync->value(), 30);
}

TEST(Timers, ListenersMayScheduleAndReplaceThem) {
    Countdown countdown;
    auto old = countdown.schedule("cooldown", 1);
    old->onExpire.add([&] {
        countdown.schedule("cooldown", 10);
        countdown.schedule("next", 20);
    });
    EXPECT_EQ(countdown.after({1}), Ticks{0});
    EXPECT_EQ(countdown.timers.getTimer("cooldown")->value(), 10);
    EXPECT_EQ(countdown.timers.getTimer("next")->value(), 20);
    EXPECT_EQ(countdown.after({1}), (Ticks{9, 19}));
    EXPECT_TRUE(old->isExpired());

    countdown.timers.removeTimer("next");
    EXPECT_TRUE(countdown.timers.hasTimer("next")) << "it runs to the end of the next update";
    countdown.timers.update(1);
    EXPECT_FALSE(countdown.timers.hasTimer("next"));
    EXPECT_EQ(countdown.timers.getTimer("next"), nullptr);
}

TEST(Timers, CountdownTexts) {
    struct Case {
        int seconds;
        const char *hmmss, *hhmmss;
    };
    for (const auto& [seconds, hmmss, hhmmss] :
         {Case{59, "0:00:59", "00:00:59"}, Case{3725, "1:02:05", "01:02:05"}, Case{360000, "100:00:00", "100:00:00"}}) {
        EXPECT_EQ(TimeUtils::formatHMMSS(seconds), hmmss);
        EXPECT_EQ(TimeUtils::formatHHMMSS(seconds), hhmmss);
    }
}
