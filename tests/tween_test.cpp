// Motions: where things are at which moment, and what is called when.
#include "engine/drawing.h"
#include "engine/headless.h"
#include "engine/tween.h"
#include "engine/widgets.h"

#include <gtest/gtest.h>

#include <numbers>

namespace {
constexpr float FRAME = .1f;

class TweenTest : public testing::Test {
protected:
    HeadlessApp app;
    Object& thing = Object::create("thing");
    std::string said;
    auto say(const char* text) {
        return [this, text] { said += text; };
    }
    void run(int frames) {
        for (int i = 0; i < frames; ++i) app.step(FRAME);
    }
    float x() const { return thing.position().x; }
};
}

TEST_F(TweenTest, LandsExactlyAndTellsInOrder) {
    Tween tween = moveTo(thing, {.3f, .7f, 3}, .5f).delay(.2f).ease(Easing::LINEAR);
    tween.onStart(say("start ")).onUpdate(say(".")).onComplete(say(" complete")).onEnd(say(" end"));
    thing.setPosition({-.7f, 0, 0});
    run(1);
    thing.setPosition({.1f, 0, 0}); // read when the delay has passed
    run(2);
    EXPECT_NEAR(x(), .1f + .2f / 5, 1e-6);
    run(3);
    EXPECT_TRUE(tween.isRunning());
    EXPECT_TRUE(thing.hasTweens());
    run(1);
    EXPECT_EQ(thing.position(), (Vec3{.3f, .7f, 3}));
    EXPECT_FALSE(thing.hasTweens());
    EXPECT_EQ(said, "start ...... complete end");
    tween.stop();
    tween.complete();
    run(1);
    EXPECT_EQ(said, "start ...... complete end");
}

TEST_F(TweenTest, StopsCompletesAndDies) {
    Tween stopped = moveTo(thing, {10, 0}, 1).onComplete(say("!")).onEnd(say("stopped "));
    scaleTo(thing, 3, 1).delay(5).onStart(say("starts ")).onComplete(say("scaled ")).onEnd(say("ends "));
    run(5);
    const float left = x();
    stopped.stop();
    run(1);
    EXPECT_EQ(x(), left);
    thing.completeTweens();
    EXPECT_EQ(thing.localScale(), (Vec3{3, 3, 3}));
    EXPECT_EQ(said, "stopped starts scaled ends ");

    said.clear();
    Tween dies = moveTo(thing, {0, 0}, .3f).onUpdate([&] { thing.destroyNow(); }).onComplete(say("!")).onEnd(say("!"));
    run(5);
    EXPECT_EQ(said, "") << "not when its object died";
    EXPECT_FALSE(dies.isRunning());
}

TEST_F(TweenTest, MayStopItselfFromAnyCallback) {
    for (const int place : {0, 1, 2, 3}) {
        said.clear();
        Tween tween = moveTo(thing, {1, 1}, .2f);
        const auto stop = [&, tween](int here, const char* text) {
            return [&, here, text, copy = tween]() mutable {
                said += text;
                if (here == place) copy.stop();
            };
        };
        tween.onStart(stop(0, "s")).onUpdate(stop(1, "u")).onComplete(stop(2, "c")).onEnd(stop(3, "e"));
        run(4);
        EXPECT_EQ(said, (std::vector<std::string>{"se", "sue", "suuce", "suuce"}[place]));
    }
}

TEST_F(TweenTest, MayCompleteItselfFromItsUpdate) {
    Tween tween = moveTo(thing, {1, 1}, 1);
    tween.onUpdate([&] { tween.complete(); }).onComplete(say("c")).onEnd(say("e"));
    run(2);
    EXPECT_EQ(said, "ce");
    EXPECT_EQ(x(), 1);
}

TEST_F(TweenTest, ThoseThatEndTogetherCompleteInTheOrderOfTheirBeginning) {
    Object& other = Object::create("other");
    moveTo(thing, {1, 0}, .3f).onComplete(say("1"));
    moveTo(other, {1, 0}, .25f).onComplete(say("2"));
    scaleTo(thing, 0, 0).delay(.3f).onStart(say("(")).onComplete(say("3"));
    run(3);
    EXPECT_EQ(said, "12(3");
}

TEST_F(TweenTest, TheLaterOneWinsItsAxisForGood) {
    moveTo(thing, {10, 10}, 1).ease(Easing::LINEAR);
    moveLocalTo(thing, {-1, 0}, .2f).only(Axis::X);
    run(5);
    EXPECT_EQ(x(), -1);
    EXPECT_NEAR(thing.position().y, 5, 1e-4);
    scaleTo(thing, 2, .1f);
    run(5);
    EXPECT_EQ(thing.position(), (Vec3{-1, 10}));
}

TEST_F(TweenTest, ALoopedSequenceDoesntTakeBackWhatALaterOneMoves) {
    sequence(thing, {moveTo(thing, {1, 0}, .2f), moveTo(thing, {0, 0}, .2f)}).loops(0);
    run(2); // its first step has landed
    moveTo(thing, {5, 5}, .2f);
    run(12);
    EXPECT_EQ(thing.position(), Vec3(5, 5));
}

TEST_F(TweenTest, NoTimeIsLostAtJoints) {
    sequence(thing, {moveTo(thing, {1, 0}, .25f).ease(Easing::LINEAR).onComplete(say("a")), pauseFor(.1f),
                     moveTo(thing, {2, 0}, .5f).ease(Easing::LINEAR).onStart(say("b"))})
        .onComplete(say("c"));
    run(3);
    EXPECT_EQ(said, "a");
    EXPECT_EQ(x(), 1);
    run(1);
    EXPECT_EQ(said, "ab");
    EXPECT_NEAR(x(), 1.1f, 1e-5);
    run(4);
    EXPECT_FALSE(said.ends_with("c"));
    run(1);
    EXPECT_TRUE(said.ends_with("c"));

    // Fifty hops, each begun when the last one has ended, take fifty times as long as one.
    thing.setPosition({});
    int hops = 0;
    std::function<void()> hop = [&] {
        if (hops == 50) return;
        moveTo(thing, {static_cast<float>(++hops), 0}, .13f).onComplete(hop);
    };
    hop();
    run(64);
    EXPECT_EQ(hops, 50);
    EXPECT_TRUE(thing.hasTweens());
    run(1);
    EXPECT_FALSE(thing.hasTweens());
}

TEST_F(TweenTest, ASequenceHasAnEasingOnTopOfItsSteps) {
    const auto steps = [&] {
        return std::vector{moveTo(thing, {1, 0}, .5f).ease(Easing::LINEAR).onComplete(say("1")),
                           moveTo(thing, {2, 0}, .5f).ease(Easing::LINEAR).onComplete(say("2"))};
    };
    sequence(thing, steps()).ease(Easing::IN_QUAD);
    run(5);
    EXPECT_NEAR(x(), 2 * .25f, 1e-5);
    run(5);
    EXPECT_EQ(x(), 2);

    said.clear();
    thing.setPosition({});
    sequence(thing, steps()).ease([](float t) { return t < .75f ? t : t < .95f ? .3f : 1; }); // there, back and there again
    run(7);
    EXPECT_NEAR(x(), 1.4f, 1e-5);
    run(1);
    EXPECT_NEAR(x(), .6f, 1e-5);
    run(2);
    EXPECT_EQ(x(), 2);
    EXPECT_EQ(said, "12") << "each step tells once";
}

TEST_F(TweenTest, ALoopedSequenceBeginsWhereItBeganAtFirst) {
    sequence(thing, {moveTo(thing, {1, 0}, .2f).ease(Easing::LINEAR).onComplete(say("a")), moveTo(thing, {1, 1}, .2f)}).loops(3);
    run(5);
    EXPECT_NEAR(x(), .5f, 1e-5);
    EXPECT_EQ(thing.position().y, 0);
    run(1);
    EXPECT_EQ(said, "aa");
    thing.completeTweens();
    EXPECT_EQ(thing.position(), (Vec3{1, 1}));
    EXPECT_FALSE(thing.hasTweens());
}

TEST_F(TweenTest, AStoppedSequenceStopsItsSteps) {
    Object& other = Object::create("other");
    Tween whole = sequence(thing, {moveTo(other, {1, 0}, .5f).onEnd(say("e")), moveTo(other, {5, 0}, .5f)}).onEnd(say("E"));
    run(2);
    EXPECT_TRUE(other.hasTweens());
    const Vec3 left = other.position();
    thing.stopTweens();
    run(2);
    EXPECT_EQ(other.position(), left);
    EXPECT_FALSE(other.hasTweens() || whole.isRunning());
    EXPECT_EQ(said, "eE");

    sequence(thing, {moveTo(other, {1, 0}, .5f).onEnd([&] { thing.destroyNow(); })}).onEnd(say("!")).stop();
    EXPECT_EQ(said, "eE");
}

TEST_F(TweenTest, FollowsAPathByItsLength) {
    thing.setPosition({0, 0});
    const Path corner{{{3, 0}, {3, 1}}};
    std::string passed;
    Tween tween = moveAlong(thing, corner, 1).ease(Easing::LINEAR).facePath(.01f);
    tween.onWaypoint([&](int i) { passed += std::to_string(i); });
    run(5);
    EXPECT_NEAR(x(), 2, 1e-5) << "where it stands comes before the given points";
    EXPECT_EQ(thing.localAngles().z, 0);
    run(4);
    EXPECT_NEAR(thing.position().y, .6f, 1e-5);
    EXPECT_NEAR(thing.localAngles().z, 90, 1e-4);
    EXPECT_EQ(passed, "0");
    run(1);
    EXPECT_EQ(thing.position(), (Vec3{3, 1}));
    EXPECT_EQ(passed, "01");

    passed.clear();
    moveAlong(thing, {{{3, 1}, {4, 1}, {4.1f, 1}, {4.2f, 1}, {9, 1}}}, 0).speed(30).ease(Easing::LINEAR).onWaypoint([&](int i) {
        passed += std::to_string(i);
    });
    run(1);
    EXPECT_EQ(passed, "0123") << "each one passed, in order";
    EXPECT_NEAR(x(), 6, 1e-4);
}

TEST_F(TweenTest, ACurvePassesItsPointsAtAnEvenPace) {
    const Path arch{{{1, 1}, {2, 0}}, true, 30};
    Tween tween = moveAlong(thing, arch, 0).speed(1).ease(Easing::LINEAR);
    const float length = tween.duration();
    EXPECT_GT(length, 2 * std::numbers::sqrt2_v<float>);
    EXPECT_LT(length, std::numbers::pi_v<float>);
    bool isOnTop = false;
    tween.onUpdate([&, before = thing.position(), first = true]() mutable {
        const Vec3 now = thing.position(), step = now - before;
        if (!first && now.x < 1.9f) EXPECT_NEAR(std::hypot(step.x, step.y), .02f, 1e-3);
        isOnTop |= std::abs(now.x - 1) < .02f && std::abs(now.y - 1) < .02f;
        before = now;
        first = false;
    });
    app.run(length + .02f, .02f);
    EXPECT_TRUE(isOnTop);
    EXPECT_EQ(thing.position(), (Vec3{2, 0}));
}

TEST_F(TweenTest, SpeedIsMeasuredWhereAMotionBegins) {
    Tween tween = moveTo(thing, {4, 0}, 0).speed(8).delay(.1f);
    EXPECT_FLOAT_EQ(tween.duration(), .5f);
    thing.setPosition({0, 0});
    run(2);
    thing.stopTweens();
    thing.setPosition({});
    Tween both = sequence(thing, {moveTo(thing, {1, 0}, 0).speed(1), moveTo(thing, {1, 3}, 0).speed(2)});
    EXPECT_FLOAT_EQ(both.duration(), 2.5f) << "each from where the one before it ends";
}

TEST_F(TweenTest, JumpsAndGoesRound) {
    Tween endless = moveTo(thing, {1, 0}, .4f).ease(Easing::LINEAR).loops(0);
    endless.jumpTo(.1f);
    run(1);
    EXPECT_NEAR(x(), .5f, 1e-5);
    run(41);
    EXPECT_NEAR(x(), .75f, 1e-4);
    endless.complete();
    EXPECT_EQ(x(), 1);
    EXPECT_FALSE(thing.hasTweens());
}

TEST_F(TweenTest, TurnsTheShortestWay) {
    thing.setLocalAngles({0, 0, 350});
    turnTo(thing, {0, 0, 30}, 1).ease(Easing::LINEAR);
    run(5);
    EXPECT_NEAR(thing.localAngles().z, 370, 1e-3);
    run(5);
    EXPECT_EQ(thing.localAngles().z, 30);
}

TEST_F(TweenTest, MovesWidgetsColoursAndNumbersAlsoWhileInactive) {
    thing.setActive(false);
    Rect& rect = thing.add<Rect>();
    Sprite& sprite = thing.add<Sprite>();
    Fade& fade = thing.add<Fade>();
    float shown = 0;
    moveAnchoredTo(rect, {40, 80}, .2f).only(Axis::Y);
    colourTo(sprite, {0, .5f, 0, .25f}, .2f);
    fadeTo(sprite, 1, .1f);
    fadeTo(fade, 0, .2f).ease(Easing::LINEAR);
    countTo(thing, 10, 20, .2f, [&](float value) { shown = value; }).ease(Easing::LINEAR);
    countTo(thing, 10, 20, .2f, [](float) {});
    run(1);
    EXPECT_FLOAT_EQ(shown, 15);
    EXPECT_FLOAT_EQ(fade.alpha, .5f);
    run(1);
    EXPECT_EQ(rect.position, (Vec2{0, 80}));
    EXPECT_EQ(sprite.colour.g, .5f);
    EXPECT_EQ(sprite.colour.a, 1);
    EXPECT_EQ(shown, 20);
}
