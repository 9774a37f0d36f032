/*
 * Fits parts of the interface to the screen, once when they are created and again after each
 * resize. FollowsScreen calls fit, and its kinds widen grid cells, shrink a part to its room or
 * swap in a second place.
 */
#include "ui/lobby/page_layout.h"

#include "engine/services.h"
#include "engine/templates.h"

#include <algorithm>
#include <utility>

namespace {
// Canvas units
constexpr float LOW = 1350;    // tablets have 1536, long phones 1206
constexpr float NARROW = 2020; // tablets have 2048, unfolded phones 1940

bool isPhone() { return Canvas::size().y < LOW; }
}

void FollowsScreen::created() {
    fit();
    engine().device.resized.add(this, [this] { fit(); });
}

void RowsFillWidth::describe(Description<RowsFillWidth>& d) { d.needs<Grid>(); }
void RowsFillWidth::fit() {
    auto* grid = get<Grid>();
    // A width of 1000 with margins of 20 leaves cells of 960.
    grid->cellSize.x = get<Rect>()->size().x - 2 * grid->margin.x;
}

void NeedsRoom::describe(Description<NeedsRoom>& d) { d.needs<Rect>().fields<&NeedsRoom::size, &NeedsRoom::onPhones>(); }
void NeedsRoom::fit() {
    const Vec2 needed = isPhone() && onPhones != Vec2{} ? onPhones : size, room = Rect::of(object().parent())->size();
    // Never enlarged: 1000 x 800 in a room of 500 x 800 gets .5. Both sides of needed must be
    // above 0.
    get<Rect>()->fill(std::min({1.f, room.x / needed.x, room.y / needed.y}));
}

bool PlaceOnPhones::isMeant() const { return isPhone(); }
bool PlaceOnUnfolded::isMeant() const { return Canvas::safe().size.x < NARROW; }

void OtherPlace::describe(Description<OtherPlace>& d) {
    using P = OtherPlace;
    d.fields<&P::anchorMin, &P::anchorMax, &P::position, &P::sizeDelta, &P::scale>();
}
void OtherPlace::fit() {
    // A second swap would undo the first, so it runs only when the place has to change.
    if (isThere != isMeant()) swapPlaces();
}
void OtherPlace::swapPlaces() { // each time the one that isn't used is kept here
    isThere = !isThere;
    Rect& rect = *get<Rect>();
    std::swap(rect.anchorMin, anchorMin), std::swap(rect.anchorMax, anchorMax);
    std::swap(rect.position, position), std::swap(rect.sizeDelta, sizeDelta);
    // Only x is kept, so the scale should be the same in x and y.
    const float now = object().localScale().x;
    object().setLocalScale({scale, scale, 1});
    scale = now;
}
