#include "ui/level/tutorial_popup.h"

#include "engine/templates.h"

#include <algorithm>

namespace {
constexpr float TAIL_ABOVE = 25, TAIL_BELOW = -17;            // the bubble's shadow lies below it
constexpr float HIGHEST = 300, ABOVE_WORDS = 20, MARGIN = 16; // canvas units; the margin parts it from the screen's edge
}

void TutorialPopup::describe(Description<TutorialPopup>& d) {
    d.is<BasePopup>()
        .fields<&TutorialPopup::description, &TutorialPopup::messageTranform, &TutorialPopup::background, &TutorialPopup::tail,
                &TutorialPopup::sideTail, &TutorialPopup::tappingHand>();
    d.operations<&TutorialPopup::OnClick>();
}

void TutorialPopup::setText(const std::string& text, Layout layout, bool raycast, std::function<void()> onClick,
                            float gameFieldCenter) {
    clicked.set(std::move(onClick));
    background->catchesTouches = raycast;
    tappingHand->setActive(raycast);
    description->text = text;

    centre = gameFieldCenter;
    fitWords();
    place(layout);
}

void TutorialPopup::fitWords() { // as flat as they are
    Rect& bubble = *description->object().parent()->get<Rect>();
    bubble.sizeDelta.y = HIGHEST;
    bubble.sizeDelta.y = std::min(HIGHEST, description->measured().y + ABOVE_WORDS - description->get<Rect>()->sizeDelta.y);
    messageTranform->sizeDelta.y = bubble.sizeDelta.y + 2 * MARGIN;
}

void TutorialPopup::place(Layout layout) {
    placed = layout;
    const float height = layout == Layout::TOP ? 1 : layout == Layout::MIDDLE ? 0.5f : 0;
    Rect& bubble = *messageTranform;
    bubble.position.y = 0;
    bubble.pivot.y = bubble.anchorMin.y = bubble.anchorMax.y = height;

    // Above the board it points down, below it up; in the middle it stands over what it talks about.
    tail->setActive(layout != Layout::MIDDLE);
    sideTail->setActive(false);
    Rect& tip = *tail->get<Rect>();
    const float side = layout == Layout::BOTTOM ? 1 : 0;
    tip.anchorMin.y = tip.anchorMax.y = side;
    tip.position.y = side > 0 ? TAIL_ABOVE : TAIL_BELOW;
    tail->setLocalScale({1, side > 0 ? -1.f : 1.f, 1});

    Vec3 place = bubble.object().position();
    place.x = centre;
    bubble.object().setPosition(place);
    bubble.object().leap();
}

void TutorialPopup::keepOff(std::span<const Bounds> things) {
    Layout best = placed;
    float least = covered(things);
    for (const Layout other : {Layout::TOP, Layout::BOTTOM, Layout::MIDDLE}) {
        place(other);
        if (const float now = covered(things); now < least) least = now, best = other;
    }
    place(best);
}

float TutorialPopup::covered(std::span<const Bounds> things) const {
    const Area area = messageTranform->area();
    const Affine toWorld = messageTranform->object().toWorld();
    const Vec2 from = toWorld(area.from + Vec2{0, MARGIN}), to = toWorld(area.from + area.size - Vec2{0, MARGIN});
    float sum = 0;
    for (const Bounds& one : things) {
        const Vec2 half = one.size * .5f;
        const float across = std::min(to.x, one.centre.x + half.x) - std::max(from.x, one.centre.x - half.x);
        const float up = std::min(to.y, one.centre.y + half.y) - std::max(from.y, one.centre.y - half.y);
        sum += std::max(0.f, across) * std::max(0.f, up);
    }
    return sum;
}

void TutorialPopup::pointAt(const Object& thing) {
    tail->setActive(false);
    sideTail->setActive(true);
    Object& bubble = messageTranform->object();
    bubble.setPosition({bubble.position().x, thing.position().y});
}
