/*
 * Makes the children of an object grow and fade in one after the other each time it is enabled.
 * Those up to and including the one named by after are left alone; if no child has that name, the
 * first child starts the row.
 */
#include "ui/popups/comes_in_turn.h"

#include "engine/templates.h"
#include "engine/tween.h"

#include <algorithm>

namespace {
constexpr float SMALL = .7f, GROW_TIME = .22f, FADE_TIME = .1f;
}

void ComesInTurn::describe(Description<ComesInTurn>& d) {
    d.fields<&ComesInTurn::wait, &ComesInTurn::pause, &ComesInTurn::after>();
}

void ComesInTurn::enabled() {
    const auto& all = object().children();
    const auto last = std::ranges::find(all, after, &Object::name);
    float delay = wait;
    for (auto next = last == all.end() ? all.begin() : last + 1; next != all.end(); ++next) {
        Object& child = **next;
        // Skipped without adding to the delay, so it leaves no gap in the row.
        if (!child.isActiveItself()) continue;
        // Without this, a scale caught at .7 would be taken for the whole one, and the child would
        // shrink with each interrupted showing.
        child.completeTweens(); // it may have left in the middle of coming
        const Vec3 whole = child.localScale();
        child.setLocalScale(whole * SMALL);
        scaleTo(child, whole, GROW_TIME).delay(delay).ease(Easing::OUT_BACK);
        Fade* fade = child.get<Fade>();
        if (!fade) fade = &child.add<Fade>();
        fade->alpha = 0;
        fadeTo(*fade, 1, FADE_TIME).delay(delay);
        // With the default times the third child starts at .1 + 2 * .04 = .18 seconds.
        delay += pause;
    }
}
