#include "board.h"

#include "app/registration.h"
#include "board/model/obstacle_rules.h"
#include "board/view/animation_trigger_sender.h"
#include "board/view/cell_view.h"
#include "board/view/entity_view.h"
#include "board/view/entity_views.h"
#include "engine/animator.h"
#include "engine/templates.h"

namespace {

struct SeenBoard : Board {
    explicit SeenBoard(std::string_view text) : Board(text) {
        registerGame();
        pool.views = &views;
        for (Cell* cell : model().getAllCells()) {
            instantiate("Prefabs/GameScene/Cells/Cell", &root)->get<CellView>()->show(*cell);
            if (cell->entity) pool.place(*cell->entity, *cell);
        }
        app.run(1);
    }
    ~SeenBoard() { pool.views = nullptr; }

    EntityView& viewAt(int column, int row) { return *viewOf(piece(column, row)); }
    static std::string pictureOf(EntityView& view) { return view.getViewTransform().find<Sprite>()->picture->name; }
    void expectAllVisible() {
        for (Cell* cell : model().getAllCells())
            if (cell->entity) EXPECT_FALSE(viewOf(*cell->entity)->isInAnimatorState("Initial State"));
    }

    EntityViews views;
    Object& root = Object::create("LevelView");
};

TEST(BoardView, APieceIsNeverLeftInvisible) {
    SeenBoard board("r y b c3 V'c1");
    board.expectAllVisible();
    EXPECT_EQ(SeenBoard::pictureOf(board.viewAt(3, 0)), "entity_43");

    board.pool.tryToModifyCellEntityAsBonus(board.at(0, 0), BonusTypes::RAINBOW); // another animator
    board.pool.tryToModifyCellEntity(board.at(1, 0), GemColors::GREEN);           // the same one
    board.piece(2, 0).behaveComponent.isDestroyed = board.piece(4, 0).behaveComponent.isDestroyed = true;
    board.model().removeDestroyedEnities();
    board.pool.createEntity(BonusTypes::BOMB, &board.at(2, 0));
    board.app.run(1);
    EXPECT_BOARD(board, "R g B c3 .");
    board.expectAllVisible();
    EXPECT_EQ(SeenBoard::pictureOf(board.viewAt(0, 0)), "entity_25");
    EXPECT_EQ(board.viewAt(2, 0).object().children().size(), 1); // no chain is left on it
    EXPECT_EQ(board.viewAt(2, 0).object().position(), board.at(2, 0).view->object().position());

    board.pool.modifyEntity(board.piece(1, 0), BonusTypes::ROCKET_V); // in plain sight
    board.app.step(1 / 30.f);
    board.expectAllVisible();
}

TEST(BoardView, WhatCanBeHitCanBeSeen) {
    SeenBoard board(".");
    for (const CellModifierTypes type : VALUES<CellModifierTypes>) {
        if (rulesOf(type).reach == 0) continue;
        Modifier obstacle(type, 1);
        viewOf(board.at(0, 0))->showAddedModifier(obstacle, {}, nullptr);
        EXPECT_TRUE(obstacle.modifierView) << nameOf(type) << " needs a template in Prefabs/GameScene/Cells/Modifiers";
    }
    for (const Target::RemoveTypes goal : VALUES<Target::RemoveTypes>) {
        Target target;
        target.type = Target::Types::REMOVE, target.removeGoal = goal;
        EXPECT_TRUE(target.getView() || !target.isRemovalCounted()) << nameOf(goal) << " needs a goalPicture";
    }
}

TEST(BoardView, ABottleTellsItsColourByAMarkToo) {
    SeenBoard board(". .\n\nBb1 B*1");
    const auto markOf = [&](int column) {
        for (const Sprite* sprite : board.at(column, 0).modifiers.all()[0].modifierView->object().findAll<Sprite>())
            if (sprite->object().name() == "mark" && sprite->picture) return sprite->picture->name;
        return std::string();
    };
    EXPECT_EQ(markOf(0), "mark_13");
    EXPECT_EQ(markOf(1), "");
}

TEST(BoardView, ABrokenCoverStaysBehindUntilItHasPlayedOut) {
    SeenBoard board("r'w2 t'w2\n\nq1 -");
    const Ref<Object> window = &board.piece(0, 0).modifiers.all()[0].modifierView->object();
    ASSERT_TRUE(window);
    board.at(0, 0).tryToDamage(GemColors::NONE, EntityExplosionTypes::BOMB, false);
    board.model().setCellsReadyForDamage();
    board.at(0, 0).tryToDamage(GemColors::NONE, EntityExplosionTypes::BOMB, false); // while the first hit is still seen
    EXPECT_EQ(window->parent(), &board.at(0, 0).view->object());
    board.app.run(1.9f);
    EXPECT_TRUE(window);
    board.app.run(0.2f);
    EXPECT_FALSE(window);

    const float time = board.pool.setEntityModifierHpToZeroAndDestroyEntity(board.at(1, 0), EntityModifierTypes::WINDOW);
    EXPECT_EQ(time, 1.5f);
    board.app.run(0.3f);
    EXPECT_BOARD(board, "r t'w1\n\nq1 -");
    board.app.run(1.2f);
    EXPECT_BOARD(board, "r .\n\nq1 -");
}

TEST(BoardView, ABasketShowsItsCandlesAndFliesOffWithoutThem) {
    SeenBoard board(". .\n. .\n\nA3 a\na a");
    const Ref<Object> basket = &board.at(0, 0).modifiers.all()[0].modifierView->object();
    const auto candles = [&] {
        return std::ranges::count_if(basket->findAll<Sprite>(),
                                     [](Sprite* sprite) { return sprite->object().name().starts_with("candle"); });
    };
    EXPECT_EQ(candles(), 3);
    EXPECT_FALSE(board.at(1, 1).modifiers.all()[0].modifierView);
    board.at(1, 1).tryToDamage(GemColors::NONE, EntityExplosionTypes::BOMB, false);
    board.app.run(0.1f);
    EXPECT_EQ(candles(), 2);
    const Vec3 before = basket->position();
    for (int i = 0; i < 2; ++i) board.at(0, 1).tryToDamage(GemColors::NONE, EntityExplosionTypes::BOMB, false);
    board.app.run(0.8f);
    EXPECT_GT(basket->position().y, before.y);
    board.app.run(1.5f);
    EXPECT_FALSE(basket);
}

TEST(BoardView, ScenesSpeakToAnimatorsThroughATriggerSender) {
    SeenBoard board("r");
    EntityView& piece = board.viewAt(0, 0);
    auto& sender = piece.getViewTransform().add<AnimationTriggerSender>();
    sender.sendTrigger("tip");
    board.app.run(0.1f);
    EXPECT_TRUE(piece.isPlayingTip());
    sender.setActive(false);
    EXPECT_FALSE(piece.getViewTransform().isActive());
}

}
