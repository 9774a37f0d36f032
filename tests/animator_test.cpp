#include "data_files.h"
#include "engine/drawing.h"
#include "engine/templates.h"
#include "engine/widgets.h"

#include <gtest/gtest.h>

namespace {
class Witness : public Component {
public:
    static void describe(Description<Witness>& d) { d.operations<&Witness::say, &Witness::leave, &Witness::end>(); }
    void say(std::string word) { told += word + " "; }
    void end() { told += "end "; }
    void leave() { object().setActive(false); }
    std::string first; // a trigger set as soon as it is enabled
    static inline std::string told;
protected:
    void enabled() override {
        if (!first.empty()) get<Animator>()->setTrigger(first);
    }
};

class AnimatorTest : public DataFileTest {
protected:
    AnimatorTest() {
        registerComponent<Witness>("Witness");
        Witness::told.clear();
        file("View/T/steps", R"({
            "parameters": { "go": "trigger", "hp": 3, "on": "switch" },
            "layers": [
              { "name": "Base", "start": "rest", "when": { "hp<1": "gone", "hp=9": "full" }, "states": {
                "rest": {}, "run": { "clip": "run", "then": "rest" }, "gone": { "clip": "gone" }, "full": { "clip": "full" } } },
              { "name": "Second", "start": "rest", "states": { "rest": { "when": { "go, !on": "spin" } }, "spin": { "clip": "spin" } } } ],
            "clips": {
              "run": { "length": 1, "keys": { "Body:x": [[0, 0], [1, 10]], "Body:Sprite": [[0, false], [0.5, true]] },
                       "calls": [[1, "Witness.end"], [0.3, "Witness.say", "b"], [0, "Witness.say", "a"], [0.31, "Witness.say", "c"]] },
              "gone": { "keys": { "Body:alpha": [[0, 0.25]] }, "calls": [[0.5, "Witness.leave"], [0.5, "Witness.say", "late"]] },
              "full": { "calls": [[0.1, "Witness.say", "full"]] },
              "spin": { "length": 0.4, "loop": true, "calls": [[0.4, "Witness.say", "r"]] } } })");
        file("View/T/more",
             R"({ "use": "View/T/steps", "layers": [ { "name": "Base", "states": { "rest": { "when": { "go": "run" } } } } ] })");
        file("Prefabs/T/Piece", R"({ "Witness": {}, "Animator": { "controller": "View/T/more" },
                                     "children": [ { "name": "Body", "position": [7, 1], "Sprite": { "size": [1, 1] } } ] })");
        piece = instantiate("Prefabs/T/Piece");
        animator = piece->get<Animator>();
        body = piece->children().at(0);
    }
    void frames(int count, float seconds) {
        while (count-- > 0) app.step(seconds);
    }
    Object *piece, *body;
    Animator* animator;
};
}

TEST_F(AnimatorTest, MomentsComeOnceEachInOrder) {
    app.step(.1f);
    EXPECT_EQ(animator->state("Base"), "rest");
    EXPECT_EQ(animator->clip(0), "");
    animator->set("on", 1);
    animator->setTrigger("go");
    app.step(.1f);
    EXPECT_EQ(animator->clip(0), "run");
    EXPECT_EQ(Witness::told, "a ");
    app.step(.2f);
    EXPECT_EQ(Witness::told, "a ");
    app.step(.2f);
    EXPECT_EQ(Witness::told, "a b c ");
    EXPECT_NEAR(body->localPosition().x, 4, 1e-4);
    EXPECT_FALSE(body->get<Sprite>()->isEnabled());
    app.step(5);
    EXPECT_EQ(Witness::told, "a b c end ");
    EXPECT_EQ(body->localPosition(), Vec3(10, 1));
    app.step(.1f);
    EXPECT_EQ(animator->state("Base"), "rest");
    body->setLocalPosition({3, 3}); // the clip writes no more
    frames(3, .1f);
    EXPECT_EQ(body->localPosition(), Vec3(3, 3));
}

TEST_F(AnimatorTest, OneTriggerMovesSeveralLayersAndWaitsUntilItDoes) {
    animator->setTrigger("go");
    app.step(.1f);
    EXPECT_EQ(animator->state("Base"), "run");
    EXPECT_EQ(animator->state("Second"), "spin");
    EXPECT_EQ(animator->clip(1), "spin");
    animator->setTrigger("go"); // nobody can use it yet
    app.step(1);                // two and a half rounds
    EXPECT_EQ(Witness::told, "a b c end r r ");
    app.step(.1f);
    EXPECT_EQ(animator->state("Base"), "rest");
    app.step(.1f);
    EXPECT_EQ(animator->state("Base"), "run");
}

TEST_F(AnimatorTest, AConditionThatStaysTrueCutsOnce) {
    animator->set("hp", 9);
    frames(9, .1f);
    EXPECT_EQ(Witness::told, "full ");
    EXPECT_EQ(animator->state("Base"), "full");
}

TEST_F(AnimatorTest, ClipsFillAndResize) {
    file("View/T/grow", R"({ "layers": [ { "name": "Base", "start": "grow", "states": { "grow": { "clip": "grow" } } } ],
        "clips": { "grow": { "keys": { "filled": [[0, 0], [1, 1]], "width": [[0, 100], [1, 300]], "Body:size": [[0, [1, 2]], [1, [3, 6]]] } } } })");
    file("Prefabs/T/Bar", R"({ "Rect": { "sizeDelta": [50, 40] }, "Sprite": {}, "Animator": { "controller": "View/T/grow" },
                               "children": [ { "name": "Body", "Rect": {} } ] })");
    Object& bar = *instantiate("Prefabs/T/Bar");
    app.step(.1f);
    app.step(.5f);
    EXPECT_FLOAT_EQ(bar.get<Sprite>()->filled, .5f);
    EXPECT_EQ(bar.get<Rect>()->size(), (Vec2{200, 40}));
    EXPECT_EQ(bar.children().front()->get<Rect>()->size(), (Vec2{2, 4}));
    bar.setActive(false);
    EXPECT_EQ(bar.get<Rect>()->size(), (Vec2{50, 40}));
}

TEST_F(AnimatorTest, LeavingTheStagePutsEverythingBack) {
    animator->setTrigger("go");
    app.step(.1f);
    app.step(.2f);
    EXPECT_NEAR(body->localPosition().x, 2, 1e-4);
    animator->setEnabled(false); // stays as it is, but begins anew
    EXPECT_NEAR(body->localPosition().x, 2, 1e-4);
    animator->setTrigger("go"); // dropped
    animator->setEnabled(true);
    app.step(.1f);
    EXPECT_EQ(animator->state("Base"), "rest");

    body->setLocalPosition({7, 1});
    animator->set("hp", 0);
    app.step(.1f);
    EXPECT_EQ(body->get<Sprite>()->colour.a, .25f);
    Witness::told.clear();
    app.step(1); // the moment that takes it off the stage cancels the one beside it
    EXPECT_FALSE(piece->isActive());
    EXPECT_EQ(Witness::told, "");
    EXPECT_EQ(body->get<Sprite>()->colour.a, 1);
    EXPECT_EQ(animator->state("Base"), "");
    animator->set("hp", 0); // dropped

    piece->get<Witness>()->first = "go"; // its sibling is enabled before it
    piece->setActive(true);
    app.step(.1f);
    EXPECT_EQ(animator->state("Base"), "run");
    EXPECT_EQ(body->localPosition(), Vec3(0, 1));
    piece->setActive(false);
    EXPECT_EQ(body->localPosition(), Vec3(7, 1));
}

TEST_F(AnimatorTest, AnotherControllerStartsAnewTheSameOneChangesNothing) {
    animator->setTrigger("go");
    app.step(.1f);
    EXPECT_TRUE(animator->setController("View/T/more"));
    EXPECT_EQ(animator->state("Base"), "run");
    EXPECT_FALSE(animator->setController("View/T/none"));
    EXPECT_EQ(animator->state("Base"), "run");
    EXPECT_TRUE(animator->setController("View/T/steps"));
    EXPECT_EQ(animator->state("Base"), "rest");
    EXPECT_EQ(body->localPosition(), Vec3(7, 1));
}

TEST_F(AnimatorTest, AClipOfANewSceneCountsFromItsBeginning) {
    file(
        "View/T/short",
        R"({ "layers": [ { "states": { "only": { "clip": "all" } } } ], "clips": { "all": { "calls": [[0.1, "Witness.end"]] } } })");
    file("Scenes/T", R"([ { "name": "new", "Witness": {}, "Animator": { "controller": "View/T/short" } } ])");
    scene::load("T");
    app.step(.1f);
    EXPECT_EQ(Witness::told, "");
    app.step(.1f);
    EXPECT_EQ(Witness::told, "end ") << "like a tween begun with the scene";
}

TEST_F(AnimatorTest, WhatAFirstPoseSwitchesOnHasStartedWhenItIsDrawn) {
    struct Starter : Component {
        bool hasStarted = false;
        void started() override { hasStarted = true; }
    };
    file("View/T/lamp", R"({ "layers": [ { "name": "Base", "start": "on", "states": { "on": { "clip": "on" } } } ],
                             "clips": { "on": { "length": 1, "keys": { "Light:active": [[0, true]] } } } })");
    file("Prefabs/T/Lamp",
         R"({ "Animator": { "controller": "View/T/lamp" }, "children": [ { "name": "Light", "active": false } ] })");
    const Starter& light = instantiate("Prefabs/T/Lamp")->children().at(0)->add<Starter>();
    bool wasDrawn = false;
    app.draw = [&] { wasDrawn = light.isActive() && light.hasStarted; };
    app.step(.1f);
    EXPECT_TRUE(wasDrawn);
}
