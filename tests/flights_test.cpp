// What flies from the board to the panels around it, and what counts without a flight.
#include "board/view/fly_target.h"
#include "board/view/fly_targets_view.h"
#include "board/view/gem_colours.h"
#include "board_game.h"

namespace {

using Collect = Target::CollectTypes;
using Remove = Target::RemoveTypes;

Target collect(Collect goal) {
    Target target;
    target.type = Target::Types::COLLECT;
    target.collectGoal = goal;
    return target;
}
Target remove(Remove goal) {
    Target target;
    target.type = Target::Types::REMOVE;
    target.removeGoal = goal;
    return target;
}

class Flights : public testing::Test {
protected:
    Flights() {
        for (Object*& goal : goals) goal = &Object::create("Goal");
        goals[0]->setPosition({-5, 2});
        view.getGoalTarget.add([this](int index) { return goals.at(static_cast<std::size_t>(index)); });
        view.TargetFlyEnded.add(
            [this](int index, const std::string& name) { landed.push_back(std::to_string(index) + " " + name); });
        view.initialize(game->model());
    }
    // The icon under way; nobody else has one.
    Object* icon() const {
        const auto flying = std::ranges::find_if(view.object().children(), &Object::isActive);
        return flying == view.object().children().end() ? nullptr : *flying;
    }
    float secondsToLand() {
        int frames = 0;
        for (const std::size_t before = landed.size(); landed.size() == before && frames < 600; ++frames) game->frames(1);
        return static_cast<float>(frames) * BoardGame::FRAME;
    }

    std::unique_ptr<BoardGame> game = play(R"(
        r y
        b g
        y r)");
    std::array<Object*, 2> goals{};
    std::vector<std::string> landed;
    FlyTargetsView& view = Object::create("Flights").add<FlyTargetsView>();
};

}

TEST_F(Flights, OnlyPiecesAndStatuesFly) {
    const struct {
        Target target;
        bool flies;
    } cases[] = {{collect(Collect::RED_GEM), true},  {collect(Collect::COOCKIE), true}, {collect(Collect::ROCKET), false},
                 {collect(Collect::RAINBOW), false}, {collect(Collect::CANDLE), true},  {remove(Remove::TULIP), true},
                 {remove(Remove::WOOD_BOX), false},  {remove(Remove::PARQUET), false},  {remove(Remove::PIE), false}};
    for (const auto& one : cases) {
        Target target = one.target;
        landed.clear();
        view.onTargetCollect({0, 0}, {0, 2}, 0, target);
        EXPECT_EQ(landed.empty(), one.flies) << target.getTypeName();
        game->frames(60);
        EXPECT_EQ(landed, std::vector{"0 " + target.getView()->name}) << target.getTypeName();
    }
}

TEST_F(Flights, TakeTheirTimeByDistanceAndBendToTheMiddle) {
    Target gems = collect(Collect::RED_GEM);
    view.onTargetCollect({0, 0}, {0, 2}, 0, gems);
    EXPECT_EQ(icon()->find<Particles>()->colour.g, huesOf(GemColors::RED).trail.g);
    game->frames(6);
    EXPECT_LT(icon()->position().y, 2);
    EXPECT_LT(icon()->localScale().x, 1.2f) << "the blast that freed it can be seen";
    EXPECT_NEAR(secondsToLand(), .4f, .02f);
    EXPECT_EQ(landed.back(), "0 entity_11");
    EXPECT_FALSE(icon());

    goals[0]->setPosition({-10, -2}); // the panel has moved since
    Target cookies = collect(Collect::COOCKIE);
    view.onTargetCollect({0, 0}, {0, -2}, 0, cookies);
    EXPECT_EQ(icon()->find<Particles>()->colour.g, 1) << "not the last one's";
    game->frames(6);
    EXPECT_GT(icon()->position().y, -2);
    EXPECT_NEAR(secondsToLand(), .9f, .02f);
}

TEST_F(Flights, NothingIsLostWithoutAFreeIconOrAPlaceToFlyTo) {
    Target gems = collect(Collect::RED_GEM);
    for (int i = 0; i < 7; ++i) view.onTargetCollect({0, 0}, {0, 2}, 0, gems);
    EXPECT_EQ(landed.size(), 1) << "the board has six cells";
    game->frames(60);
    EXPECT_EQ(landed.size(), 7);
    view.onTargetCollect({0, 0}, {0, 2}, 2, gems);
    EXPECT_EQ(landed.back(), "2 entity_11");
}

TEST_F(Flights, StatuesStandUpAndShrinkOnTheirWay) {
    const struct {
        std::vector<GridPosition> cells;
        std::string_view picture;
        float angle, pause, scale;
    } cases[] = {{{{0, 0}, {0, 1}}, "mod_51_12", 0, .8f, .7f},
                 {{{0, 0}, {1, 0}}, "mod_51_21", 90, 1.2f, .7f},
                 {{{0, 0}, {0, 1}, {0, 2}, {1, 0}, {1, 1}, {1, 2}}, "mod_51_23", 0, .8f, .4f}};
    for (const auto& one : cases) {
        Target statue = remove(Remove::HIDDEN_STATUE);
        statue.hiddenStatuesTargetData[0] = {{1, 1}}; // another one
        statue.hiddenStatuesTargetData[1] = one.cells;
        view.onTargetCollect({0, 0}, {7, 7}, 0, statue);
        const Object* flying = icon();
        ASSERT_TRUE(flying) << one.picture;
        EXPECT_EQ(flying->get<Sprite>()->picture->name, one.picture);
        const Vec3 from = (getViewPosition(game->cell(one.cells.front())) + getViewPosition(game->cell(one.cells.back()))) * .5f;
        EXPECT_EQ(flying->position(), from) << one.picture;
        game->frames(static_cast<int>(one.pause * 60) - 2);
        EXPECT_EQ(flying->position(), from) << one.picture;
        EXPECT_EQ(flying->localAngles().z, one.angle) << one.picture;
        secondsToLand();
        EXPECT_LT(flying->localScale().x, 1) << one.picture;
        EXPECT_GE(flying->localScale().x, one.scale) << one.picture;
    }

    Target overHole = remove(Remove::HIDDEN_STATUE);
    overHole.hiddenStatuesTargetData[0] = {{0, 2}, {0, 3}};
    view.onTargetCollect({0, 2}, {7, 7}, 0, overHole);
    EXPECT_EQ(icon()->position(), getViewPosition(game->cell({0, 2})) + Vec3(0, -.5f) * getViewSize(game->cell({0, 2})));
    secondsToLand();

    landed.clear();
    Target unknown = remove(Remove::HIDDEN_STATUE); // a second goal of this kind knows none
    view.onTargetCollect({0, 0}, {}, 1, unknown);
    unknown.hiddenStatuesTargetData[0] = {{0, 0}};
    view.onTargetCollect({0, 0}, {}, 1, unknown);
    EXPECT_EQ(landed.size(), 2);
}

namespace {
struct Star : Component, IStarReciever {
    void hideStarReciever() override { told += "hide "; }
    void disactivate() override { told += "gone "; }
    std::string told;
};
}

TEST_F(Flights, AWonLevelSendsItsStarAndItsMoves) {
    auto& star = Object::create("Star").add<Star>();
    star.object().setActive(false);
    view.getTopPanelStarPosition.add([] { return Vec3{-3, 4}; });
    view.StarFlyEnded.add([&] { star.told += "ended"; });
    view.startStarFly(star.object());
    EXPECT_TRUE(star.isActive());
    game->frames(70);
    EXPECT_EQ(star.told, "hide ");
    game->frames(5);
    EXPECT_EQ(star.told, "hide gone ended");
    EXPECT_EQ(star.object().position(), Vec3(-3, 4, 60));

    view.GetLeftPanelMovesPosition.add([] { return Vec3{-6, 3}; });
    view.showSpawnWinBonusEffect({1, 1});
    const Object* light = icon();
    EXPECT_EQ(light->position(), Vec3(-6, 3));
    EXPECT_TRUE(light->get<Trail>()->isActive());
    game->frames(12);
    EXPECT_EQ(light->position(), Vec3(1, 1));
}
