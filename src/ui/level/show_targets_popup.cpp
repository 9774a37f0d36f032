#include "ui/level/show_targets_popup.h"

#include "board/model/targets.h"
#include "engine/templates.h"
#include "ui/popups/start_level_target.h"

namespace {
constexpr float WAIT_BEFORE_THE_BOARD = .3f;
}

void TargetElement::describe(Description<TargetElement>& d) {
    d.needs<Rect>().fields<&TargetElement::image, &TargetElement::name, &TargetElement::count>();
}

void TargetElement::setup(const Target& target) {
    image->picture = target.getView();
    name->text = verbFor(target);
    count->text = std::to_string(target.limitCount);
}

void TargetElement::setAnchorPosition(float x, float pivotX) {
    auto* rect = get<Rect>();
    rect->anchorMin.x = rect->anchorMax.x = x;
    rect->pivot.x = pivotX;
}

void ShowTargetsPopup::describe(Description<ShowTargetsPopup>& d) {
    d.is<BasePopup>()
        .fields<&ShowTargetsPopup::target1, &ShowTargetsPopup::target2>()
        .operations<&ShowTargetsPopup::animationEnded>();
}

void ShowTargetsPopup::show(LevelTargets& targets) {
    const auto second = targets.levelTargets.find(1);
    const bool isSingle = second == targets.levelTargets.end();
    target1->setAnchorPosition(isSingle ? .5f : 0, isSingle ? .5f : 0);
    target1->setup(targets.levelTargets.at(0));
    target2->object().setActive(!isSingle);
    if (!isSingle) {
        target2->setAnchorPosition(1, 1);
        target2->setup(second->second);
    }
    object().setActive(true);
}

void ShowTargetsPopup::animationEnded() { start(reallyHidePopupAfterWait()); }

Routine ShowTargetsPopup::reallyHidePopupAfterWait() {
    co_await seconds(WAIT_BEFORE_THE_BOARD);
    popupHided();
    object().setActive(false);
}
