#include "ui/level/tutorial_popup.h"

#include "engine/templates.h"

namespace {
constexpr float TAIL_ABOVE = 25, TAIL_BELOW = -17; // the bubble's shadow lies below it
}

void TutorialPopup::describe(Description<TutorialPopup>& d) {
    d.is<BasePopup>()
        .fields<&TutorialPopup::description, &TutorialPopup::messageTranform, &TutorialPopup::background, &TutorialPopup::tail,
                &TutorialPopup::sideTail>();
    d.operations<&TutorialPopup::OnClick>();
}

void TutorialPopup::setText(const std::string& text, Layout layout, bool raycast, std::function<void()> onClick,
                            float gameFieldCenter) {
    clicked.set(std::move(onClick));
    background->catchesTouches = raycast;
    description->text = text;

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
    place.x = gameFieldCenter;
    bubble.object().setPosition(place);
    bubble.object().leap();
}

void TutorialPopup::pointAt(const Object& thing) {
    tail->setActive(false);
    sideTail->setActive(true);
    Object& bubble = messageTranform->object();
    bubble.setPosition({bubble.position().x, thing.position().y});
}
