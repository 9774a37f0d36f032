/*
 * Animates the arrival of a thing and the final shine over the whole room. The fairy's dust, the
 * puff and the landing are separate steps which the caller puts in order: the first two are
 * routines to wait for, while takePlace() only starts its tweens and returns. The manager owns a
 * single puff, which it lends to the thing and takes back, so one showPuff() must end before the
 * next begins. Sizes and distances are world units, and much of the timing is derived from them.
 */
#include "ui/rooms/room_effects.h"

#include "board/view/bezier.h"
#include "core/sound_manager.h"
#include "engine/services.h"
#include "engine/templates.h"

#include <algorithm>
#include <cmath>
#include <numbers>

// The fairy's dust

namespace {

constexpr Vec3 REST{0, 0, 100};
constexpr float WAVE_SPEED = 3, WAVE_HEIGHT = .8f;        // radians a second; units
constexpr float NEARBY = 4, SPEED = 1.5f;                 // units; units a second
constexpr float LONGEST = 3;                              // seconds, however far the camera travels and the thing is from it
constexpr float BESIDE = 1, SIDE_SWING = 6, UP_SWING = 4; // a curve to what is in front of it already

}

Routine FairyDust::flyTo(Vec3 target, Tween camera) {
    object().setLocalPosition(REST);
    object().setActive(true);
    SoundManager::play(ScreenSoundKeys::FAIRY_DUST);
    // Measured in world space. While the dust waves, its local x stays the same, and it is the
    // camera's travel that shortens this distance.
    const auto distance = [=, this] { return std::abs(target.x - object().position().x); };
    // A thing this close would leave hardly any way to fly, so the dust takes a detour instead.
    if (distance() < BESIDE)
        co_await moveAlong(object(), {curveTo(target)}, LONGEST);
    else {
        const auto flown = [begin = engine().clock.time] { return static_cast<float>(engine().clock.time - begin); };
        while (camera.isRunning() && distance() > NEARBY) {
            object().setLocalPosition({REST.x, std::cos(flown() * WAVE_SPEED) * WAVE_HEIGHT, REST.z});
            co_await nextFrame();
        }
        // What is left of the way, within what is left of the time. After one second of waving,
        // with 4 units to go, the speed asks for 2.67 seconds but only 2 remain, so it takes 2.
        const float time = std::min(distance() / SPEED, LONGEST - flown());
        // One tween for each axis, so z stays as it is. Both last equally long, so waiting for the
        // second is enough.
        moveTo(object(), target, time).only(Axis::Y);
        co_await moveTo(object(), target, time).only(Axis::X);
    }
    object().setActive(false);
}

// The first help point lies beyond the target sideways and the second beyond it in height. From x
// 0 to a target at x .5 the first is at 6.5, so the dust swings past the thing and comes back to
// it.
std::vector<Vec3> FairyDust::curveTo(Vec3 target) const {
    const Vec3 at = object().position();
    Bezier bezier;
    bezier.firstHelpPoint = {target.x + (at.x < target.x ? SIDE_SWING : -SIDE_SWING), target.y, REST.z};
    bezier.secondHelpPoint = {target.x, target.y + (at.y < target.y ? UP_SWING : -UP_SWING), REST.z};
    return bezier.getPath(at, target);
}

// The thing itself

void RoomThing::describe(Description<RoomThing>& d) { d.needs<Sprite>().fields<&RoomThing::sound, &RoomThing::isLamp>(); }

bool RoomThing::isWall() const {
    constexpr float WHOLE_WALL = 10; // units
    return get<Sprite>()->bounds().size.x > WHOLE_WALL;
}

void RoomThing::takePlace() {
    constexpr float CEILING = 4.4f;                                     // units
    constexpr float WALL_TIME = .6f, TIME = .6f, FALLS_FOR = .2f;       // seconds; a share of them
    constexpr float HEIGHT = .5f, SQUASH = .16f, BOUNCES = 2, CALM = 4; // how it lands
    SoundManager::play(sound);
    auto* sprite = get<Sprite>();
    // A wall or a floor neither falls nor bounces, it only fades in where it is.
    if (isWall()) {
        sprite->colour.a = 0;
        fadeTo(*sprite, 1, WALL_TIME);
        return;
    }

    // Most things stand on their feet, lamps hang.
    const Bounds bounds = sprite->bounds();
    // Judged by the upper edge: a thing whose top is above 4.4 hangs, and comes from below instead
    // of from above.
    const bool isHanging = bounds.centre.y + bounds.size.y / 2 > CEILING;
    const float side = isHanging ? 1 : -1, reach = bounds.size.y / 2;
    // Taken once, before the tween. Each frame is computed from these and not from the frame
    // before, so nothing adds up.
    const Vec3 place = object().localPosition(), scale = object().localScale();
    countTo(object(), 0, 1, TIME, [=, this](float share) {
        // left runs from 1 to 0 during the first fifth of the time, which is the fall; after runs
        // from 0 to 1 during the rest, which is the bouncing.
        const float left = 1 - std::min(share / FALLS_FOR, 1.f), after = std::max(share - FALLS_FOR, 0.f) / (1 - FALLS_FOR);
        // The factor (1 - after) brings this to exactly 0 at the end, so the thing finishes with
        // its own scale and in its own place.
        const float calm = std::exp(-CALM * after) * (1 - after);
        const float squash = left > 0 ? 0 : SQUASH * calm * std::sin(after * BOUNCES * 2 * std::numbers::pi_v<float>);
        object().setLocalScale({scale.x * (1 + squash / 2), scale.y * (1 - squash), scale.z});
        // left * (2 - left) makes the fall accelerate: halfway through it, .375 of the .5 units
        // are still to go. The squash shifts the centre by what half the height loses, so the
        // feet, or the hook of a lamp, stay where they are.
        object().setLocalPosition({place.x, place.y - side * (HEIGHT * left * (2 - left) - reach * squash), place.z});
    }).ease(Easing::LINEAR);
}

void RoomThing::shine(float afterSeconds) {
    constexpr float BRIGHTEST = .45f;
    const auto* sprite = get<Sprite>();
    if (!sprite->isEnabled() || isWall()) return;
    // A copy of the sprite is laid over it and added to its colours. It starts with alpha 0, so it
    // can't be seen during the delay.
    auto& light = Object::create("Light", &object()).add<Sprite>();
    light.picture = sprite->picture, light.order = sprite->order, light.additive = true, light.colour.a = 0;
    // Half a sine wave: dark at both ends and brightest in the middle. The copy is destroyed when
    // it is over.
    countTo(light.object(), 0, 1, SHINING_TIME,
            [&light](float share) { light.colour.a = BRIGHTEST * std::sin(share * std::numbers::pi_v<float>); })
        .delay(afterSeconds)
        .ease(Easing::LINEAR)
        .onComplete([&light] { light.object().destroy(); });
}

// Together

void RoomEffectsManager::describe(Description<RoomEffectsManager>& d) {
    d.fields<&RoomEffectsManager::puff, &RoomEffectsManager::fairyDust>();
}

void RoomEffectsManager::created() {
    for (Particles* cloud : puff->findAll<Particles>()) {
        // The burst as it was set up is kept, because showPuff() overwrites the one in the cloud
        // each time.
        clouds.emplace_back(cloud, cloud->burst);
        puffDuration = std::max(puffDuration, cloud->duration());
    }
}

Routine RoomEffectsManager::showPuff(Object* thing) {
    constexpr Vec2 LARGEST{11, 7}; // of a wall only a part is seen
    constexpr float COVERED = .8f, FEWEST = 2, MOST = 14;
    const Vec2 whole = thing->get<Sprite>()->bounds().size;
    const Vec2 size{std::min(whole.x, LARGEST.x), std::min(whole.y, LARGEST.y)};
    for (const auto& [cloud, count] : clouds) {
        cloud->box = size * COVERED;
        // Grows with the area, within limits. A burst of 5 gives 30 for a thing of 3 by 2, 10 for
        // one of 1 by 1, and 70 for a wall, whose 11 by 7 is cut to 14.
        cloud->burst = static_cast<int>(std::lround(static_cast<float>(count) * std::clamp(size.x * size.y, FEWEST, MOST)));
    }
    puff->setParent(thing, Keep::WORLD);
    // Centres the puff on the thing. It is switched on only after its boxes and bursts are set.
    puff->setLocalPosition({});
    puff->setActive(true);
    SoundManager::play(ScreenSoundKeys::PUFF);
    co_await seconds(puffDuration);
    // Taken back, so that it doesn't stay a child of the thing and is ready for the next one.
    puff->setParent(&object(), Keep::WORLD);
    puff->setLocalPosition({});
    puff->setActive(false);
}

Routine RoomEffectsManager::shineOver(const Object* room) {
    constexpr float TO_THE_MIDDLE = .9f; // seconds
    const float middle = Camera::main()->object().position().x, reach = Camera::main()->fromViewport({1, 0}).x - middle;
    SoundManager::play(ScreenSoundKeys::ROOM_SHINES);
    // The light runs from the edges of the screen inwards: a thing at the edge or beyond starts at
    // once, one halfway after .45 seconds, one in the middle after .9.
    for (RoomThing* thing : room->findAll<RoomThing>())
        thing->shine(TO_THE_MIDDLE * (1 - std::min(std::abs(thing->object().position().x - middle) / reach, 1.f)));
    co_await seconds(TO_THE_MIDDLE + RoomThing::SHINING_TIME);
}
