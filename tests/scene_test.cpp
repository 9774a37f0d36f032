// From one scene to the next, into the background and to the end of the app.
#include "engine/headless.h"
#include "engine/object.h"
#include "engine/templates.h"

#include <gtest/gtest.h>

namespace {
std::vector<std::string> told;
std::vector<std::string> take() { return std::exchange(told, {}); }
using Lines = std::vector<std::string>;
struct Witness : Component {
    void tell(const std::string& what) { told.push_back(object().name() + " " + what); }
protected:
    void created() override { tell("created"); }
    void disabled() override { tell("disabled"); }
    void destroyed() override { tell("destroyed"); }
    void paused(bool on) override { tell(on ? "paused" : "back"); }
    void quitting() override { tell("quitting"); }
};
Witness& witness(const char* name) { return Object::create(name).add<Witness>(); }
}

TEST(Scene, ASurvivorIsHandedOver) {
    told.clear();
    HeadlessApp app;
    Witness& sound = witness("sound");
    sound.object().surviveScenes();
    witness("a"), witness("b");
    scene::changed.add([](const std::string& from, const std::string& to) { told.push_back(from + ">" + to); });
    take();

    scene::load("Nowhere");
    EXPECT_EQ(scene::name(), "");
    app.draw = [&] { told.push_back("drawn"); };
    app.step(.1f);
    EXPECT_EQ(take(), (Lines{"drawn", "a disabled", "b disabled", "a destroyed", "b destroyed", ">Nowhere"}));
    EXPECT_EQ(scene::name(), "Nowhere");
    EXPECT_EQ(scene::first<Witness>(), &sound);
}

TEST(Scene, NoFramesPassInTheBackground) {
    told.clear();
    HeadlessApp app;
    witness("a");
    Witness& off = witness("off");
    off.object().setActive(false);
    take();
    app.pause(true);
    app.pause(true);
    app.run(5);
    EXPECT_EQ(engine().clock.time, 0);
    EXPECT_EQ(app.preferences.saves, 1);
    app.pause(false);
    EXPECT_EQ(take(), (Lines{"a paused", "a back"}));
}

TEST(Scene, AtTheEndTheSceneGoesBeforeTheSurvivors) {
    told.clear();
    {
        HeadlessApp app;
        witness("sound").object().surviveScenes();
        witness("a");
        app.step(.1f);
        take();
    }
    EXPECT_EQ(take(), (Lines{"sound quitting", "a quitting", "a disabled", "a destroyed", "sound disabled", "sound destroyed"}));
    EXPECT_THROW(engine(), std::logic_error);
}

TEST(Chance, IsTheSameOnEveryMachine) {
    HeadlessApp app({.seed = 7});
    std::vector<int> drawn;
    for (int i = 0; i < 8; ++i) drawn.push_back(engine().random.whole(0, 100));
    const std::vector<int> expected{38, 1, 90, 58, 45, 24, 46, 32};
    EXPECT_EQ(drawn, expected);
    EXPECT_EQ(engine().random.whole(5, 5), 5);
    EXPECT_EQ(engine().random.real(2, 2), 2);
    int counts[3] = {};
    for (int i = 0; i < 3000; ++i) ++counts[engine().random.whole(-1, 2) + 1];
    for (const int count : counts) EXPECT_NEAR(count, 1000, 120);
}
