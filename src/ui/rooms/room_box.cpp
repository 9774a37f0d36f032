/*
 * A room's box and the star that flies into it. show() makes the box visible and ready for one
 * tap; that tap starts the waiting animation and raises onBoxClickedAction, and openBox() is a
 * separate call, so whoever listens decides when it opens. The star's flight is a routine that
 * ends with the star hidden again.
 */
#include "ui/rooms/room_box.h"

#include "board/view/bezier.h"
#include "core/sound_manager.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/tween.h"

void RoomBox::describe(Description<RoomBox>& d) {
    d.needs<Animator>().operations<&RoomBox::onBoxClicked, &RoomBox::onShowItemsPopup, &RoomBox::onHideBox>();
}

void RoomBox::show() {
    object().setActive(true);
    clickStatus = true;
}

void RoomBox::onBoxClicked() {
    // exchange reads and clears the flag in one step, so a second tap does nothing until show()
    // sets it again.
    if (!std::exchange(clickStatus, false)) return;
    get<Animator>()->setTrigger("wait");
    onBoxClickedAction();
}

void RoomBox::openBox() {
    get<Animator>()->setTrigger("open");
    SoundManager::play(ScreenSoundKeys::ROOM_BOX_OPENS);
}

void RoomBox::onHideBox() {
    object().setActive(false);
    clickStatus = false;
}

void RoomStar::describe(Description<RoomStar>& d) { d.needs<Rect>(); }

Routine RoomStar::startFly(Vec3 startPos) {
    constexpr Vec2 FINISH{0, -200}; // canvas units: where the box opens
    constexpr float FLIGHT_TIME = 1.5f;
    const Object& canvas = get<Rect>()->canvas()->object();
    // FINISH is in canvas units while the start is a world position, so the curve is worked out on
    // the canvas and its points are turned back afterwards.
    const Vec2 from = canvas.toWorld().inverse()({startPos.x, startPos.y});
    Random& random = engine().effectsRandom;
    Bezier bezier;
    // Both help points are one random spot, at a slightly lower x and y than the start, so flights
    // from the same place differ.
    bezier.firstHelpPoint = bezier.secondHelpPoint = {from.x - random.real(10, 45), from.y - random.real(20, 50)};
    std::vector<Vec3> path = bezier.getPath(from, FINISH);
    for (Vec3& point : path) point = canvas.toWorld()({point.x, point.y});

    object().setPosition(path.front());
    object().setActive(true);
    SoundManager::play(ScreenSoundKeys::ROOM_STAR_FLIES);
    co_await moveAlong(object(), {std::move(path)}, FLIGHT_TIME).ease(Easing::LINEAR);
    object().setActive(false);
}
