#include "ui/rooms/room_effects.h"

#include "core/sound_manager.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/tween.h"

#include <algorithm>
#include <cmath>
#include <numbers>

// The fairy's dust

namespace {

constexpr float STEPS = 30; // of its wave, a second
constexpr Vec3 REST{0, 0, 100};
constexpr float CLOSE = 1, CURVE_TIME = 3, SIDE_SWING = 6, UP_SWING = 4;

}

void FairyDust::enabled() {
    object().setLocalPosition(REST);
    isMoving = true;
    SoundManager::play(ScreenSoundKeys::FAIRY_DUST);
}

void FairyDust::disabled() {
    const Vec3 at = object().localPosition();
    object().setLocalPosition({at.x, 0, at.z});
    frameCount = 0;
    isMoving = false;
}

void FairyDust::setTargetPosition(Vec3 target) {
    isEnableMoveByX = false;
    targetPos = target;
    if (std::abs(target.x - object().position().x) >= CLOSE) return;
    isMoving = false;
    moveByBezier();
}

void FairyDust::update(float seconds) {
    if (!isMoving) return;
    const bool isFar = std::abs(targetPos.x - object().position().x) > DISTANCE_TO_START_CENTER_MOVING;
    if (isFar && !isEnableMoveByX) return wave(seconds);
    isMoving = false;
    flyStraight();
}

void FairyDust::wave(float seconds) {
    const Vec3 at = object().localPosition();
    object().setLocalPosition({at.x, std::cos(frameCount * TIME_HALF_SIN) * HALF_SIN_VOLUME, at.z});
    frameCount += seconds * STEPS;
}

void FairyDust::flyStraight() {
    const float time = std::abs(targetPos.x - object().position().x) / SPEED_TO_FLY_ONE_UNIT;
    moveLocalTo(object(), targetPos, time).only(Axis::Y);
    moveTo(object(), targetPos, time).only(Axis::X).onComplete([this] {
        object().setLocalPosition(REST);
        dustFlyEnded();
    });
}

void FairyDust::moveByBezier() {
    const Vec3 at = object().position();
    bezier.firstHelpPoint = {targetPos.x + (at.x < targetPos.x ? SIDE_SWING : -SIDE_SWING), targetPos.y, REST.z};
    bezier.secondHelpPoint = {targetPos.x, targetPos.y + (at.y < targetPos.y ? UP_SWING : -UP_SWING), REST.z};
    moveAlong(object(), {bezier.getPath(at, targetPos)}, CURVE_TIME).onComplete([this] { dustFlyEnded(); });
}

// The thing itself

void RoomThing::describe(Description<RoomThing>& d) { d.needs<Sprite>().fields<&RoomThing::sound>(); }

void RoomThing::takePlace() {
    constexpr float WHOLE_WALL = 10, CEILING = 4.4f;                    // units
    constexpr float WALL_TIME = .6f, TIME = .6f, FALLS_FOR = .2f;       // seconds; a share of them
    constexpr float HEIGHT = .5f, SQUASH = .16f, BOUNCES = 2, CALM = 4; // how it lands
    SoundManager::play(sound);
    auto* sprite = get<Sprite>();
    const Bounds bounds = sprite->bounds();
    if (bounds.size.x > WHOLE_WALL) {
        sprite->colour.a = 0;
        fadeTo(*sprite, 1, WALL_TIME);
        return;
    }

    // Most things stand on their feet, lamps hang.
    const bool isHanging = bounds.centre.y + bounds.size.y / 2 > CEILING;
    const float side = isHanging ? 1 : -1, reach = bounds.size.y / 2;
    const Vec3 place = object().localPosition(), scale = object().localScale();
    countTo(object(), 0, 1, TIME, [=, this](float share) {
        const float left = 1 - std::min(share / FALLS_FOR, 1.f), after = std::max(share - FALLS_FOR, 0.f) / (1 - FALLS_FOR);
        const float calm = std::exp(-CALM * after) * (1 - after);
        const float squash = left > 0 ? 0 : SQUASH * calm * std::sin(after * BOUNCES * 2 * std::numbers::pi_v<float>);
        object().setLocalScale({scale.x * (1 + squash / 2), scale.y * (1 - squash), scale.z});
        object().setLocalPosition({place.x, place.y - side * (HEIGHT * left * (2 - left) - reach * squash), place.z});
    }).ease(Easing::LINEAR);
}

// Together

void RoomEffectsManager::describe(Description<RoomEffectsManager>& d) {
    d.fields<&RoomEffectsManager::puff, &RoomEffectsManager::fairyDust>();
}

void RoomEffectsManager::created() {
    for (Particles* cloud : puff->findAll<Particles>()) {
        clouds.emplace_back(cloud, cloud->burst);
        puffDuration = std::max(puffDuration, cloud->duration());
    }
    fairyDust->dustFlyEnded.add(this, &RoomEffectsManager::onDustFlyEnded);
}

void RoomEffectsManager::cameraMoveToAssetFinished() {
    if (fairyDust->object().isActive()) fairyDust->addMovingByX();
}

void RoomEffectsManager::activatePuffEffect(Object& thing) { start(showPuff(&thing)); }

Routine RoomEffectsManager::showPuff(Object* thing) {
    constexpr Vec2 LARGEST{11, 7}; // of a wall only a part is seen
    constexpr float COVERED = .8f, FEWEST = 2, MOST = 14;
    const Vec2 whole = thing->get<Sprite>()->bounds().size;
    const Vec2 size{std::min(whole.x, LARGEST.x), std::min(whole.y, LARGEST.y)};
    for (const auto& [cloud, count] : clouds) {
        cloud->box = size * COVERED;
        cloud->burst = static_cast<int>(std::lround(static_cast<float>(count) * std::clamp(size.x * size.y, FEWEST, MOST)));
    }
    puff->setParent(thing, Keep::WORLD);
    puff->setLocalPosition({});
    puff->setActive(true);
    SoundManager::play(ScreenSoundKeys::PUFF);
    co_await seconds(puffDuration);
    puff->setParent(&object(), Keep::WORLD);
    puff->setLocalPosition({});
    puff->setActive(false);
    puffEffectEnded();
}
