// Obstacles whose view shows more than a picture: each follows what its modifier holds.
#pragma once

#include "board/model/modifier.h"
#include "engine/drawing.h"
#include "engine/tween.h"

#include <vector>

template <class T> class Description;

class ModifierFollower { // asked whenever the modifier's hit points have changed
public:
    virtual ~ModifierFollower() = default;
    virtual void follow(const Modifier& modifier) = 0;
};

class PieComponent : public Component, public ModifierFollower {
public:
    void follow(const Modifier& pie) override;
    static void describe(Description<PieComponent>& description);

private:
    void loseSlice(std::size_t index);

    std::vector<Ref<Object>> colors; // the slices, red first
    std::uint8_t slices = 0;         // that it showed last, as the modifier holds them
    Ref<Object> crumbs;
};

class BasketComponent : public Component, public ModifierFollower {
public:
    void follow(const Modifier& basket) override { setHp(basket.hp); }
    void setHp(int hpToSet); // one candle for each; without any the basket flies off
    static void describe(Description<BasketComponent>& description);

private:
    static constexpr float FlySpeed = 10; // units a second

    std::vector<Ref<Object>> candles; // the first one goes first
    std::vector<Vec2> flyPath;        // from where it stands
    float animationDelay = 0;
    Easing pathEasieng = Easing::LINEAR;
    bool isFlying = false;
};

class ColoredBoxComponent : public Component, public ModifierFollower {
public:
    void follow(const Modifier& box) override;
    static void describe(Description<ColoredBoxComponent>& description);
};

class HiddenStatueComponent : public Component, public ModifierFollower {
public:
    void follow(const Modifier& statue) override;
    static void describe(Description<HiddenStatueComponent>& description);

private:
    Ref<Sprite> sprRenderer;
};
