/*
 * Scrolls the list a little way down and back, once, to show that more packs lie below.
 */
#include "shop/packs_list.h"

#include "engine/services.h"
#include "engine/templates.h"
#include "engine/widgets.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
constexpr float GLANCE = 150;            // canvas units down the list
constexpr float TIME = .7f, PAUSE = .2f; // there and back; before that it opens
const std::string SEEN = "ShopListSeen";
}

void PacksList::describe(Description<PacksList>& d) { d.needs<ScrollView>().fields<&PacksList::guard>(); }

// How much taller the content is than the view; above 0 there is something to scroll to.
float PacksList::hidden() const { return Rect::of(object().children().front())->size().y - Rect::of(&object())->size().y; }

Routine PacksList::glanceBelow() {
    if (engine().preferences.number(SEEN)) co_return;
    co_await seconds(PAUSE);
    co_await until([this] { return hidden() > 0; }); // the packs are there
    // Leaves without setting SEEN, so the glance is tried again another time.
    if (pointer::isPressed()) co_return;
    guard->setActive(true);
    const double begin = engine().clock.time;
    // Switching the guard off from elsewhere ends the movement early.
    for (float share = 0; share < 1 && guard->isActiveItself();) {
        share = std::min(1.f, static_cast<float>(engine().clock.time - begin) / TIME);
        const float way = (1 - std::cos(2 * std::numbers::pi_v<float> * share)) / 2;
        // Place 1 is the top. With 600 hidden, the halfway point has way 1 and place 1 - 150 / 600
        // = .75.
        get<ScrollView>()->setPlace({0, 1 - way * std::min(1.f, GLANCE / hidden())});
        co_await nextFrame();
    }
    guard->setActive(false);
    engine().preferences.set(SEEN, 1);
}
