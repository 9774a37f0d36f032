#include "board/view/toucher.h"

#include "board/model/cell.h"
#include "engine/drawing.h"

#include <cmath>

namespace {
constexpr float TAP_LENGTH = 30; // screen pixels
}

void Toucher::pressed(Touch touch) {
    isButtonPressed = isTouchEnabled; // a finger that aims a booster does nothing else
    touchPosition = touch.position;
    if (!isButtonPressed || !cell) return;
    wasPressed(*cell);
    if (canBeMoved(*cell)) heldPiece.take(*cell);
}

void Toucher::moved(Touch touch) {
    const Camera* camera = Camera::main();
    if (camera) heldPiece.lean(camera->toWorld(touch.position) - camera->toWorld(touchPosition));
}

// A finger that leaves the cell has swiped, however short its way. It may come back and leave again.
void Toucher::exited(Touch touch) {
    if (!isButtonPressed) return;
    const Camera* camera = Camera::main();
    const bool isCovered = camera && pointer::at(camera->toWorld(touch.position)) == get<Collider>(); // by a popup
    if (!isCovered) raise(directionOf(touch.moved));
    heldPiece.letGo();
    isEventReleased = true;
}

void Toucher::released(Touch touch) {
    if (!isButtonPressed) return;
    const Vec2 way = touch.position - touchPosition;
    if (!isEventReleased) raise(std::hypot(way.x, way.y) <= TAP_LENGTH ? GridPosition{} : directionOf(way));
    heldPiece.letGo();
    isEventReleased = isButtonPressed = false;
}

GridPosition Toucher::directionOf(Vec2 swipe) {
    if (std::abs(swipe.x) > std::abs(swipe.y)) return step(swipe.x > 0 ? Directions::RIGHT : Directions::LEFT);
    return step(swipe.y > 0 ? Directions::UP : Directions::DOWN);
}

void Toucher::raise(GridPosition direction) {
    if (isTouchEnabled && cell) touchEvent(*cell, direction);
}
