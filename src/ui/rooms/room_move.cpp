/*
 * Pans the camera across a room, by finger or by tween, and sets how much of the room is seen.
 * Finger and tween move the same camera, so travelling to a thing blocks dragging first, and
 * unblockDragging() has to give it back. Both take their limits from RoomMoveRestrictions, which
 * initRoomTransform() finds in the picture; it must run before any travel. The limits depend on
 * the camera's size, so they shift when ShowsRoom changes the view.
 */
#include "ui/rooms/room_move.h"

#include "engine/drawing.h"
#include "engine/services.h"
#include "engine/templates.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float STEPS = 30;                            // a second: what the speeds are given for
constexpr double SHORT_PRESS = .55, FINGER_RESTS = .1; // seconds
constexpr float LANDS = .005f;                         // units: less than a pixel
constexpr float HALF_HEIGHT = 5, HALF_WIDTH = 10.15f;  // of every room, between its posts

// The camera's size is half the height it sees. With size 5 on a screen of 1920 by 1080 this is
// 8.89.
float halfWidth() {
    const Vec2 screen = engine().device.screen;
    return Camera::main()->size * screen.x / screen.y;
}
// Pixels in one unit, so callers divide by it: 108 for size 5 on a screen 1080 high.
float pixelsToUnits() { return engine().device.screen.y / (2 * Camera::main()->size); }

}

// Limits

void RoomMoveRestrictions::describe(Description<RoomMoveRestrictions>& d) {
    d.fields<&RoomMoveRestrictions::leftEdgeX, &RoomMoveRestrictions::rightEgdeX>();
}

float RoomMoveRestrictions::edge(float end, float inwards) const {
    // For a picture from -12 to 12 and half a width of 8.9 the limits are -3.1 and 3.1. On a
    // screen wider than the picture they would change places, so both become the middle and the
    // clamps that use them stay valid.
    const bool isAllSeen = 2 * halfWidth() >= rightEgdeX - leftEdgeX;
    return isAllSeen ? (leftEdgeX + rightEgdeX) / 2 : end + halfWidth() * inwards;
}

// The finger

void RoomMoveDragComponent::describe(Description<RoomMoveDragComponent>& d) { d.fields<&RoomMoveDragComponent::camera>(); }

void RoomMoveDragComponent::setBlocked(bool blocked) {
    isBlockDragging = blocked;
    isDragging = false;
    dragSpeed = 0;
}

void RoomMoveDragComponent::pressed(Touch) {
    pressedAt = engine().clock.time;
    lastMovement = 0;
}

void RoomMoveDragComponent::released(Touch) {
    // A short tap without movement stops a room that is still gliding.
    if (engine().clock.time - pressedAt < SHORT_PRESS && std::abs(lastMovement) < 1) onStopDragging();
}

void RoomMoveDragComponent::dragBegan(Touch) { isDragging = !isBlockDragging; }

void RoomMoveDragComponent::dragged(Touch touch) {
    lastMovement = touch.moved.x;
    movedAt = engine().clock.time;
    if (isBlockDragging) return;
    isDragging = true;
    // Each event moves the camera by the finger's whole step, and the same value is the speed with
    // which the room may glide on.
    dragSpeed = lastMovement / pixelsToUnits();
    move();
}

void RoomMoveDragComponent::dragEnded(Touch) {
    if (isBlockDragging) return;
    isDragging = false;
    // A finger that rested before it was lifted leaves the room where it is; otherwise its last
    // step becomes the speed.
    const bool isFlick = engine().clock.time - movedAt < FINGER_RESTS;
    dragSpeed = isFlick ? lastMovement / pixelsToUnits() : 0;
}

// Its weight

void RoomMoveDragComponent::update(float seconds) {
    // Without a room there are no limits to glide between.
    for (long step = std::lround(seconds * STEPS); step > 0 && !isBlockDragging && restrictions; --step) glide();
}

void RoomMoveDragComponent::glide() {
    const float x = camera->localPosition().x;
    const float overshoot = x - std::clamp(x, restrictions->getLeftEdgePoint(), restrictions->getRightEdgePoint());
    // Comes before the test for speed, because a room that stands still beyond its edge has to
    // return as well.
    if (overshoot != 0) return pullBack(overshoot);
    if (dragSpeed == 0 || isDragging) return;
    // A speed of .1 falls below the least allowed after 69 steps; without that threshold it would
    // only creep towards 0.
    dragSpeed *= SPEED_SLOW_COEF;
    if (std::abs(dragSpeed) < MIN_ALLOW_SPEED) dragSpeed = 0;
    move();
}

void RoomMoveDragComponent::pullBack(float overshoot) {
    if (isDragging) return;
    // Each step takes back 9.5 percent of the overshoot: from 1 unit it goes to .905. That alone
    // would never arrive, so the last bit is done in one jump, after which the speed is cleared.
    dragSpeed = overshoot / TIME_TO_SLOW * SPEED_SLOW_COEF;
    if (std::abs(overshoot) > LANDS) return move();
    moveCameraTo(camera->localPosition().x - overshoot);
    dragSpeed = 0;
}

void RoomMoveDragComponent::move() { moveCameraTo(camera->localPosition().x - dragSpeed); }

void RoomMoveDragComponent::moveCameraTo(float x) {
    Vec3 at = camera->localPosition();
    // The camera may go 1.5 units past either limit, and pullBack() returns it once the finger has
    // let go.
    at.x = std::clamp(x, restrictions->getLeftEdgePoint() - EDGE_SLOW_DISTANCE,
                      restrictions->getRightEdgePoint() + EDGE_SLOW_DISTANCE);
    camera->setLocalPosition(at);
}

// How much of it

void ShowsRoom::describe(Description<ShowsRoom>& d) { d.needs<Camera>().fields<&ShowsRoom::bar>(); }

void ShowsRoom::changeView(View next, float seconds) {
    // Set before wanted() is called, which reads it. The tween starts from the present size and
    // height, so a change halfway through another one begins without a jump.
    view = next;
    const Vec2 from{get<Camera>()->size, object().localPosition().y}, to = wanted();
    countTo(object(), 0, 1, seconds, [=, this](float share) { place(mix(from, to, share)); }).ease(Easing::IN_OUT_SINE);
}

Vec2 ShowsRoom::wanted() const {
    const Vec2 screen = engine().device.screen;
    // The size at which the room's width just fits: 5.71 on 1920 by 1080. ALL takes the larger of
    // this and 5, FILLING the smaller.
    const float asWide = HALF_WIDTH * screen.y / screen.x;
    if (view == View::ALL) return {std::max(HALF_HEIGHT, asWide), 0};
    const float cutOut = Canvas::safe().from.y + Canvas::size().y / 2; // the bar stands above it
    const float covered = (cutOut + bar->position.y + bar->size().y) / Canvas::size().y;
    // If the bar covers a fifth of the screen, the size is 5 / .8 = 6.25 and the height -1.25. The
    // view then reaches from -7.5 to 5, and its lowest fifth ends at -5, where the room begins.
    const float size = view == View::FILLING ? std::min(HALF_HEIGHT, asWide) : HALF_HEIGHT / (1 - covered);
    return {size, HALF_HEIGHT - size}; // its ceiling at the screen's upper edge
}

void ShowsRoom::place(Vec2 camera) {
    get<Camera>()->size = camera.x;
    Vec3 at = object().localPosition();
    at.y = camera.y;
    object().setLocalPosition(at);
}

// To a thing

void RoomMoveManager::describe(Description<RoomMoveManager>& d) {
    d.fields<&RoomMoveManager::dragComponent, &RoomMoveManager::camera>();
}

void RoomMoveManager::initRoomTransform(Object& roomInstance) {
    dragComponent->restrictions = roomInstance.find<RoomMoveRestrictions>();
    // A picture without limits can't be dragged.
    dragComponent->setBlocked(!dragComponent->restrictions);
}

Tween RoomMoveManager::moveToAssset(const Object& asset) {
    dragComponent->setBlocked(true);
    return moveCamera(asset.position().x);
}

Tween RoomMoveManager::moveToSpeaker(const Object& pet) {
    constexpr float BODY = 1.3f, BUBBLE = 3.9f; // units; it speaks towards the middle
    const float at = pet.position().x, seen = halfWidth();
    const float left = at - (at > 0 ? BUBBLE : BODY), right = at + (at > 0 ? BODY : BUBBLE);
    // Moves no further than needed, and not at all if pet and bubble are in view. For a pet at 4
    // and half a width of 8.9 they span .1 to 5.3, so the camera may stand from -3.6 to 9; from -5
    // it goes to -3.6.
    return moveCamera(std::clamp(camera->localPosition().x, right - seen, left + seen));
}

Tween RoomMoveManager::moveCamera(float x) {
    // An earlier travel would go on pulling at the same camera.
    camera->stopTweens();
    const RoomMoveRestrictions& room = *dragComponent->restrictions;
    Vec3 target = camera->localPosition();
    const float from = target.x;
    target.x = std::clamp(x, room.getLeftEdgePoint(), room.getRightEdgePoint());
    // The time follows from the distance after clamping: 10 units take 2 seconds.
    return moveLocalTo(*camera, target, std::abs(from - target.x) / MOVE_TO_ASSET_SPEED).ease(Easing::LINEAR);
}

Routine RoomMoveManager::unblockDragging() {
    co_await seconds(TIME_TO_BLOCK_DRAG);
    dragComponent->setBlocked(false);
}
