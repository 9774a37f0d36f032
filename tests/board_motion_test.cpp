// How pieces move, and that they end where they belong.
#include "board_game.h"

#include "board/boosters/hint_manager.h"
#include "board/view/bezier.h"
#include "board/view/cell_view.h"
#include "board/view/convert_tween_handler.h"
#include "board/view/entity_view.h"
#include "board/view/hint_outline.h"
#include "board/view/level_view.h"
#include "board/view/outline_path.h"
#include "board/view/shake_effect.h"
#include "board/view/switch_effects.h"

#include <map>

namespace {

class Motion : public testing::Test {
protected:
    // A second for the opening of the level, so that the tests start from pieces at rest. The game
    // is there already: its initializer below runs before this body.
    Motion() { game->frames(60); }

    EntityView& viewOn(GridPosition at) const { return *viewOf(*game->cell(at).entity); }
    Vec3 centreOf(GridPosition at) const { return getViewPosition(game->cell(at)); }
    static int orderOf(EntityView& view) { return view.getViewTransform().find<Sprite>()->order; }
    static bool hasTrail(EntityView& view) {
        const Particles* trail = view.object().find<Particles>();
        return trail && trail->object().isActive();
    }
    // What a finished movement has to leave: place, size, angle, drawing order and trail as
    // before. The depth is not compared.
    static void expectAtRest(EntityView& view, Vec3 place) {
        EXPECT_NEAR(0, std::hypot(view.object().position().x - place.x, view.object().position().y - place.y), 1e-4);
        EXPECT_EQ(Vec3(1, 1, 1), view.object().localScale());
        EXPECT_EQ(Vec3(), view.object().localAngles());
        EXPECT_EQ(EntityView::SORTING_ORDER, orderOf(view));
        EXPECT_FALSE(hasTrail(view));
    }

    // Swapping (0, 0) with (1, 0) makes no match, while (1, 1) with (1, 2) puts three red ones in
    // the third row; the tests below rely on both.
    std::unique_ptr<BoardGame> game = play(R"(
        y b m g r
        b r y b m
        r m r y b
        g y b m g
    )");
};

TEST_F(Motion, SwappedPiecesPassEachOther) {
    const Vec3 left = centreOf({0, 0}), right = centreOf({1, 0});
    EntityView &mover = viewOn({0, 0}), &other = viewOn({1, 0});
    SwitchEffect().show(game->cell({0, 0}), game->cell({1, 0}));
    game->app.run(0.1225f, 0.1225f / 8);
    // Halfway, the moved piece passes 0.05 below the line, larger and in front, and the other one
    // above it, smaller and behind.
    EXPECT_NEAR(left.y - 0.05f, mover.object().position().y, 0.01f);
    EXPECT_NEAR(left.y + 0.05f, other.object().position().y, 0.01f);
    EXPECT_NEAR(1.1f, mover.object().localScale().x, 0.02f);
    EXPECT_NEAR(0.9f, other.object().localScale().x, 0.02f);
    EXPECT_EQ(4, orderOf(mover));
    EXPECT_EQ(3, orderOf(other));
    EXPECT_TRUE(hasTrail(mover));
    game->app.run(0.15f);
    expectAtRest(mover, right);
    expectAtRest(other, left);
}

TEST_F(Motion, AnUndoneSwapAndANudgeEndAtHome) {
    game->swap({0, 0}, {1, 0});
    game->app.run(0.3f);
    EXPECT_EQ(3, orderOf(viewOn({0, 0}))); // the other one is in front on the way back
    EXPECT_EQ(4, orderOf(viewOn({1, 0})));
    game->app.run(0.3f);
    expectAtRest(viewOn({0, 0}), centreOf({0, 0}));
    expectAtRest(viewOn({1, 0}), centreOf({1, 0}));

    WrongSwitchEffect nudge;
    nudge.show(game->cell({2, 2}), {1, 0});
    game->app.run(0.2f);
    EXPECT_NEAR(centreOf({2, 2}).x + 0.1f, viewOn({2, 2}).object().position().x, 0.01f);
    game->app.run(0.2f);
    EXPECT_NEAR(2.5f, viewOn({2, 2}).object().localAngles().z, 0.3f);
    nudge.show(game->cell({2, 2}), {1, 0}); // still away: it only hurries home
    game->app.run(0.4f);
    expectAtRest(viewOn({2, 2}), centreOf({2, 2}));
}

TEST_F(Motion, AShakeFadesWithTheDistanceAndLeavesNothingOfASwapBehind) {
    SwitchEffect().show(game->cell({2, 1}), game->cell({3, 1}));
    game->app.run(0.1f);
    Cell* const middle = &game->cell({1, 1});
    const float pitch = getViewSize(*middle);
    const Vec3 home = centreOf({1, 2});
    ShakeEffect::applyShakeEffectUsingParameters(*middle, std::span(&middle, 1), AnimationParameters::JET_SHAKING);
    // The wave needs 0.1 s for each unit of distance, and a piece reaches its farthest point 0.2 s
    // after that.
    game->app.run(pitch * 0.1f + 0.2f, 1 / 120.f);
    // The push falls off with the distance d as 0.5 * d / (d * d + 1); with a pitch of 1 the piece
    // below would move by 0.25.
    EXPECT_NEAR(home.y - 0.5f / (pitch * pitch + 1) * pitch, viewOn({1, 2}).object().position().y, 0.03f);
    game->app.run(0.5f);
    for (const GridPosition at : {GridPosition{1, 2}, {2, 1}, {0, 0}}) expectAtRest(viewOn(at), centreOf(at));
}

TEST_F(Motion, ShakenPiecesStayWithinTheFrameAndAwaitTheNextPushAtHome) {
    const auto shake = [&](GridPosition epicentre) {
        Cell* const beside = &game->cell({3, 1});
        ShakeEffect::applyShakeEffectUsingParameters(game->cell(epicentre), std::span(&beside, 1),
                                                     AnimationParameters::ROCKET_SHAKING);
    };
    const auto pushed = [&](GridPosition at) { return viewOn(at).object().position().x - centreOf(at).x; };
    shake({2, 1});
    // At a pitch of 1, (3, 2) lies 1.41 from the epicentre and is farthest out at 0.14 + 0.2 =
    // 0.34 s; (4, 2), 2.24 away, follows at 0.42.
    game->app.run(0.35f);
    EXPECT_GT(pushed({3, 2}), 0.3f);
    game->app.run(0.07f);
    EXPECT_GT(pushed({4, 2}), 0.1f);
    EXPECT_LT(pushed({4, 2}), 0.2f); // the frame stops it
    shake({0, 1});                   // this wave comes to them 0.3 s later
    game->app.run(0.25f);
    for (const GridPosition at : {GridPosition{3, 2}, {4, 2}}) expectAtRest(viewOn(at), centreOf(at));
}

TEST_F(Motion, AMatchFliesIntoItsSpecialPieceAlsoBesideAnotherOne) {
    // Only the active children of the holder count, so the list is empty once the gems are
    // switched off or gone.
    const auto flying = [] {
        std::vector<Object*> gems = scene::find("FakeGemHolder")->children();
        std::erase_if(gems, [](const Object* gem) { return !gem->isActive(); });
        return gems;
    };
    ConvertTweenHandler flights;
    const auto fly = [&](GridPosition to, std::initializer_list<GridPosition> from) {
        std::vector<Cell*> cells;
        for (const GridPosition at : from) cells.push_back(&game->cell(at));
        flights.startConvertFlying(game->cell(to), cells);
    };
    // The target is among its own cells here, so four and three gems take off. They keep their
    // order: 0 flies along the row, 2 stands on the target, 4 flies down the column.
    fly({2, 0}, {{0, 0}, {1, 0}, {2, 0}, {3, 0}});
    fly({4, 3}, {{4, 1}, {4, 2}, {4, 3}});
    ASSERT_EQ(7u, flying().size());
    game->app.run(0.3f);
    EXPECT_NEAR(1.2f, flying()[0]->localScale().x, 0.03f); // long the way it flies, thin across
    EXPECT_NEAR(0.6f, flying()[0]->localScale().y, 0.06f);
    EXPECT_NEAR(1.2f, flying()[4]->localScale().y, 0.03f);
    EXPECT_EQ(Vec3(1, 1, 1), flying()[2]->localScale()); // it is there already
    game->app.run(0.12f);
    EXPECT_TRUE(flying().empty());
}

TEST(Pair, ShowsBothOfItsPiecesUntilItFires) {
    for (const auto& [kind, picture] : {std::pair{"V", "entity_21"}, std::pair{"R", "entity_25"}}) {
        const auto game = play(kind + std::string(" B g\nr y b"));
        game->frames(60);
        // The pictures from the lowest order to the highest, each name with a space after it, so
        // counting spaces counts pictures.
        const auto pictures = [&] {
            std::map<int, std::string> shown; // by order
            for (const Sprite* sprite : viewOf(*game->cell({1, 0}).entity)->getViewTransform().findAll<Sprite>())
                if (sprite->picture) shown[sprite->order] = sprite->picture->name;
            std::string names;
            for (const auto& [order, name] : shown) names += name + " ";
            return names;
        };
        game->swap({0, 0}, {1, 0});
        const auto isPair = [&] {
            const Entity* piece = game->cell({1, 0}).entity;
            return piece && piece->doubleBonusType != DoubleBonusTypes::NONE;
        };
        while (!isPair()) game->frames(1);
        // Looked at in each frame, since the second picture must stay as long as the piece is a
        // pair.
        for (; isPair(); game->frames(1)) EXPECT_EQ(pictures(), picture + std::string(" entity_24 "));
        game->settle();
        // The cell has a new piece by now; a picture of the pair left on its view would make two.
        EXPECT_EQ(std::ranges::count(pictures(), ' '), 1) << "its view is used again";
    }
}

// The red gem at (2, 1) moved up completes four reds in the top row, in place of the yellow one.
constexpr const char* WITH_A_MOVE = R"(
    r r y r
    g y r b
    b g m y
    m b g m
)";

TEST(Hint, ShowsTheMoveUntilThePlayerMakesOne) {
    auto game = play(WITH_A_MOVE);
    Object::create("HintManager").add<HintManager>();
    Object::create("HintOutline").add<HintOutlineComponent>();
    // The lights around the hint are objects of their own at the top of the scene; doomed ones are
    // on their way out and don't count.
    const auto lights = [] {
        return std::ranges::count_if(scene::tops(), [](const Object* top) { return top->get<Trail>() && !top->isDoomed(); });
    };
    const auto isTipped = [&](GridPosition at) { return viewOf(*game->cell(at).entity)->isPlayingTip(); };
    game->settle();
    game->app.run(1.5f);
    EXPECT_FALSE(isTipped({0, 0}));
    game->app.run(3);
    EXPECT_TRUE(isTipped({0, 0}));
    EXPECT_TRUE(isTipped({3, 0}));
    EXPECT_FALSE(isTipped({2, 0})); // what has to go is not part of the match
    EXPECT_EQ(3, lights());
    EXPECT_TRUE(game->cell({2, 1}).entity->viewComponent->object().hasTweens()); // the one that should go there rocks

    game->swap({0, 3}, {1, 3}); // any swap, also one that is undone
    game->app.run(0.1f);
    EXPECT_FALSE(isTipped({0, 0}));
    EXPECT_EQ(0, lights());
    EXPECT_FALSE(game->cell({2, 1}).entity->viewComponent->object().hasTweens());
    EXPECT_EQ(Vec3(), game->cell({2, 1}).entity->viewComponent->object().localPosition());

    // The swap was undone, so the same move is there to be shown again.
    game->app.run(5);
    EXPECT_EQ(3, lights());
    game->controller->restartLevelHandler(); // nothing circles where the board has gone
    EXPECT_EQ(0, lights());
}

TEST(RestingBoard, AGemHopsNowAndThenButNeverBesideAHint) {
    auto game = play(WITH_A_MOVE);
    Object::create("HintManager").add<HintManager>();
    // Counts the frames in which a piece's picture moves, not the hops. It asks getViewTransform()
    // for tweens, because a hint rocks the view's own object instead.
    const auto hopsWithin = [&](int frames) {
        int hops = 0;
        for (int frame = 0; frame < frames; ++frame, game->frames(1))
            hops += std::ranges::any_of(game->model().getAllCells(),
                                        [](const Cell* cell) { return viewOf(*cell->entity)->getViewTransform().hasTweens(); });
        return hops;
    };
    game->settle();
    EXPECT_GT(hopsWithin(115), 0);
    game->frames(90);
    // Without a hint on show, a count of 0 would tell nothing about it.
    ASSERT_TRUE(viewOf(*game->cell({0, 0}).entity)->isPlayingTip());
    EXPECT_EQ(hopsWithin(300), 0);
}

TEST(BoardEntrance, MovesPicturesAndNoPieces) {
    auto game = play("r y b m g\ny b m g r");
    // Off and on again starts the entrance anew.
    game->controller->levelView().changeGameRootState(false);
    game->controller->levelView().changeGameRootState(true);
    const EntityView& last = *viewOf(*game->cell({4, 0}).entity);
    // The way is in the Fade's shift alone, while the piece's own position is zero from the start.
    EXPECT_GT(last.get<Fade>()->shift.y, 1);
    EXPECT_EQ(last.object().localPosition(), Vec3());
    game->frames(25); // 0.4 seconds
    EXPECT_NEAR(last.get<Fade>()->shift.y, 0, 1e-4);
    EXPECT_EQ(game->controller->levelView().getView().get<Fade>()->size, 1);
}

TEST_F(Motion, AMatchDrawsTogetherBeforeItBursts) {
    const auto part = [&](GridPosition at, std::string_view name) -> Object& {
        return **std::ranges::find(game->cell(at).view->object().children(), name, &Object::name);
    };
    game->swap({1, 1}, {1, 2});
    while (game->cell({0, 2}).entity) game->frames(1);
    EXPECT_TRUE(part({0, 2}, "GemOfMatch").isActive());
    EXPECT_FALSE(part({0, 2}, "DamageEffect").isActive());
    game->app.run(CellView::TIME_TO_DRAW_TOGETHER + 0.02f);
    // The middle of the match is (1, 2), so the gem of (0, 2) has moved to the right before the
    // effect begins.
    EXPECT_GT(part({0, 2}, "GemOfMatch").position().x, centreOf({0, 2}).x + 0.05f);
    EXPECT_TRUE(part({0, 2}, "DamageEffect").isActive());
}

TEST_F(Motion, NewPiecesComeOutFromBehindTheBoardsUpperEdge) {
    const float edge = centreOf({0, 0}).y + getViewSize(game->cell({0, 0})) * 0.5f;
    game->next(0, "V");
    game->empty({{0, 0}});
    // The level's own steps stop here, so only this fall brings the piece in.
    game->run<CommandTypes::P_FALL_DOWN>();
    game->frames(1);
    const Sprite& piece = *viewOn({0, 0}).getViewTransform().find<Sprite>();
    // The part of the piece above the edge: 1 when it is wholly above, 0.5 with its centre on the
    // edge, 0 when it is wholly below. What is drawn of it must be the rest.
    const auto hidden = [&] { return (piece.bounds().centre.y - edge) / piece.bounds().size.y + 0.5f; };
    ASSERT_GT(hidden(), 0.9f);
    for (; hidden() > 0; game->frames(1)) EXPECT_NEAR(std::min(hidden(), 1.0f), 1 - piece.filled, 0.01f);
    game->frames(10);
    EXPECT_EQ(1, piece.filled);
}

TEST_F(Motion, AHintedPieceThatIsSwipedWhereItCantGoRocksOn) {
    const Vec3 home = centreOf({0, 1});
    constexpr float RESTING = 1.5f;
    for (const float moment : {0.5f, 0.8f, RESTING}) { // on its way, on its way back
        SCOPED_TRACE(moment);
        HintSwitchEffect hint;
        hint.showHint(game->cell({0, 1}), game->cell({1, 1}));
        game->app.run(moment);
        WrongSwitchEffect().show(game->cell({0, 1}), {-1, 0});
        game->app.run(0.2f);
        // A piece caught on its way is only brought home; one at rest is nudged 0.1 to the left.
        EXPECT_NEAR(moment == RESTING ? -0.1f : 0, viewOn({0, 1}).object().position().x - home.x, 0.01f);
        game->app.run(1.8f);
        float farthest = 0;
        // 150 frames are 2.5 s, long enough to catch a swing at its farthest point, 0.12.
        for (int frame = 0; frame < 150; ++frame) {
            game->frames(1);
            farthest = std::max(farthest, viewOn({0, 1}).object().position().x - home.x);
        }
        EXPECT_NEAR(0.12f, farthest, 0.01f);
        hint.hideHint();
        expectAtRest(viewOn({0, 1}), home);
        // Half a second more shows that no movement was left to start after the hint was hidden.
        game->frames(30);
        expectAtRest(viewOn({0, 1}), home);
    }
}

TEST_F(Motion, AHintedPieceFollowsTheFingerAndRocksOnAfterwards) {
    const Vec3 home = centreOf({0, 1});
    EntityView& piece = viewOn({0, 1});
    // Runs that many frames itself, so each call also moves time on.
    const auto farthest = [&](int frames) {
        float way = 0;
        for (; frames > 0; --frames, game->frames(1)) way = std::max(way, piece.object().position().x - home.x);
        return way;
    };
    HintSwitchEffect hint;
    hint.showHint(game->cell({0, 1}), game->cell({1, 1}));
    game->app.run(0.5f);
    const Vec2 place = game->onScreen({0, 1});
    pointer::down(0, place);
    pointer::move(0, place + Vec2{25, 0});
    game->frames(1);
    // Rocking reaches only 0.12, so more than 0.15 means that the piece follows the finger.
    EXPECT_GT(farthest(90), 0.15f);
    EXPECT_EQ(4, orderOf(piece)); // before its neighbours
    pointer::up(0, place);
    game->app.run(0.3f);
    expectAtRest(piece, home);
    EXPECT_NEAR(0.12f, farthest(150), 0.01f);
}

TEST(OutlinePath, GoesAroundTheCells) {
    const std::vector<GridPosition> pair{{0, 0}, {1, 0}}, corner{{0, 0}, {1, 0}, {2, 0}, {2, 1}};
    // Cell centres lie on whole numbers and corners on halves. The points go around by cell sides,
    // so the straight points between the two cells are listed too.
    const std::vector<Vec2> around{{-0.5f, 0.5f}, {-0.5f, -0.5f}, {0.5f, -0.5f}, {1.5f, -0.5f}, {1.5f, 0.5f}, {0.5f, 0.5f}};
    EXPECT_EQ(around, buildOutlinePath(pair));
    const std::vector<Vec2> smooth = smoothOutlinePath(around, 0.2f);
    // Only turns are rounded, each by 7 points, and straight points drop out: 4 * 7 = 28 here and
    // 6 * 7 = 42 for the corner below, from its 10 points.
    ASSERT_EQ(28u, smooth.size());
    // The first turn, at (-0.5, 0.5), begins and ends 0.2 away from its corner.
    EXPECT_NEAR(-0.3f, smooth[0].x, 1e-5);
    EXPECT_NEAR(0.3f, smooth[6].y, 1e-5);
    EXPECT_EQ(10u, buildOutlinePath(corner).size());
    EXPECT_EQ(42u, smoothOutlinePath(buildOutlinePath(corner), 0.2f).size());

    // Cells that don't hang together, or only by a corner, give a closed path too.
    EXPECT_EQ(4u, buildOutlinePath(std::vector<GridPosition>{{0, 0}, {3, 0}}).size());
    EXPECT_GE(buildOutlinePath(std::vector<GridPosition>{{0, 0}, {1, 1}}).size(), 4u);
}

TEST(Bezier, EndsExactlyWhereItShould) {
    Bezier curve;
    EXPECT_EQ(Vec3(0.5f, 0, 0.75f), curve.Evaluate(0.5f));
    // With two points the path is just its two ends; without a number it has 50 points.
    EXPECT_EQ((std::vector<Vec3>{{1, 2}, {3, 4}}), curve.getPath({1, 2}, {3, 4}, 2));
    EXPECT_EQ(50u, curve.getPath({1, 2}, {3, 4}).size());
}

}
