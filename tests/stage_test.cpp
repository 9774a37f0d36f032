#include "engine/engine.h"
#include "engine/headless.h"
#include "engine/stage.h"

#include <gtest/gtest.h>

namespace {
class Order : public testing::Test {
protected:
    static Object& sprite(const char* name, Object* parent = nullptr, Layer layer = Layer::DEFAULT, int order = 0) {
        Object& object = Object::create(name, parent);
        Sprite& sprite = object.add<Sprite>();
        sprite.layer = layer;
        sprite.order = order;
        return object;
    }
    std::string backToFront() {
        stage.look();
        std::string names;
        for (const std::uint32_t place : stage.backToFront())
            names += (names.empty() ? "" : " ") + stage.all()[place].graphic->object().name();
        return names;
    }
    HeadlessApp app;
    Stage stage;
};
}

TEST_F(Order, GoesByLayerThenOrderThenTheTree) {
    sprite("top", nullptr, Layer::TOP, -5);
    sprite("gem", nullptr, Layer::DEFAULT, 3);
    Object& cell = sprite("cell", nullptr, Layer::FLOOR, 9);
    sprite("ice", &cell, Layer::DEFAULT, 6);
    Object& late = sprite("late", nullptr, Layer::DEFAULT, 3);
    sprite("below", nullptr, Layer::DEFAULT, -1);
    EXPECT_EQ(backToFront(), "cell below gem late ice top");
    late.get<Sprite>()->order = 7;
    EXPECT_EQ(backToFront(), "cell below gem ice late top");
    cell.setActive(false);
    EXPECT_EQ(backToFront(), "below gem late top");
}

TEST_F(Order, AGroupIsOneUnit) {
    sprite("behind", nullptr, Layer::DEFAULT, 4);
    Object& basket = sprite("basket", nullptr, Layer::DEFAULT, 1);
    basket.add<SortingGroup>().order = 5;
    sprite("candle", &basket, Layer::DEFAULT, 40);
    sprite("front", &basket, Layer::TOP, 0);
    sprite("cover", nullptr, Layer::DEFAULT, 6);
    EXPECT_EQ(backToFront(), "behind basket candle front cover");
}

TEST_F(Order, ACanvasInsideAnotherHasItsOwnPlace) {
    const auto canvas = [](const char* name, Object* parent, int order) -> Object& {
        Object& object = Object::create(name, parent);
        object.add<Rect>();
        object.add<Canvas>().order = order;
        return object;
    };
    Object& screen = canvas("screen", nullptr, 0);
    Object& raised = canvas("raised", &screen, 4);
    sprite("wallet", &raised);
    sprite("panel", &screen);
    sprite("popup", &canvas("popups", nullptr, 2));
    sprite("flight", nullptr, Layer::UI, 10);
    sprite("board", nullptr, Layer::TOP, 100);
    EXPECT_EQ(backToFront(), "board panel popup wallet flight");
}

TEST_F(Order, DeepRectanglesAskEachParentOnce) {
    Object* deepest = &Object::create("screen");
    deepest->add<Rect>();
    deepest->add<Canvas>();
    for (int depth = 0; depth < 60; ++depth) { // asked twice at each level, this would never end
        deepest = &Object::create("panel", deepest);
        Rect& rect = deepest->add<Rect>();
        rect.anchorMin = {}, rect.anchorMax = {1, 1}, rect.sizeDelta = {-2, -2};
    }
    EXPECT_FLOAT_EQ(deepest->get<Rect>()->area().size.x, Canvas::size().x - 120);
}
