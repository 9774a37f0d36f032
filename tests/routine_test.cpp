// Routines: when they go on, in which order, and how they end.
#include "engine/headless.h"
#include "engine/object.h"
#include "engine/tween.h"

#include <gtest/gtest.h>

namespace {
constexpr float FRAME = 1 / 30.f;

class Actor : public Component {
public:
    std::string said;
    bool isReady = false;
    std::function<void()> onUpdate;
    Routine say(char mark, float time) {
        co_await seconds(time);
        said += mark;
    }
    Routine scene() {
        co_await say('1', .1f);
        said += '2';
        co_await nextFrame();
        said += '3';
        co_await until([&] { return isReady; });
        said += '4';
        co_await endOfFrame();
        said += '5';
    }
protected:
    void update(float) override {
        said += '.';
        if (onUpdate) onUpdate();
    }
};
struct Effect { // a plain object that lives until its last routine has ended
    bool& isAlive;
    explicit Effect(bool& alive) : isAlive(alive) { isAlive = true; }
    ~Effect() { isAlive = false; }
    static Routine play(std::shared_ptr<Effect> self, Actor* actor) {
        co_await seconds(.1f);
        actor->said += self->isAlive ? 'e' : '!';
    }
};

class RoutineTest : public testing::Test {
protected:
    HeadlessApp app;
    Actor& actor = Object::create("actor").add<Actor>();
    std::string after(float time) { // what is said meanwhile, without the updates
        actor.said.clear();
        app.run(time, FRAME);
        std::erase(actor.said, '.');
        return actor.said;
    }
};
}

TEST_F(RoutineTest, ReadsFromTopToBottom) {
    const Running scene = actor.start(actor.scene());
    EXPECT_EQ(after(2 * FRAME), "");
    EXPECT_EQ(after(FRAME), "12") << "a routine that waits for another goes on with its end";
    EXPECT_EQ(after(FRAME), "3");
    EXPECT_EQ(after(.5f), "");
    actor.isReady = true;
    EXPECT_TRUE(scene.isRunning());
    EXPECT_EQ(after(FRAME), "45");
    EXPECT_FALSE(scene.isRunning());
}

TEST_F(RoutineTest, StartsAtOnceAndWaitsAtLeastForTheNextFrame) {
    actor.onUpdate = [&] {
        actor.onUpdate = nullptr;
        actor.start([this]() -> Routine {
            actor.said += 'a';
            co_await seconds(0);
            actor.said += 'b';
        });
        actor.start([this]() -> Routine {
            co_await until([] { return true; });
            actor.said += 'c';
            co_await endOfFrame();
            actor.said += 'd';
        });
        actor.said += '-';
    };
    app.step(FRAME);
    EXPECT_EQ(actor.said, ".a-cd");
    app.step(FRAME);
    EXPECT_EQ(actor.said, ".a-cd.b");
}

TEST_F(RoutineTest, GoOnInTheOrderOfTheirStartWithATweenBeforeThem) {
    actor.start(actor.say('1', .3f));
    moveTo(actor.object(), {1, 1}, .3f).onComplete([&] { actor.said += 't'; });
    actor.start(actor.say('2', .1f + .1f + .1f)); // not quite the same number
    actor.start([this]() -> Routine {
        co_await seconds(.3f);
        actor.start([this]() -> Routine {
            co_await until([] { return true; });
            actor.said += '4';
        });
        actor.said += '3';
    });
    for (int frame = 1; frame < 9; ++frame) app.step(FRAME);
    EXPECT_EQ(actor.said, "........");
    app.step(FRAME);
    EXPECT_EQ(actor.said, ".........t1234") << "one started meanwhile still joins this frame's conditions";
}

TEST_F(RoutineTest, EndWithTheirObject) {
    const auto held = std::make_shared<int>();
    const auto hold = [this, held]() -> Routine {
        co_await seconds(.1f);
        actor.said += '!';
    };
    actor.start(hold);
    actor.setEnabled(false);
    EXPECT_EQ(after(.2f), "!") << "switching only the component off leaves it running";
    actor.start(hold);
    EXPECT_EQ(held.use_count(), 3);
    actor.object().setActive(false);
    actor.object().setActive(true);
    EXPECT_EQ(after(.2f), "");
    EXPECT_EQ(held.use_count(), 2) << "and lets go of what it captured";

    actor.object().setActive(false);
    EXPECT_FALSE(actor.start(actor.say('x', 0)).isRunning());
    EXPECT_TRUE(app.log.has("\"actor\""));
    actor.object().setActive(true);

    Actor& second = Object::create("second").add<Actor>();
    Running waiting = second.start([this, held, &second]() -> Routine {
        co_await second.say('s', .1f);
        actor.said += '!';
    });
    second.object().destroy();
    EXPECT_TRUE(waiting.isRunning());
    EXPECT_EQ(after(.2f), "");
    EXPECT_FALSE(waiting.isRunning());
    waiting.stop();
    EXPECT_EQ(held.use_count(), 2);
}

TEST_F(RoutineTest, OneThatEndsItselfRunsOnToItsNextWait) {
    actor.start([this]() -> Routine {
        co_await nextFrame();
        actor.stopRoutines();
        actor.said += 'a';
        actor.object().destroyNow();
        actor.said += 'b';
        co_await nextFrame();
        ADD_FAILURE() << "it has ended";
    });
    std::string* const said = &actor.said;
    const Ref<Actor> seen = &actor;
    actor.onUpdate = [=] { EXPECT_EQ(*said, "."); };
    app.run(.2f, FRAME);
    EXPECT_FALSE(seen);
}

TEST_F(RoutineTest, APlainObjectLivesUntilItsRoutineHasEnded) {
    bool isAlive = false;
    actor.start(Effect::play(std::make_shared<Effect>(isAlive), &actor));
    EXPECT_EQ(after(.2f), "e");
    EXPECT_FALSE(isAlive);
}

TEST_F(RoutineTest, TimeStandsStillAtScaleNothing) {
    engine().clock.scale = 0;
    actor.start(actor.say('t', .1f));
    actor.start(actor.say('n', 0));
    moveTo(actor.object(), {1, 1}, .1f);
    EXPECT_EQ(after(1), "n");
    EXPECT_EQ(actor.object().position(), Vec3{});
    EXPECT_EQ(engine().clock.time, 0);
    EXPECT_NEAR(engine().clock.realTime, 1, 1e-3);
    engine().clock.scale = .5f;
    EXPECT_EQ(after(.2f), "t");
}

TEST_F(RoutineTest, WaitsForATween) {
    actor.start([this]() -> Routine {
        co_await moveTo(actor.object(), {1, 1}, .1f);
        actor.said += 'm';
        Tween endless = moveTo(actor.object(), {2, 2}, .1f).loops(0);
        actor.start([](Tween tween) -> Routine {
            co_await seconds(.2f);
            tween.stop();
        }(endless));
        co_await endless;
        actor.said += 's';
    });
    EXPECT_EQ(after(.1f), "m");
    EXPECT_EQ(after(.15f), "");
    EXPECT_EQ(after(.1f), "s");
}

TEST_F(RoutineTest, AFaultComesOutOfTheFrame) {
    actor.start([this]() -> Routine {
        co_await [](Actor* actor) -> Routine {
            co_await nextFrame();
            actor->said += 'f';
            fail("a fault");
        }(&actor);
        actor.said += '!';
    });
    EXPECT_THROW(app.step(FRAME), std::logic_error);
    EXPECT_TRUE(app.log.has("a fault"));
    EXPECT_EQ(after(.1f), "");
}
