// Listeners come, go and die while an event is raised; references outlive what they point at.
#include "engine/event.h"

#include <gtest/gtest.h>

#include <set>

namespace {
struct Bell : Tracked {
    std::string& heard;
    char mark;
    Event<void(int)>* event = nullptr;
    Bell(std::string& heard, char mark) : heard(heard), mark(mark) {}
    void ring(int) { heard += mark; }
    void ringOnce(int) {
        heard += mark;
        event->remove(this, &Bell::ringOnce);
    }
};
struct Voice {
    virtual ~Voice() = default;
    virtual int pitch() const = 0;
};
struct Singer : Tracked, Voice {
    int pitch() const override { return 440; }
};
}

TEST(Event, AnswersWithTheLastListenerOrNothing) {
    Event<int(int)> ask;
    EXPECT_TRUE(ask.isEmpty());
    EXPECT_EQ(ask(3), 0);
    ask.add([](int x) { return x + 1; });
    const Listener second = ask.add([](int x) { return x * 10; });
    EXPECT_EQ(ask(3), 30);
    ask.remove(second);
    EXPECT_EQ(ask(3), 4);
    ask.set([](int) { return 7; });
    EXPECT_EQ(ask(3), 7);
}

TEST(Event, CallsThoseWhoListenedWhenTheCallBegan) {
    std::string heard;
    Event<void(int)> event;
    Bell a(heard, 'a'), b(heard, 'b'), c(heard, 'c');
    a.event = &event;
    event.add(&a, &Bell::ringOnce);
    event.add([&](int) {
        heard += '!';
        event.remove(&b, &Bell::ring);
        event.add(&c, &Bell::ring);
    });
    event.add(&b, &Bell::ring);
    event(0);
    EXPECT_EQ(heard, "a!b") << "removed ones are still called, added ones not yet";
    heard.clear();
    event(0);
    EXPECT_EQ(heard, "!c");
}

TEST(Event, OfEqualListenersTheNewestGoes) {
    std::string heard;
    Event<void(int)> event;
    Bell a(heard, 'a'), b(heard, 'b');
    event.add(&a, &Bell::ring);
    event.add(&b, &Bell::ring);
    event.add(&a, &Bell::ring);
    event.remove(&a, &Bell::ring);
    event(0);
    EXPECT_EQ(heard, "ab");
}

TEST(Event, ListenersEndWithTheirOwner) {
    std::string heard;
    Event<void(int)> event;
    auto a = std::make_unique<Bell>(heard, 'a'), b = std::make_unique<Bell>(heard, 'b');
    event.add([&](int) { b.reset(); });
    event.add(a.get(), [&](int) { heard += 'l'; });
    event.add(b.get(), &Bell::ring);
    event(0);
    EXPECT_EQ(heard, "l") << "one whose owner dies during the call is skipped";
    a.reset();
    event(0);
    EXPECT_EQ(heard, "l");
}

TEST(Event, MayDieInsideItsOwnCall) {
    int calls = 0;
    auto event = std::make_unique<Event<void()>>();
    event->add([&, text = std::string("a text of its own, too long to lie inside")] {
        event.reset();
        calls += text.empty() ? 0 : 1;
    });
    event->add([&] { ++calls; });
    (*event)();
    EXPECT_EQ(calls, 2);
}

TEST(Ref, ReadsAsNoneOnceItsTargetIsGone) {
    auto singer = std::make_unique<Singer>();
    const Ref<Singer> direct = singer.get();
    const Ref<Voice> voice = direct, copy = voice;
    EXPECT_EQ(voice->pitch(), 440);
    singer = std::make_unique<Singer>(); // very likely in the same place
    EXPECT_FALSE(voice);
    EXPECT_EQ(direct, nullptr);
    EXPECT_EQ(voice, copy) << "still the same target";
    EXPECT_NE(direct, Ref<Singer>(singer.get()));
    EXPECT_THROW(voice->pitch(), std::logic_error);
}

TEST(Ref, SortsByAge) {
    Singer first, second;
    auto gap = std::make_unique<Singer>();
    gap.reset();
    Singer third; // in the slot of the one that went
    const std::set<Ref<Singer>> all{&third, &first, &second};
    EXPECT_EQ(std::vector<Ref<Singer>>(all.begin(), all.end()), (std::vector<Ref<Singer>>{&first, &second, &third}));
}
