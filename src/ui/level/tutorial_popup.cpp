#include "ui/level/tutorial_popup.h"

#include "engine/templates.h"

#include <algorithm>

namespace {
constexpr float WIDEST = 1000, HIGHEST = 300, MARGIN = 16; // canvas units; the margin parts it from the screen's edge
constexpr float BESIDE_WORDS = 150, ABOVE_WORDS = 66, TAP_HINT = 36;
constexpr float TO_THING = 275, TAIL_OUT = 20; // from its edge
}

void TutorialPopup::describe(Description<TutorialPopup>& d) {
    d.is<BasePopup>()
        .fields<&TutorialPopup::description, &TutorialPopup::messageTranform, &TutorialPopup::background, &TutorialPopup::tail,
                &TutorialPopup::tapHint>();
    d.operations<&TutorialPopup::OnClick>();
}

void TutorialPopup::setText(const std::string& text, Layout layout, bool raycast, std::function<void()> onClick,
                            float gameFieldCenter) {
    clicked.set(std::move(onClick));
    background->catchesTouches = raycast;
    tapHint->setActive(raycast);
    tail->setActive(false);
    description->text = text;

    centre = gameFieldCenter;
    fitWords();
    place(layout == Layout::TOP ? 1 : layout == Layout::MIDDLE ? .5f : 0);
}

void TutorialPopup::fitWords() { // as small as they are
    Rect& bubble = *description->object().parent()->get<Rect>();
    bubble.sizeDelta = {WIDEST, HIGHEST};
    const Vec2 words = description->measured();
    const float below = tapHint->isActiveItself() ? TAP_HINT : 0;
    bubble.sizeDelta = {std::min(WIDEST, words.x + BESIDE_WORDS), std::min(HIGHEST, words.y + ABOVE_WORDS + below)};
    messageTranform->sizeDelta = bubble.sizeDelta + Vec2{0, 2 * MARGIN};
}

void TutorialPopup::place(float atHeight) {
    height = atHeight;
    Rect& bubble = *messageTranform;
    bubble.position.y = 0;
    bubble.pivot.y = bubble.anchorMin.y = bubble.anchorMax.y = height;

    Vec3 place = bubble.object().position();
    place.x = centre;
    bubble.object().setPosition(place);
    bubble.object().leap();
}

void TutorialPopup::keepOff(std::span<const Bounds> things) {
    constexpr float STEP = 1 / 32.f;
    const float asked = height;
    float best = asked, least = covered(things);
    for (float away = STEP; away <= 1; away += STEP)
        for (const float other : {asked - away, asked + away}) {
            if (least == 0 || other < 0 || other > 1) continue;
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
        const float share = std::max(0.f, across) * std::max(0.f, up) / (one.size.x * one.size.y);
        sum += share * share * share; // rather the edges of some than the middle of one
    }
    return sum;
}

void TutorialPopup::pointAt(const Object& thing) {
    const float side = thing.position().x < centre ? -1 : 1;
    tail->setActive(true);
    tail->setLocalScale({-1, side, 1});
    Rect& tip = *tail->get<Rect>();
    tip.anchorMin.x = tip.anchorMax.x = side > 0 ? 1 : 0;
    tip.position.x = side * TAIL_OUT;

    const float away = (TO_THING + messageTranform->sizeDelta.x / 2) * Canvas::unit();
    messageTranform->object().setPosition({thing.position().x - side * away, thing.position().y});
    messageTranform->object().leap();
}
