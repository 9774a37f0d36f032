/*
 * Moves properties of objects over game time, alone or in sequences. A tween function takes a
 * pooled Motion, appends it to `order` and hands out a slot and a birth number, by which later
 * calls find it again. tweens::update seeks all motions that aren't steps to the present time:
 * seek starts them, counts rounds and lands them, and reach eases the time and writes the value,
 * or passes it on to the steps of a sequence, which are sought in the same way. Motions that are
 * over go back to the pool after that loop, so pointers to them hold while callbacks run.
 */
#include "tween.h"

#include "drawing.h"
#include "frame.h"
#include "layout.h"
#include "services.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <memory>
#include <numbers>

namespace {
using Values = std::array<float, 4>;
Values valuesOf(Vec3 v) { return {v.x, v.y, v.z, 0}; }
Vec3 toVec3(const Values& v) { return {v[0], v[1], v[2]}; }
float distance(Vec3 a, Vec3 b) { return std::hypot(a.x - b.x, a.y - b.y, a.z - b.z); }

struct Course { // a path as straight pieces
    std::vector<Vec3> points;
    std::vector<float> lengths;   // up to each point
    std::vector<float> waypoints; // up to each given point
    float length() const { return lengths.back(); }
    Vec3 at(float length) const;
};

constexpr float SAME_PLACE = 1e-4f;

// Lengths add up from 0, so that `at` can search them. An object that already stands on the first
// given point gets no second point there, but that point then counts as a waypoint at length 0.
Course courseOf(const Path& path, Vec3 from) {
    std::vector<Vec3> through = path.points;
    const bool isOnFirst = !through.empty() && distance(through.front(), from) < SAME_PLACE;
    if (!isOnFirst) through.insert(through.begin(), from);

    Course course;
    const auto add = [&](Vec3 point) {
        course.lengths.push_back(course.points.empty() ? 0 : course.lengths.back() + distance(course.points.back(), point));
        course.points.push_back(point);
    };
    const int pieces = path.curved ? std::max(path.samples, 1) : 1;
    const auto last = std::ssize(through) - 1;
    // Catmull-Rom needs a neighbour on both sides of a piece. At the ends one is mirrored: with
    // points at 0 and 10, the one before is at -10 and the one after at 20.
    const auto point = [&](std::ptrdiff_t i) { // the curve goes on straight beyond its ends
        if (i < 0) return through[0] * 2 - through[std::min<std::ptrdiff_t>(1, last)];
        return i > last ? through[last] * 2 - through[std::max<std::ptrdiff_t>(last - 1, 0)] : through[i];
    };
    add(through.front());
    if (isOnFirst) course.waypoints.push_back(0);
    for (std::ptrdiff_t i = 0; i < last; ++i) {
        for (int piece = 1; piece < pieces; ++piece) {
            const float t = static_cast<float>(piece) / static_cast<float>(pieces);
            const Vec3 a = point(i - 1), b = point(i), c = point(i + 1), d = point(i + 2);
            add((b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) * .5f);
        }
        // The given point itself is added, not the curve at t = 1, so rounding can't move the
        // course off it.
        add(through[i + 1]);
        course.waypoints.push_back(course.length());
    }
    return course;
}

Vec3 Course::at(float length) const { // beyond its ends it goes on straight
    if (points.size() == 1 || length == lengths.back()) return points.back();
    // Clamping keeps `next - 1` valid and extends the first and last piece. With lengths 0, 10,
    // 30, a length of 15 lies a quarter into the second piece, and 33 lies at 1.15 of it.
    const auto next =
        std::clamp<std::ptrdiff_t>(std::ranges::upper_bound(lengths, length) - lengths.begin(), 1, std::ssize(points) - 1);
    const float piece = lengths[next] - lengths[next - 1];
    // Two equal points in a row make a piece of length 0, by which it must not divide.
    return piece <= 0 ? points[next]
                      : points[next - 1] + (points[next] - points[next - 1]) * ((length - lengths[next - 1]) / piece);
}
}

struct Motion {
    // The order counts: movesSameAs takes PLACE to PATH as one range of places, and SEQUENCE must
    // stay last.
    enum class Kind : std::uint8_t {
        PAUSE,
        PLACE,
        LOCAL_PLACE,
        ANCHORED_PLACE,
        PATH,
        SCALE,
        ANGLES,
        COLOUR,
        ALPHA,
        NUMBER,
        SEQUENCE
    };
    // One bit for each of the four values; 8 is the fourth, which holds the alpha of a colour.
    static constexpr std::uint8_t ALL_AXES = 15, ALPHA_AXIS = 8;

    // The slot is the index in `all` and stays; the birth is new at each use, and 0 while the
    // motion is spare.
    std::uint32_t slot = 0, birth = 0;
    std::uint32_t rank = 0; // the later of two motions has the higher one; steps have that of their sequence
    Kind kind = Kind::PAUSE;
    std::uint8_t axes = ALL_AXES; // that it moves
    bool isStep = false;          // of a sequence, which moves it
    bool isPrepared = false;      // it has read its start value, and taken over from earlier motions
    bool hasBegun = false;        // onStart was told
    bool isLanding = false;       // it is on its last way to its end ...
    bool hasLanded = false;       // ... and has told that it is there. A step then waits: its sequence may come back to it
    bool isAtEnd = false;         // it stands there now
    bool isOver = false;          // it never moves again
    Easing easing = Easing::STANDARD;
    float seconds = 0, speed = 0, delay = 0;
    // With 0 loops it goes on for ever. `round` counts the rounds it has finished.
    int loops = 1, round = 0;
    double begun = 0;
    Object* object = nullptr;
    Life life;             // of the object, or of the component whose field it moves
    void* field = nullptr; // for places on a canvas, colours and alphas
    Values from{}, to{};

    std::unique_ptr<Path> path;
    Course course;
    std::size_t nextWaypoint = 0;
    float lookAhead = -1; // below 0: it doesn't turn

    // They belong to `all`, and are released together with this sequence.
    std::vector<Motion*> steps;
    double reached = 0; // how far the steps have come

    std::function<float(float)> curve;
    std::function<void(float)> show;
    std::function<void()> onStart, onUpdate, onComplete, onEnd;
    std::function<void(int)> onWaypoint;

    static Tween begin(Kind kind, Object* object, const Tracked* target, float seconds, Values to = {}, void* field = nullptr);
    static Motion* find(const Tween& tween);

    bool hasTarget() const { return !object || isAlive(life); }
    bool isRunning() const { return !isOver && !hasLanded && hasTarget(); }
    // A delay of .5 and 3 loops of 2 seconds make 6.5. An endless step counts as one round, so
    // that the steps after it get their turn.
    double length() const { return double{delay} + double{seconds} * std::max(loops, 1); } // as a step
    bool movesSameAs(const Motion& other) const;
    Values read() const;
    float measure(const Values& start) const;
    void write(const Values& values) const;
    void prepare();
    void apply(float progress);
    void reach(double within, double now);
    void reachSteps(double time, double now);
    void passWaypoints(float progress);
    void rewind(bool isNewRound);
    void seek(double time, double now);
    void start();
    void land(double moment);
    void complete();
    void stop();
    void end(); // silently
};

namespace {
struct Entry {
    Object* object;
    Motion* motion;
};
// Held by pointer, so that a Motion keeps its address when this grows in the middle of a callback.
std::vector<std::unique_ptr<Motion>> all;
std::vector<Motion*> spare;
std::vector<Entry> order; // in which they were begun
std::uint32_t lastBirth = 0;
const double* joint = nullptr; // while callbacks of a completion run: when that was

// If a motion ended at 1.00 and the frame is at 1.02, one begun in its onComplete counts from
// 1.00, so a chain of them doesn't fall behind.
double present() { return joint ? *joint : engine().clock.time; } // from which whatever begins now counts
// The result lies between -180 and 180: from 350 to 10 it is 20, not -340.
float turn(float from, float to) { return std::remainder(to - from, 360.f); }
float exactlyMixed(float from, float to, float share) { return share == 1 ? to : mix(from, to, share); }
}

Tween Motion::begin(Kind kind, Object* object, const Tracked* target, float seconds, Values to, void* field) {
    if (spare.empty()) {
        all.push_back(std::make_unique<Motion>());
        all.back()->slot = static_cast<std::uint32_t>(all.size() - 1);
        spare.push_back(all.back().get());
    }
    Motion& motion = *spare.back();
    spare.pop_back();
    motion.birth = motion.rank = ++lastBirth;
    motion.kind = kind;
    motion.object = object;
    if (target) motion.life = target->life();
    motion.seconds = std::max(seconds, 0.f);
    motion.to = to;
    motion.field = field;
    motion.begun = present();
    order.push_back({object, &motion});
    Tween tween;
    tween.slot = motion.slot;
    tween.birth = motion.birth;
    return tween;
}

// The births differ once a slot has been released or used again. A step that has landed isn't
// found either, although its sequence may still bring it back.
Motion* Motion::find(const Tween& tween) {
    if (!tween.birth) return nullptr;
    Motion* motion = all[tween.slot].get();
    return motion->birth == tween.birth && motion->isRunning() ? motion : nullptr;
}

// What is moved

bool Motion::movesSameAs(const Motion& other) const {
    // The different kinds of place all move the same thing, so they displace each other. Otherwise
    // the fields must match too: two graphics on one object keep their own colours. Numbers
    // displace nothing.
    const auto isPlace = [](Kind kind) { return kind >= Kind::PLACE && kind <= Kind::PATH; };
    return kind == other.kind ? kind != Kind::NUMBER && kind < Kind::SEQUENCE && (field == other.field)
                              : isPlace(kind) && isPlace(other.kind);
}

Values Motion::read() const {
    switch (kind) {
    case Kind::PLACE:
    case Kind::PATH: return valuesOf(object->position());
    case Kind::LOCAL_PLACE: return valuesOf(object->localPosition());
    case Kind::ANCHORED_PLACE: return valuesOf(*static_cast<const Vec2*>(field));
    case Kind::SCALE: return valuesOf(object->localScale());
    case Kind::ANGLES: return valuesOf(object->localAngles());
    case Kind::COLOUR: {
        const auto& colour = *static_cast<const Colour*>(field);
        return {colour.r, colour.g, colour.b, colour.a};
    }
    case Kind::ALPHA: return {*static_cast<const float*>(field)};
    default: return from;
    }
}

void Motion::write(const Values& values) const {
    // Later motions have taken all its axes. Its time and its callbacks go on, but it writes
    // nothing.
    if (!axes) return;
    Values whole = values;
    // The other axes are read afresh at each write, so that motions on different axes of one
    // property can run side by side.
    if (axes != ALL_AXES) {
        const Values old = read();
        for (int axis = 0; axis < 4; ++axis)
            if (!(axes >> axis & 1)) whole[axis] = old[axis];
    }
    switch (kind) {
    case Kind::PLACE:
    case Kind::PATH: return object->setPosition(toVec3(whole));
    case Kind::LOCAL_PLACE: return object->setLocalPosition(toVec3(whole));
    case Kind::ANCHORED_PLACE: *static_cast<Vec2*>(field) = {whole[0], whole[1]}; return;
    case Kind::SCALE: return object->setLocalScale(toVec3(whole));
    case Kind::ANGLES: return object->setLocalAngles(toVec3(whole));
    case Kind::COLOUR: *static_cast<Colour*>(field) = {whole[0], whole[1], whole[2], whole[3]}; return;
    case Kind::ALPHA: *static_cast<float*>(field) = whole[0]; return;
    case Kind::NUMBER: return show(whole[0]);
    default: return;
    }
}

// Gives the way that a speed is divided into. To a place 3 across and 4 up it is 5; with the x
// axis alone it is 3.
float Motion::measure(const Values& start) const {
    if (path) return courseOf(*path, toVec3(start)).length();
    float sum = 0;
    for (int axis = 0; axis < 4; ++axis) {
        const float way = kind == Kind::ANGLES ? turn(start[axis], to[axis]) : to[axis] - start[axis];
        if (axes >> axis & 1) sum += way * way;
    }
    return std::sqrt(sum);
}

// Runs once, at the first start rather than when the tween is made, so a delayed motion or a later
// step begins from where the object stands by then.
void Motion::prepare() {
    isPrepared = true;
    if (kind != Kind::NUMBER) from = read();
    if (path) course = courseOf(*path, toVec3(from));
    // A step keeps the seconds that `sequence` gave it, since the length of the whole was added up
    // from them.
    if (speed > 0 && !isStep) seconds = measure(from) / speed;
    for (const Entry& entry : order) {
        Motion& other = *entry.motion;
        // An equal rank means this motion itself or steps of the same sequence, which move a
        // property in turn and must not take it from each other.
        if (entry.object != object || other.rank == rank || other.isOver || !other.hasTarget() || !movesSameAs(other)) continue;
        // The higher rank wins, whichever starts first. If a later motion is already moving when
        // the delay of this one ends, this one gives up the shared axes instead.
        if (other.rank < rank)
            other.axes &= ~axes; // also of a step that has landed: its sequence may have further rounds
        else if (other.isPrepared && !other.hasLanded)
            axes &= ~other.axes;
    }
}

void Motion::apply(float progress) {
    if (path) {
        write(valuesOf(course.at(progress * course.length())));
        // At the end there is nothing ahead to look at, so the last angle stays.
        if (lookAhead < 0 || progress >= 1) return;
        const Vec3 way = course.at(std::min(progress + lookAhead, 1.f) * course.length()) - course.at(progress * course.length());
        // Without a way in the plane atan2 would give 0 and turn the object for no reason.
        if (way.x == 0 && way.y == 0) return;
        const Vec3 angles = object->localAngles();
        object->setLocalAngles({angles.x, angles.y, std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>});
        return;
    }
    Values values;
    // Half way from 350 to 10 an angle stands at 360, and at the end at exactly 10, so whole turns
    // don't pile up.
    for (int axis = 0; axis < 4; ++axis)
        values[axis] = kind == Kind::ANGLES && progress != 1 ? from[axis] + turn(from[axis], to[axis]) * progress
                                                             : exactlyMixed(from[axis], to[axis], progress);
    write(values);
}

// Time. `now` is the game time that belongs to the given time of a motion: what begins at a joint begins exactly then.

void Motion::reach(double within, double now) {
    // An easing that ends a rounding error beside 1 is put on it, so the exact end value is
    // written. A curve that ends elsewhere, such as back at 0, keeps its own end.
    constexpr float NEARLY = 1e-3f;
    // With 0 seconds this is true at once, which keeps the division below from dividing by 0.
    isAtEnd = within >= seconds;
    const float share = isAtEnd ? 1 : static_cast<float>(within / seconds);
    float progress = curve ? curve(share) : eased(easing, share);
    if (isAtEnd && std::abs(progress - 1) < NEARLY) progress = 1;
    // The easing of a sequence bends the time its steps get: a progress of .25 in 4 seconds puts
    // them at 1 second.
    if (kind == Kind::SEQUENCE) return reachSteps(double{progress} * seconds, now);
    if (!hasTarget()) return;
    apply(progress);
    if (onWaypoint) passWaypoints(progress);
    // A waypoint callback may have stopped the motion or destroyed its object, so both are asked
    // again.
    if (onUpdate && !isOver && hasTarget()) onUpdate();
}

void Motion::passWaypoints(float progress) {
    // The small addition lets a waypoint at the very end be told in spite of rounding. The count
    // goes up before the call, so a callback that completes the motion doesn't hear the same
    // number twice.
    const float length = progress * course.length() + SAME_PLACE;
    while (!isOver && hasTarget() && nextWaypoint < course.waypoints.size() && course.waypoints[nextWaypoint] <= length)
        onWaypoint(static_cast<int>(nextWaypoint++));
}

void Motion::reachSteps(double time, double now) {
    // Steps that begin after the new time go back to their starts, the last one first, so that a
    // property moved by several ends up where the earliest of them found it. From 2.5 back to 1.5
    // with steps of 1 second, the third is rewound and the second is sought to .5.
    if (time < reached) { // an easing swings back
        double begin = 0;
        for (const Motion* step : steps) begin += step->length();
        for (auto step = steps.rbegin(); step != steps.rend(); ++step)
            if ((begin -= (*step)->length()) > time) (*step)->rewind(false);
    }
    reached = time;
    double begin = 0;
    for (std::size_t i = 0; i < steps.size() && !isOver && hasTarget(); ++i) {
        Motion& step = *steps[i];
        const double length = step.length();
        // A landed step is left alone while it stands at its end. After a swing back it is sought
        // again, but seek doesn't land it a second time, so onComplete isn't repeated.
        if (!step.isOver && !(step.hasLanded && step.isAtEnd && time >= begin + length)) step.seek(time - begin, now);
        begin += length;
        // Within the tolerance it goes on to the next step, so that this one begins in the same
        // frame.
        if (time < begin - TIME_TOLERANCE) break;
    }
    if (onUpdate && !isOver && hasTarget()) onUpdate();
}

// Without a new round the values go back, but what was told stays told. A new round also clears
// that in the steps, so that their callbacks come again.
void Motion::rewind(bool isNewRound) {
    isAtEnd = false;
    for (auto step = steps.rbegin(); step != steps.rend(); ++step) (*step)->rewind(isNewRound);
    reached = 0;
    // `from` is still the value read in the first round, so each round of a sequence begins from
    // the same place.
    if (isStep && isPrepared && hasTarget() && !isOver && steps.empty()) apply(0);
    if (!isNewRound) return;
    nextWaypoint = 0;
    if (isStep) hasBegun = hasLanded = isLanding = false, round = 0;
}

void Motion::start() {
    if (hasBegun) return;
    // Set before onStart, which may itself complete the motion and come back here.
    hasBegun = true;
    if (!hasTarget()) return;
    // In a further round of its sequence a step begins again, but isn't prepared again.
    if (!isPrepared) prepare();
    if (onStart) onStart();
}

void Motion::seek(double time, double now) {
    time -= delay;
    if (time < -TIME_TOLERANCE) return;
    start();
    if (isOver) return;
    // Without seconds the total is 0 even for endless loops, so it lands at once and the divisions
    // below have more than 0 seconds.
    const double total = seconds > 0 && loops == 0 ? INFINITY : double{seconds} * loops;
    if (time >= total - TIME_TOLERANCE) {
        // It ended between two frames: begun at 10 and 1 second long, it is sought at 11.02 and
        // lands at 11.00.
        if (!hasLanded) return land(now - (time - total));
        return reach(seconds, now);
    }
    // With rounds of 2 seconds and a time of 5, rounds 0 and 1 are finished, 3 seconds and 1
    // second ago, and round 2 is reached at 1 second.
    const int current = static_cast<int>((time + TIME_TOLERANCE) / seconds);
    while (round < current && !isOver) {
        const double behind = time - double{seconds} * (round + 1);
        // Finished rounds are played to their end if steps or waypoints have callbacks to give in
        // them; a plain motion skips them.
        if (!steps.empty() || onWaypoint) reach(seconds, now - behind);
        ++round;
        if (!isOver) rewind(true);
    }
    if (!isOver) reach(std::max(time - double{seconds} * round, 0.), now);
}

void Motion::land(double moment) {
    if (std::exchange(isLanding, true)) return; // asked for by its own last update
    reach(seconds, moment);
    // Its last update may have stopped it or destroyed the object; then no completion is told.
    if (isOver || !hasTarget()) return static_cast<void>(hasLanded = true);
    (isStep ? hasLanded : isOver) = true;
    // Landings can nest, when a callback completes another motion, so the outer moment is put back
    // on leaving.
    const double* const outer = std::exchange(joint, &moment);
    struct Back {
        const double* outer;
        ~Back() { joint = outer; }
    } back{outer};
    if (onComplete) onComplete();
    if (onEnd && hasTarget()) onEnd();
    if (!isStep) end();
}

// Skips what is left of the delay and the loops. A motion that hasn't begun is started first, to
// have its start value and tell onStart, which may stop it.
void Motion::complete() {
    start();
    if (isRunning()) land(present());
}

// The steps tell their onEnd before the sequence tells its own.
void Motion::stop() {
    isOver = true;
    for (std::size_t i = 0; i < steps.size(); ++i)
        if (steps[i]->isRunning()) steps[i]->stop();
    if (onEnd && hasTarget()) onEnd();
}

void Motion::end() {
    isOver = true;
    for (Motion* step : steps) step->end();
}

// All of them

void tweens::update() {
    const double time = engine().clock.time;
    bool hasEnded = false;
    // The count is taken beforehand: motions begun by callbacks wait for the next update. An index
    // is used because `order` may move in memory when they are added.
    for (std::size_t i = 0, count = order.size(); i < count; ++i) {
        Motion& motion = *order[i].motion;
        if (motion.isStep) continue;
        if (!motion.isOver && motion.hasTarget()) motion.seek(time - motion.begun, time);
        // The object is gone, so it ends without onEnd.
        if (!motion.isOver && !motion.hasTarget()) motion.end();
        hasEnded |= motion.isOver;
    }
    if (!hasEnded) return;

    // A step stays as long as its sequence: that may come back to it.
    static std::vector<Motion*> ended;
    // Birth 0 makes old handles fail and marks the entries to be erased below.
    const auto release = [](auto& self, Motion& motion) -> void {
        ended.push_back(&motion);
        motion.birth = 0;
        for (Motion* step : motion.steps) self(self, *step);
    };
    for (const Entry& entry : order)
        if (entry.motion->isOver && !entry.motion->isStep) release(release, *entry.motion);
    std::erase_if(order, [](const Entry& entry) { return entry.motion->birth == 0; });
    for (std::size_t i = 0; i < ended.size(); ++i) { // what they captured may begin new ones while it goes
        // The old contents die with `fresh` at the end of each pass, when the motion is already
        // reset and spare, so a tween begun by a destructor may take it.
        Motion fresh;
        fresh.slot = ended[i]->slot;
        std::swap(*ended[i], fresh);
        spare.push_back(ended[i]);
    }
    ended.clear();
}

bool tweens::move(const Object& object) {
    return std::ranges::any_of(order, [&](const Entry& entry) { return entry.object == &object && entry.motion->isRunning(); });
}
// Steps on this object stop too, even in a sequence on another one, which still lets their time
// pass. What an onEnd begins here isn't stopped.
void tweens::stop(const Object& object) {
    for (std::size_t i = 0, count = order.size(); i < count; ++i)
        if (order[i].object == &object && order[i].motion->isRunning()) order[i].motion->stop();
}
void tweens::complete(const Object& object) {
    for (std::size_t i = 0, count = order.size(); i < count; ++i)
        if (order[i].object == &object && order[i].motion->isRunning()) order[i].motion->complete();
}
void tweens::forget() {
    order.clear();
    spare.clear();
    // `all` is already empty when the motions are destroyed, in case what they captured begins new
    // ones.
    std::exchange(all, {}).clear();
}

// The handle

namespace {
// The motion is looked up for each call, so a setter does nothing once it has ended, and chaining
// still works.
template <class Change> Tween& change(Tween& tween, const Change& apply) {
    if (Motion* motion = Motion::find(tween)) apply(*motion);
    return tween;
}
}
Tween& Tween::delay(float seconds) {
    return change(*this, [&](Motion& m) { m.delay = seconds; });
}

Tween& Tween::speed(float unitsPerSecond) {
    return change(*this, [&](Motion& m) {
        m.speed = unitsPerSecond;
        if (unitsPerSecond > 0)
            m.seconds = m.measure(m.read()) / unitsPerSecond; // as things stand; it is read again at the start
    });
}

Tween& Tween::ease(Easing easing) {
    // reach prefers a curve to an easing, so an earlier curve has to go.
    return change(*this, [&](Motion& m) { m.easing = easing, m.curve = nullptr; });
}
Tween& Tween::ease(std::function<float(float)> curve) {
    return change(*this, [&](Motion& m) { m.curve = std::move(curve); });
}
Tween& Tween::only(Axis axis) {
    return change(*this, [&](Motion& m) { m.axes = static_cast<std::uint8_t>(1 << static_cast<int>(axis)); });
}
Tween& Tween::loops(int count) {
    // A negative count becomes 0, and so runs for ever.
    return change(*this, [&](Motion& m) { m.loops = std::max(count, 0); });
}
Tween& Tween::facePath(float lookAhead) {
    return change(*this, [&](Motion& m) { m.lookAhead = lookAhead; });
}
Tween& Tween::onStart(std::function<void()> call) {
    return change(*this, [&](Motion& m) { m.onStart = std::move(call); });
}
Tween& Tween::onUpdate(std::function<void()> call) {
    return change(*this, [&](Motion& m) { m.onUpdate = std::move(call); });
}
Tween& Tween::onWaypoint(std::function<void(int)> call) {
    return change(*this, [&](Motion& m) { m.onWaypoint = std::move(call); });
}
Tween& Tween::onComplete(std::function<void()> call) {
    return change(*this, [&](Motion& m) { m.onComplete = std::move(call); });
}
Tween& Tween::onEnd(std::function<void()> call) {
    return change(*this, [&](Motion& m) { m.onEnd = std::move(call); });
}
bool Tween::isRunning() const { return Motion::find(*this); }
float Tween::duration() const {
    const Motion* motion = Motion::find(*this);
    if (!motion) return 0;
    return motion->loops ? motion->seconds * static_cast<float>(motion->loops) : INFINITY;
}

void Tween::jumpTo(float seconds) {
    change(*this, [&](Motion& m) {
        // With the clock at 20 and a delay of 1, a jump to 3 sets `begun` to 16, from which seek
        // gets 3 again.
        m.begun = engine().clock.time - double{seconds} - double{m.delay};
        // seek counts rounds upwards by itself; a jump to an earlier round has to set it back
        // here.
        if (m.seconds <= 0 || static_cast<int>(seconds / m.seconds) >= m.round) return;
        m.round = static_cast<int>(seconds / m.seconds);
        m.rewind(true);
    });
}

void Tween::complete() {
    change(*this, [](Motion& m) { m.complete(); });
}
void Tween::stop() {
    change(*this, [](Motion& m) { m.stop(); });
}
Wait Tween::operator co_await() const {
    // The handle is copied, since the awaited one may be a temporary. The wait also ends when the
    // motion is stopped or its object dies.
    return until([tween = *this] { return !tween.isRunning(); });
}

using Kind = Motion::Kind;
Tween moveTo(Object& object, Vec3 position, float seconds) {
    return Motion::begin(Kind::PLACE, &object, &object, seconds, valuesOf(position));
}
Tween moveLocalTo(Object& object, Vec3 position, float seconds) {
    return Motion::begin(Kind::LOCAL_PLACE, &object, &object, seconds, valuesOf(position));
}
Tween moveAnchoredTo(Rect& rect, Vec2 position, float seconds) {
    return Motion::begin(Kind::ANCHORED_PLACE, &rect.object(), &rect, seconds, valuesOf(position), &rect.position);
}
Tween moveAlong(Object& object, Path path, float seconds) {
    const Tween tween = Motion::begin(Kind::PATH, &object, &object, seconds);
    Motion::find(tween)->path = std::make_unique<Path>(std::move(path));
    return tween;
}
Tween scaleTo(Object& object, Vec3 scale, float seconds) {
    return Motion::begin(Kind::SCALE, &object, &object, seconds, valuesOf(scale));
}
Tween scaleTo(Object& object, float scale, float seconds) { return scaleTo(object, Vec3{scale, scale, scale}, seconds); }
Tween turnTo(Object& object, Vec3 localAngles, float seconds) {
    return Motion::begin(Kind::ANGLES, &object, &object, seconds, valuesOf(localAngles));
}
Tween colourTo(Graphic& graphic, Colour colour, float seconds) {
    return Motion::begin(Kind::COLOUR, &graphic.object(), &graphic, seconds, {colour.r, colour.g, colour.b, colour.a},
                         &graphic.colour);
}
Tween fadeTo(Graphic& graphic, float alpha, float seconds) {
    const Tween tween = colourTo(graphic, {0, 0, 0, alpha}, seconds);
    // The zeros for red, green and blue are not written, so a colour motion begun later can take
    // over the alpha while an earlier one keeps the rest.
    Motion::find(tween)->axes = Motion::ALPHA_AXIS;
    return tween;
}
Tween fadeTo(Fade& fade, float alpha, float seconds) {
    return Motion::begin(Kind::ALPHA, &fade.object(), &fade, seconds, {alpha}, &fade.alpha);
}

Tween countTo(Object& owner, float from, float to, float seconds, std::function<void(float)> show) {
    const Tween tween = Motion::begin(Kind::NUMBER, &owner, &owner, seconds, {to});
    Motion& motion = *Motion::find(tween);
    // prepare doesn't read a start value for numbers, so it is given here.
    motion.from = {from};
    motion.show = std::move(show);
    return tween;
}

Tween pauseFor(float seconds) { return Motion::begin(Kind::PAUSE, nullptr, nullptr, seconds); }

Tween sequence(Object& object, std::vector<Tween> steps) {
    const Tween tween = Motion::begin(Kind::SEQUENCE, &object, &object, 0);
    Motion& whole = *Motion::find(tween);
    whole.easing = Easing::LINEAR;
    const auto join = [&](auto& self, Motion& step) -> void {
        step.isStep = true;
        // The sequence was begun after its steps, so it and they displace whatever was begun
        // before it. Nested sequences take the rank of the outermost.
        step.rank = whole.rank;
        for (Motion* inner : step.steps) self(self, *inner);
    };
    double seconds = 0;
    for (const Tween& each : steps) {
        Motion* const step = Motion::find(each);
        // Handles of motions that have ended are left out.
        if (!step) continue;
        if (step->speed > 0) { // it will begin where an earlier step has brought it
            // With a speed of 5, a first move to x = 10 and a second to x = 15, the second is
            // measured from 10 and takes 1 second, wherever the object stands now.
            const auto earlier = std::find_if(whole.steps.rbegin(), whole.steps.rend(), [&](const Motion* other) {
                return other->object == step->object && other->movesSameAs(*step);
            });
            const bool isMoved = earlier != whole.steps.rend();
            const Motion* const before = isMoved ? *earlier : nullptr;
            Values start = before ? before->to : step->read();
            // A path doesn't use `to`; it ends at its last point.
            if (before && before->path && !before->path->points.empty()) start = valuesOf(before->path->points.back());
            step->seconds = step->measure(start) / step->speed;
        }
        join(join, *step);
        whole.steps.push_back(step);
        seconds += step->length();
    }
    whole.seconds = static_cast<float>(seconds);
    return tween;
}
