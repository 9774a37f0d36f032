#include "board/view/obstacle_views.h"

#include "engine/names.h"
#include "engine/resources.h"
#include "engine/templates.h"

#include <string>

void PieComponent::describe(Description<PieComponent>& description) { description.fields<&PieComponent::colors>(); }

void PieComponent::follow(const Modifier& pie) {
    for (std::size_t i = 0; i < colors.size(); ++i) colors[i]->setActive(pie.hasSlice(static_cast<GemColors>(i + 1)));
}

void BasketComponent::describe(Description<BasketComponent>& description) {
    description.fields<&BasketComponent::candles, &BasketComponent::flyPath, &BasketComponent::animationDelay,
                       &BasketComponent::pathEasieng>();
}

void BasketComponent::setHp(int hpToSet) {
    while (static_cast<int>(candles.size()) > hpToSet && !candles.empty()) {
        candles.front()->destroy();
        candles.erase(candles.begin());
    }
    if (hpToSet > 0 || isFlying) return;

    isFlying = true;
    Path path{.points = {}, .curved = true, .samples = 10};
    for (const Vec2 step : flyPath) path.points.push_back(object().position() + Vec3(step));
    moveAlong(object(), std::move(path), 0).speed(FlySpeed).delay(animationDelay).ease(pathEasieng).onComplete([this] {
        object().destroy();
    });
}

void ColoredBoxComponent::describe(Description<ColoredBoxComponent>& description) { description.needs<Animator>(); }

void ColoredBoxComponent::follow(const Modifier& box) {
    get<Animator>()->setController("View/Animation/Controllers/Cells/Modifiers/Wood Box/Box_" + std::string(nameOf(box.color)));
}

void HiddenStatueComponent::describe(Description<HiddenStatueComponent>& description) {
    description.fields<&HiddenStatueComponent::sprRenderer>();
}

const Picture* HiddenStatueComponent::getSprite(const Modifier& statue) {
    const auto number = [](int value) { return std::to_string(value); };
    return resources::picture("View/Textures/GameField/Cells/Modifiers/mod_" + number(statue.type) + number(statue.hp) + "_" +
                              number(statue.size.x) + number(statue.size.y));
}

void HiddenStatueComponent::follow(const Modifier& statue) {
    sprRenderer->picture = getSprite(statue);
    const auto half = [](int cells) { return static_cast<float>(cells - 1) / 2; };
    sprRenderer->object().setLocalPosition({half(statue.size.x), -half(statue.size.y)}); // it hangs on its top left cell
}
