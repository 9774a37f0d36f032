// Objects and components: who is told what, in which order, and what is left of those that ended.
#include "engine/headless.h"
#include "engine/object.h"
#include "engine/resources.h"

#include <gtest/gtest.h>

namespace {
std::vector<std::string> told;
std::vector<std::string> take() { return std::exchange(told, {}); }
using Lines = std::vector<std::string>;

class Teller : public Component { // writes down what it is told
public:
    std::function<void()> onCreated, onEnabled, onStarted, onUpdate, onDisabled, onDestroyed;
protected:
    void created() override { tell("created", onCreated); }
    void enabled() override { tell("enabled", onEnabled); }
    void started() override { tell("started", onStarted); }
    void update(float) override { tell("update", onUpdate); }
    void disabled() override { tell("disabled", onDisabled); }
    void destroyed() override { tell("destroyed", onDestroyed); }
    void paused(bool on) override { tell(on ? "paused" : "resumed", {}); }
    void quitting() override { tell("quitting", {}); }
private:
    void tell(const char* what, const std::function<void()>& then) {
        told.push_back(object().name() + " " + what);
        if (then) then();
    }
};
Teller& teller(const char* name, Object* parent = nullptr, bool active = true) {
    Object& object = Object::create(name, parent);
    object.setActive(active);
    return object.add<Teller>();
}

class ObjectTest : public testing::Test {
protected:
    ObjectTest() { told.clear(); }
    HeadlessApp app;
};
}

TEST_F(ObjectTest, AWholeTreeIsCreatedBeforeAnyOfItIsEnabled) {
    Object& root = Object::create("root");
    root.setActive(false);
    Teller &a = teller("a", &root), &b = teller("b", &a.object()), &c = teller("c", &root), &off = teller("off", &root, false);
    EXPECT_EQ(take(), Lines{});
    EXPECT_EQ(root.findAll<Teller>(), (std::vector{&a, &b, &c, &off})) << "also before they were ever active";

    root.setActive(true);
    EXPECT_EQ(take(), (Lines{"a created", "b created", "c created", "a enabled", "b enabled", "c enabled"}));
    app.step(.1f);
    EXPECT_EQ(take(), (Lines{"a started", "b started", "c started", "a update", "b update", "c update"}));

    b.setEnabled(false);
    app.step(.1f);
    EXPECT_EQ(take(), (Lines{"b disabled", "a update", "c update"}));
    root.setActive(false);
    b.setEnabled(true);
    root.destroy();
    app.step(.1f);
    EXPECT_EQ(take(), (Lines{"a disabled", "c disabled", "a destroyed", "b destroyed", "c destroyed"}))
        << "what was never created is never destroyed";
}

TEST_F(ObjectTest, CallbacksMaySwitchOffWhatIsBeingActivated) {
    Object& root = Object::create("root");
    root.setActive(false);
    Teller &a = teller("a", &root), &b = teller("b", &root), &c = teller("c", &root);
    a.onCreated = [&] { b.object().setActive(false); };
    a.onEnabled = [&] { c.object().setActive(false), c.object().setActive(true); };
    c.onEnabled = [&] {
        c.onEnabled = nullptr;
        root.setActive(false);
        root.setActive(true);
    };
    root.setActive(true);
    EXPECT_EQ(take(),
              (Lines{"a created", "c created", "a enabled", "c enabled", "a disabled", "c disabled", "a enabled", "c enabled"}));
    EXPECT_FALSE(b.isActive());
}

TEST_F(ObjectTest, OffAndOnAgainInOneCallIsAFullRound) {
    Object& root = Object::create("root");
    Teller &a = teller("a", &root), &b = teller("b", &root);
    take();
    a.onDisabled = [&] { root.setActive(true); };
    root.setActive(false);
    EXPECT_EQ(take(), (Lines{"a disabled", "a enabled", "b disabled", "b enabled"}));
    EXPECT_TRUE(b.isActive());
}

TEST_F(ObjectTest, UpdatesRunInTheOrderOfCreation) {
    Teller& second = teller("first");
    teller("second");
    second.onUpdate = [&] {
        second.onUpdate = nullptr;
        teller("late");
    };
    app.step(.1f);
    EXPECT_EQ(take(), (Lines{"first created", "first enabled", "second created", "second enabled", "first started",
                             "second started", "first update", "late created", "late enabled", "second update", "late started"}))
        << "the late one starts before it is drawn, and is updated from the next frame on";
    app.step(.1f);
    EXPECT_EQ(take(), (Lines{"first update", "second update", "late update"}));
}

TEST_F(ObjectTest, ADestroyedObjectWorksOnUntilTheEndOfTheFrame) {
    Teller &parent = teller("parent"), &child = teller("child", &parent.object());
    const Ref<Teller> seen = &child;
    const Ref<Object> late = &Object::create("late");
    late->destroy(.25f);
    app.step(.1f);
    take();

    parent.onUpdate = [&] {
        parent.object().destroy();
        parent.object().destroy();
        EXPECT_TRUE(seen->object().isDoomed());
        EXPECT_EQ(scene::find("child"), nullptr) << "searches leave out what is doomed";
        EXPECT_EQ(parent.object().find<Teller>(), &parent) << "those from an object don't";
    };
    child.onDestroyed = [&] { EXPECT_EQ(child.object().parent()->get<Teller>(), &parent); };
    parent.onDestroyed = [&] { EXPECT_EQ(seen->object().name(), "child"); };
    app.step(.1f);
    EXPECT_EQ(take(), (Lines{"parent update", "child update", "parent disabled", "child disabled", "parent destroyed",
                             "child destroyed"}));
    EXPECT_FALSE(seen);
    EXPECT_THROW(seen->object(), std::logic_error);

    EXPECT_TRUE(late);
    EXPECT_EQ(scene::find("late"), late.get());
    app.step(.1f);
    EXPECT_FALSE(late);
}

TEST_F(ObjectTest, AChildTakenOutInTimeLivesOn) {
    Teller &parent = teller("parent"), &child = teller("child", &parent.object());
    take();
    parent.onDestroyed = [&] { child.object().setParent(nullptr, Keep::WORLD); };
    parent.object().destroy();
    app.step(.1f);
    EXPECT_TRUE(child.isActive());
    EXPECT_EQ(scene::first<Teller>(), &child);
    app.step(.1f);
    EXPECT_EQ(take().back(), "child update");
}

TEST_F(ObjectTest, AComponentMayDestroyItsOwnObjectAtOnce) {
    Teller &a = teller("a"), &b = teller("b");
    const Ref<Teller> seen = &a;
    a.onUpdate = [&] {
        a.object().destroyNow();
        EXPECT_FALSE(seen);
        EXPECT_EQ(a.object().name(), "a") << "only the memory waits";
        b.object().destroyNow();
    };
    app.step(.1f);
    EXPECT_EQ(take(), (Lines{"a created", "a enabled", "b created", "b enabled", "a started", "b started", "a update",
                             "a disabled", "a destroyed", "b disabled", "b destroyed"}));
}

TEST_F(ObjectTest, PlacesHoldThroughParentsTurnsAndMirrors) {
    Object& parent = Object::create("parent");
    parent.setLocalPosition({10, 5, 2});
    parent.setLocalAngles({0, 0, 90});
    parent.setLocalScale({2, 2, 1});
    Object& child = Object::create("child", &parent);
    child.setLocalPosition({1, 0, 1});
    EXPECT_NEAR(child.position().x, 10, 1e-5);
    EXPECT_NEAR(child.position().y, 7, 1e-5);
    EXPECT_EQ(child.position().z, 3);
    parent.setActive(false);
    child.setPosition({8, 5, 0});
    EXPECT_NEAR(child.localPosition().x, 0, 1e-5);
    EXPECT_NEAR(child.localPosition().y, 1, 1e-5);

    Object& mirrored = Object::create("mirrored");
    mirrored.setLocalAngles({0, 180, 30});
    EXPECT_NEAR(mirrored.toWorld()({1, 0}).x, -std::cos(30 * 3.14159265 / 180), 1e-5) << "first the turn, then the mirror";
    EXPECT_NEAR(mirrored.toWorld()({1, 0}).y, .5, 1e-5);
}

TEST_F(ObjectTest, AnotherParentKeepsWhatIsAskedFor) {
    Object &parent = Object::create("parent"), &child = Object::create("child");
    parent.setLocalPosition({3, 4});
    parent.setLocalAngles({0, 180, 40});
    parent.setLocalScale({2, -.5f, 1});
    child.setLocalPosition({1, 1});
    child.setLocalAngles({0, 0, 25});
    child.setLocalScale({3, 3, 1});
    const Affine before = child.toWorld();
    child.setParent(&parent, Keep::WORLD);
    const auto expectSame = [&](const Affine& now) {
        EXPECT_NEAR(before({}).x, now({}).x, 1e-4);
        EXPECT_NEAR(before({}).y, now({}).y, 1e-4);
    };
    expectSame(child.toWorld());
    child.setParent(nullptr, Keep::WORLD);
    expectSame(child.toWorld());

    Object& turned = Object::create("turned");
    turned.setLocalAngles({0, 0, 70});
    turned.setLocalScale({2, 2, 1});
    turned.setPosition({9, 9});
    child.setLocalAngles({0, 180, 25});
    child.setLocalScale({3, -3, 1});
    const Affine was = child.toWorld();
    child.setParent(&turned, Keep::WORLD);
    const Affine is = child.toWorld();
    for (const Vec2 corner : {Vec2{1, 0}, Vec2{0, 1}}) {
        EXPECT_NEAR(was(corner).x, is(corner).x, 1e-4);
        EXPECT_NEAR(was(corner).y, is(corner).y, 1e-4);
    }
    child.setLocalPosition({1, 2});
    child.setParent(&parent, Keep::LOCAL);
    EXPECT_EQ(child.localPosition(), (Vec3{1, 2}));
    parent.setActive(false);
    EXPECT_FALSE(child.isActive());
    child.setParent(nullptr, Keep::LOCAL);
    EXPECT_TRUE(child.isActive());
    EXPECT_THROW(parent.setParent(&parent, Keep::LOCAL), std::logic_error);
}
