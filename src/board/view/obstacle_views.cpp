/*
 * Components that bring an obstacle's picture in line with its modifier.
 * updateModifierAnimatorState calls follow on each refresh and not only after a hit, so follow has
 * to bear being repeated with the same values. The pie and the basket therefore compare with what
 * they showed last, while the box and the statue simply set their picture again.
 */
#include "board/view/obstacle_views.h"

#include "board/model/pictures.h"
#include "board/view/gem_colours.h"
#include "core/sound_manager.h"
#include "engine/names.h"
#include "engine/templates.h"

#include <cmath>
#include <numbers>
#include <string>

namespace {

constexpr float SLICE_JUMP = .3f, SLICE_SIZE = 1.5f, SLICE_TIME = .3f; // outwards in cells, growing, in seconds

}

void PieComponent::describe(Description<PieComponent>& description) {
    description.fields<&PieComponent::colors, &PieComponent::crumbs>();
}

void PieComponent::follow(const Modifier& pie) {
    for (std::size_t i = 0; i < colors.size(); ++i) {
        // Slice i belongs to the colour numbered i + 1. If bits 0 and 2 were shown and the
        // modifier now has bit 0 alone, slice 2 flies off; one that wasn't shown before is left as
        // it is.
        if (pie.hasSlice(static_cast<GemColors>(i + 1)))
            colors[i]->setActive(true);
        else if (slices >> i & 1)
            loseSlice(i);
    }
    // This is stored after the loop, which still needs the old bits. At the first call they are 0,
    // so nothing flies off.
    slices = pie.slices;
}

void PieComponent::loseSlice(std::size_t index) {
    Object& slice = *colors[index];
    // The half aims at the middle of the slice. Sine for x and cosine for y make angle 0 point
    // upwards.
    const float angle = (static_cast<float>(index) + .5f) * std::numbers::pi_v<float> * 2 / Modifier::MAX_SLICES; // clockwise
    // The growing slice has to lie above its neighbours.
    slice.get<Sprite>()->order++;
    moveLocalTo(slice, Vec3{std::sin(angle), std::cos(angle)} * SLICE_JUMP, SLICE_TIME);
    scaleTo(slice, SLICE_SIZE, SLICE_TIME);
    fadeTo(*slice.get<Sprite>(), 0, SLICE_TIME).ease(Easing::IN_QUAD).onComplete([&slice] { slice.setActive(false); });

    for (Particles* particles : crumbs->findAll<Particles>())
        particles->colour = huesOf(static_cast<GemColors>(index + 1)).crumbs.base;
    // Switching the crumbs off and on starts their particles afresh, in the colour just set.
    crumbs->setActive(false);
    crumbs->setActive(true);
}

void BasketComponent::describe(Description<BasketComponent>& description) {
    description.fields<&BasketComponent::candles, &BasketComponent::flyPath, &BasketComponent::animationDelay,
                       &BasketComponent::pathEasieng>();
}

void BasketComponent::setHp(int hpToSet) {
    // With 3 candles and 1 hit point the first two go. More hit points than candles add none, and
    // a negative number removes them all.
    while (static_cast<int>(candles.size()) > hpToSet && !candles.empty()) {
        candles.front()->destroy();
        candles.erase(candles.begin());
    }
    if (hpToSet > 0 || isFlying) return;

    // Set before the flight, so another call without hit points can't start a second one.
    isFlying = true;
    SoundManager::play(SoundKeys::BASKET_DESTROY);
    Path path{.points = {}, .curved = true, .samples = 10};
    // Each step is an offset from where the basket stands now, not from the point before it.
    for (const Vec2 step : flyPath) path.points.push_back(object().position() + Vec3(step));
    moveAlong(object(), std::move(path), 0).speed(FlySpeed).delay(animationDelay).ease(pathEasieng).onComplete([this] {
        object().destroy();
    });
}

void ColoredBoxComponent::describe(Description<ColoredBoxComponent>& description) { description.needs<Animator>(); }

void ColoredBoxComponent::follow(const Modifier& box) {
    // The animator is used without a check, relying on the need declared in describe.
    get<Animator>()->setController("View/Animation/Controllers/Cells/Modifiers/Wood Box/Box_" + std::string(nameOf(box.color)));
}

void HiddenStatueComponent::describe(Description<HiddenStatueComponent>& description) {
    description.fields<&HiddenStatueComponent::sprRenderer>();
}

void HiddenStatueComponent::follow(const Modifier& statue) {
    sprRenderer->picture = pictureOfStatue(statue);
    const auto half = [](int cells) { return static_cast<float>(cells - 1) / 2; };
    // A statue of 2 by 3 cells has its centre at (0.5, -1) from there, as rows go down.
    sprRenderer->object().setLocalPosition({half(statue.size.x), -half(statue.size.y)}); // it hangs on its top left cell
}
