// The pool of the board's effects, and light that flies over it.
#include "board_game.h"

#include "board/specials/bonus_controllers.h"
#include "board/view/cell_view.h"
#include "board/view/effect_creation_helper.h"
#include "board/view/trail_effect.h"

TEST(Effects, ThoseThatArePlayedAllTheTimeWaitInThePool) {
    auto game = play("r y b");
    EffectsPool& pool = game->controller->effectsCreator().pool();
    const Object* holder = scene::find("Effects Holder");
    const std::size_t ready = holder->children().size();

    Object& first = pool.getEffectInstanceByName(EffectNames::TRAIL_EFFECT_NAME);
    Object& second = pool.getEffectInstanceByName(EffectNames::TRAIL_EFFECT_NAME);
    EXPECT_EQ(holder->children().size(), ready);
    pool.getEffectInstanceByName(EffectNames::TRAIL_EFFECT_NAME); // there were two
    EXPECT_EQ(holder->children().size(), ready + 1);

    pool.returnEffectToPool(EffectNames::TRAIL_EFFECT_NAME, first);
    pool.returnEffectToPool(EffectNames::TRAIL_EFFECT_NAME, second);
    EXPECT_EQ(&pool.getEffectInstanceByName(EffectNames::TRAIL_EFFECT_NAME), &second);

    // One that hung on the board is gone with it; a new one takes its place.
    first.setParent(&game->cell({0, 0}).view->object(), Keep::WORLD);
    game->controller->restartLevelHandler();
    EXPECT_FALSE(pool.getEffectInstanceByName(EffectNames::TRAIL_EFFECT_NAME).isActive());
}

TEST(Effects, AreShownForTheirTime) {
    auto game = play("r y b");
    const Object& bomb = game->controller->effectsCreator().pool().show(EffectNames::BOMB_DESTROY_NAME, {1, 2}, 0.5f);
    EXPECT_TRUE(bomb.isActive());
    EXPECT_EQ(bomb.position(), Vec3(1, 2));
    game->frames(29);
    EXPECT_TRUE(bomb.isActive());
    game->frames(2);
    EXPECT_FALSE(bomb.isActive());

    const Object& unseen = game->controller->effectsCreator().pool().show("of_another_release", {}, 0.5f); // keeps its time
    EXPECT_TRUE(unseen.isActive());
    game->frames(31);
    EXPECT_FALSE(unseen.isActive());
}

TEST(Effects, OfTwoRainbowsStaysUntilItsLastRingHasFaded) {
    auto game = play("R r");
    game->cell({0, 0}).entity->setDoubleBonusType(BonusTypes::RAINBOW, BonusTypes::RAINBOW);
    game->controller->effectsCreator().createAndPlayEntityDestroyEffect(game->cell({0, 0}));
    const Ref<Object> effect = scene::find("rainbow_rainbow_destroy_effect");
    ASSERT_TRUE(effect);
    const auto isSeen = [&] { return std::ranges::any_of(effect->findAll<Particles>(), &Particles::isPlaying); };
    while (effect && isSeen()) game->frames(1);
    EXPECT_TRUE(effect);
}

TEST(Effects, ARainbowSendsNoBeamToAGemThatHasGone) {
    auto game = play("R b g b");
    game->activateBonus({0, 0});
    game->frames(30); // it fires, and none is on its way yet
    const Object& from = game->cell({0, 0}).view->object();
    EXPECT_TRUE(from.findAll<Line>().empty());
    game->empty({{1, 0}});
    game->frames(90);
    EXPECT_EQ(1, from.findAll<Line>().size());
}

TEST(Effects, ABombThatSomeoneWaitsForIsReadyAgainWhenItTells) {
    auto game = play("r y b");
    EffectsPool& pool = game->controller->effectsCreator().pool();
    Object& next = pool.getEffectInstanceByName(EffectNames::BOMB_DESTROY_NAME);
    pool.returnEffectToPool(EffectNames::BOMB_DESTROY_NAME, next);
    int calls = 0;
    BombController::activate(game->controller->currentAttempt(), game->cell({1, 0}), [&] {
        calls++;
        EXPECT_FALSE(next.isActive());
        EXPECT_EQ(&next, &pool.getEffectInstanceByName(EffectNames::BOMB_DESTROY_NAME));
    });
    EXPECT_TRUE(next.isActive());
    game->frames(29);
    EXPECT_EQ(calls, 0);
    game->frames(2);
    EXPECT_EQ(calls, 1);
}

TEST(Effects, ATrailTellsOnceInEachFlightThatItIsThere) {
    auto game = play("r y b");
    Object& light = game->controller->effectsCreator().pool().getEffectInstanceByName(EffectNames::TRAIL_EFFECT_NAME);
    for (int flight = 0; flight < 2; ++flight) {
        int arrivals = 0;
        TrailEffect::spawnEffect(light, {0, 0}, {10, 0}, 5, 0.2f).onComplete.add([&] { arrivals++; });
        game->frames(131); // 2.18 s
        EXPECT_EQ(arrivals, 0);
        game->frames(3);
        EXPECT_EQ(arrivals, 1);
        EXPECT_FALSE(light.isActive());
    }
}
