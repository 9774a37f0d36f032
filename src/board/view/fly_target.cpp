/*
 * Flies one picture along a path to its goal, then switches itself off and raises TargetFlyEnded.
 * Both kinds of flight begin with preSetup and end in doPath; a statue first turns and pulses in a
 * routine. Being active is what marks an icon as flying. The landing time is set at the start, so
 * timeToLand() can be asked at any moment of the flight.
 */
#include "board/view/fly_target.h"

#include "board/model/targets.h"
#include "board/view/gem_colours.h"
#include "engine/resources.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/text.h"
#include "engine/tween.h"

namespace {

constexpr float FLY_SPEED = 10; // units a second
constexpr float UP_SCALE = 2, FINAL_SCALE = 1.2f;
constexpr float STATUE_TURN_TIME = .4f;

struct Pulse {
    float scale, time;
};
constexpr Pulse STATUE_PULSES[] = {{1, .4f}, {1.2f, .2f}, {1, .2f}};

float timeOf(const std::vector<Vec3>& path) {
    // Measured straight from end to end, not along the curve: a goal 3 across and 4 up is 5 units
    // away and takes half a second.
    const Vec3 way = path.back() - path.front();
    return std::hypot(way.x, way.y) / FLY_SPEED;
}

}

std::optional<StatueFlyData> foundNeededStatueSprite(std::span<const GridPosition> cells) {
    if (cells.size() < 2) return std::nullopt;
    const bool isSmall = cells.size() == 2;
    // Cells (0,0), (0,1), (0,2) open a statue two wide and three high: the second and third share
    // a column, so it is upright. In one three wide and two high the third cell is already in the
    // next column. Two cells are compared directly.
    const bool isUpright = isSmall ? cells[0].x == cells[1].x : cells[1].x == cells[2].x; // they come column by column
    const std::string_view size = isSmall ? (isUpright ? "12" : "21") : (isUpright ? "23" : "32");
    const Picture* sprite = resources::picture(concat("View/Textures/GameField/Cells/Modifiers/FlyStatues/mod_51_", size));
    if (!sprite) return std::nullopt;
    return StatueFlyData{sprite, isUpright ? 0.f : 90.f, isSmall ? .7f : .4f};
}

void FlyTarget::created() {
    sprite = &object().add<Sprite>();
    sprite->layer = Layer::UI;
    sprite->order = 10;
    if (const Object* effect = instantiate("Prefabs/Effects/target_trail_effect", &object()))
        trail = effect->findAll<Particles>();
}

void FlyTarget::startFlyByPathToTarget(std::vector<Vec3> path, const Target& target) {
    preSetup(target.getView(), path.front(), huesOf(target.getGemColor()).trail);
    doPath(std::move(path), UP_SCALE, FINAL_SCALE);
}

void FlyTarget::startStatueFly(std::vector<Vec3> path, const StatueFlyData& statue) {
    preSetup(statue.sprite, path.front(), {});
    // The time before take-off counts too: the pulses take .4 + .2 + .2 = .8 seconds, and a statue
    // that lies across needs .4 more to turn.
    float timeToRise = statue.rotation > 0 ? STATUE_TURN_TIME : 0;
    for (const Pulse& pulse : STATUE_PULSES) timeToRise += pulse.time;
    landIn(timeToRise + timeOf(path));
    start(statuePreFlyActions(std::move(path), statue));
}

void FlyTarget::preSetup(const Picture* picture, Vec3 position, Colour trailColour) {
    object().stopTweens(); // it may still be shrinking from its last flight
    object().setLocalAngles({});
    object().setLocalScale({1, 1, 1});
    object().setPosition(position);
    sprite->picture = picture;
    for (Particles* sparks : trail) sparks->colour = trailColour;
    object().setActive(true);
}

Routine FlyTarget::statuePreFlyActions(std::vector<Vec3> path, StatueFlyData statue) {
    if (statue.rotation > 0) co_await turnTo(object(), {0, 0, statue.rotation}, STATUE_TURN_TIME);
    for (const Pulse& pulse : STATUE_PULSES) co_await scaleTo(object(), pulse.scale, pulse.time);
    doPath(std::move(path), 1, statue.scale);
}

void FlyTarget::doPath(std::vector<Vec3> path, float upScale, float finalScale) {
    const float duration = timeOf(path);
    // For a statue this sets the landing again, now from its real take-off.
    landIn(duration);
    const int half = static_cast<int>(path.size()) / 2;
    const auto resize = [this, duration, half, upScale, finalScale, phase = 0](int point) mutable {
        // Starts one resize for each half of the way. With 20 points, half is 10: the first point
        // below 10 starts the growth, the others up to 10 change nothing, and the next one starts
        // the change to the final scale.
        if (point == half || phase == (point < half ? 1 : 2)) return;
        phase = point < half ? 1 : 2;
        if (phase == 1) // at first it leaves the blast to be seen that has freed it
            scaleTo(object(), upScale, duration / 2).ease(Easing::IN_CUBIC);
        else
            scaleTo(object(), finalScale, duration / 2);
    };
    moveAlong(object(), {std::move(path)}, duration).ease(Easing::IN_QUAD).onWaypoint(resize).onComplete([this] {
        onFlyComplete();
    });
}

void FlyTarget::landIn(float seconds) { landing = engine().clock.time + seconds; }

float FlyTarget::timeToLand() const {
    // At least one frame while it is still active, so a landing that comes a little late isn't
    // taken for no flight at all.
    return isFlying() ? std::max(static_cast<float>(landing - engine().clock.time), engine().clock.frameTime) : 0;
}

void FlyTarget::onFlyComplete() {
    // Switched off before the event, so a listener that asks for timeToLand() doesn't count this
    // icon any more.
    object().setActive(false);
    TargetFlyEnded();
}
